/*
 * Walks until an opponent that can be hit is within the second attack's range, then aims and
 * repeats the firing row. At the end of that row chooseAfterFiring decides what follows: a
 * stagger, lowering the weapon, the second attack or another round. The stagger and the second
 * attack both lead back to firing without aiming again, while the lowering row returns it to
 * walking.
 */
#include "Classes/Game/Battle/Units/Kinds/PlayerCop.h"

#include <algorithm>

#include "engine/KSRandomUtility.h"

namespace {

enum Row { ROW_WALKS = 1, ROW_AIMS = 4, ROW_FIRES = 5, ROW_LOWERS = 6, ROW_ATTACK_2 = 8, ROW_STAGGERS = 13 };

constexpr int phaseStagger = 3;  // of Attack_1
constexpr int secondAttackPercent = 20;

}  // namespace

bool PlayerCop::canAttackEnemy() const {
    const _HitRectF* const range = getRect(areas[AREA_ATTACK_2]);
    return std::ranges::any_of(opponents(),
                               [&](const Player* unit) { return unit->canHit() && reaches(range, *unit); });
}

void PlayerCop::drawMotionWalk() {
    drawLoop(ROW_WALKS);
    setMove();
    if (canAttackEnemy()) setMotion(MOTION_ATTACK_1);
}

void PlayerCop::drawMotionAttack_1() {
    // Cleared before setMove below, so that the push of a hit is dropped while it fires.
    knockActive = false;
    switch (motionPhase) {
        case PHASE_WIND_UP:
            if (!drawHitRow(ROW_AIMS, SLOT_ATTACK_1_WIND_UP, skillAt(0))) break;
            resetAttackInfo(SLOT_ATTACK_1_WIND_UP);
            startFiring();
            break;
        case PHASE_STRIKE:
            if (drawHitRow(ROW_FIRES, SLOT_ATTACK_1, nullptr)) chooseAfterFiring();
            break;
        case PHASE_RECOVERY:
            if (drawRow(ROW_LOWERS)) setMotion(MOTION_WALK);
            break;
        case phaseStagger:
            if (drawRow(ROW_STAGGERS)) startFiring();
    }
    setMove();
}

void PlayerCop::startFiring() {
    setPhase(PHASE_STRIKE);
    resetAttackInfo(SLOT_ATTACK_1);
}

void PlayerCop::chooseAfterFiring() {
    // Firing is restarted first, so the loop goes on when no case below applies. A hit outranks an
    // empty range.
    startFiring();
    if (wasHit) {
        wasHit = false;
        setPhase(phaseStagger);
    } else if (!canAttackEnemy()) {
        setPhase(PHASE_RECOVERY);
    } else if (randomBelow(100) < secondAttackPercent) {
        setMotion(MOTION_ATTACK_2);
    }
}

void PlayerCop::drawMotionAttack_2() {
    knockActive = false;
    switch (drawAttack(phasesAround(ROW_ATTACK_2, SLOT_ATTACK_2), skillAt(0))) {
        case PHASE_STRIKE: setPhase(PHASE_RECOVERY); break;
        case PHASE_RECOVERY: setMotion(MOTION_ATTACK_1); startFiring();
    }
    setMove();
}
