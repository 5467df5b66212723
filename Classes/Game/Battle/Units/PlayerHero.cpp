// A hero's frame, and the motions in which he doesn't fight.

#include "Classes/Game/Battle/Units/PlayerHero.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Battle/Units/MotionRows.h"
#include "Classes/Game/Dialogue/DialogueManager.h"
#include "engine/KSRandomUtility.h"

// ---- A frame ----

void PlayerHero::prePaint() {
    // A row of the hero's own set, unlike the other markers, which come from the common one.
    constexpr int ownMarkerRow = 27;

    // Leaves screenPos where drawMotion has put it, far to the left; setScreenPos would bring him
    // back into view.
    if (motion == MOTION_OFF_SCREEN) return;
    setScreenPos();  // or the marker would trail him by a frame
    if (id() != UNIT_MARKED_HERO) return drawHeroMarker(CommonHeroRow::MARKER_BELOW, underMarkerTicker);
    if (isDying()) return;

    const KSDrawGuard guard(*graphics);
    setLook(unitScale, facingFlipped);
    graphics->drawAni(ani, screenPos, ownMarkerRow, &underMarkerTicker);
}

void PlayerHero::paint() {
    drainCombo();
    procFrame();
    // The goal is settled before the body is drawn, because drawMotionWalk reads it in the same
    // frame. Guarding the bus goes before a rescue, which is asked only if the bus gives no goal.
    escortGoal = busGuardProc();
    if (!escortGoal) escortGoal = rescueModeProc();

    drawBody(unitScale, facingFlipped, [this] { drawMotion(); });
    procMainTainTime();
    drawEmoticon();
    drawCaption();
    escortWait -= graphics->frameTime;
}

void PlayerHero::postPaint() { drawHeroMarker(CommonHeroRow::MARKER_ABOVE, overMarkerTicker); }

// Each time comboTime runs out without being renewed, a third of comboMax is lost: with a maximum
// of 90, a gauge of 50 falls to 20 and then to 0. A pause stops the clock.
void PlayerHero::drainCombo() {
    if (graphics->getAniPause()) return;
    comboTimer -= graphics->frameTime;
    if (comboTimer >= 0) return;

    comboTimer = comboTime;
    comboGauge = std::max(comboGauge - comboMax / 3, 0.0f);
}

void PlayerHero::drawHeroMarker(int row, KSTicker& clock) {
    // In a stage only the main hero is marked; in other battles each hero is, red on the enemy's
    // side.
    if (Battle::stage().type == BATTLE_STAGE && !isMainHero()) return;
    drawMarker(row, clock, enemySide ? 0xff0000 : 0xffffff);
}

void PlayerHero::drawCaption() {
    constexpr int nameObject = 1;

    const SkillInfo* const skill = skillTable[currentSkill];
    if (!captionOn || !skill) return;

    KSAnimationInfo* const set = Battle::hud().gameUiAni;
    graphics->setObjStrAllFrame(set, UI_ROW_SKILL_CAPTION, nameObject, skill->text);
    // The caption switches itself off when its row has played to the end.
    captionOn = !graphics->drawAni(set, getMsgPos(true), UI_ROW_SKILL_CAPTION, &captionTicker);
}

// Only the hero whom the player steers moves the camera.
void PlayerHero::playFrameEvents(KSAnimationInfo* set, int row, int frame) {
    if (!autoAdvance) Battle::map().playFrameEvent(ani, row, frame);
    addFrameEffect(set, row, frame, FRAME_LOWER_EFFECT_ROW);
    addFrameEffect(set, row, frame, FRAME_EFFECT_ROW);
    Battle::playSound(graphics->getFrameInfo(ani, row, frame, FRAME_SOUND));
}

bool PlayerHero::isTutorialAt(TutorialStep step) const {
    return graphics->tutorialMode && DialogueManager::Instance()->isTutorialAt(battleTutorial, step);
}

// ---- Motions ----

void PlayerHero::startMotion(int chosen) {
    // Skills must pass through doSkill, which takes the skill's place counted from MOTION_SKILL_1
    // and may refuse. He then goes to his resting motion, so he isn't left without one.
    if (chosen < MOTION_SKILL_1 || chosen > MOTION_SKILL_3) return setMotion(chosen);
    if (!doSkill(chosen - MOTION_SKILL_1)) setMotion(restingMotion());
}

// The battle's scenes break off even a skill.
void PlayerHero::leaveMotion() {
    Player::leaveMotion();
    // removing is cleared only if he was channelling, and only once, so a removal that has another
    // cause stays in force.
    if (std::exchange(channelling, false)) removing = false;
}

void PlayerHero::drawMotion() {
    constexpr float farOff = -9999;

    // Motions not listed here are left to Player, which also calls back the hero's own versions of
    // the shared ones.
    switch (motion) {
        case MOTION_TO_BUS: return drawMotionComeCloseBus();
        case MOTION_TO_RESCUE: return drawMotionCitizenRescue();
        case MOTION_COMBO: return drawMotionAttack_3();
        case MOTION_SKILL_1:
        case MOTION_SKILL_2:
        case MOTION_SKILL_3: return drawSkill();
        case MOTION_VEHICLE_ARRIVES: return drawMotionGenVehicle();
        case MOTION_BOARD: return drawMotionRideVehicle();
        case MOTION_VEHICLE_STARTS: return drawMotionVehicleReadyOk();
        case MOTION_VEHICLE_WAITS: return drawMotionVehicleReady();
        case MOTION_OFF_SCREEN: screenPos.x = farOff; return;
        case MOTION_PARASITE:  // a hero's set has no rows for these
        case MOTION_GEN_UNDERGROUND:
        case MOTION_GEN_AIRBORNE:
        case MOTION_GEN_ON_SCREEN: return;
        default: return Player::drawMotion();
    }
}

