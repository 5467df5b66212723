#pragma once

#include "Classes/Game/Battle/Units/Kinds/UprightUnit.h"

// The wall that a hero raises for ten seconds. It draws attacks on itself, but blocks nobody.
class PlayerWall : public UprightUnit {
private:
    void drawMotion() override;
    void drawMotionGen() override;
    void drawMotionIdle() override;
    void drawMotionDie() override;
    void drawMotionRemove() override;

    float timeLeft = 10;  // seconds
};
