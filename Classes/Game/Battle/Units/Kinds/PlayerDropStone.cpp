/*
 * Draws a stone in two layers, which fall, stand and break on rows of their own. The upper layer
 * decides when a motion is over: the end of its falling row makes the stone a standing wall, and
 * the end of its breaking row removes it.
 */
#include "Classes/Game/Battle/Units/Kinds/PlayerDropStone.h"

#include "Classes/Game/Battle/Battle.h"

namespace {

enum Row {
    ROW_UPPER = 0,
    ROW_LOWER = 1,
    ROW_UPPER_FALLS = 5,
    ROW_LOWER_FALLS = 6,
    ROW_UPPER_BREAKS = 7,
    ROW_LOWER_BREAKS = 8,
};

}  // namespace

void PlayerDropStone::setMotion(int newMotion) {
    if (newMotion == MOTION_DIE && isDying()) return;

    playMotion(newMotion, newMotion == MOTION_DIE || newMotion == MOTION_GEN);
    if (isDying()) Battle::units().checkTarget(this);
    if (motion == MOTION_GEN) invisible = true;
}

void PlayerDropStone::drawLowerLayer() {
    drawRow(isDying() ? ROW_LOWER_BREAKS : motion == MOTION_GEN ? ROW_LOWER_FALLS : ROW_LOWER);
}

void PlayerDropStone::drawUpperLayer() {
    if (isDying()) {
        if (drawRow(ROW_UPPER_BREAKS, secondTicker)) removed = true;
    } else if (motion != MOTION_GEN) {
        drawRow(ROW_UPPER, secondTicker);
    } else if (drawHitRow(ROW_UPPER_FALLS, SLOT_ATTACK_1, skillAt(0), secondTicker)) {
        setMotion(MOTION_IDLE);
        invisible = false;
        // It joins the walls only once it has landed, so it blocks nobody while it falls.
        Battle::units().enemyWalls.push_back(this);
    }
}
