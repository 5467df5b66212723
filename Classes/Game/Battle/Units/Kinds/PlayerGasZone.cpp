/*
 * Draws the resting trap below the units and its burst over them. postPaint either waits for the
 * charge or plays the discharge, whose end returns the trap to Idle.
 */
#include "Classes/Game/Battle/Units/Kinds/PlayerGasZone.h"

namespace {

enum Row { ROW_VENTING = 0, ROW_RESTING = 1 };

constexpr float trapSize = 1.5f;
constexpr float burstSize = 2;

}  // namespace

void PlayerGasZone::prePaint() {
    setScreenPos();
    procPlayer();
    drawBody(unitScale * trapSize, facingFlipped, [this] { drawLoop(ROW_RESTING); });
}

void PlayerGasZone::postPaint() {
    if (motion == MOTION_ATTACK_1) return drawMotionAttack_1();
    fireWhenCharged();
}

void PlayerGasZone::drawMotionAttack_1() {
    const KSDrawGuard guard(*graphics);
    setLook(unitScale * trapSize, facingFlipped);
    drawRow(ROW_VENTING, secondTicker);
    // Set anew because the gas is drawn larger than the trap.
    setLook(unitScale * burstSize, facingFlipped);
    if (drawDischarge()) setMotion(MOTION_IDLE);
}
