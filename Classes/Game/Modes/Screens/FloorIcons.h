#pragma once

#include "platform/Geometry.h"

struct SCROLL;

// What waits on a floor of the infinity mode, as its lobby and its battle show it.

void drawFloorMonster(Vec2 place, int id, float size);  // an empty slot for id 0
// A tap on it tells what it is.
void drawFloorReward(Vec2 place, int code, bool active = true, SCROLL* list = nullptr);
