// The motions in which a unit stands, walks, falls and leaves.

#include <algorithm>
#include <utility>

#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Battle/Units/MotionRows.h"
#include "Classes/Game/Battle/Units/Player.h"
#include "engine/KSRandomUtility.h"

namespace {

// Where the fall has left its body.
void dropItem(const Player& enemy) {
    constexpr int dropPercent = 10;
    constexpr int kitPercent = 30;  // of the campaign's drops

    const StageInfo& stage = Battle::stage();
    // Only ordinary campaign stages and infinity battles have drops.
    const bool inCampaign = stage.type == BATTLE_STAGE && stage.mode != STAGE_MODE_ARMY_ONLY;
    if (!inCampaign && stage.type != BATTLE_INFINITY) return;
    if (randomBelow(100) >= dropPercent) return;

    // Infinity battles give only first aid kits. In the campaign, 30 of 100 drops are kits, so
    // with the chance above about 3 deaths in 100 leave a kit and 7 a supply pack.
    const int item = !inCampaign || randomBelow(100) < kitPercent ? DROP_FIRST_AID_KIT : DROP_SUPPLY_PACK;
    // The body's offset within the drawing is in screen pixels; dividing by the zoom makes it a
    // distance on the map. An offset of 60 at zoom 1.5 becomes 40.
    const float offset =
        KSGraphics::Instance()->getObjX(enemy.ani, enemy.aniIndex, 0, 0) / Battle::map().zoom;
    Battle::units().addItem(item, enemy.pos + Vec2{offset, 0}, 0);
}

}  // namespace

void Player::drawMotion() {
    switch (motion) {
        case MOTION_IDLE: return drawMotionIdle();
        case MOTION_WALK: return drawMotionWalk();
        case MOTION_ATTACK_1: return drawMotionAttack_1();
        case MOTION_ATTACK_2: return drawMotionAttack_2();
        case MOTION_PARASITE: return drawMotionParasiteAttack();
        case MOTION_STUN: return drawMotionStun();
        case MOTION_DOWN: return drawMotionDown();
        case MOTION_DIE: return drawMotionDie();
        case MOTION_SKILL_1: return drawMotionSkill_1();
        case MOTION_SKILL_2: return drawMotionSkill_2();
        case MOTION_SKILL_3: return drawMotionSkill_3();
        case MOTION_GEN: return drawMotionGen();
        case MOTION_GEN_UNDERGROUND: return drawMotionGenUnderGround();
        case MOTION_GEN_AIRBORNE: return drawMotionGenAirGenAirborne();
        case MOTION_GEN_ON_SCREEN: return drawMotionGenOnScreen();
        case MOTION_GET_OFF: return drawMotionGetOff();
        case MOTION_BOSS_GEN: return drawMotionBossGen();
        case MOTION_VICTORY: return drawMotionVictory();
        case MOTION_REMOVE: return drawMotionRemove();
    }
}

// One that advances decides at the row's end; one that stands its ground strikes at once.
void Player::drawMotionIdle() {
    const bool ended = drawRow(UnitRow::IDLE);
    // Starts the row over, so that a unit that goes on standing repeats it.
    if (ended) ticker.reset(1);

    if (!autoAdvance) {
        // Zeroed so that canAttack decides now and does not wait for its next check.
        attackCheckTimer = 0;
        // Relies on the order of the motions: what comes after MOTION_WALK is an attack.
        if (const int chosen = canAttack(); chosen > MOTION_WALK) startMotion(chosen);
    } else if (ended && Battle::manager().isPlaying()) {
        // With nothing to attack, the maximum turns the answer into walking, so the unit advances.
        startMotion(std::max<int>(canAttack(), MOTION_WALK));
    }
    setMove();
}

void Player::drawMotionWalk() {
    drawLoop(UnitRow::WALK);
    {
        // A step goes the way that it is drawn.
        const KSDrawGuard guard(*graphics);
        // The guard's block ends right after setMove, so the reversed flip lasts only for the
        // step.
        if (retreating) graphics->setAniFlip(!facingFlipped);
        setMove();
    }

    const int chosen = canAttack();
    checkBackMove();
    // The choice was made before checkBackMove and is carried out last. Walking is left out, so
    // that the motion is not started anew on every frame.
    if (chosen != MOTION_NONE && chosen != MOTION_WALK) setMotion(chosen);
}

