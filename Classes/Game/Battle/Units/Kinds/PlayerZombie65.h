#pragma once

#include "Classes/Game/Battle/Units/Player.h"

// A zombie, or its tamed twin, whose second attack goes on for as long as it finds a target.
class PlayerZombie65 : public Player {
protected:
    void drawMotionAttack_2() override;
};
