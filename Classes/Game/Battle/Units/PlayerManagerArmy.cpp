/*
 * Puts heroes and army units on the field and sets them up from a record. A spawn picks the kind
 * of object, takes a place for it, settles where it enters and hands over to setHero or setArmy.
 * Those two call initUnit first, then write side, flags and motion, then bind attacks and skills,
 * and apply the passives last. They write all these anew, because updatePlayer runs them again on
 * a unit that already stands on the field. A spawn that gets no place returns null before any
 * set-up.
 */
#include <algorithm>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Battle/Units/Kinds/PlayerCop.h"
#include "Classes/Game/Battle/Units/Kinds/PlayerPierrot.h"
#include "Classes/Game/Battle/Units/Kinds/PlayerSchoolBus.h"
#include "Classes/Game/Battle/Units/Kinds/PlayerWolf.h"
#include "Classes/Game/Battle/Units/Kinds/PlayerZombie65.h"
#include "Classes/Game/Battle/Units/PlayerHero.h"
#include "Classes/Game/Battle/Units/PlayerManager.h"
#include "Classes/Game/Battle/Units/UnitSetup.h"
#include "Classes/Game/Data/DesignTables.h"
#include "Classes/Game/Dialogue/DialogueManager.h"

using namespace UnitSetup;

namespace {

// ---- Heroes ----

void setHeroAttacks(Player& hero) {
    bindAttack1(hero, HeroRow::ATTACK_1);
    // The wind-up has the row just before the combo's own, hence the minus one.
    hero.setAttackInfo(SLOT_COMBO_WIND_UP, HeroRow::COMBO - 1);
    hero.setAttackInfo(SLOT_COMBO, HeroRow::COMBO);
    for (int skill = 0; skill < PlayerInfo::activeSkills; ++skill) bindSkill(hero, skill);
    // No second attack is bound here, so its area is null rather than whatever the unit held
    // before.
    hero.areas[AREA_ATTACK_2] = nullptr;
}

// A hero that the table lacks keeps what every unit starts with.
void setCombo(Player& hero) {
    constexpr int hitsColumn = 3;
    constexpr int timeColumn = 4;

    const KSExcel& table = DesignTables::table(TABLE_HERO_COMBO);
    // Ids count from 1 and rows from 0: hero 1 reads row 0. An id of 0 gives row -1 and leaves by
    // the check below.
    const int row = hero.id() - 1;
    if (row < 0 || row >= table.rowCount()) return;
    hero.comboMax = static_cast<float>(table.getInt(row, hitsColumn));
    // The table holds milliseconds, so 1500 becomes 1.5 seconds. The running timer starts at the
    // full time.
    hero.comboTimer = hero.comboTime = table.getInt(row, timeColumn) / 1000.0f;
}

// Those of a passive skill's buffs that wait for an occasion.
void enterTrigger(Player& hero, const BuffInfo& buff) {
    // Each table covers consecutive buff types from its first one on: a type two above BUFF_HP_DEF
    // goes to lowHpBuffs[2], if that table is long enough. Other types match no range and are
    // ignored. What is stored is the buff's address, so the buff must outlive its use by the hero,
    // and a later buff of the same type takes the slot over.
    const int type = buff.get(BUFF_STAT_TYPE);
    const auto enter = [&](std::span<const BuffInfo*> table, int firstType) {
        if (type >= firstType && type - firstType < std::ssize(table)) table[type - firstType] = &buff;
    };
    enter(hero.lowHpBuffs, BUFF_HP_DEF);
    enter(hero.killBuffs, BUFF_DEAD_CRI);
    enter(hero.hitBuffs, BUFF_ATT_DEF);
    if (type == BUFF_REBIRTH) hero.rebirthBuff = &buff;
}

// The passives have to come first: one of them can shorten the cooldowns that the second loop
// sets.
void setHeroSkills(Player& hero, const PlayerInfo& record) {
    float reduction = 0;
    for (int passive = PlayerInfo::activeSkills; passive < std::ssize(hero.skills); ++passive) {
        const SkillInfo& skill = copyListedSkill(hero, record, passive);
        if (!skill.isOpen()) continue;
        for (const BuffInfo& buff : std::span(skill.buffs).first(buffsOfAPassive)) {
            // In milliseconds too, so 1500 takes 1.5 seconds off. A later buff of this type
            // replaces the value and doesn't add to it.
            if (buff.get(BUFF_STAT_TYPE) == BUFF_DE_COOLTIME) reduction = buff.get(BUFF_STAT_VALUE) / 1000.0f;
            enterTrigger(hero, buff);
        }
    }

    for (int active = 0; active < PlayerInfo::activeSkills; ++active) {
        SkillInfo& skill = copyListedSkill(hero, record, active);
        // A cooldown of 10 seconds less 1.5 gives 8.5, while one of 1 second stops at 0 instead of
        // going negative.
        setCooldown(skill, std::max(skill.cooldownStart - reduction, 0.0f));
        // Reads autoAdvance, which setHero must therefore have set by now.
        hero.setSkillTimer(active, &skill, hero.autoAdvance);
    }
}

// ---- Army units ----

bool isTamedZombie(int type) { return type != UNIT_TYPE_HERO && type != UNIT_TYPE_SOLDIER; }

// None for a plain unit.
std::unique_ptr<Player> makeArmyUnit(const PlayerInfo& record) {
    const int id = record.get(PLAYER_ID);
    const int type = record.get(PLAYER_SUBTYPE);
    // The subtype decides before the id does: the ids below count just for soldiers, and those in
    // the switch just for tamed zombies. A null result isn't a failure, as takePlace then supplies
    // a plain unit.
    if (type == UNIT_TYPE_HERO) return std::make_unique<PlayerHero>();
    if (type == UNIT_TYPE_SOLDIER) {
        if (id == UNIT_COP || id == UNIT_SUMMONED_COP) return std::make_unique<PlayerCop>();
        return isBus(id) ? std::make_unique<PlayerSchoolBus>() : nullptr;
    }
    switch (id) {
        case UNIT_PIERROT: return std::make_unique<PlayerPierrot>();
        case UNIT_ZOMBIE65: return std::make_unique<PlayerZombie65>();
        case UNIT_WOLF: return std::make_unique<PlayerWolf>();
        default: return nullptr;
    }
}

// Two skills beside its attack. The first tutorial shows them at once, and often.
void setHeroLikeAttacks(Player& unit, const PlayerInfo& record) {
    constexpr int skillsOfEachKind = 2;
    constexpr float tutorialHaste = 5;

    const bool showsOff = DialogueManager::Instance()->isTutorialRunning(TUTORIAL_FIRST_BATTLE);
    bindAttack1(unit, HeroRow::ATTACK_1);
    for (int index = 0; index < skillsOfEachKind; ++index) {
        // The passive is copied but gets neither an attack nor a timer. The active skill with the
        // same index follows.
        copyListedSkill(unit, record, PlayerInfo::activeSkills + index);
        SkillInfo& skill = copyListedSkill(unit, record, index);
        if (showsOff) {
            // Has to happen before the isOpen check, which would otherwise skip a skill that the
            // record has locked. It changes the unit's copy; the record stays as it is.
            skill.set(SKILL_UNLOCKED, 1);
            // A cooldown of 20 seconds becomes 4.
            setCooldown(skill, skill.cooldownStart / tutorialHaste);
        }
        if (!skill.isOpen()) continue;

        bindSkill(unit, index);
        unit.setSkillTimer(index, &skill, true);
        // Comes after setSkillTimer, so that the wait just started is cut to nothing and the skill
        // is ready at once.
        if (showsOff) unit.setDelayLeft(UNIT_TIMER_SKILL1 + index, 0);
    }
}

// Their first skill is their second attack. Only zombies take one more.
void setTroopAttacks(Player& unit, const PlayerInfo& record, bool zombie) {
    bindAttack1(unit, UnitRow::ATTACK_1);
    // The record's skills move down by one: its skill 0 drives attack 2, and for a zombie its
    // skill 1 drives the unit's first skill. A skill that isn't open leaves its timer at the zero
    // that setArmy wrote before.
    if (record.skills[0].isOpen()) {
        bindAttack2(unit, zombie ? UnitRow::ZOMBIE_ATTACK_2 : UnitRow::SOLDIER_ATTACK_2);
        unit.setDelay(UNIT_TIMER_ATTACK2, copySkill(unit, record, 0).cooldownStart, true);
    }
    if (zombie && record.skills[1].isOpen()) {
        bindSkill(unit, 0);
        unit.setDelay(UNIT_TIMER_SKILL1, copySkill(unit, record, 1).cooldownStart, true);
    }
}

}  // namespace

