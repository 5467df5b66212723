/*
 * Sets up the field for a battle's type and mode. setModeData must come first: it reads the mode's
 * table into the stage and decides enemyBaseOn, which setBarricade consults when it places bases,
 * towers, gates and the chased unit. initNormarlBattleEnemy then adds the enemies that wait on the
 * field and sometimes a wall, whose place depends on the units already standing. Creating a unit
 * may give null, and the battle then goes on without that unit.
 */
#include <algorithm>
#include <limits>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Battle/Units/Kinds/PlayerPhoneBooth.h"
#include "Classes/Game/Battle/Units/Kinds/PlayerSubZombieGate.h"
#include "Classes/Game/Dialogue/DialogueManager.h"
#include "engine/KSMath.h"
#include "engine/KSRandomUtility.h"

namespace {

using Battle::scaled;

const char* modeTableName(int mode) {
    switch (mode) {
        case STAGE_MODE_RESCUE: return "rescue_mission";
        case STAGE_MODE_GUARD: return "guard_mission";
        case STAGE_MODE_ESCAPE: return "escape_mission";
        case STAGE_MODE_CHASE: return "chase_mission";
        // Null means that the mode has no table of its own, and setModeData stops there.
        default: return nullptr;
    }
}

// Needs just a record in the account, not the owned flag. Callers for whom ownership matters ask
// ownsUnit first.
Player* addOwnUnit(int id) {
    const PlayerInfo* const unit = account().findUnit(id);
    if (!unit) return nullptr;
    return Battle::units().addBarricade(id, unit->get(PLAYER_LEVEL), false);
}

bool ownsUnit(int id) {
    const PlayerInfo* const unit = account().findUnit(id);
    return unit && unit->get(PLAYER_OWNED);
}

// The places of a base's three towers, from its end of the map and from the ground's centre.
using TowerPlaces = std::array<Vec2, 3>;
constexpr TowerPlaces ownTowers = {{{700, 60}, {600, -60}, {1200, 0}}};
// The first two places are swapped against the own ones: slot 0 stands at 600, -60 here and at
// 700, 60 there.
constexpr TowerPlaces opponentsTowers = {{{600, -60}, {700, 60}, {1200, 0}}};

void addTower(int id, int level, bool enemySide, Vec2 place, bool atFarEnd) {
    Player* const tower = Battle::units().addBarricade(id, level, enemySide);
    if (!tower) return;

    const MapManager& map = Battle::map();
    // Places are measured from the base's end. At the far end the scaled distance is taken off the
    // map's width, so 1200 is always the tower furthest from its base.
    const float x = scaled(place.x);
    tower->pos = {atFarEnd ? map.mapWidth - x : x, map.groundCentre + scaled(place.y)};
}

void showGauge(Player& unit) {
    unit.initHPGauge();
    unit.hpBarShown = true;
}

// On the ground, where it waits.
Player* addStandingEnemy(int id, float x) {
    Player* const unit = Battle::units().addStageEnemy(id, Vec2{x, Battle::map().groundCentre});
    if (unit) unit->setMotion(MOTION_IDLE);
    return unit;
}

}  // namespace

// ---- What the stage's mode asks for ----

