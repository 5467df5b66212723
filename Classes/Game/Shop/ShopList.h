#pragma once

#include "engine/drawing/KSGraphics.h"

// The scrolling list of a shop. While the shop is open the drags belong to its window; then
// they go back to the list beneath, which may be another shop's.
class ShopList {
public:
    // Back at its start. The size is that of the whole shop.
    void layOut(const Rect& window, int count, float itemSize, float visibleLength, float size);
    void close();

    // To the window as it stands in this frame, for all that is drawn next.
    static void clipTo(const Rect& window);

    SCROLL scroll;  // positions count from the window's edge

private:
    KSGraphics::DragArea formerArea;
};