// ---- Heroes ----

Player* PlayerManager::addHero(const PlayerInfo& record, Position position, bool autoPlay, bool enemySide) {
    // A record of another kind is still set up as a hero below, but on a plain unit.
    Player* const unit = record.get(PLAYER_KIND) == KIND_HERO ? takePlace<PlayerHero>() : takePlace(nullptr);
    if (!unit) return nullptr;

    // Without a position, the player's hero starts near the left end and an opponent at the right
    // one. In a hero battle an automatic hero starts 50 short of the right end, whichever side it
    // is on. Automatic heroes use up a lane of getGenPosY, while the one under manual control
    // stands on the centre line.
    if (!position) {
        const MapManager& map = Battle::map();
        float x = enemySide ? map.mapWidth : Battle::scaled(300);
        if (autoPlay && Battle::stage().type == BATTLE_HERO) x = map.mapWidth - 50;
        position = Vec2{x, autoPlay ? getGenPosY() : map.groundCentre};
    }
    setHero(*unit, record, *position, autoPlay, enemySide);
    return unit;
}

Player* PlayerManager::addHero(int id, int level, Position position, bool autoPlay) {
    // The record is filled before a place is taken, so an unknown id costs none.
    PlayerInfo record;
    return fillHeroRecord(record, id, level) ? addHero(record, position, autoPlay) : nullptr;
}

