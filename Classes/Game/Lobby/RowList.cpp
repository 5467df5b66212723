/*
 * Runs one scrolling list for a frame. It claims the window's drags for the list, takes the scroll
 * position, then calls drawRow for the rows that show, inside a clip that ends with the call.
 */
#include "Classes/Game/Lobby/RowList.h"

#include <cmath>

#include "engine/drawing/KSGraphics.h"

void RowList::draw(SCROLL& list, const Rect& window, bool active,
                   const std::function<void(int, Vec2)>& drawRow, Place place) {
    KSGraphics& graphics = *KSGraphics::Instance();
    list.clip = window;
    const bool takesDrags = active && !graphics.areButtonsHeld();
    if (takesDrags && place == FIRST_LIST)
        graphics.setScrollRect(window.x, window.y, window.width, window.height);
    if (takesDrags && place == SECOND_LIST)
        graphics.setScrollRect2(window.x, window.y, window.width, window.height);

    // Most lists are laid out where their window is, and keep to whole units. Those in a window that
    // slides or grows count from 0.
    const float position = graphics.getScrollPos(list, active, place == SECOND_LIST);
    const auto middleOf = [&](int row) {
        if (list.start != 0) return static_cast<float>(graphics.getScrollMenuPos(list, row));
        // With position 0, rows 100 high and a gap of 10, row 2 has its middle at 220 + 50 = 270
        // units, which draw.size then scales.
        const float inWindow = position + row * (list.itemSize + list.gap) + list.itemSize / 2.0f;
        return window.y + inWindow * graphics.draw.size;
    };

    const Vec2 centre{window.x + window.width / 2, window.y + window.height / 2};
    // Half the window plus half a row: at size 1, 400 and 100 give 250, from where on a row has no
    // part inside.
    const float reach = (window.height + list.itemSize * graphics.draw.size) / 2;
    graphics.setClip(window.x, window.y, window.width, window.height, true);
    for (int row = 0; row < list.itemCount; ++row) {
        const float y = middleOf(row);
        if (std::abs(y - centre.y) < reach) drawRow(row, {centre.x, y});
    }
    graphics.reSetClip();
}
