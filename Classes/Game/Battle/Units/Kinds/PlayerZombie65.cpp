#include "Classes/Game/Battle/Units/Kinds/PlayerZombie65.h"

namespace {

enum Row { ROW_WIND_UP = 8, ROW_STRIKE = 9, ROW_RECOVERY = 10 };

}  // namespace

void PlayerZombie65::drawMotionAttack_2() {
    if (motionPhase == PHASE_STRIKE) {
        drawStrike();
    } else if (motionPhase == PHASE_RECOVERY) {
        if (drawRow(ROW_RECOVERY)) setMotion(MOTION_WALK);
    } else if (drawRow(ROW_WIND_UP)) {
        setPhase(PHASE_STRIKE);
        resetAttackInfo(SLOT_ATTACK_2);
    }
    setMove();
}

void PlayerZombie65::drawStrike() {
    const bool ended = drawRow(ROW_STRIKE);
    checkHit(SLOT_ATTACK_2, attackSkill(1));
    // Its own hit may have stunned or killed it.
    if (!ended || motion != MOTION_ATTACK_2) return;

    resetAttackInfo(SLOT_ATTACK_2);
    attackCheckTimer = 0;
    nextMotion = canAttack();
    setPhase(nextMotion == motion ? PHASE_STRIKE : PHASE_RECOVERY);
}
