#pragma once

#include "engine/KSUICanvas.h"

// The events.
class LobbyEventManager : public KSUICanvas {
public:
    int landedSlot = 0;  // of the roulette
};
