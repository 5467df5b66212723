#pragma once

#include <array>

#include "Classes/Game/Battle/Units/Player.h"

// A hero, a unit or zombie built like one, or the player's vehicle. It is played by hand or
// plays by itself, has three skills and a combo attack, looks after those whom the stage
// has it escort, and boards the vehicle.
class PlayerHero : public Player {
public:
    void prePaint() override;
    void paint() override;
    void postPaint() override;
    void setMove() override;
    void checkBackMove() override;

    bool doSkill(int skill);  // 0 to 2; false when he is busy

    // Three active skills, then three passive ones, among his own; null for none.
    std::array<SkillInfo*, 6> skillTable{};
    int currentSkill = 0;
    float driveInX = 0;  // a vehicle: where it stops

protected:
    bool drawAni(KSAnimationInfo* set, Vec2 place, int row, KSTicker& clock, bool visible = true) override;
    void drawMotion() override;
};
