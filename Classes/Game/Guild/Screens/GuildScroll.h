#pragma once

#include <functional>

#include "engine/ui/SCROLL.h"

// The upright lists of the guild's screens.
namespace GuildScroll {

// Starts the list anew in this window, and gives it the drags. Heights are in units of the art.
void layOut(SCROLL& list, const Rect& window, int rows, float rowHeight, float gap);

// Moves the list on, and has the rows that show drawn, cut to the window.
void draw(SCROLL& list, bool active, const std::function<void(int row, Vec2 centre)>& drawRow);

}  // namespace GuildScroll
