#pragma once

#include "Classes/Game/Battle/Units/Kinds/UprightUnit.h"

// A zombie that blocks the way and, once it attacks, never stops firing.
class PlayerZombieTanker : public UprightUnit {
public:
    void paint() override;

protected:
    void drawMotion() override;
    void drawMotionStun() override;
    void drawMotionAttack_1() override;
    void drawMotionDie() override;
};
