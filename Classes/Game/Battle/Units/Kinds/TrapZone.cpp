/*
 * Gives derived traps the two halves of their cycle: fireWhenCharged starts the strike once the
 * cooldown is over, and drawDischarge plays it and restarts the cooldown at its end.
 */
#include "Classes/Game/Battle/Units/Kinds/TrapZone.h"

void TrapZone::paint() {
    procBuff();
    procMainTainTime();
}

void TrapZone::fireWhenCharged() {
    if (!getDoneDelay(UNIT_TIMER_ATTACK1) || graphics->getAniPause()) return;

    setMotion(MOTION_ATTACK_1);
    resetAttackInfo(SLOT_ATTACK_1);
    strikeClock.reset(1);
}

bool TrapZone::drawDischarge() {
    if (!drawHitRow(strikeRow, SLOT_ATTACK_1, skillAt(0), strikeClock)) return false;

    resetAttackInfo(SLOT_ATTACK_1);
    strikeClock.reset(1);
    return true;
}
