/*
 * Draws a scrolling column of equal rows through one SCROLL: the first draw after restart() sets
 * it up, and later draws take its position, clip to the window and give the callback the centre of
 * every row in view.
 */
#include "Classes/Game/Heroes/TabRows.h"

#include "engine/drawing/KSGraphics.h"

namespace {

// x aniScale.
constexpr float rowGap = 4;
constexpr float dragMargin = 80;

}  // namespace

void TabRows::layOut(const Rect& window, float rowHeight, size_t rows) {
    KSGraphics& graphics = *KSGraphics::Instance();
    graphics.setScroll(scroll, window, static_cast<int>(rows), rowHeight, rowGap, dragMargin);
    scroll.displayed = scroll.target;
    laidOut = true;
}

void TabRows::draw(const Rect& window, float rowHeight, size_t rows, bool enabled,
                   const std::function<void(size_t, Vec2)>& drawRow) {
    KSGraphics& graphics = *KSGraphics::Instance();
    if (!laidOut) layOut(window, rowHeight, rows);
    // What lies over the screen may have a list of its own.
    if (enabled && !graphics.areButtonsHeld())
        graphics.setScrollRect(window.x, window.y, window.width, window.height);

    float top = graphics.getScrollPos(scroll, enabled) + scroll.gap;
    graphics.setClip(window.x, window.y, window.width, window.height, true);
    for (size_t row = 0; row < rows && top < window.y + window.height; ++row) {
        // A row that ends at or above the window's top isn't drawn, but still moves top on, so
        // that row numbers and places stay in step.
        if (top + scroll.itemSize > window.y)
            drawRow(row, {window.x + window.width / 2, top + scroll.itemSize / 2.0f});
        top += scroll.itemSize + scroll.gap;
    }
    graphics.reSetClip();
}
