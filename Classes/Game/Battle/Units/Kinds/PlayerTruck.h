#pragma once

#include "Classes/Game/Battle/Units/Kinds/CargoTruck.h"

// Drives up to the leading hero, unloads zombies and leaves. Nothing can attack it.
class PlayerTruck : public CargoTruck {
public:
    PlayerTruck();
    static void call();  // one as strong as the stage's enemies, if there is room

    using CargoTruck::init;
    void init(const PlayerInfo& record, KSAnimationInfo* set, Vec2 position) override;
    void paint() override;
    void setMotion(int newMotion) override;

private:
    void drawMotionWalk() override;
    void drawMotionGen() override;
    void drawMotionAttack_1() override;
    void drawMotionDie() override {}
    void drawMotionRemove() override;

    float goalX() const;  // where it wants to unload

    float walkTimer = 5;  // seconds, after which it unloads wherever it is
};
