#pragma once

#include <cstddef>
#include <functional>

#include "engine/ui/SCROLL.h"

// Rows of one height that scroll up and down in the panel of a tab.
class TabRows {
public:
    // Other rows follow: the next draw lays them out, and starts at the first.
    void restart() { laidOut = false; }
    // Those that meet the window, clipped to it, each by its centre.
    void draw(const Rect& window, float rowHeight, size_t rows, bool enabled,
              const std::function<void(size_t row, Vec2 pos)>& drawRow);

    SCROLL scroll;

private:
    void layOut(const Rect& window, float rowHeight, size_t rows);

    bool laidOut = false;
};
