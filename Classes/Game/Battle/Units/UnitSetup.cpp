/*
 * Gives a freshly created unit what it needs before it can fight: a record with id, kind and
 * level, a side to face, hits bound to the rows of its set, and skills of its own. The record
 * comes first, since skills are copied out of it into the unit. Hits are bound by attack slot,
 * which is where the unit's timing code finds them later. Nothing is kept here between calls.
 */
#include "Classes/Game/Battle/Units/UnitSetup.h"

#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Battle/Units/PlayerHero.h"
#include "Classes/Game/Data/DesignTables.h"

bool UnitSetup::nameRecord(PlayerInfo& record, int id, int kind, int level) {
    constexpr int idColumn = 1;

    record.set(PLAYER_ID, id);
    record.set(PLAYER_KIND, kind);
    record.set(PLAYER_LEVEL, level);
    // The id column of a known id holds that same id. The record is filled in either way, so the
    // answer has to be checked.
    return id > 0 && DesignTables::getData(id, idColumn) == id;
}

bool UnitSetup::fillHeroRecord(PlayerInfo& record, int id, int level) {
    if (!nameRecord(record, id, KIND_HERO, level)) return false;

    // Stats and skills come after the id and level have been set and found valid.
    record.calBaseStat(1);
    record.initSkill();
    return true;
}

void UnitSetup::setSide(Player& unit, bool enemySide, Drawn drawn) {
    unit.enemySide = unit.knockDirection = enemySide;
    unit.shotDirection = drawn == Drawn::FacingLeft;
    // The figure is mirrored when its drawn direction is not the one its side needs. An enemy
    // drawn facing right is flipped and one drawn facing left is not; on the player's side it is
    // the reverse.
    unit.facingFlipped = enemySide != unit.shotDirection;
}

void UnitSetup::bindAttack1(Player& unit, int strikeRow) {
    unit.setAttackInfo(SLOT_ATTACK_1_WIND_UP, strikeRow - 1);
    unit.setAttackInfo(SLOT_ATTACK_1, strikeRow);
}

void UnitSetup::bindAttack2(Player& unit, int strikeRow) {
    unit.setAttackInfo(SLOT_ATTACK_2_WIND_UP, strikeRow - 1);
    unit.setAttackInfo(SLOT_ATTACK_2, strikeRow);
}

void UnitSetup::bindSkill(Player& unit, int skill) {
    constexpr int firstSkillRow = 11;
    constexpr int rowsOfASkill = 3;

    // Each skill has three rows in succession. Skill 1 winds up in row 14, strikes in 15 and
    // recovers in 16, with its hits in slots 7, 4 and 10.
    const int windUpRow = firstSkillRow + rowsOfASkill * skill;
    unit.setAttackInfo(SLOT_SKILL_WIND_UP + skill, windUpRow);
    unit.setAttackInfo(SLOT_SKILL + skill, windUpRow + PHASE_STRIKE);
    unit.setAttackInfo(SLOT_SKILL_RECOVERY + skill, windUpRow + PHASE_RECOVERY);
}

SkillInfo& UnitSetup::copySkill(Player& unit, const PlayerInfo& record, int index) {
    SkillInfo& skill = unit.skills[index];
    skill.paste(record.skills[index]);
    skill.owner = nullptr;
    return skill;
}

SkillInfo& UnitSetup::copyListedSkill(Player& unit, const PlayerInfo& record, int index) {
    SkillInfo& skill = copySkill(unit, record, index);
    // The table points at the unit's own copy, not into the record. For units that are no
    // PlayerHero the cast gives null and only the copy is made.
    if (auto* const hero = dynamic_cast<PlayerHero*>(&unit)) hero->skillTable[index] = &skill;
    return skill;
}

void UnitSetup::setCooldown(SkillInfo& skill, float seconds) {
    skill.cooldown = skill.cooldownStart = seconds;
}

// With the lane's top at 100 and its bottom at 400, half the ground is 150 and a lane 50.
float UnitSetup::laneWidth() { return (Battle::map().laneBottom - Battle::map().laneTop) * 0.5f / 3; }
