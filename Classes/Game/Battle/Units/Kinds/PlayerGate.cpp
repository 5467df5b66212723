/*
 * Draws a base in two layers on separate clocks while it is built, stands or collapses. The lower
 * layer's row ends the building, and the upper layer of a zombie gate takes the collapse through
 * bursting, falling and, on a target stage, fading. After the fade the gate is removed, and a
 * battle still running goes on to the boss's entry.
 */
#include "Classes/Game/Battle/Units/Kinds/PlayerGate.h"

#include "Classes/Game/Battle/Battle.h"

namespace {

enum Row { ROW_LOWER_RUIN = 6, ROW_UPPER_RUIN = 7, ROW_BUILD = 8, ROW_BURST = 10 };
enum CollapsePhase { BURSTING = 0, FALLING = 1, FADING = 2 };

bool isTargetStage() { return Battle::stage().mode == STAGE_MODE_TARGET; }
bool isTargetAwaited() { return isTargetStage() && Battle::manager().state == BATTLE_RUNNING; }

}  // namespace

void PlayerGate::setMotion(int newMotion) {
    if (isDying() && newMotion == MOTION_DIE) return;
    if (newMotion == MOTION_DIE && this == Battle::units().myBase)
        Battle::stage().failureMarks[FAILURE_BASE_DESTROYED] = true;
    if (newMotion == MOTION_GEN) {
        motion = newMotion;
        return ticker.reset(1);
    }

    playMotion(newMotion, newMotion == MOTION_DIE);
    ruinTicker.reset(ticker.playLimit);
}

// With an aniIndex of 2 the zombie gate's lower layer is row 4 and its upper one row 5.
int PlayerGate::standingRow() const { return isZombieGate() ? 2 * aniIndex : 0; }

void PlayerGate::drawLowerLayer() {
    if (isDying()) {
        if (motionPhase == FADING) graphics->setAlphaF(fadeAlpha);
        drawLayer(ROW_LOWER_RUIN, ruinTicker);
    } else if (motion == MOTION_GEN && !isZombieGate()) {
        if (drawLayer(ROW_BUILD, ticker)) setMotion(MOTION_IDLE);
    } else {
        drawLayer(standingRow(), ticker);
    }
}

void PlayerGate::drawUpperLayer() {
    if (isDying() && isZombieGate()) {
        const float frameTime = graphics->frameTime;
        // Doubles the pace of the collapse while the target is awaited. The frame time is shared,
        // so it is put back right after.
        if (isTargetAwaited()) graphics->frameTime *= 2;
        drawCollapse();
        graphics->frameTime = frameTime;
    } else if (isDying()) {
        drawLayer(ROW_UPPER_RUIN, ticker);
    } else if (motion != MOTION_GEN || isZombieGate()) {
        drawLayer(standingRow() + 1, secondTicker);
    }
}

void PlayerGate::drawCollapse() {
    switch (motionPhase) {
        case BURSTING:
            if (drawLayer(ROW_BURST, ticker)) setPhase(FALLING);
            break;
        case FALLING:
            // On other stages the phase stays here, and the ruin with it.
            if (!drawLayer(ROW_UPPER_RUIN, ticker) || !isTargetStage()) break;
            fadeAlpha = 2;  // it lies there as long as it then fades
            motionPhase = FADING;
            break;
        default: fadeAway();
    }
}

void PlayerGate::fadeAway() {
    fadeAlpha -= graphics->frameTime;
    graphics->setAlphaF(fadeAlpha);
    drawLayer(ROW_UPPER_RUIN, ticker);
    if (fadeAlpha >= 0) return;

    removed = true;
    Battle::units().enemyBase = nullptr;
    // Only a running battle moves on, so one already decided keeps its result.
    if (isTargetAwaited()) Battle::manager().setState(BATTLE_BOSS_ENTERS);
}
