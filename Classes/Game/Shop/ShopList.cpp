/*
 * Sets up a shop's scroll range and moves the drag area to its window, keeping the former area
 * until the list is closed.
 */
#include "Classes/Game/Shop/ShopList.h"

namespace {

// x aniScale
constexpr float margin = 100;

}  // namespace

void ShopList::layOut(const Rect& window, int count, float itemSize, float visibleLength, float size) {
    KSGraphics& graphics = *KSGraphics::Instance();
    const float scale = graphics.aniScale * size;
    graphics.setScroll(scroll, count, 0, static_cast<int>(itemSize), 0, static_cast<int>(margin * scale),
                       static_cast<int>(visibleLength), SCROLL::flingDivisor * scale, false, 1);
    scroll.clip = window;
    // Laying out again in the same window must not save the shop's own area, or close() would
    // restore that one.
    if (graphics.getDragArea().rect != window) formerArea = graphics.getDragArea();
    graphics.setDragArea({.rect = window});
    graphics.resetScrollVelocity();
}

void ShopList::close() { KSGraphics::Instance()->setDragArea(formerArea); }

void ShopList::clipTo(const Rect& window) {
    KSGraphics::Instance()->setClip(window.x, window.y, window.width, window.height, true);
}
