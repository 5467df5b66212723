/*
 * Holds the battle's units in a fixed number of places, answers searches among them and caches the
 * animation sets they are drawn with. takePlace() fills the first free place, with a plain unit
 * from the pool if it is given none, and removePlayer() takes plain units back for the next use.
 * initUnit() then joins a unit to its record and its set. The lists and the leading, riding and
 * base pointers only refer to units; the places own them.
 */
#include "Classes/Game/Battle/Units/PlayerManager.h"

#include <algorithm>
#include <typeinfo>

#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Battle/Units/PlayerHero.h"
#include "Classes/Game/Battle/Units/UnitSetup.h"
#include "Classes/Game/Data/DesignTables.h"
#include "engine/KSMath.h"
#include "engine/KSRandomUtility.h"

namespace {

constexpr int firstPoolSize = 50;
constexpr int lanes = 3;  // to each side

}  // namespace

PlayerManager::PlayerManager() {
    for (auto* list : {&drawList, &enemyList, &heroList, &otherList, &myWalls, &enemyWalls, &escortList}) {
        list->reserve(maxUnits);
    }
    dummyPool.reserve(maxUnits);
    initDummyPlayer(firstPoolSize);
    commonHeroAni = Battle::findOrLoad("common_hero");
}

PlayerManager::~PlayerManager() {
    // The units go first, since they point to the animation sets that are freed below.
    units = {};
    removeDummyPlayer();
    for (KSAnimationInfo* set : aniCache) graphics->freeAniData(set, true);
    for (const char* name : {"common_hero", "common_hero2"}) {
        graphics->freeAniData(graphics->findAnimation(name), false);
    }
}

// ---- Places, and the pool of plain units ----

Player* PlayerManager::takePlace(std::unique_ptr<Player> unit) {
    // Takes ownership of the unit. When no place is free the result is null, and a unit handed in
    // is destroyed with the parameter.
    const auto place = std::ranges::find_if(units, [](const auto& other) { return !other; });
    if (place == units.end()) return nullptr;

    *place = unit ? std::move(unit) : findEmptyPlayer();
    return place->get();
}

void PlayerManager::initDummyPlayer(int count) {
    for (int i = 0; i < count; ++i) addEmptyPlayer();
}

std::unique_ptr<Player> PlayerManager::findEmptyPlayer() {
    // The pool grows by one when it runs dry, so a unit always comes out.
    if (dummyPool.empty()) addEmptyPlayer();
    std::unique_ptr<Player> unit = std::move(dummyPool.back());
    dummyPool.pop_back();

    // Built anew where it lies, so that nothing of its former life can remain.
    std::destroy_at(unit.get());
    std::construct_at(unit.get());
    return unit;
}

void PlayerManager::removePlayer(std::unique_ptr<Player> unit) {
    const Player& gone = *unit;
    // Compares the exact type. A derived unit is destroyed on return, since findEmptyPlayer()
    // rebuilds what lies in the pool as a plain Player. The unit must not be null.
    if (typeid(gone) != typeid(Player)) return;

    unit->ticker.reset(-1);  // ends its particles
    dummyPool.push_back(std::move(unit));
}

void PlayerManager::initUnit(Player& unit, const PlayerInfo& record, Vec2 position) {
    unit.init(record, getPlayerAni(record.resourceName), position);
}

// ---- Lanes, and places to arrive at ----

float PlayerManager::getGenPosY() {
    const float offset = UnitSetup::laneWidth() * (randomBelow(lanes) + 1);
    // Each call advances the count and so changes sides. With a centre of 300 and lanes 10 wide, a
    // draw of the second lane gives 320 at an odd count and 280 at an even one.
    return Battle::map().groundCentre + (++genPosCount % 2 ? offset : -offset);
}

float PlayerManager::getGenPosY2() const {
    // Takes lane and side from the count without advancing it, so the result stays the same until
    // getGenPosY() is called again. A count of 4 means the second lane on the negative side.
    const float offset = UnitSetup::laneWidth() * (genPosCount % lanes + 1);
    return Battle::map().groundCentre + (genPosCount % 2 ? offset : -offset);
}

float PlayerManager::onField(float x) const {
    const float mapWidth = Battle::map().mapWidth;
    float left = 0;
    float right = mapWidth;
    for (const Player* const base : {myBase, enemyBase}) {
        const _HitRectF* const body = base ? base->getHitRect() : nullptr;
        if (!body) continue;
        const float edge = base->pos.x + body->x;
        // Each base limits the field on its own half, by the edge that faces the middle. A left
        // base at 100, whose body begins at -50 and is 100 wide, sets the left limit to 150.
        base->pos.x < mapWidth / 2 ? left = edge + body->width : right = edge;
    }
    // If the limits ever cross, the left one wins; std::clamp would have no defined result then.
    return std::max(left, std::min(x, right));
}