void GameManager::setModeData() {
    const bool bossHoldsTheField =
        stage.isType({BATTLE_BOSS_DUNGEON, BATTLE_GUILD_DUNGEON, BATTLE_GUILD_BOSS});
    // This is the default for modes without a say in it; a guard stage overwrites it below from
    // its own row.
    enemyBaseOn = !bossHoldsTheField && !stage.isMode(STAGE_MODE_ESCAPE);
    // Just the guard table can set this, so it is cleared first, or a value from an earlier battle
    // would stay.
    guardLoss = false;
    // Adds back the 1 that loadStageData took off, because here the parameter is a unit's id and
    // not a row. It stands before the return below, as target mode has no table.
    if (stage.isMode(STAGE_MODE_TARGET)) playerManager->preload(stage.modeParameter + 1);

    const char* const name = modeTableName(stage.mode);
    if (stage.type != BATTLE_STAGE || !name) return;
    const KSExcel table(name);
    const int row = stage.modeParameter;
    // An empty parameter arrives as -1. The mode then keeps the defaults set above.
    if (row < 0 || row >= table.rowCount()) return;

    switch (stage.mode) {
        case STAGE_MODE_RESCUE: return addRescueBooths(table);
        case STAGE_MODE_ESCAPE: return stage.loadEscape(table, row);
        case STAGE_MODE_CHASE: return stage.loadChase(table, row);
        case STAGE_MODE_GUARD:
            enemyBaseOn = table.getInt(row, 1) != 0;
            guardLoss = table.getInt(row, 2) != 0;
            // The guards must be loaded before preloadGuards, which goes through the stage's list
            // and not the table.
            stage.loadGuards(table, row);
            return preloadGuards();
    }
}

void GameManager::preloadGuards() {
    for (const StageInfo::Guard& guard : stage.guards) {
        if (guard.active && guard.unitId > 0) playerManager->preload(guard.unitId);
    }
}

void GameManager::addRescueBooths(const KSExcel& table) {
    const auto cell = [&](int column) { return table.getInt(stage.modeParameter, column); };

    // Six booths of three columns each, look, place and wait: 1 to 3, 4 to 6 and so on up to 16 to
    // 18.
    for (int column = 1; column <= 16; column += 3) {
        const int x = static_cast<int>(scaled(cell(column + 1)));
        // A place of zero marks an unused booth, so gaps between the filled ones are allowed.
        if (x <= 0) continue;

        const int look = cell(column);
        // Handed over through the manager because addBarricade has no parameter for it, so it must
        // be set before the booth is made. An unknown look becomes 0.
        playerManager->boxType = look >= 0 && look <= 2 ? look : 0;
        auto* const booth = dynamic_cast<PlayerPhoneBooth*>(
            playerManager->addBarricade(OBJECT_RESCUE_BOOTH, stage.get(STAGE_INFO_ENEMY_LEVEL), false));
        if (!booth) continue;
        booth->pos.x = x;
        booth->waitTotal = booth->waitTime = cell(column + 2) / 1000.0f;
        // Counted after the checks, so a booth that could not be made is not among those to
        // rescue.
        ++stage.rescueTotal;
    }
}

// ---- What stands on the field ----

void GameManager::setBarricade() {
    if (!stage.isType({BATTLE_STAGE, BATTLE_BOSS_DUNGEON, BATTLE_CAMP, BATTLE_GUILD_DUNGEON})) return;

    addOwnBase();
    if (stage.type == BATTLE_CAMP) return addCampBase();
    if (stage.isMode(STAGE_MODE_ESCAPE)) addEscapeGates();
    // Must come before the enemy base, since addEnemyBase looks at chaseTarget to decide what the
    // base is worth.
    if (stage.isMode(STAGE_MODE_CHASE)) addChasedUnit();
    if (enemyBaseOn) addEnemyBase();
}

void GameManager::addOwnBase() {
    for (const int id : {OBJECT_BASE_WALL1, OBJECT_BASE_WALL2}) {
        if (ownsUnit(id)) addOwnUnit(id);
    }

    // In an escape the player's towers stand at the right end of the map, mirrored from their
    // usual places.
    const bool atFarEnd = stage.isMode(STAGE_MODE_ESCAPE);
    const auto& towers = account().stageDeck.towers;
    // The slot also indexes ownTowers, so a deck with more than three tower slots would need more
    // places there.
    for (size_t slot = 0; slot < towers.size(); ++slot) {
        const PlayerInfo* const tower = towers[slot];
        if (tower) {
            addTower(tower->get(PLAYER_ID), tower->get(PLAYER_LEVEL), false, ownTowers[slot], atFarEnd);
        }
    }

    if (stage.type == BATTLE_STAGE && ownsUnit(OBJECT_ARTILLERY)) {
        playerManager->cannon = addOwnUnit(OBJECT_ARTILLERY);
        // findUnit can be dereferenced here because ownsUnit has just found the record.
        InGameUI::Instance()->setSpecialButton(*account().findUnit(OBJECT_ARTILLERY));
    }
    addOwnUnit(OBJECT_OWN_BASE);
}

