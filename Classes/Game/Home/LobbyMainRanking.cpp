/*
 * Opens, draws and closes the lobby's ranking popup. Opening is refused unless the player is
 * signed in and the main screen is at rest; it then lays out the scroll list in popupCanvas, and
 * the drawing code reads its clip and position from there. Closing takes two steps: the close or
 * back button starts it with hidePopup, and drawRanking sets subState back to MAIN_NORMAL once
 * getPopupScale returns true.
 */
#include <vector>

#include "Classes/Game/Home/LobbyMain.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "Classes/Game/Sdk/PGLogin.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/ui/PopupManager.h"

// The popup with the scores around the player's.

namespace {

// "popup". A line hangs from the point where it is drawn.
enum RankingArt {
    ROW_RANKING = 4,
    FRAME_LIST_AREA = 0,
    FRAME_LINE_AREA = 11,
    FRAME_PANEL = 12,
    FRAME_LINE = 13,
    OBJECT_RANK = 4,
    OBJECT_SCORE = 5,
    OBJECT_NAME = 6,
};
enum CloseArt { ROW_CLOSE = 53, FRAME_CLOSE = 2 };  // "mode"

// Lengths of the layout, x aniScale.
constexpr float listInset = 5;

}  // namespace

// Scores may come at any time, so they show only where they interrupt nothing.
void LobbyMain::doShowRanking() {
    const PGLogin& service = *PGLogin::Instance();
    const bool isAtRest =
        LobbyManager::Instance()->state == LOBBY_HOME && subState == MAIN_NORMAL && !isBuildingPopupOpen();
    if (!service.isSignedIn() || !isAtRest) return;

    popupCanvas.openPopup();
    subState = MAIN_RANKING;

    const KSAnimationInfo* const ani = PopupManager::Instance()->mainAni;
    const Rect window = graphics->placedArea(ani, ROW_RANKING, FRAME_LIST_AREA, graphics->screenCentre);
    // The first row starts a little below the window's edge: at aniScale 2 the inset is 5 * 2 =
    // 10.
    const float top = window.y + listInset * graphics->aniScale;
    SCROLL& list = popupCanvas.scroll;
    graphics->setScroll(list, {.y = top, .height = window.height}, static_cast<int>(service.scores.size()),
                        graphics->getAreaH(ani, ROW_RANKING, FRAME_LINE_AREA, 0));
    list.clip = window;
    graphics->setScrollRect(window.x, window.y, window.width, window.height);
}

void LobbyMain::drawRanking() {
    const KSDrawGuard guard(*graphics);
    popupCanvas.startPopup();

    KSAnimationInfo* const ani = PopupManager::Instance()->mainAni;
    const auto hide = [this](int) { doButtonHideRaking(); };
    graphics->drawAniOneFrameCenter(ani, ROW_RANKING, FRAME_PANEL, nullptr);
    graphics->drawButton(graphics->findAnimation("mode"), ROW_CLOSE, FRAME_CLOSE, FRAME_CLOSE,
                         graphics->screenCentre, hide);
    graphics->setBackButtonAction(hide);
    drawRankingList(ani);
    if (popupCanvas.getPopupScale()) subState = MAIN_NORMAL;
}

void LobbyMain::drawRankingList(KSAnimationInfo* ani) {
    SCROLL& list = popupCanvas.scroll;
    graphics->setClip(list.clip.x, list.clip.y, list.clip.width, list.clip.height, false);
    Vec2 pos{graphics->screenCentre.x, graphics->getScrollPos(list, true)};
    for (const PGLogin::Score& entry : PGLogin::Instance()->scores) {
        // Rows run downwards, so the first one below the screen ends the loop.
        if (pos.y > graphics->screenHeight) break;
        // The lower edge of a row is pos.y + itemSize. With clip.y 100 and itemSize 60, a row at
        // 80 reaches 140 and is drawn, while one at 40 ends at 100 and is skipped.
        if (pos.y + static_cast<float>(list.itemSize) > list.clip.y) {
            // All rows share one frame of the art, so the three texts must be set before that row
            // is drawn.
            graphics->setObjStr(ani, ROW_RANKING, FRAME_LINE, OBJECT_RANK, entry.rank);
            graphics->setObjStr(ani, ROW_RANKING, FRAME_LINE, OBJECT_NAME, entry.name);
            graphics->setObjStr(ani, ROW_RANKING, FRAME_LINE, OBJECT_SCORE, entry.score);
            graphics->drawAniOneFrame(ani, pos, ROW_RANKING, FRAME_LINE, nullptr);
        }
        pos.y += static_cast<float>(list.itemSize);
    }
    graphics->reSetClip();
}

void LobbyMain::doButtonHideRaking() { popupCanvas.hidePopup(-1, true); }
