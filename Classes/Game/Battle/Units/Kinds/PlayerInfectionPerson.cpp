/*
 * Walks an infected civilian over the map and lets chance turn him at the end of a walking row.
 * Turning is his Die motion: its row plays to the end, then he is removed and a zombie takes his
 * place.
 */
#include "Classes/Game/Battle/Units/Kinds/PlayerInfectionPerson.h"

#include "Classes/Game/Battle/Battle.h"
#include "engine/KSRandomUtility.h"

namespace {

enum Row { ROW_WALKS = 1, ROW_TURNS = 11 };

constexpr int turnPercent = 5;  // at each end of his walk's row
constexpr int plainZombie = 10002;

}  // namespace

void PlayerInfectionPerson::drawMotion() {
    graphics->setAniFlip(false);
    switch (motion) {
        case MOTION_DOWN: return drawMotionDown();
        case MOTION_DIE: return drawMotionDie();
        case MOTION_IDLE:
        case MOTION_VICTORY:
            drawMotionIdle();
            if (Battle::manager().state == BATTLE_RUNNING) setMotion(MOTION_WALK);
            return;
        default: drawMotionWalk(); bubble.drawHelp(screenPos, unitScale, !isSetNamed("human_00"));
    }
}

void PlayerInfectionPerson::drawMotionWalk() {
    if (drawRow(ROW_WALKS)) {
        if (invisible) {
            // He becomes visible once he is on screen and clear of the map's last third of a
            // screen: on a map 3000 wide with a screen of 900, left of 2700. Until then he can't
            // turn by chance.
            invisible = pos.x >= Battle::map().mapWidth - graphics->screenWidth / 3 || !isOnScreen();
        } else if (randomBelow(100) < turnPercent) {
            setMotion(MOTION_DIE);
        }
    }
    setMove();
}

// Nothing knocks him back.
void PlayerInfectionPerson::setMove() {
    if (!graphics->getAniPause()) setAddPos(walkStep());
}

void PlayerInfectionPerson::drawMotionDie() {
    if (!drawRow(ROW_TURNS)) return;

    removed = true;
    // Once the battle is decided he just disappears, and no new enemy is added.
    if (Battle::manager().isDecided()) return;

    PlayerManager& units = Battle::units();
    units.addStageEnemy(id() == ZOMBIE_INFECTED2 ? ZOMBIE_MUTATING : plainZombie,
                        Vec2{units.onField(pos.x), pos.y});
}
