/*
 * A wall that rises, stands until its time is up or it is felled, and leaves by one of two rows:
 * falling for MOTION_DIE, sinking for MOTION_REMOVE.
 */
#include "Classes/Game/Battle/Units/Kinds/PlayerWall.h"

namespace {

enum Row { ROW_RISES = 0, ROW_STANDS = 1, ROW_SINKS = 2, ROW_FALLS = 3 };

}  // namespace

void PlayerWall::drawMotion() {
    // Counted in every motion, so the time spent rising is part of the ten seconds.
    timeLeft -= graphics->frameTime;
    graphics->setAniFlip(enemySide);
    switch (motion) {
        case MOTION_GEN: return drawMotionGen();
        case MOTION_REMOVE: return drawMotionRemove();
        case MOTION_DIE: return drawMotionDie();
        default: return drawMotionIdle();
    }
}

void PlayerWall::drawMotionGen() {
    if (drawRow(ROW_RISES)) setMotion(MOTION_IDLE);
}

void PlayerWall::drawMotionIdle() {
    drawLoop(ROW_STANDS);
    if (timeLeft < 0) setMotion(MOTION_DIE);
}

void PlayerWall::drawMotionDie() {
    if (drawRow(ROW_FALLS)) removed = true;
}

void PlayerWall::drawMotionRemove() {
    if (drawRow(ROW_SINKS)) removed = true;
}