void GameManager::addCampBase() {
    for (const auto& part : account().campBattle.opponentUnits) {
        const int id = part->get(PLAYER_ID);
        const int level = part->get(PLAYER_LEVEL);
        const bool isWall = id == OBJECT_BASE_WALL1 || id == OBJECT_BASE_WALL2;
        // The base is taken at whatever level it has, a wall only above level 0. Towers come
        // separately, from the opponent's data below.
        if (id == OBJECT_OWN_BASE || (isWall && level > 0)) playerManager->addBarricade(id, level, true);
    }
    if (playerManager->enemyBase) showGauge(*playerManager->enemyBase);

    const ClientUserInfoEx* const opponent = account().campBattle.opponent.get();
    // Without an opponent's data the base and walls still stand, but without towers.
    if (!opponent) return;
    for (size_t slot = 0; slot < opponent->towers.size(); ++slot) {
        const ClientUserInfoEx::Object* const tower = opponent->towers[slot];
        if (tower) addTower(tower->code, tower->level, true, opponentsTowers[slot], true);
    }
}

void GameManager::addEscapeGates() {
    const auto share = [](int value, float ratio) {
        return static_cast<int>(KSMath::round(value * ratio, 0));
    };
    const StageInfo::Escape& escape = stage.escape;

    // The index is kept as the gate's checkpoint number, so a skipped entry leaves a gap and the
    // later gates keep their numbers.
    for (size_t i = 0; i < escape.checkpoints.size(); ++i) {
        const StageInfo::Escape::Checkpoint& checkpoint = escape.checkpoints[i];
        if (checkpoint.x <= 0) continue;
        auto* const gate =
            dynamic_cast<PlayerSubZombieGate*>(addStandingEnemy(OBJECT_ZOMBIE_GATE, checkpoint.x));
        if (!gate) continue;
        gate->checkpoint = static_cast<int>(i);
        // One ratio serves both HP and defence: 0.5 with a base of 2000 and 300 gives 1000 and
        // 150. HP follows the new maximum, and the gauge is made last so that it starts from these
        // values.
        gate->set(PLAYER_MAXHP, share(escape.baseHp, checkpoint.hpRatio));
        gate->set(PLAYER_HP, gate->get(PLAYER_MAXHP));
        gate->set(PLAYER_DEF, share(escape.baseDefence, checkpoint.hpRatio));
        gate->initHPGauge();
    }

    // The train starts 100 outside the map's left edge, other escorts right at the edge.
    const float x = escape.escortId == ZOMBIE_TRAIN ? scaled(-100) : 0;
    Player* const escort = playerManager->addStageEnemy(escape.escortId, Vec2{x, map->groundCentre});
    if (escort) {
        escort->facingFlipped = true;
        escort->removing = true;
    }
    playerManager->boss = escort;
    map->defaultZoom = 0.8f;
    map->setZoom(0, map->defaultZoom, 1, MapManager::noReturn);
    // Puts the hero ahead of the escort, which starts at or behind the left edge.
    if (mainHero()) mainHero()->pos.x = scaled(500);
}

void GameManager::addChasedUnit() {
    Player* const unit =
        playerManager->addStageEnemy(stage.chase.unitId, Vec2{stage.chase.startX, map->groundCentre});
    // Stored before the test, so a failed creation leaves null and addEnemyBase then treats the
    // base as an ordinary one.
    playerManager->chaseTarget = unit;
    if (!unit) return;

    unit->facingFlipped = true;
    showGauge(*unit);
}

