/*
 * Changes a unit's motion unless it is locked; idling also ends a retreat.
 */
#include "Classes/Game/Battle/Player.h"

void Player::setMotion(int newMotion) {
    if (!canChangeMotion) return;

    motion = newMotion;
    if (motion == MOTION_IDLE) retreating = false;
}

void Player::resetKnockBack() { knockActive = false; }
