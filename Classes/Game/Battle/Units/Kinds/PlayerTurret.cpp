/*
 * A fixed gun that idles until the end of its row, then lets canAttack choose its motion, and
 * fires until the recovery phase sends it back to idle.
 */
#include "Classes/Game/Battle/Units/Kinds/PlayerTurret.h"

#include "Classes/Game/Battle/Units/MotionRows.h"

namespace {

constexpr float turretSize = 1.2f;

}  // namespace

// Its art faces left, unlike that of the other towers.
void PlayerTurret::paint() {
    // The side is turned for the calls in between and must be turned back at the end; an early
    // return would leave the turret reversed.
    facingFlipped = !facingFlipped;
    procFrame();
    drawBody(unitScale * turretSize, facingFlipped, [this] { drawMotion(); });
    procMainTainTime();
    facingFlipped = !facingFlipped;
}

void PlayerTurret::drawMotion() {
    switch (motion) {
        case MOTION_ATTACK_1: return drawMotionAttack_1();
        case MOTION_DIE: return drawMotionDie();
        default: return drawMotionIdle();
    }
}

void PlayerTurret::drawMotionIdle() {
    if (drawRow(UnitRow::IDLE)) setMotion(canAttack());
}

void PlayerTurret::drawMotionAttack_1() {
    switch (drawAttack(phasesAround(UnitRow::ATTACK_1, SLOT_ATTACK_1), skillAt(0))) {
        case PHASE_STRIKE: return chooseNextMotion();
        case PHASE_RECOVERY: return setMotion(MOTION_IDLE);
    }
}

void PlayerTurret::drawMotionDie() {
    if (drawRow(UnitRow::SOLDIER_DIE)) removed = true;
}
