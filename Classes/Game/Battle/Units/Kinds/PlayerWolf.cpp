#include "Classes/Game/Battle/Units/Kinds/PlayerWolf.h"

namespace {

constexpr int lastAttackRow = 14;

}  // namespace

void PlayerWolf::drawMotion() {
    motion == MOTION_AFTER_DEATH ? drawMotionAfterDeath() : Player::drawMotion();
}

// It rises out of everybody's reach, and its motion stays locked: nothing keeps it from its end.
void PlayerWolf::drawMotionDie() {
    if (!drawRow(aniIndex)) return;

    invisible = removing = true;
    knockable = knockActive = removed = false;
    motion = MOTION_AFTER_DEATH;
    setPhase(PHASE_WIND_UP);
    setAttackInfo(SLOT_ATTACK_1, lastAttackRow);
    resetAttackInfo(SLOT_ATTACK_1);
}

void PlayerWolf::drawMotionAfterDeath() {
    if (drawHitRow(lastAttackRow, SLOT_ATTACK_1, nullptr)) removed = true;
}
