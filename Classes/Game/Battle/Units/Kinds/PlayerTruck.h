#pragma once

#include "Classes/Game/Battle/Units/Player.h"

// Drives up to the leading hero, unloads zombies and leaves. Nothing can attack it.
class PlayerTruck : public Player {
public:
    int unloadCount = 0;  // it unloads one more
};
