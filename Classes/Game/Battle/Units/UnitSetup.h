#pragma once

#include "Classes/Game/Battle/Units/MotionRows.h"
#include "Classes/Game/Battle/Units/Player.h"

// The steps that the unit manager's spawn functions share.
namespace UnitSetup {

constexpr int buffsOfAPassive = 2;

// False for an id that the tables lack. Its stats are still to be computed.
bool nameRecord(PlayerInfo& record, int id, int kind, int level);
bool fillHeroRecord(PlayerInfo& record, int id, int level);  // with stats and skills

// Which way a set's figure looks before it is mirrored.
enum class Drawn { FacingRight, FacingLeft };
// It looks and shoots toward the other side's end, and hits push it toward its own.
void setSide(Player& unit, bool enemySide, Drawn drawn);

// Lets the unit's attacks hit as these rows of its set say, and the wind-ups before them. The
// skills' rows are the same in all sets.
void bindAttack1(Player& unit, int strikeRow);
void bindAttack2(Player& unit, int strikeRow);
void bindSkill(Player& unit, int skill);

// A copy of its own, at the same index: the record may be gone before the unit.
SkillInfo& copySkill(Player& unit, const PlayerInfo& record, int index);
// Likewise, and into the skill table of a unit that has one.
SkillInfo& copyListedSkill(Player& unit, const PlayerInfo& record, int index);
void setCooldown(SkillInfo& skill, float seconds);

// From the middle of the ground to its edge there are three lanes.
float laneWidth();

}  // namespace UnitSetup
