/*
 * Adds a periodic gust to the ordinary second attack. The timer runs only during that attack and
 * keeps its rest for the next one.
 */
#include "Classes/Game/Battle/Units/Kinds/PlayerFanZombie.h"

#include "Classes/Game/Battle/Battle.h"

void PlayerFanZombie::drawMotionAttack_2() {
    Player::drawMotionAttack_2();
    if (!graphics->getAniPause()) drawFanAttack();
}

void PlayerFanZombie::drawFanAttack() {
    constexpr float gustDistance = 200;
    constexpr float gustSeconds = 0.5f;

    fanTimer -= graphics->frameTime;
    if (fanTimer >= 0) return;

    fanTimer = fanPeriod;
    // The gust reaches as far as the first attack's area, and it spares bases.
    const _HitRectF* const reach = getRect(areas[AREA_ATTACK_1]);
    for (Player* unit : opponents()) {
        if (unit->kind() != KIND_BASE_UNIT && reaches(reach, *unit))
            unit->setKnockBackForced(Battle::scaled(gustDistance), gustSeconds);
    }
}
