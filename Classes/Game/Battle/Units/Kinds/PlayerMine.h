#pragma once

#include "Classes/Game/Battle/Units/Player.h"

// Explodes under the first unit of the other side. It has no record and no gauge: whoever
// lays it gives it its side, its size and its damageInfo.
class PlayerMine : public Player {
public:
    using Player::init;
    void init(const SkillInfo* skill, KSAnimationInfo* set, int row, Vec2 position);

    void prePaint() override;
    void paint() override {}

private:
    void hitCheck();
};
