/*
 * Puts single units into the battle: humans, vehicles, mines, items and whatever a guard stage
 * asks for. Each builder returns null when it could add nothing, so callers test the result before
 * they touch it. Where a builder fills a PlayerInfo itself, it does so before it takes a place,
 * and a refused record leaves nothing behind. Side and stats come next; passive skills go last
 * because they depend on both. addGuardModePlayer sits on top, picks a builder by kind and moves
 * most of the results to the wanted x.
 */
#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Battle/Units/Kinds/PlayerHuman.h"
#include "Classes/Game/Battle/Units/Kinds/PlayerItem.h"
#include "Classes/Game/Battle/Units/Kinds/PlayerMine.h"
#include "Classes/Game/Battle/Units/PlayerHero.h"
#include "Classes/Game/Battle/Units/PlayerManager.h"
#include "Classes/Game/Battle/Units/UnitSetup.h"
#include "Classes/Game/Data/DesignTables.h"
#include "engine/KSRandomUtility.h"
#include "platform/services/Log.h"

using namespace UnitSetup;

namespace {

// Passes null through, so that a builder's result can be wrapped without a test. Only x changes;
// the height stays as the builder chose it.
Player* movedTo(float x, Player* unit) {
    if (unit) unit->pos.x = x;
    return unit;
}

}  // namespace

Player* PlayerManager::addHuman(int id, int level, Vec2 position) {
    PlayerInfo record;
    // Anything that the tables do not call a zombie is recorded as a plain unit.
    const int kind = DesignTables::getDataKind(id) == KIND_ZOMBIE ? KIND_ZOMBIE : KIND_UNIT;
    Player* const human = nameRecord(record, id, kind, level) ? takePlace<PlayerHuman>() : nullptr;
    if (!human) return nullptr;

    record.calBaseStat(1);
    initUnit(*human, record, position);
    // Even one recorded as a zombie fights for the player. This must come before
    // calHeroPassiveStat, which compares sides to pick the buffs.
    human->enemySide = human->removing = false;
    human->knockDirection = human->shotDirection = true;
    human->set(PLAYER_COSTUME, randomBelow(2));
    calHeroPassiveStat(*human);
    return human;
}

// It drives in from the screen's left edge, up to the leading hero.
Player* PlayerManager::addVehicle(int id, int level) {
    // The skills' rows lie three apart: skill 2 takes 12 + 2 * 3 = 18.
    constexpr std::pair<int, int> strikeRows[] = {
        {SLOT_ATTACK_1, HeroRow::ATTACK_1},
        {SLOT_ATTACK_2, HeroRow::ATTACK_2},
        {SLOT_SKILL, 12},
        {SLOT_SKILL + 1, 15},
        {SLOT_SKILL + 2, 18},
    };

    PlayerInfo record;
    // The main hero is needed both for the starting place and for the goal of the drive.
    if (!mainHero || !nameRecord(record, id, KIND_VEHICLE, level)) return nullptr;
    PlayerHero* const car = takePlace<PlayerHero>();
    if (!car) return nullptr;

    record.calBaseStat(1);
    initUnit(*car, record, mainHero->pos);
    setSide(*car, false, Drawn::FacingRight);
    car->setMotion(MOTION_VEHICLE_ARRIVES);
    car->driveInX = mainHero->pos.x;
    // driveInX already holds the goal, so only the start moves back. With the hero at 1000 on the
    // map and 300 on the screen, the car starts at 700 and drives to 1000.
    car->pos.x -= mainHero->screenPos.x;
    car->knockable = false;
    car->invisible = true;
    for (const auto& [slot, row] : strikeRows) car->setAttackInfo(slot, row);
    for (int skill = 0; skill < PlayerInfo::activeSkills; ++skill) {
        car->setSkillTimer(skill, &copyListedSkill(*car, record, skill), true);
    }
    if (!vehicle) vehicle = car;  // the hero may be boarding another
    calHeroPassiveStat(*car);
    return car;
}

