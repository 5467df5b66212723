#pragma once

#include <functional>

#include "engine/ui/SCROLL.h"

struct KSAnimationInfo;

// The upright lists of the guild's screens.
namespace GuildScroll {

// A screen can have two at once, each with its own drags.
enum Place { FIRST_LIST, SECOND_LIST };

// Starts the list anew in this window, and gives it the drags. Heights are in units of the art.
void layOut(SCROLL& list, const Rect& window, int rows, float rowHeight, float gap, Place place = FIRST_LIST);

// Moves the list on, and has the rows that show drawn, cut to the window.
void draw(SCROLL& list, bool active, const std::function<void(int row, Vec2 centre)>& drawRow,
          Place place = FIRST_LIST);

// A member's place in a ranking, from 0: a medal for the first three, a number for the others.
void drawRank(KSAnimationInfo* guildAni, int rank, Vec2 pos);

}  // namespace GuildScroll
