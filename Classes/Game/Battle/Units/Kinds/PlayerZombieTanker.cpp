/*
 * Draws a unit that handles only a few motions of its own and shows all others as Idle. The rows
 * of its strike and its death depend on its costume, and rowsOf picks them for both.
 */
#include "Classes/Game/Battle/Units/Kinds/PlayerZombieTanker.h"

#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Battle/Units/MotionRows.h"

namespace {

struct Rows {
    int fire;
    int die;
};

// Its other costumes have rows of their own.
Rows rowsOf(const Player& tanker) {
    return tanker.get(PLAYER_COSTUME) == 0 ? Rows{UnitRow::ATTACK_1, UnitRow::ZOMBIE_DIE} : Rows{9, 10};
}

}  // namespace

void PlayerZombieTanker::paint() {
    procFrame();
    // Mirrored by its side alone, so facingFlipped has no effect on how it looks.
    drawBody(unitScale, !enemySide, [this] { drawMotion(); });
    procMainTainTime();
}

void PlayerZombieTanker::drawMotion() {
    switch (motion) {
        case MOTION_WALK: return drawMotionWalk();
        case MOTION_ATTACK_1: return drawMotionAttack_1();
        case MOTION_STUN: return drawMotionStun();
        case MOTION_DIE: return drawMotionDie();
        case MOTION_REMOVE: return drawMotionRemove();
        default: return drawMotionIdle();
    }
}

// In its idle row, having none for this.
void PlayerZombieTanker::drawMotionStun() {
    drawLoop(UnitRow::IDLE);
    if (delayProc(UNIT_TIMER_STUN)) setMotion(MOTION_WALK);
}

// It never recovers: the strike follows itself.
void PlayerZombieTanker::drawMotionAttack_1() {
    const Rows rows = rowsOf(*this);
    // The slot has to describe the row that is drawn, or its hits would come from another one. The
    // test keeps it from being set again in each frame.
    if (attackRow(SLOT_ATTACK_1) != rows.fire) setAttackInfo(SLOT_ATTACK_1, rows.fire);
    drawAttack(phasesAround(rows.fire, SLOT_ATTACK_1), skillAt(0));
}

void PlayerZombieTanker::drawMotionDie() {
    // Against a world boss the body stays on the field after its last frame.
    if (drawRow(rowsOf(*this).die) && Battle::stage().type != BATTLE_WORLD_BOSS) removed = true;
}
