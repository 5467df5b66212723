#pragma once

#include "Classes/Game/Battle/Units/Player.h"

// What the kinds share that have no rows for lying on the ground. They refuse Down: nothing
// would end it, and its lock would keep them from dying.
class UprightUnit : public Player {
public:
    void setMotion(int newMotion) override {
        if (newMotion != MOTION_DOWN) Player::setMotion(newMotion);
    }
};
