#pragma once

#include "Classes/Game/Battle/StageInfo.h"
#include "Classes/Game/Battle/Units/Player.h"

// A gate that rises for one wave of zombies and leaves again. It can't be hurt.
class PlayerEventZombieGate : public Player {
public:
    // On the ground at x, with a copy of the wave. Null when there is no room for it.
    static Player* raise(float x, const StageInfo::Generator& wave);
};
