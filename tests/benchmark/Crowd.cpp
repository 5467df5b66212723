/*
 * Fills the running battle with units, bullets and effects up to a share of its capacity, and
 * keeps it there. The constructor switches off the stage's own generators and adds the units;
 * replenish then restores their health and tops up the bullets and effects that have ended. One
 * running counter picks the rows and the shooters, so the mix goes through its tables in turn.
 */
#include "tests/benchmark/Crowd.h"

#include <algorithm>
#include <array>

#include "Classes/Game/Battle/Battle.h"
#include "engine/KSRandomUtility.h"

namespace {

constexpr std::array soldiers = {1013, 1015, 1016, 1017, 1019, 1020, 1033, 1044, 1050, 1058};
constexpr std::array zombies = {10001, 10002, 10004, 10005, 10006, 10007, 10008, 10009, 10010, 10011,
                                10012, 10013, 10014, 10016, 10018, 10026, 10027, 10048, 10056, 10073};
constexpr std::array bulletRows = {1, 2, 3, 4, 5, 6, 7, 8, 9, 10};
// Mostly sparks, as in a fight; then dust, blasts, a heal and an explosion with particles.
constexpr std::array effectRows = {1, 2, 3, 4, 5, 6, 7, 8, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 26, 34};
constexpr int endlessHp = 1'000'000;

// Between these shares of the screen's width.
Vec2 placeInSight(float from, float to) {
    const MapManager& map = Battle::map();
    const float share = from + (to - from) * static_cast<float>(randomBelow(100)) / 100;
    return {map.cameraPos.x + (share - 0.5f) * KSGraphics::Instance()->screenWidth,
            Battle::units().getGenPosY()};
}

int countAlive(const auto& slots) {
    return static_cast<int>(std::ranges::count(slots, true, &RemoteAttack::alive));
}

}  // namespace

// Whole-number division cuts the share: a maximum of 50 at 25 percent gives 12. A percent above
// 100 would ask for more than the battle has room for.
Crowd::Crowd(int percent)
    : units(PlayerManager::maxUnits * percent / 100),
      bullets(BulletManager::maxBullets * percent / 100),
      effects(FXManager::maxEffects * percent / 100) {
    for (StageInfo::Generator& generator : Battle::stage().generators) generator.active = false;
    Battle::units().calDrawOrder();
    for (int i = Battle::units().unitCount(); i < units; ++i) addUnit(i);
    Battle::units().calDrawOrder();
}

void Crowd::replenish() {
    const std::span<Player* const> all = Battle::units().all();
    for (Player* const unit : all) {
        unit->set(PLAYER_MAXHP, endlessHp);
        unit->set(PLAYER_HP, endlessHp / 2);
    }
    // Needs at least one unit, as the shooter is chosen modulo their number. With 100 units and
    // added at 112, unit 12 fires bulletRows[2], which is row 3.
    for (int i = countAlive(Battle::bullets().slots); i < bullets; ++i) addBullet(*all[added % all.size()]);
    for (int i = countAlive(Battle::effects().slots); i < effects; ++i) addEffect();
}

void Crowd::addUnit(int index) {
    // One index in three is a soldier: 30 gives soldiers[0], while 31 gives zombies[11].
    if (index % 3 == 0) {
        Battle::units().addArmy(soldiers[index / 3 % soldiers.size()], 1, placeInSight(0.1f, 0.5f), false, 0);
    } else {
        Battle::units().addStageEnemy(zombies[index % zombies.size()], placeInSight(0.5f, 0.9f));
    }
}

void Crowd::addBullet(Player& shooter) {
    const int row = bulletRows[added++ % bulletRows.size()];
    Bullet& bullet = *Battle::bullets().findEmtpy();
    bullet.init(ATTACK_BULLET_SHELL, nullptr, row, placeInSight(0, 1) - Vec2{0, 400}, shooter);
    bullet.setHitEffect(nullptr, effectRows.front(), 1);
    bullet.setTargetPos(placeInSight(0.3f, 0.7f));
    bullet.speed = 15;
}

void Crowd::addEffect() {
    Battle::effects().addOnce(effectRows[added++ % effectRows.size()], nullptr, placeInSight(0, 1), 1);
}