void PlayerHero::drawMotionGen() {
    // Set again in every frame until the row ends, so nothing can break off his appearance;
    // endLockedMotion then moves him on.
    canChangeMotion = false;
    if (!drawRow(HeroRow::APPEAR)) return;

    removing = false;
    // Before or after the fight itself he stands idle instead of setting off.
    endLockedMotion(Battle::manager().state == BATTLE_RUNNING ? restingMotion() : MOTION_IDLE);
}

void PlayerHero::drawMotionVictory() {
    canChangeMotion = false;
    drawCheer(HeroRow::VICTORY, HeroRow::VICTORY_LOOP);
}

// In hero battles the fallen stay where they lie.
void PlayerHero::drawMotionDie() {
    const eBattleType type = Battle::stage().type;
    // Falling passes into fading when the row ends. In BATTLE_HERO that step is skipped, so he
    // never fades and isn't removed.
    if (motionPhase == DEATH_FALLS) {
        if (isMainHero() && Battle::units().ridingHero) dropRider();
        if (drawRow(HeroRow::DIE) && type != BATTLE_HERO) {
            motionPhase = DEATH_FADES;
            // drawFadingRow only counts down, so it needs its starting value here.
            fadeAlpha = 1;
        }
    } else if (drawFadingRow(HeroRow::DIE, 2) && type != BATTLE_WARIGARI && !isMainHero()) {
        // The main hero is never marked as removed here, nor is anyone in BATTLE_WARIGARI, even
        // when the fade is over.
        removed = true;
    }
    setMove();
}

void PlayerHero::drawMotionRemove() {
    if (drawRow(HeroRow::REMOVE)) removed = true;
}

void PlayerHero::drawMotionGetOff() {
    if (drawRow(HeroRow::GET_OFF)) endLockedMotion(MOTION_IDLE);
}

// ---- Walking ----

int PlayerHero::walkRow() const { return retreating ? HeroRow::WALK_BACK : HeroRow::WALK; }

// He doesn't walk on ahead of those whom he escorts.
void PlayerHero::drawMotionWalk() {
    // With the goal behind him, at a smaller x, he plays the idle row while the motion stays the
    // walk, so he goes on as soon as the goal has passed him.
    drawLoop(escortGoal && escortGoal->pos.x < pos.x ? HeroRow::IDLE : walkRow());
    setMove();
    // May change the motion, yet the rest of this frame still runs as a walk.
    if (autoAdvance && !retreating && Battle::manager().isPlaying()) lookAhead();
    if (kind() != KIND_VEHICLE) procFootsteps();
    if (retreating && isMainHero()) procRetreat();
}

void PlayerHero::lookAhead() {
    const bool atMapEnd = pos.x > Battle::map().mapWidth - Battle::scaled(100);
    // At the world boss's end of the map he stops 100 scaled units short instead of walking on.
    if (Battle::stage().type == BATTLE_WORLD_BOSS && atMapEnd) return setMotion(MOTION_IDLE);

    const int chosen = canAttack();
    // Starting the walk again would restart a motion that is already running, so it counts as no
    // choice.
    if (chosen != MOTION_NONE && chosen != MOTION_WALK) startMotion(chosen);
}

// With each he raises dust, and thinks of stepping back.
void PlayerHero::procFootsteps() {
    if (graphics->getAniPause()) return;
    footstepTimer -= graphics->frameTime;
    if (footstepTimer >= 0) return;

    footstepTimer = footstepInterval;
    // The feet alternate: the first print lies 5 below his position, the next 5 above, both
    // scaled.
    const Vec2 foot = pos + Vec2{0, (footstep++ % 2 != 0 ? -5 : 5) * setScale()};
    if (KSAnimationInfo* const set = Battle::units().commonHeroAni) {
        Battle::effects().addFX(FX_NORMAL, set, CommonHeroRow::FOOTSTEP, FX::playOnce, foot, 1);
    }
    // Asked once a footstep and not once a frame, so the chance in it doesn't depend on the frame
    // rate.
    checkBackMove();
}

// When the player has walked him back for long enough, he turns round.
void PlayerHero::procRetreat() {
    retreatTime -= graphics->frameTime;
    if (retreatTime >= 0) return;

    // turnedBack makes setMove cancel any knock-back from now on, and the reset clears the one in
    // progress.
    facingFlipped = turnedBack = true;
    retreating = false;
    resetKnockBack();
}

void PlayerHero::setMove() {
    // Must come before Player::setMove, which would otherwise still move him by the knock-back.
    if (turnedBack && !graphics->getAniPause()) knockActive = false;
    Player::setMove();
}

// The player's other heroes back away from a boss or a base, the more often the more they are hurt.
void PlayerHero::checkBackMove() {
    const eBattleType type = Battle::stage().type;
    if (type == BATTLE_HERO) return retreatFromFront(1.5f);

    // A boss goes before the base. With neither there is nothing to back away from.
    const Player* const threat = Battle::units().boss ? Battle::units().boss : Battle::units().enemyBase;
    if (!threat || enemySide || isMainHero() || type == BATTLE_PROLOGUE) return;

    const float distance = std::abs(threat->pos.x - pos.x);
    // At full HP the chance is 70 - 50, so 20 in 100; at 20 percent it is 60. He starts only
    // within 200 of the threat. The limit for stopping is drawn anew each time from 300, 400 or
    // 500, and lies above 200, so he doesn't flicker between the two states.
    if (!retreating && randomBelow(100) < 70 - hpPercent() / 2) {
        retreating = distance < Battle::scaled(200);
    } else if (distance > Battle::scaled(100) * (3 + randomBelow(3))) {
        retreating = false;
    }
}
