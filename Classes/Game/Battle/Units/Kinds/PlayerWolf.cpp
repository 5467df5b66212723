#include "Classes/Game/Battle/Units/Kinds/PlayerWolf.h"

namespace {

constexpr int lastAttackRow = 14;
enum AfterDeathPhase { STRIKING = 0, GONE = 1 };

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
    setPhase(STRIKING);
    setAttackInfo(SLOT_ATTACK_1, lastAttackRow);
    resetAttackInfo(SLOT_ATTACK_1);
}

// A challenger of the world boss stays on the field, unseen.
void PlayerWolf::drawMotionAfterDeath() {
    if (motionPhase == STRIKING && drawHitRow(lastAttackRow, SLOT_ATTACK_1, nullptr)) setPhase(GONE);
    if (motionPhase == GONE) removed = true;
}
