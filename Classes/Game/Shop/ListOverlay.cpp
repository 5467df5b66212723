/*
 * Opens a popup window over the current screen, paints it each frame and gives the screen beneath
 * its drag area back at the end. A derived class fills the list in setScroll() and paints through
 * drawWindow() and drawAbove(). Hiding just starts the popup's closing; close() runs from paint()
 * once getPopupScale() reports true.
 */
#include "Classes/Game/Shop/ListOverlay.h"

#include <algorithm>
#include <utility>

#include "Classes/Game/Lobby/LobbyManager.h"
#include "Classes/Game/Lobby/RowList.h"

namespace {

constexpr int frameWindow = 0;

}  // namespace

void ListOverlay::init() {
    // Saved before setScroll() lays out this window's list, so that close() can hand the screen
    // beneath its own area.
    formerDragArea = graphics->getDragArea();
    openPopup();
    setScroll(0);
}

void ListOverlay::doButtonHide() {
    if (isActive()) hidePopup(-1, true);
}

void ListOverlay::close() {
    graphics->setDragArea(formerDragArea);
    LobbyManager::Instance()->closeOverlay();
}

// ---- The window ----

void ListOverlay::paint() {
    LobbyManager::Instance()->paintScreenBeneath();
    graphics->reSetClip();
    {
        const KSDrawGuard guard(*graphics);
        startPopup();
        graphics->drawAniOneFrameCenter(mainAni, art, frameWindow, nullptr);
        drawWindow();
    }
    drawAbove();
    if (getPopupScale()) close();
}

void ListOverlay::drawKey(int frame, int pressedFrame, std::function<void()> action, bool badge) {
    graphics->drawButton(
        mainAni, art, frame, pressedFrame, graphics->screenCentre,
        [action = std::move(action)](int) { action(); }, isActive(), nullptr, badge);
}

void ListOverlay::drawCloseKey(int frame, int pressedFrame) {
    drawKey(frame, pressedFrame, [this] { doButtonHide(); });
    graphics->setBackButtonAction([this](int) { doButtonHide(); }, isActive());
}

// ---- The list ----

void ListOverlay::layOutList(int rows, int rowFrame) {
    const KSDrawGuard guard(*graphics);
    graphics->setAniSize(1);  // whatever the window's is just now
    const Rect list = graphics->placedArea(mainAni, art, frameWindow, graphics->screenCentre);
    graphics->setScroll(scroll, list, rows, graphics->getAreaH(mainAni, art, rowFrame, 0));
    scroll.displayed = scroll.target;
}

void ListOverlay::resizeList(int rows, int rowFrame) {
    const float position = scroll.displayed;
    layOutList(rows, rowFrame);
    scroll.displayed = position;
    // The view keeps its old position, while the target goes to the nearest valid one. With start
    // 100 and range 300, a position of -250 gives a target of -200. std::clamp needs a range that
    // isn't negative.
    scroll.target = scroll.lastTarget =
        std::clamp<float>(position, scroll.start - scroll.range, scroll.start);
}

void ListOverlay::drawRows(const std::function<void(int, Vec2)>& drawRow) {
    RowList::draw(scroll, scroll.clip, isActive(), drawRow);
}
