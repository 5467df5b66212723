/*
 * A truck that drives to a spot right of the leading hero, opens, unloads its cargo, closes and
 * backs off the screen. Walking ends at the goal or when walkTimer runs out, and MOTION_ATTACK_1
 * then goes through its three phases: open, unload, close. MOTION_REMOVE follows, and takes the
 * truck off the field once it is well past the right edge.
 */
#include "Classes/Game/Battle/Units/Kinds/PlayerTruck.h"

#include "Classes/Game/Battle/Battle.h"

namespace {

enum Row { ROW_DRIVES = 1, ROW_OPENS = 4, ROW_CLOSES = 6 };

constexpr int cargoObjectOfSet = 26;
constexpr int cargoLevelBonus = 5;
constexpr float standOff = 200;

}  // namespace

PlayerTruck::PlayerTruck() : CargoTruck(cargoObjectOfSet) {}

void PlayerTruck::call() {
    if (Player* const truck = Battle::units().addStageEnemy(ZOMBIE_TRUCK)) truck->removing = true;
}

void PlayerTruck::init(const PlayerInfo& record, KSAnimationInfo* set, Vec2 position) {
    Player::init(record, set, position);
    invisible = true;
}

// Takes over any motion unconditionally and restarts it, even the current one.
void PlayerTruck::setMotion(int newMotion) {
    motion = newMotion;
    motionPhase = 0;
    ticker.reset(motion == MOTION_ATTACK_1 ? 1 : -1);
}

void PlayerTruck::paint() {
    procPlayer();
    setScreenPos();

    const KSDrawGuard guard(*graphics);
    setLook(1, false);
    switch (motion) {
        case MOTION_IDLE: return drawMotionIdle();
        case MOTION_WALK: return drawMotionWalk();
        case MOTION_ATTACK_1: return drawMotionAttack_1();
        case MOTION_DIE: return drawMotionDie();
        case MOTION_GEN: return drawMotionGen();
        case MOTION_REMOVE: return drawMotionRemove();
    }
}

float PlayerTruck::goalX() const {
    const Player* const hero = Battle::units().mainHero;
    // Without a hero the goal is the truck's own place: it is never left of it, so the timer ends
    // the drive, and it does not shift while unloading.
    if (!hero) return pos.x;
    return hero->pos.x + graphics->screenWidth / 2 + Battle::scaled(standOff) * graphics->aniScale;
}

void PlayerTruck::drawMotionWalk() {
    walkTimer -= graphics->frameTime;
    drawRow(ROW_DRIVES);
    setMove();
    if (pos.x < goalX() || walkTimer <= 0) setMotion(MOTION_ATTACK_1);
}

void PlayerTruck::drawMotionGen() {
    setMove();
    if (drawRow(aniIndex)) setMotion(MOTION_IDLE);
}

void PlayerTruck::drawMotionAttack_1() {
    // The hero may move on during the unloading, so the truck keeps easing towards the goal. The
    // next line holds it on the map: at a width of 3000 it stops at 2800, before scaling.
    Battle::ease(pos.x, goalX(), 1);
    pos.x = std::min(pos.x, Battle::map().mapWidth - Battle::scaled(standOff));

    switch (motionPhase) {
        case PHASE_WIND_UP:
            if (!drawRow(ROW_OPENS)) break;
            setPhase(PHASE_STRIKE);
            addGenAni();
            break;
        case PHASE_STRIKE:
            if (!drawBed()) break;
            // A truck of level 10 unloads zombies of level 15.
            unload(Battle::scaled(-60), get(PLAYER_LEVEL) + cargoLevelBonus);
            // A count below zero is the sign that the cargo is finished; until then the phase goes
            // on with the next pass.
            if (unloadCount < 0) setPhase(PHASE_RECOVERY);
            break;
        default:
            if (drawRow(ROW_CLOSES)) setMotion(MOTION_REMOVE);
    }
}

// It backs off by the frame, not by the time.
void PlayerTruck::drawMotionRemove() {
    drawRow(ROW_DRIVES);
    if (!graphics->getAniPause()) pos.x += Battle::scaled(5);
    if (screenPos.x > graphics->screenWidth + Battle::scaled(300)) removed = true;
}
