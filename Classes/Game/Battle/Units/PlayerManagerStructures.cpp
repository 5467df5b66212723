/*
 * Builds the fixed objects of a battle, such as bases, walls, towers, turrets and trap zones, from
 * one table that gives each id its class, first motion and place. addBarricade finds the row,
 * fills a record and takes a place, then settles side and directions, equipment and motion.
 * placeOf and setDirections both ask isEscapeGoal, so that a base moved to the far end is turned
 * round as well. enlistStructure finally enters the unit in the manager's base pointers and wall
 * lists, which must wait until the unit's side is known.
 */
#include <algorithm>

#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Battle/Units/Kinds/PlayerCannon.h"
#include "Classes/Game/Battle/Units/Kinds/PlayerElectricZone.h"
#include "Classes/Game/Battle/Units/Kinds/PlayerGasZone.h"
#include "Classes/Game/Battle/Units/Kinds/PlayerGate.h"
#include "Classes/Game/Battle/Units/Kinds/PlayerPhoneBooth.h"
#include "Classes/Game/Battle/Units/Kinds/PlayerTurret.h"
#include "Classes/Game/Battle/Units/Kinds/PlayerWall.h"
#include "Classes/Game/Battle/Units/Kinds/PlayerZombieWall.h"
#include "Classes/Game/Battle/Units/PlayerManager.h"
#include "Classes/Game/Battle/Units/UnitSetup.h"
#include "Classes/Game/Data/DesignTables.h"
#include "engine/KSRandomUtility.h"

using namespace UnitSetup;
using Battle::scaled;

namespace {

// Gives all classes a function of one signature, so that the table can be constexpr and an object
// is built only when its row is used.
template <class Kind>
std::unique_ptr<Player> make() {
    return std::make_unique<Kind>();
}
// For structures without a class of their own: takePlace is handed null in place of a ready
// object.
std::unique_ptr<Player> plain() { return nullptr; }

struct Structure {
    int id;
    // Whoever calls it owns the result; addBarricade hands it straight on to takePlace.
    std::unique_ptr<Player> (*make)();
    eMotion motion;
    // From its side's end of the map and from the ground's centre, in virtual pixels. Those
    // without a place of their own are moved by who adds them.
    Vec2 place = {};
};

// Searched by id, so the order of rows does not matter, but an id may stand here only once, as the
// first match wins.
constexpr Structure structures[] = {
    {OBJECT_RESCUE_BOOTH, make<PlayerPhoneBooth>, MOTION_IDLE},
    {OBJECT_WARIGARI_BOOTH, make<PlayerPhoneBooth>, MOTION_IDLE},
    {OBJECT_HERO_WALL, make<PlayerWall>, MOTION_GEN},
    {OBJECT_OWN_BASE, make<PlayerGate>, MOTION_GEN, {20, -120}},
    {OBJECT_BASE_WALL1, plain, MOTION_WALK, {950, 60}},
    {OBJECT_BASE_WALL2, plain, MOTION_WALK, {850, -60}},
    {OBJECT_BASE_TOWER1, plain, MOTION_WALK},
    {OBJECT_BASE_TOWER2, plain, MOTION_WALK},
    {OBJECT_ARTILLERY, make<PlayerCannon>, MOTION_WALK, {150, 160}},
    {OBJECT_TURRET, make<PlayerTurret>, MOTION_IDLE},
    {OBJECT_ELECTRIC_ZONE, make<PlayerElectricZone>, MOTION_IDLE},
    {OBJECT_GAS_ZONE, make<PlayerGasZone>, MOTION_IDLE},
    {OBJECT_ZOMBIE_WALL, make<PlayerZombieWall>, MOTION_IDLE},
    {OBJECT_ZOMBIE_BASE, make<PlayerGate>, MOTION_WALK, {0, -100}},
};

bool isBooth(int id) { return id == OBJECT_RESCUE_BOOTH || id == OBJECT_WARIGARI_BOOTH; }
bool isTower(int id) { return id == OBJECT_BASE_TOWER1 || id == OBJECT_BASE_TOWER2; }
// A test on a range of ids: a new id between these two would count as part of the base, with all
// that follows for its place and directions.
bool isBasePart(int id) { return id >= OBJECT_OWN_BASE && id <= OBJECT_ARTILLERY; }

// The player escapes toward his base, which then stands at the far end and looks back.
bool isEscapeGoal(int id, bool enemySide) {
    return !enemySide && isBasePart(id) && Battle::stage().isMode(STAGE_MODE_ESCAPE);
}

Vec2 placeOf(const Structure& structure, bool enemySide) {
    // The table gives towers no place, which would put an escape goal's towers on the very edge of
    // the map.
    constexpr float escapeTowerX = 700;

    const MapManager& map = Battle::map();
    const int id = structure.id;
    // Always the middle of the map, whatever the side; the height is 0, 20 or 40 virtual pixels
    // from laneTop.
    if (isBooth(id)) return {map.mapWidth / 2, map.laneTop + scaled(20) * randomBelow(3)};

    const bool escapeGoal = isEscapeGoal(id, enemySide);
    // The zombie base stands at the far end even when it is added with enemySide false.
    const bool atFarEnd =
        escapeGoal || id == OBJECT_ZOMBIE_BASE || (enemySide && (isBasePart(id) || id == OBJECT_TURRET));
    // Distances run inward from the structure's own end: the first wall, with 950, stands at
    // scaled(950) for the player and at mapWidth - scaled(950) for the enemy.
    const float x = scaled(escapeGoal && isTower(id) ? escapeTowerX : structure.place.x);
    return {atFarEnd ? map.mapWidth - x : x, map.groundCentre + scaled(structure.place.y)};
}

// setSide gives the usual directions and the lines after it overwrite single ones, so it has to
// come first.
void setDirections(Player& unit, bool enemySide) {
    const int id = unit.id();
    if (id == OBJECT_ZOMBIE_BASE) return setSide(unit, true, Drawn::FacingLeft);

    // Booths and the hero's wall stay on the player's side even if the enemy's side is asked for.
    // The wall then only looks the enemy's way.
    setSide(unit, enemySide && !isBooth(id) && id != OBJECT_HERO_WALL, Drawn::FacingRight);
    if (isEscapeGoal(id, enemySide)) unit.facingFlipped = true;
    if (id == OBJECT_HERO_WALL) unit.facingFlipped = enemySide;
    if (id == OBJECT_GAS_ZONE) unit.facingFlipped = !enemySide;
    if (id == OBJECT_TURRET) unit.shotDirection = true;  // it turns round for its paint
    if ((id >= OBJECT_TURRET && id <= OBJECT_GAS_ZONE) || id == OBJECT_ZOMBIE_WALL)
        unit.knockDirection = !enemySide;
}

void equip(Player& unit, const PlayerInfo& record) {
    const auto startCooldown = [&] {
        // The stat is in milliseconds and the timer in seconds: 1500 becomes 1.5. The float
        // divisor keeps the fraction.
        unit.setDelay(UNIT_TIMER_ATTACK1, record.get(PLAYER_COOLDOWN) / 1000.0f, true);
    };
    // Ids without a case, such as the walls and the player's base, need nothing more.
    switch (unit.id()) {
        case OBJECT_BASE_TOWER1:
        case OBJECT_BASE_TOWER2:
            unit.unitScale = 0.8f;
            bindAttack1(unit, UnitRow::ATTACK_1);
            return startCooldown();
        case OBJECT_TURRET: unit.setAttackInfo(SLOT_ATTACK_1, UnitRow::ATTACK_1); return startCooldown();
        case OBJECT_ELECTRIC_ZONE:
        case OBJECT_GAS_ZONE:
            unit.invisible = true;
            unit.setAttackInfo(SLOT_ATTACK_1, TrapZone::strikeRow);
            for (const int skill : {0, 1}) copySkill(unit, record, skill);
            return startCooldown();
        case OBJECT_ZOMBIE_WALL: unit.invisible = true; break;
        case OBJECT_ZOMBIE_BASE:
            // Enlarges the scale that it already has by a tenth, whereas the towers get 0.8
            // whatever they had before.
            unit.unitScale *= 1.1f;
            unit.captionOff = true;
            break;
    }
}

}  // namespace

