#pragma once

#include <functional>

#include "engine/ui/SCROLL.h"

// The upright lists of the screens: rows of one height in a window. Such a list is laid out with
// KSGraphics::setScroll, by its window or, when that slides or grows, by nothing but its height.
namespace RowList {

// A screen can have two at once, each with its own drags.
enum Place { FIRST_LIST, SECOND_LIST };

// Moves the list on, and has the rows that meet the window drawn, each by its middle. While it is
// active the window's drags are the list's, unless something lies over the screen.
void draw(SCROLL& list, const Rect& window, bool active,
          const std::function<void(int row, Vec2 middle)>& drawRow, Place place = FIRST_LIST);

}  // namespace RowList
