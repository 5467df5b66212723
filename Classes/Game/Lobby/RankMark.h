#pragma once

#include "platform/Geometry.h"

struct KSAnimationInfo;

// A place in a ranking, counted from 1: a medal for the first three, else its number.
void drawRankMark(KSAnimationInfo* raidAni, Vec2 place, int rank);
void drawGuildRankMark(KSAnimationInfo* guildAni, Vec2 place, int rank);
