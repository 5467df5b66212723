#pragma once

#include "Classes/Game/Battle/Units/Kinds/UprightUnit.h"

// The base's artillery, drawn over all units. It fires only at the player's word, across the
// whole screen. Its wreck stays.
class PlayerCannon : public UprightUnit {
public:
    void paint() override {}
    void postPaint() override { Player::paint(); }

private:
    void drawMotion() override;
    void drawMotionIdle() override;
    void drawMotionAttack_1() override;
    void drawMotionDie() override;

    void drawAttackDefault();
    void dropShell(int number);
};
