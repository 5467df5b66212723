#pragma once

#include "Classes/Game/Battle/Units/Player.h"

// A zombie that blocks the way and, once it attacks, never stops firing.
class PlayerZombieTanker : public Player {
public:
    void paint() override;
    void setMotion(int newMotion) override;

protected:
    void drawMotion() override;
    void drawMotionAttack_1() override;
    void drawMotionDie() override;
};
