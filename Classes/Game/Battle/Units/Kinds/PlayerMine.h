#pragma once

#include "Classes/Game/Battle/Units/Player.h"

// Explodes under the first unit of the other side. It has no record and no gauge.
class PlayerMine : public Player {
public:
    using Player::init;
    void init(const SkillInfo* skill, KSAnimationInfo* set, int row, Vec2 position);
};
