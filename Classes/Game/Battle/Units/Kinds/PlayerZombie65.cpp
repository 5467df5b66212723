/*
 * Plays the second attack phase by phase: the end of a strike leaves the next motion to
 * chooseNextMotion, the end of the recovery leads to Walk.
 */
#include "Classes/Game/Battle/Units/Kinds/PlayerZombie65.h"

#include "Classes/Game/Battle/Units/MotionRows.h"

void PlayerZombie65::drawMotionAttack_2() {
    const int ended = drawAttack(phasesAround(UnitRow::ZOMBIE_ATTACK_2, SLOT_ATTACK_2), attackSkill(1));
    if (ended == PHASE_STRIKE) chooseNextMotion();
    if (ended == PHASE_RECOVERY) setMotion(MOTION_WALK);
    setMove();
}