void GameManager::addEnemyBase() {
    Player* const base =
        playerManager->addBarricade(OBJECT_ZOMBIE_BASE, stage.get(STAGE_INFO_ENEMY_LEVEL), false);
    if (base && playerManager->chaseTarget) {
        // Only a part of the scene: to destroy it decides nothing.
        base->removing = true;
        base->hpBarShown = false;
        // procEnemyBase returns early on null, so this base neither wins the battle nor sends
        // waves, though it stays on the field.
        playerManager->enemyBase = nullptr;
    }
    for (const int gate : stage.gates) {
        // Gates are added even when the base itself could not be made. Zero marks an unused place.
        if (gate != 0) addStandingEnemy(OBJECT_ZOMBIE_GATE, scaled(gate));
    }
}

// ---- Enemies that wait on the field ----

void GameManager::initNormarlBattleEnemy() {
    for (const StageInfo::PlacedGroup& group : stage.placedGroups) {
        if (group.x > 0) addPlacedGroup(group);
    }
    playerManager->calDrawOrder();

    constexpr int wallsFromChapter = 1;
    const bool mayHaveWall = stage.isMode(STAGE_MODE_PLAIN) &&
                             account().get(ACCOUNT_CHAPTER) >= wallsFromChapter &&
                             !DialogueManager::Instance()->isTutorialRunning();
    // The draw passes for 51 to 99, so 49 times in 100, and is made only where a wall is allowed.
    if (mayHaveWall && randomBelow(100) > 50) addZombieWall();
}

// In one row, which starts again a little further on when it has reached the map's end.
void GameManager::addPlacedGroup(const StageInfo::PlacedGroup& group) {
    // Runs on through all entries, so they share one row. From 1000 with a spacing of 50, two of
    // one kind and one of another stand at 1000, 1050 and 1100.
    int place = 0;
    for (const EnemyGroup::Entry& entry : group.group.entries) {
        int start = group.x;
        // The place advances even when a unit could not be made, which leaves a gap instead of
        // moving the others up.
        for (int i = 0; i < std::min(entry.count, PlayerManager::maxUnits); ++i, ++place) {
            float x = scaled(start + static_cast<float>(place) * group.spacing);
            // The unit that would pass the end stands on the edge itself. The step after it makes
            // place 1, so the next in that example comes at 1000 + 50 + 50 = 1100.
            if (x > map->mapWidth) {
                x = map->mapWidth;
                place = 0;
                start = group.x + 50;
            }
            Player* const enemy = playerManager->addStageEnemy(entry.id);
            if (!enemy) continue;
            enemy->pos.x = x;
            enemy->setMotion(MOTION_IDLE);
        }
    }
}

void GameManager::addZombieWall() {
    constexpr std::array strongpoints = {10034, 10052, 10053, 10087, 10105, 15002, 15003};
    // Repeated ids are meant: the wall gets five defenders of three kinds.
    constexpr std::array defenders = {10001, 10001, 10002, 10004, 10004};

    // The middle of the map serves when no strongpoint is found.
    float x = map->mapWidth / 2;
    float nearest = std::numeric_limits<float>::max();
    // Not the list of enemies: it lacks the gates, which are invisible.
    for (const auto& unit : playerManager->units) {
        if (!unit || !unit->enemySide) continue;
        // Keeps the strongpoint with the smallest x, the one that heroes coming from the left meet
        // first. The wall goes 500 in front of it.
        if (unit->pos.x >= nearest || !std::ranges::count(strongpoints, unit->get(PLAYER_ID))) continue;
        nearest = unit->pos.x;
        x = nearest - scaled(500);
    }

    Player* const wall =
        playerManager->addBarricade(OBJECT_ZOMBIE_WALL, stage.get(STAGE_INFO_ENEMY_LEVEL), false);
    if (!wall) return;
    wall->pos = {x, map->groundCentre - scaled(150)};
    for (const int id : defenders) {
        // They all start at the same x, 50 behind the wall.
        if (Player* const enemy = playerManager->addStageEnemy(id)) enemy->pos.x = x + scaled(50);
    }
}
