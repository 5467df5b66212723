/*
 * Shows the days of the daily present as a row that scrolls sideways, in a popup over the screen
 * beneath. Opening saves that screen's drag area, loads the art and takes the number of days from
 * the account's events. The layout leaves the present's art row and the scroll data for the
 * drawing to use. Painting goes on until the popup has closed, and then the drag area is restored,
 * the overlay closed and the art freed.
 */
#include "Classes/Game/Shop/LobbyWeekAttendance.h"

#include <algorithm>
#include <utility>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"

namespace {

// "event".
enum WeekArt {
    // Frame numbers start again in each row: 0 is the panel in ROW_WEEK but the back of the title
    // in the present's own row.
    ROW_WEEK = 0,
    FRAME_PANEL = 0,  // its area is the list's window
    FRAME_CLOSE = 1,
    // A day, from the middle of its left edge.
    FRAME_DAY_BUTTON = 2,
    FRAME_DAY = 4,
    FRAME_DAY_PICTURE = 5,
    FRAME_DAY_RIBBON = 6,

    // Of the present's row.
    FRAME_TITLE_BACK = 0,
    FRAME_TITLE = 1,
};

// Lengths of the layout, x aniScale.
constexpr float listMargin = 100;

}  // namespace

void LobbyWeekAttendance::init() {
    // Saved before setScroll() sets the list's own rectangle, so that paint() can restore it on
    // closing.
    dragAreaBeneath = graphics->getDragArea();
    mainAni = graphics->loadAniData("event", graphics->aniScale, true, false, true);
    openPopup();
    // Comes after openPopup(), since without a present it hides the popup at once.
    setScroll();
}

void LobbyWeekAttendance::release() {
    // The pointer is cleared as the art is freed, so a second call does nothing.
    if (mainAni) graphics->freeAniData(std::exchange(mainAni, nullptr), false);
}

void LobbyWeekAttendance::setScroll() {
    const auto& events = UserDataManager::Instance()->events;
    const auto present = std::ranges::find(events, int{EVENT_DAILY_PRESENT}, &EventInfo::type);
    if (present == events.end()) return doButtonHide();

    eventRow = (*present)->animationId;
    const auto& triggers = (*present)->triggers;
    // Only the first trigger counts. Eight rewards give 7 days; no trigger gives 0, since max()
    // stops the count from falling to -1.
    const int rewards = triggers.empty() ? 0 : static_cast<int>(triggers.front().rewards.size());
    const int days = std::max(rewards - 1, 0);  // the last reward has no cell

    const KSDrawGuard guard(*graphics);
    // The same scale that paint() gives to startPopup(), so the window measured here matches the
    // panel drawn there.
    graphics->setAniSize(graphics->panelScale());
    const Rect window = graphics->placedArea(mainAni, ROW_WEEK, FRAME_PANEL, graphics->screenCentre);
    graphics->setScroll(scroll, days, static_cast<int>(window.x),
                        static_cast<int>(graphics->getAreaW(mainAni, ROW_WEEK, FRAME_DAY, 0)), 0,
                        static_cast<int>(listMargin * graphics->aniScale), static_cast<int>(window.width),
                        SCROLL::flingDivisor * graphics->aniScale, false, 1);
    scroll.clip = window;
    // The row stands at its place from the first frame instead of gliding there.
    scroll.displayed = scroll.target;
    graphics->setScrollRect2(window.x, window.y, window.width, window.height);
}

void LobbyWeekAttendance::doButtonHide() { hidePopup(-1, true); }

void LobbyWeekAttendance::paint() {
    LobbyManager* const lobby = LobbyManager::Instance();
    lobby->paintScreenBeneath();
    {
        // The block ends the guard before the overlay is closed below.
        const KSDrawGuard guard(*graphics);
        startPopup(graphics->panelScale());
        if (popupShown) drawPanel();
    }
    if (!getPopupScale()) return;

    graphics->setDragArea(dragAreaBeneath);
    lobby->closeOverlay();
    release();
}

void LobbyWeekAttendance::drawPanel() {
    const auto hide = [this](int) { doButtonHide(); };
    graphics->drawAniOneFrameCenter(mainAni, ROW_WEEK, FRAME_PANEL, nullptr);
    // The title comes from the present's own row, the panel and days from the shared one.
    for (const int frame : {FRAME_TITLE_BACK, FRAME_TITLE})
        graphics->drawAniOneFrameCenter(mainAni, eventRow, frame, nullptr);
    graphics->drawButton(mainAni, ROW_WEEK, FRAME_CLOSE, FRAME_CLOSE, graphics->screenCentre, hide);
    graphics->setBackButtonAction(hide);
    drawDays();
}

void LobbyWeekAttendance::drawDays() {
    const Rect& window = scroll.clip;
    Vec2 pos{graphics->getScrollPosX(scroll, true, true), window.y + window.height / 2};
    graphics->setClip(window.x, window.y, window.width, window.height, false);
    // Stops at the first day beyond the right edge. Days left of the window are still drawn, but
    // the clip hides them.
    for (int day = 0; day < scroll.itemCount && pos.x < window.x + window.width; ++day) {
        graphics->drawAniOneFrame(mainAni, pos, ROW_WEEK, FRAME_DAY, nullptr);
        // Pressing a day does nothing. The picture and ribbon are drawn after the button, so they
        // lie over it.
        graphics->drawButton(
            mainAni, ROW_WEEK, FRAME_DAY_BUTTON, FRAME_DAY_BUTTON, pos, [](int) {}, true, &scroll);
        for (const int frame : {FRAME_DAY_PICTURE, FRAME_DAY_RIBBON})
            graphics->drawAniOneFrame(mainAni, pos, ROW_WEEK, frame, nullptr);
        // The same whole-number width that setScroll() gave to the scroll range.
        pos.x += static_cast<float>(scroll.itemSize);
    }
    graphics->reSetClip();
}
