#pragma once

#include "platform/Geometry.h"

struct KSAnimationInfo;

// A place in a ranking, counted from 1: a medal for the first three, else its number.
// Both are in the set "raid".
void drawRankMark(KSAnimationInfo* raidAni, Vec2 place, int rank);
