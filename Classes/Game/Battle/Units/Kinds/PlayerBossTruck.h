#pragma once

#include "Classes/Game/Battle/Units/Kinds/CargoTruck.h"

// A boss that drives in, fires without a break and unloads the zombies on its bed. It comes
// back to its firing from each of its other attacks.
class PlayerBossTruck : public CargoTruck {
public:
    PlayerBossTruck();

    using CargoTruck::init;
    void init(const PlayerInfo& record, KSAnimationInfo* set, Vec2 position) override;
    void paint() override;
    void setMotion(int newMotion) override;

private:
    void drawMotion() override;
    void drawMotionWalk() override;
    void drawMotionGen() override;
    void drawMotionAttack_1() override;
    void drawMotionAttack_2() override;
    void drawMotionSkill_1() override;
    void drawMotionSkill_2() override;
    void drawMotionDie() override;
    void drawMotionRemove() override {}

    void drawSalvo(int strikeRow, int slot);
    void resumeFiring();
    void procNormalAttack();
    void setMoveBossTruck();
    bool procChase();  // true when it drives after the leading hero

    float chaseDelay = 5;  // seconds
    KSTicker gunClock;     // plays the firing row unseen, whatever row shows
};
