/*
 * Draws a wall in two layers and decides when it falls. While it stands, the upper layer's drawing
 * also checks for a crowd and for the time in view. Either one starts Die, whose rows replace the
 * standing ones until the upper one ends and the wall is removed.
 */
#include "Classes/Game/Battle/Units/Kinds/PlayerZombieWall.h"

#include "Classes/Game/Battle/Battle.h"

namespace {

enum Row { ROW_UPPER = 0, ROW_LOWER = 1, ROW_UPPER_FALLS = 7, ROW_LOWER_FALLS = 8 };

constexpr float secondsInView = 5;
constexpr int crowdHeld = 10;
constexpr float crowdDepth = 100;  // behind the wall

}  // namespace

void PlayerZombieWall::drawLowerLayer() { drawRow(isDying() ? ROW_LOWER_FALLS : ROW_LOWER); }

void PlayerZombieWall::drawUpperLayer() {
    if (isDying()) return drawCollapse();
    drawRow(ROW_UPPER, secondTicker);
    checkDestory();
}

void PlayerZombieWall::drawCollapse() {
    // Until this runs out the falling wall stays in the lists of walls. After a fall by time it
    // starts at 0, so the wall leaves them almost at once.
    timer -= graphics->frameTime;
    if (timer < 0) {
        std::erase(Battle::units().enemyWalls, this);
        std::erase(Battle::units().myWalls, this);
    }
    if (drawRow(ROW_UPPER_FALLS, secondTicker)) removed = true;
}

void PlayerZombieWall::checkDestory() {
    if (Battle::manager().state != BATTLE_RUNNING) return;
    if (isCrowded()) setMotion(MOTION_DIE);

    if (entered) {
        timer -= graphics->frameTime;
        if (timer >= 0) return;
        setMotion(MOTION_DIE);
        timer = 0;
    } else if (isOnScreen()) {
        // The time in view starts once and goes on even if the wall leaves the screen again.
        entered = true;
        timer = secondsInView;
    }
}

bool PlayerZombieWall::isCrowded() const {
    const _HitRectF* const body = getHitRect();
    if (!body) return false;

    const float left = pos.x + body->x;
    const float right = left + body->width + Battle::scaled(crowdDepth);
    const auto presses = [=](const Player* enemy) { return enemy->pos.x > left && enemy->pos.x < right; };
    // Ten are still held; the eleventh brings it down.
    return std::ranges::count_if(Battle::units().enemies(), presses) > crowdHeld;
}
