/*
 * Runs a boss truck that drives in, aims once and then keeps firing. Each paint draws the current
 * motion, which also moves the truck and picks the next motion when its row ends. During attacks
 * the gun runs beside that on gunClock, a ticker of its own, so it goes on through the special
 * ones. These return through resumeFiring(), which skips the aiming.
 */
#include "Classes/Game/Battle/Units/Kinds/PlayerBossTruck.h"

#include "Classes/Game/Battle/Battle.h"
#include "engine/KSRandomUtility.h"

namespace {

enum Row { ROW_DRIVES = 1, ROW_AIMS = 4, ROW_BURNS_OUT = 7, ROW_ATTACK_2 = 9, ROW_SKILL_2 = 12 };

constexpr int cargoObjectOfSet = 31;
constexpr float standOff = 400;  // from the map's end, where it opens fire

// The attacks for which it leaves its firing.
bool isSpecialAttack(int motion) {
    return motion == MOTION_ATTACK_2 || motion == MOTION_SKILL_1 || motion == MOTION_SKILL_2;
}

}  // namespace

PlayerBossTruck::PlayerBossTruck() : CargoTruck(cargoObjectOfSet) { gunClock.reset(1); }

void PlayerBossTruck::init(const PlayerInfo& record, KSAnimationInfo* set, Vec2 position) {
    Player::init(record, set, position);
    hpBarShown = true;
}

void PlayerBossTruck::setMotion(int newMotion) {
    if (newMotion == MOTION_DOWN || newMotion == MOTION_STUN) return;  // it has no rows for them
    if (newMotion == MOTION_DIE && isDying()) return;                  // a burn goes on in its wreck

    motion = newMotion;
    motionPhase = 0;
    const bool attacks = motion == MOTION_ATTACK_1 || motion == MOTION_ATTACK_2;
    ticker.reset(attacks || motion == MOTION_SKILL_1 || isDying() ? 1 : -1);
    // Attacks show an empty bed; only the unloading skill puts a zombie there.
    if (attacks) resetGenAni();
    if (motion == MOTION_SKILL_1) {
        // Gives 5 to 7, and as unloading stops only below 0, 6 to 8 zombies get off.
        unloadCount = 5 + randomBelow(3);
        addGenAni();
    }
}

void PlayerBossTruck::paint() {
    procFrame();
    drawBody(1, facingFlipped, [this] { drawMotion(); });
    procMainTainTime();
}

void PlayerBossTruck::drawMotion() {
    switch (motion) {
        case MOTION_IDLE: return drawMotionIdle();
        case MOTION_WALK:
        case MOTION_GEN:
        case MOTION_BOSS_GEN: return drawMotionWalk();
        case MOTION_DIE: return drawMotionDie();
        case MOTION_REMOVE: return drawMotionRemove();
        case MOTION_ATTACK_1: drawMotionAttack_1(); break;
        case MOTION_ATTACK_2: drawMotionAttack_2(); break;
        case MOTION_SKILL_1: drawMotionSkill_1(); break;
        case MOTION_SKILL_2: drawMotionSkill_2(); break;
        default: return;
    }
    // Asked after the drawing, which may have changed the motion. Driving and dying have returned
    // above, so the gun is silent in them.
    if (!isDying()) procNormalAttack();
}

// ---- Driving ----

void PlayerBossTruck::setMoveBossTruck() {
    if (Battle::manager().state != BATTLE_RUNNING) return;

    // Facing flipped, it drives on freely except in escape stages, where procChase() decides.
    // Otherwise it drives until it reaches the middle of the screen.
    const bool drives = facingFlipped ? Battle::stage().mode != STAGE_MODE_ESCAPE || procChase()
                                      : pos.x > graphics->screenWidth / 2;
    if (drives) setMove();
}

bool PlayerBossTruck::procChase() {
    const Player* const hero = Battle::units().mainHero;
    if (!hero || pos.x >= hero->pos.x - Battle::scaled(100)) return false;

    // Runs down only in frames in which the hero is more than 100 ahead. It isn't refilled here,
    // so once it is used up the truck follows as soon as the gap opens again.
    chaseDelay -= graphics->frameTime;
    return chaseDelay < 0;
}

void PlayerBossTruck::drawMotionWalk() {
    drawRow(ROW_DRIVES);
    setMoveBossTruck();
    // At a scale of 1 and a map of 3000, it opens fire left of 2600.
    if (pos.x < Battle::map().mapWidth - Battle::scaled(standOff)) setMotion(MOTION_ATTACK_1);
}

void PlayerBossTruck::drawMotionGen() {
    setMoveBossTruck();
    if (drawRow(aniIndex)) setMotion(MOTION_IDLE);
}

void PlayerBossTruck::drawMotionDie() {
    if (drawRow(ROW_BURNS_OUT)) removed = true;
}

// ---- Attacks ----

void PlayerBossTruck::procNormalAttack() {
    aniIndex = bedRow;
    checkHit(SLOT_ATTACK_1, nullptr, gunClock);
    if (!graphics->drawAni(ani, screenPos, bedRow, &gunClock, false)) return;

    // Each pass of the row is a new burst, so the slot's attack state starts over together with
    // the clock.
    resetAttackInfo(SLOT_ATTACK_1);
    gunClock.reset(1);
}

void PlayerBossTruck::drawMotionAttack_1() {
    const bool aims = motionPhase == PHASE_WIND_UP;
    const bool ended = aims ? drawRow(ROW_AIMS) : drawBed();
    setMoveBossTruck();
    if (!ended) return;

    setPhase(PHASE_STRIKE);
    // The end of the aiming leads straight to the firing. After that, each finished pass asks for
    // the next attack, and anything but a special one just lets the firing repeat.
    const int next = aims ? MOTION_NONE : canAttack();
    if (isSpecialAttack(next)) setMotion(next);
}

void PlayerBossTruck::drawMotionAttack_2() { drawSalvo(ROW_ATTACK_2, SLOT_ATTACK_2); }

void PlayerBossTruck::drawMotionSkill_2() { drawSalvo(ROW_SKILL_2, SLOT_SKILL); }

void PlayerBossTruck::drawSalvo(int strikeRow, int slot) {
    // The result names the phase that has just ended; while one is still running, neither case
    // applies.
    switch (drawAttack(phasesAround(strikeRow, slot), nullptr)) {
        case PHASE_STRIKE: return setPhase(PHASE_RECOVERY);
        case PHASE_RECOVERY: return resumeFiring();
    }
}

void PlayerBossTruck::drawMotionSkill_1() {
    // One zombie gets off per pass of the bed's row, on the side that the truck faces.
    if (!drawBed()) return;

    Player* const zombie = unload(Battle::scaled(facingFlipped ? 70 : -70), get(PLAYER_LEVEL));
    if (zombie) zombie->facingFlipped = facingFlipped;
    if (unloadCount < 0) resumeFiring();
}

void PlayerBossTruck::resumeFiring() {
    setMotion(MOTION_ATTACK_1);
    // Has to follow setMotion(), which clears the phase.
    motionPhase = PHASE_STRIKE;
}