// ---- Finding units ----

Player* PlayerManager::findRndPlayer(bool enemySide) const {
    const std::span<Player* const> list = side(enemySide);
    // An empty side is caught first, as there is no index to draw from it.
    return list.empty() ? nullptr : list[randomBelow(static_cast<int>(list.size()))];
}

Player* PlayerManager::findNearbyPlayer(const Player& self, bool enemySide) const {
    Player* nearest = nullptr;
    float nearestDistance = 99999;
    for (Player* unit : side(enemySide)) {
        // Measured forward only: enemies count at a greater x, one's own side at a smaller one.
        // Units level with or behind this one come out at zero or less and are skipped.
        const float distance = enemySide ? unit->pos.x - self.pos.x : self.pos.x - unit->pos.x;
        if (distance <= 0 || distance >= nearestDistance || !unit->canHit()) continue;
        nearest = unit;
        nearestDistance = distance;
    }
    return nearest;
}

// ---- The leading hero ----

void PlayerManager::setHeroAutoPlay(bool on) {
    if (!mainHero) return;

    mainHero->retreating = false;
    mainHero->autoAdvance = on;
    // Only standing and walking are exchanged for each other, so an attack or a skill under way is
    // not broken off by the switch.
    if (mainHero->motion == (on ? MOTION_IDLE : MOTION_WALK))
        mainHero->setMotion(on ? MOTION_WALK : MOTION_IDLE);

    const auto* const hero = dynamic_cast<PlayerHero*>(mainHero);
    for (int skill = 0; skill < PlayerInfo::activeSkills; ++skill) {
        // A hero's skills come from skillTable, where an entry may be null; another kind of unit
        // offers its own skills by index.
        mainHero->setSkillTimer(skill, hero ? hero->skillTable[skill] : &mainHero->skills[skill], on);
    }
}

// A guard stage may bring one beside the player's own. The prompt over it is touched as well.
Player* PlayerManager::vehicleAt(float x, float y) const {
    if (!mainHero || ridingHero) return nullptr;

    const Vec2 touch{x, y};
    const AREAINFO* const prompt = graphics->getArea(Battle::hud().gameUiAni, UI_ROW_BOARDING_PROMPT, 0, 0);
    const auto isTouched = [&](const Player* unit) {
        // A vehicle can be touched only while it waits and the leading hero stands within its
        // width, the same condition that shows the prompt.
        if (unit->motion != MOTION_VEHICLE_WAITS || !unit->spans(mainHero->pos.x)) return false;

        const float promptScale = unit->unitScale * Battle::map().zoom;
        return KSMath::isCollisionRect(touch - unit->screenPos, *unit->getHitRect(), 1) ||
               (prompt && KSMath::isCollisionRect(touch - unit->gaugePos(), prompt->rect, promptScale));
    };
    // Searched from the back of the draw list, so that of two overlapping vehicles the one drawn
    // later, on top, gets the touch.
    const auto nearest = std::ranges::find_if(drawList.rbegin(), drawList.rend(), isTouched);
    return nearest == drawList.rend() ? nullptr : *nearest;
}

// ---- Sets ----

KSAnimationInfo* PlayerManager::getPlayerAni(std::string_view name) {
    const auto cached = std::ranges::find_if(aniCache, [name](const auto* set) { return set->name == name; });
    if (cached != aniCache.end()) return *cached;
    // A full cache loads nothing more and gives null. Room is made only by freeUnusedAnimations().
    if (aniCache.size() == maxSets) return nullptr;

    KSAnimationInfo* const set = Battle::findOrLoad(name);
    // A failed load is not remembered, so the next call tries again.
    if (set) aniCache.push_back(set);
    return set;
}

KSAnimationInfo* PlayerManager::preload(int id) { return getPlayerAni(DesignTables::getStrData(id, 0)); }

void PlayerManager::freeUnusedAnimations() {
    std::erase_if(aniCache, [this](KSAnimationInfo* set) {
        // A set counts as used only if a unit in a place has it now. One that was merely preloaded
        // is dropped as well, so preloading belongs after this call.
        const bool isUsed =
            std::ranges::any_of(units, [set](const auto& unit) { return unit && unit->ani == set; });
        // Not by force: that would take the pictures which it shares with those that stay.
        if (!isUsed) graphics->freeAniData(set, false);
        return !isUsed;
    });
}
