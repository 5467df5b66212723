/*
 * Gives Walk and Idle a fixed step; other motions move as Player's do.
 */
#include "Classes/Game/Battle/Units/Kinds/PlayerBossMetroEscape.h"

#include "Classes/Game/Battle/Battle.h"

void PlayerBossMetroEscape::setMove() {
    if (motion == MOTION_WALK || motion == MOTION_IDLE) return setMoveWalk();
    Player::setMove();
}

void PlayerBossMetroEscape::setMoveWalk() {
    constexpr int stepLength = -50;

    if (!Battle::manager().isPlaying() || graphics->getAniPause()) return;
    // With a map of 3000 and a screen of 1000, steps end once x reaches 2000.
    if (pos.x < Battle::map().mapWidth - graphics->screenWidth) setAddPos(walkStep(stepLength));
}
