/*
 * Rebuilds the unit lists once a frame and takes removed units off the field. Reaping clears
 * pointers to a unit first, then handles what its loss means for the battle, and gives up the
 * object last. The survivors are then sorted into the lists, along with any successors spawned
 * meanwhile.
 */
#include <algorithm>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Battle/Units/PlayerManager.h"

namespace {

// Behind all that don't come after it, so that equals stay in the order of their places.
template <class Key>
void insertSorted(std::vector<Player*>& list, Player* unit, Key key) {
    // Works just on a list sorted by this same key, which holds because calDrawOrder empties the
    // lists and fills them through here.
    list.insert(std::ranges::upper_bound(list, key(unit), {}, key), unit);
}

bool isOnAPanel(const Player& unit) {
    return std::ranges::any_of(Battle::hud().heroPanel,
                               [&](const auto& panel) { return panel.hero == &unit; });
}

}  // namespace

// The removed go first: a successor belongs in this frame's lists, whichever place it takes.
void PlayerManager::calDrawOrder() {
    for (auto* list : {&drawList, &enemyList, &heroList, &otherList}) list->clear();

    for (std::unique_ptr<Player>& place : units) {
        // The ridden vehicle stands in for ridingHero, so he is neither reaped nor listed, even
        // while marked as removed.
        if (place && place->removed && place.get() != ridingHero) reap(place);
    }
    for (const std::unique_ptr<Player>& unit : units) {
        if (unit && !unit->removed && unit.get() != ridingHero) addToLists(unit.get());
    }
}

void PlayerManager::addToLists(Player* unit) {
    // Compares whole numbers: at 100.2 and 100.9 two units count as equally deep and keep the
    // order of their places.
    insertSorted(drawList, unit, [](const Player* other) { return static_cast<int>(other->pos.y); });
    if (unit->neutral) return otherList.push_back(unit);
    if (unit->invisible) return;
    if (!unit->enemySide)
        return insertSorted(heroList, unit, [](const Player* other) { return -other->pos.x; });

    // In Warigari they come from both sides, and the hero's facing decides.
    const bool fromBothSides = Battle::stage().type == BATTLE_WARIGARI;
    // Without a hero there is no facing to sort by, so they stay in the order of their places.
    if (fromBothSides && !mainHero) return enemyList.push_back(unit);
    const float direction = fromBothSides && mainHero->facingFlipped ? -1 : 1;
    // Enemies at 300 and 500 are listed in that order; with the hero's facing flipped the keys are
    // -300 and -500, and the one at 500 comes first.
    insertSorted(enemyList, unit, [direction](const Player* other) { return other->pos.x * direction; });
}

// ---- Reaping ----

void PlayerManager::reap(std::unique_ptr<Player>& place) {
    Player& unit = *place;
    dropRoles(unit);
    if (unit.minimapMarked) {
        GameManager& battle = Battle::manager();
        battle.stage.failureMarks[FAILURE_GUARDED_LOST] = true;
        // The state check keeps a second loss from entering BATTLE_LOST again.
        if (battle.guardLoss && battle.state != BATTLE_LOST) battle.setState(BATTLE_LOST);
    }
    checkTarget(&unit);

    // The fallen of the world boss's challengers stay, for their panels.
    const eBattleType type = Battle::stage().type;
    if (type == BATTLE_WORLD_BOSS && !unit.spawnedOnEnemySide() && isOnAPanel(unit)) {
        // Cleared so that the second loop of calDrawOrder lists it again in this same frame.
        unit.removed = false;
        return;
    }
    Battle::hud().forget(&unit);

    if (type != BATTLE_HERO && type != BATTLE_WORLD_BOSS) {
        // It stays marked as removed, so reap meets it again each frame, and it returns before the
        // steps for a successor or a button.
        if (&place == &units.front()) return;  // the battle's first unit keeps its place, in no list
        if (unit.spawnedOnEnemySide()) {
            addSuccessor(unit);
        } else if (!unit.isSummoned() && !unit.guardMode) {  // these may have the id of one from a button
            Battle::hud().setUndeployed(unit.id());
        }
    }
    // The place is given up last: addSuccessor still reads the unit, and its addEnemy has to find
    // another place.
    removePlayer(std::move(place));
}

void PlayerManager::dropRoles(const Player& unit) {
    const auto drop = [&unit](Player*& role) {
        if (role == &unit) role = nullptr;
    };
    for (Player** role :
         {&mainHero, &vehicle, &enemyBase, &myBase, &boss, &guardedUnit, &chaseTarget, &cannon, &subGate}) {
        drop(*role);
    }

    // The account keeps pointers to opponents too, which would dangle once the unit is gone.
    UserDataManager& account = *UserDataManager::Instance();
    drop(account.campBattle.opponentHero);
    std::ranges::for_each(account.heroBattle.opponentUnits, drop);
    if (Battle::map().target == &unit) Battle::map().setTarget(nullptr, false);
}

void PlayerManager::checkTarget(const Player* unit) {
    for (const std::unique_ptr<Player>& other : units) {
        if (other && other->target == unit) other->target = nullptr;
    }
    Battle::effects().checkPlayer(unit);
    Battle::bullets().checkOwner(unit);
    // These lists are erased from here, while dropRoles covers the single pointers.
    for (auto* list : {&myWalls, &enemyWalls, &escortList}) std::erase(*list, unit);
}

void PlayerManager::addSuccessor(const Player& zombie) {
    const Succession* const succession = successionOf(zombie.id());
    if (!succession) return;
    Player* const successor = addEnemy(succession->successor, zombie.get(PLAYER_LEVEL), 1, zombie.pos);
    if (!successor) return;

    // With a distance of 0 the successor keeps its own scale and the x that addEnemy gave it.
    if (succession->distance > 0) {
        // A distance of 40 at a scale of 1.5 makes 60.
        const float distance = succession->distance * zombie.unitScale;
        successor->pos.x = onField(zombie.pos.x + (successor->facingFlipped ? distance : -distance));
        successor->unitScale = zombie.unitScale;
    }
    // Confusion inverts the facing taken over: a flipped zombie that is confused leaves an
    // unflipped successor.
    successor->facingFlipped = zombie.facingFlipped != zombie.isConfused();
}
