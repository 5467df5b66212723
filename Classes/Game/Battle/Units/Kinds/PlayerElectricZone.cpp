/*
 * Shows a charge meter over the grid until the trap can fire, then repeats its discharge on the
 * units in its zone. prePaint does the unit's frame work and draws it all.
 */
#include "Classes/Game/Battle/Units/Kinds/PlayerElectricZone.h"

#include "Classes/Game/Battle/Battle.h"

namespace {

enum Row { ROW_GRID = 0, ROW_METER = 1, ROW_COIL_SPARKS = 3 };

constexpr int meterSteps = 5;
constexpr int zaps = 5;

}  // namespace

void PlayerElectricZone::prePaint() {
    setScreenPos();
    procPlayer();
    drawBody(unitScale, facingFlipped, [this] { drawMotion(); });
}

void PlayerElectricZone::drawMotion() {
    if (motion == MOTION_ATTACK_1) return drawMotionAttack_1();

    drawLoop(ROW_GRID);
    const float chargeTime = getFullDelay(UNIT_TIMER_ATTACK1);
    // The share of the delay that has passed picks the meter's frame: with 4 of 10 seconds left it
    // is 0.6, times 5 steps gives frame 3.
    const float charge = Battle::share(chargeTime - getDelay(UNIT_TIMER_ATTACK1), chargeTime);
    graphics->drawAniOneFrame(ani, coilPos(), ROW_METER, static_cast<int>(charge * meterSteps), nullptr);
    fireWhenCharged();
}

void PlayerElectricZone::drawMotionAttack_1() {
    // Pictures only: on a ticker that two rows share, every draw would begin a frame.
    graphics->drawAni(ani, screenPos, strikeRow, &secondTicker);
    graphics->drawAni(ani, coilPos(), ROW_COIL_SPARKS, &secondTicker);
    // The count goes up only when a discharge has ended.
    if (drawDischarge() && ++motionRepeat >= zaps) setMotion(MOTION_IDLE);
}

Vec2 PlayerElectricZone::coilPos() const {
    return screenPos + Vec2{facingFlipped ? -100.0f : 100.0f, -110} * (Battle::map().zoom * unitScale);
}
