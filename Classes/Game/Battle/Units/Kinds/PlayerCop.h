#pragma once

#include "Classes/Game/Battle/Units/Player.h"

// An army unit that fires for as long as an enemy is in range, whatever its cooldowns say.
// While it does, a hit makes it stagger but doesn't move it.
class PlayerCop : public Player {
private:
    void drawMotionWalk() override;
    void drawMotionAttack_1() override;
    void drawMotionAttack_2() override;

    bool canAttackEnemy() const;
    void startFiring();
    void chooseAfterFiring();
};