// Buildings never come to by themselves.
void Player::drawMotionStun() {
    const bool isWalker = kind() == KIND_UNIT || kind() == KIND_ZOMBIE;
    // The plus signs turn enumerators of two different enums into int, which gives the expression
    // one type. A building keeps the row that it is showing.
    drawRow(hasHeroRows() ? +HeroRow::STUN : isWalker ? +UnitRow::STUN : aniIndex);
    setMove();
    if (!delayProc(UNIT_TIMER_STUN)) return;

    if (isHero() || kind() == KIND_VEHICLE) setMotion(MOTION_IDLE);
    if (isWalker) setMotion(MOTION_WALK);
}

void Player::drawMotionDown() {
    if (drawRow(hasHeroRows() ? +HeroRow::DOWN : +UnitRow::DOWN)) {
        const int upright = isHero() || kind() == KIND_VEHICLE ? MOTION_IDLE : MOTION_WALK;
        // A pending stun follows the fall. The exchange clears the flag in the same step, so the
        // next fall ends upright unless a new stun is waiting.
        endLockedMotion(std::exchange(stunPending, false) ? MOTION_STUN : upright);
    }
    setMove();
}

// The row is the one that setMotion chose.
void Player::drawMotionDie() {
    // Dying has two parts: the fall plays its row once and leaveRemains switches to the second, in
    // which the body fades and is then marked for removal. The main hero fades too but is not
    // marked here.
    if (motionPhase == DEATH_FALLS) {
        if (drawRow(aniIndex)) leaveRemains();
    } else if (drawFadingRow(aniIndex)) {
        if (!isMainHero()) removed = true;
    }
    setMove();
}

void Player::leaveRemains() {
    fadeAlpha = 1;
    motionPhase = DEATH_FADES;
    // Only enemies leave something behind, and nothing falls in the tutorial.
    if (enemySide && !graphics->tutorialMode) dropItem(*this);
    // An enemy or ally that another unit succeeds skips the fading.
    if (successionOf(id())) removed = true;  // at once, to make way for it
}

void Player::drawMotionVictory() {
    // Zombies do not cheer; they go on as if idle.
    if (kind() == KIND_ZOMBIE) return drawMotionIdle();
    drawCheer(UnitRow::VICTORY, UnitRow::VICTORY_LOOP);
}

void Player::drawCheer(int firstRow, int loopingRow) {
    // Phase 0 plays the opening row once; from then on the looping row repeats until another
    // motion is set.
    if (motionPhase != 0) {
        drawLoop(loopingRow);
    } else if (drawRow(firstRow)) {
        motionPhase = 1;
        ticker.reset(-1);
    }
}

void Player::drawMotionRemove() {
    // A set with a row for leaving plays it and the unit is gone at its end. Others draw one more
    // idle frame, so that this one is not blank, and then leave through the dying motion.
    if (ani && ani->row(UnitRow::REMOVE)) {
        if (drawRow(UnitRow::REMOVE)) removed = true;
        return;
    }
    drawRow(UnitRow::IDLE);
    setMotion(MOTION_DIE);
}

void Player::drawMotionTaken(Vec2 place) {
    constexpr int heroRow = 27;

    // Scale, flip and rotation are set on the shared graphics object, so the guard puts them back
    // before the next unit is drawn.
    const KSDrawGuard guard(*graphics);
    setLook(unitScale, facingFlipped);
    graphics->setAniRotate(330);
    aniIndex = isHero() ? heroRow : UnitRow::IDLE;
    drawAni(ani, place, aniIndex, ticker);

    // While it is carried, target points to the carrier. If the carrier is gone or dying, the unit
    // is let go and stands idle.
    const Player* const carrier = target;
    if (!carrier || carrier->isDying()) endLockedMotion(MOTION_IDLE);
}