// There is no record here. The attack value comes ready from the caller and is written after init,
// so that it stands whatever init has set. Unlike humans and vehicles, a mine is not run through
// calHeroPassiveStat.
Player* PlayerManager::addMine(int attack, const SkillInfo* skill, KSAnimationInfo* set, int row,
                               Vec2 position) {
    PlayerMine* const mine = takePlace<PlayerMine>();
    if (!mine) return nullptr;

    mine->init(skill, set, row, position);
    mine->set(PLAYER_ATT, attack);
    mine->setMotion(MOTION_IDLE);
    mine->removing = mine->knockable = false;
    return mine;
}

Player* PlayerManager::addItem(int itemId, Vec2 position, int value) {
    PlayerItem* const item = takePlace<PlayerItem>();
    if (!item) return nullptr;

    item->init(itemId);
    item->value = value;
    item->pos = position;
    return item;
}

// ---- What a guard stage asks for ----

Player* PlayerManager::addGuardModePlayer(int kind, int id, float x) {
    const int level = Battle::stage().get(STAGE_INFO_ENEMY_LEVEL);
    Player* unit = nullptr;
    // A kind without a case leaves unit null, and the caller gets null back.
    switch (kind) {
        // A bus takes no x, as addGuardedBus has a fixed place for it.
        case KIND_UNIT: unit = isBus(id) ? addGuardedBus(id, level) : addGuardUnit(id, level, x); break;
        case KIND_BASE_UNIT: unit = movedTo(x, addBarricade(id, level, false)); break;
        case KIND_HERO: unit = movedTo(x, addGuardHero(id, level)); break;
        case KIND_VEHICLE: unit = movedTo(x, addVehicle(id, level)); break;
    }
    if (unit) unit->guardMode = true;
    return unit;
}

// It starts at the enemy's end.
Player* PlayerManager::addGuardedBus(int id, int level) {
    Player* const bus = addArmy(id, level, {}, false, 0);
    if (!bus) return nullptr;

    MapManager& map = Battle::map();
    bus->pos = {map.mapWidth - Battle::scaled(200), map.groundCentre - 2 * laneWidth()};
    // It is on the player's side but starts at the far end, so it has to look back.
    bus->facingFlipped = bus->knockDirection = bus->shotDirection = true;
    guardedUnit = bus;
    map.setTarget(bus, false);
    return bus;
}

Player* PlayerManager::addGuardUnit(int id, int level, float x) {
    constexpr int typeColumn = 4;
    constexpr int grade = 2;

    // Civilians are sorted out first, since the type limit below does not apply to them.
    if (isCivilian(id)) {
        Player* const civilian = addHuman(id, level, {x, getGenPosY()});
        if (civilian) civilian->knockDirection = false;
        return civilian;
    }
    if (DesignTables::getData(id, typeColumn) > UNIT_TYPE_SOLDIER) {
        // A type above soldier is logged and left out; the battle goes on without it.
        platform::logAssertion("Classes/Game/PlayerManager", "addGuardModePlayer", __LINE__);
        return nullptr;
    }
    return movedTo(x, addArmy(id, level, {}, false, grade));
}

// He is as strong as the player's own hero.
Player* PlayerManager::addGuardHero(int id, int level) {
    PlayerInfo record;
    if (!fillHeroRecord(record, id, level)) return nullptr;
    record.playEffect();
    Player* const hero = addHero(record, {}, true);
    // While the main hero rides, ridingHero is the one to measure by. With neither at hand, the
    // new hero keeps the stats of his own record.
    const Player* const model = ridingHero ? ridingHero : mainHero;
    if (!hero || !model) return hero;

    // The copy brings the model's id along, so the own id is put back right after it. The factors
    // and the gauge follow, because they have to match the copied stats.
    for (int slot = 0; slot < PLAYER_STATS; ++slot) hero->set(slot, model->get(slot));
    hero->set(PLAYER_ID, id);
    hero->setStatFactors();
    hero->initHPGauge();
    return hero;
}