Player* PlayerManager::addBarricade(int id, int level, bool enemySide) {
    // Camp battles have no artillery.
    if (id == OBJECT_ARTILLERY && Battle::stage().type == BATTLE_CAMP) return nullptr;
    const auto structure = std::ranges::find(structures, id, &Structure::id);
    PlayerInfo record;
    // An id outside the table or a refused record ends here, before an object is made or a place
    // taken.
    if (structure == std::end(structures) || !nameRecord(record, id, DesignTables::getDataKind(id), level))
        return nullptr;
    Player* const unit = takePlace(structure->make());
    if (!unit) return nullptr;

    record.calBaseStat(1);
    KSAnimationInfo* const set = structureAni(record);
    unit->init(record, set, placeOf(*structure, enemySide));
    setDirections(*unit, enemySide);
    unit->knockable = unit->removing = false;
    equip(*unit, record);
    unit->setMotion(structure->motion);
    // Needs the side that setDirections gave the unit, for that decides which base pointer is set.
    enlistStructure(*unit, enemySide);
    calHeroPassiveStat(*unit);
    return unit;
}

// A rescue booth's look follows boxType: 1 gives the second set. A value outside the list gives
// null and does not read past the array. The warigari booth takes the default way, by its record's
// resource name.
KSAnimationInfo* PlayerManager::structureAni(const PlayerInfo& record) {
    constexpr std::array boothSets = {"phone_box", "BOX_2", "box_3"};

    switch (record.get(PLAYER_ID)) {
        case OBJECT_HERO_WALL: return Battle::findOrLoad("hero10_fx");
        case OBJECT_RESCUE_BOOTH:
            return boxType >= 0 && boxType < std::ssize(boothSets) ? getPlayerAni(boothSets[boxType])
                                                                   : nullptr;
        default: return getPlayerAni(record.resourceName);
    }
}

// As a base, and among what blocks the way.
void PlayerManager::enlistStructure(Player& unit, bool enemySide) {
    const int id = unit.id();
    if (id == OBJECT_OWN_BASE || id == OBJECT_ZOMBIE_BASE) {
        (unit.enemySide ? enemyBase : myBase) = &unit;
        // Only the player's own base shows its bar.
        unit.hpBarShown = !unit.enemySide;
        unit.initHPGauge();
    }

    // These block the way on either side. Booths, artillery, trap zones and the hero's wall get
    // into neither list.
    const bool alwaysBlocks =
        id == OBJECT_OWN_BASE || id == OBJECT_BASE_WALL1 || id == OBJECT_BASE_WALL2 || id == OBJECT_TURRET;
    if (id == OBJECT_ZOMBIE_WALL) {
        // The zombie wall stands in the way of both sides, so it is in both lists.
        enemyWalls.push_back(&unit);
        myWalls.push_back(&unit);
    } else if (enemySide) {
        if (alwaysBlocks || isTower(id) || id == OBJECT_ZOMBIE_BASE) enemyWalls.push_back(&unit);
    } else if (alwaysBlocks || (isTower(id) && isEscapeGoal(id, false))) {
        // The player's towers get here only as part of an escape goal; otherwise they do not count
        // as walls.
        myWalls.push_back(&unit);
    }
}
