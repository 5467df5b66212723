#include "Classes/Game/Battle/Units/Kinds/PlayerZombieTanker.h"

#include "Classes/Game/Battle/Battle.h"

namespace {

struct Rows {
    int windUp;
    int fire;
    int die;
};

// Its other costumes have rows of their own.
Rows rowsOf(const Player& tanker) { return tanker.get(PLAYER_COSTUME) == 0 ? Rows{4, 5, 7} : Rows{8, 9, 10}; }

}  // namespace

void PlayerZombieTanker::paint() {
    procFrame();
    drawBody(unitScale, !enemySide, [this] { drawMotion(); });
    procMainTainTime();
}

// It would never get up again.
void PlayerZombieTanker::setMotion(int newMotion) {
    if (newMotion != MOTION_DOWN) Player::setMotion(newMotion);
}

void PlayerZombieTanker::drawMotion() {
    switch (motion) {
        case MOTION_WALK: return drawMotionWalk();
        case MOTION_ATTACK_1: return drawMotionAttack_1();
        case MOTION_DIE: return drawMotionDie();
        case MOTION_REMOVE: return drawMotionRemove();
        default: return drawMotionIdle();
    }
}

void PlayerZombieTanker::drawMotionAttack_1() {
    const Rows rows = rowsOf(*this);
    const bool fires = motionPhase == PHASE_STRIKE;
    const bool ended = drawRow(fires ? rows.fire : rows.windUp);
    if (fires) checkHit(SLOT_ATTACK_1, &skills[0]);
    // Its own hit may have stunned or killed it.
    if (!ended || motion != MOTION_ATTACK_1) return;

    if (!fires) setAttackInfo(SLOT_ATTACK_1, rows.fire);
    setPhase(PHASE_STRIKE);
    resetAttackInfo(SLOT_ATTACK_1);
}

void PlayerZombieTanker::drawMotionDie() {
    if (drawRow(rowsOf(*this).die) && Battle::stage().type != BATTLE_WORLD_BOSS) removed = true;
}
