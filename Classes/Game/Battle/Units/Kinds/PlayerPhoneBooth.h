#pragma once

#include "Classes/Game/Battle/Units/Player.h"

// A booth with a civilian in it, who comes free when the leading hero has stood there long
// enough. Its fall loses the battle.
class PlayerPhoneBooth : public Player {
public:
    float waitTime = 0;  // seconds that the hero still has to stand there
    float waitTotal = 0;
};