void PlayerManager::setHero(Player& unit, const PlayerInfo& record, Vec2 position, bool autoPlay,
                            bool enemySide) {
    initUnit(unit, record, position);
    setSide(unit, enemySide, Drawn::FacingRight);
    unit.removing = unit.knockable = unit.captionOff = false;
    unit.autoAdvance = autoPlay;
    unit.setMotion(MOTION_GEN);
    setHeroAttacks(unit);
    setCombo(unit);
    // This holds for updatePlayer as well: a hero renewed without automatic play takes over as
    // mainHero.
    if (!autoPlay) {
        mainHero = &unit;
        unit.initHPGauge();
    }
    setHeroSkills(unit, record);
    calHeroPassiveStat(unit);
}

// ---- Army units ----

Player* PlayerManager::addArmy(const PlayerInfo& record, Position position, bool enemySide) {
    Player* const unit = takePlace(makeArmyUnit(record));
    if (!unit) return nullptr;

    // Buses are recognised by the class that makeArmyUnit chose. The list steers ambushes towards
    // them, and checkTarget takes them out again.
    if (dynamic_cast<PlayerSchoolBus*>(unit)) escortList.push_back(unit);
    if (!position) position = Vec2{enemySide ? Battle::map().mapWidth : 0, getGenPosY()};
    setArmy(*unit, record, *position, enemySide);
    // Units set out before the battle runs enter without the effect, as do opponents and those
    // that aren't heroes.
    if (Battle::manager().state == BATTLE_RUNNING && !enemySide && unit->isHero()) record.playEffect();
    return unit;
}

Player* PlayerManager::addArmy(int id, int level, Position position, bool enemySide, int grade) {
    PlayerInfo record;
    if (!nameRecord(record, id, KIND_UNIT, level)) return nullptr;

    // A grade of 0 or less keeps the record's own. It goes in ahead of the two calls below, so
    // that skills and base stats are worked out with it.
    if (grade > 0) record.set(PLAYER_EVOLUTION, grade);
    record.initSkill();
    record.calBaseStat(1);
    return addArmy(record, position, enemySide);
}

void PlayerManager::setArmy(Player& unit, const PlayerInfo& record, Vec2 position, bool enemySide) {
    const int type = record.get(PLAYER_SUBTYPE);
    const bool zombie = isTamedZombie(type);

    initUnit(unit, record, position);
    // Tamed zombies use art that faces left, as addEnemy's do, so the side must be set with that
    // in mind or they would walk backwards.
    setSide(unit, enemySide, zombie ? Drawn::FacingLeft : Drawn::FacingRight);
    unit.removing = false;
    unit.knockable = unit.autoAdvance = true;
    unit.captionOff = enemySide;
    // Must follow initUnit, which sets the unit up from the record. The record itself keeps its
    // kind.
    if (zombie) unit.set(PLAYER_KIND, KIND_ZOMBIE);
    unit.setMotion(MOTION_WALK);

    unit.setDelay(UNIT_TIMER_ATTACK1, record.get(PLAYER_COOLDOWN) / 1000.0f, true);
    // Clears the remaining timers before the attacks are bound. The other way round, it would wipe
    // the cooldowns that the next line starts.
    for (int timer = UNIT_TIMER_ATTACK2; timer < UNIT_TIMERS; ++timer) unit.setDelay(timer, 0, false);
    type == UNIT_TYPE_HERO ? setHeroLikeAttacks(unit, record) : setTroopAttacks(unit, record, zombie);
    calHeroPassiveStat(unit);
}

// ---- Either, between the floors of an infinity battle ----

Player* PlayerManager::updatePlayer(const PlayerInfo& record, Vec2 position, bool autoPlay) {
    const int id = record.get(PLAYER_ID);
    // Takes the first place that holds this id. The object stays the same, so pointers to it
    // remain valid, and so does its class; position, side, attacks and skills are set again. No
    // unit is spawned when none matches.
    const auto unit =
        std::ranges::find_if(units, [id](const auto& other) { return other && other->id() == id; });
    if (unit == units.end()) return nullptr;

    if (record.get(PLAYER_KIND) == KIND_HERO) {
        setHero(**unit, record, position, autoPlay, false);
    } else {
        setArmy(**unit, record, position, false);
    }
    return unit->get();
}
