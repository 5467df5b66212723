// A hero's attacks and skills.

#include <utility>

#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Battle/Units/MotionRows.h"
#include "Classes/Game/Battle/Units/PlayerHero.h"
#include "Classes/Game/Dialogue/DialogueManager.h"

namespace {

// These ids have a course of their own; drawSkill() sends any other id, and an empty slot, to the
// default one.
enum SkillId { SKILL_AIR_SUPPORT = 2004, SKILL_CHANNELLED = 2005 };

constexpr int greatestSkill = 2;  // of the three

}  // namespace

// ---- Attacks ----

void PlayerHero::drawMotionAttack_1() { drawPlainAttack(HeroRow::ATTACK_1, SLOT_ATTACK_1); }

void PlayerHero::drawMotionAttack_2() { drawPlainAttack(HeroRow::ATTACK_2, SLOT_ATTACK_2); }

// Both plain attacks run through here. The next motion is chosen when the strike ends, but while
// the recovery is played it waits in nextMotion and is started only after that.
void PlayerHero::drawPlainAttack(int row, int slot) {
    const int ended = drawAttack(phasesAround(row, slot), nullptr);
    if (ended == PHASE_STRIKE) {
        checkBackMove();
        chooseNextMotion();
        // A boss winds up for each blow.
        const bool pauses = slot == SLOT_ATTACK_1 && this == Battle::units().boss;
        // Retreating, or a boss on its first attack, plays the recovery before anything else.
        if (retreating || pauses) motionPhase = PHASE_RECOVERY;
    } else if (ended == PHASE_RECOVERY) {
        // Taking the choice out of nextMotion keeps it from being used a second time. No choice,
        // or a mere walk, gives way to restingMotion().
        const int next = std::exchange(nextMotion, MOTION_NONE);
        startMotion(next == MOTION_NONE || next == MOTION_WALK ? restingMotion() : next);
    }
    setMove();
}

// The gauge is emptied only when the wind-up has ended, so a combo broken off before that does not
// reach spendCombo(). After the recovery canAttack() picks the next motion, and MOTION_NONE from
// it means rest.
void PlayerHero::drawMotionAttack_3() {
    const int ended = drawAttack(phasesAround(HeroRow::COMBO, SLOT_COMBO), nullptr);
    if (ended == PHASE_WIND_UP) {
        spendCombo();
    } else if (ended == PHASE_STRIKE) {
        attackCheckTimer = 0;
        motionPhase = PHASE_RECOVERY;
    } else if (ended == PHASE_RECOVERY) {
        const int next = canAttack();
        startMotion(next == MOTION_NONE ? restingMotion() : next);
    }
    setMove();
}

// Only those count that the player has brought about himself.
void PlayerHero::spendCombo() {
    comboGauge = 0;
    if (!isMainHero() || autoAdvance) return;

    Battle::messages().addComboAttackMessage();
    ++Battle::stage().missionCounter;
    Battle::manager().setMissionMessage(MISSION_COMBO);
}

// ---- Skills ----

bool PlayerHero::doSkill(int index) {
    // The passive skills lie behind the active ones in the same table, so an index that reaches
    // them counts as no skill at all.
    SkillInfo* const skill = index >= 0 && index < PlayerInfo::activeSkills ? skillTable[index] : nullptr;
    // The order of the motion values matters here: all that come after MOTION_STUN refuse the
    // skill.
    if (!skill || motion > MOTION_STUN) return false;

    setMotion(MOTION_SKILL_1);  // for all three
    // setMotion() may refuse, so the motion is read back. The cooldown is spent only past this
    // point, and a refused skill costs nothing.
    if (motion != MOTION_SKILL_1) return false;

    canChangeMotion = false;
    currentSkill = index;
    skill->cooldown = skill->cooldownStart;
    resetAttackInfo(SLOT_SKILL_WIND_UP + index);
    announceSkill();
    return true;
}

void PlayerHero::announceSkill() {
    if (captionOff) return;

    captionOn = true;
    captionTicker.reset(1);
    if (currentSkill == greatestSkill && isMainHero() && !enemySide) Battle::hud().setHeroSkillEffect();
}

// An empty slot gives -1 and so the default course. The two special courses are reached only with
// a skill present, which is why they use the table's entry without a test.
void PlayerHero::drawSkill() {
    const SkillInfo* const skill = skillTable[currentSkill];
    switch (skill ? skill->get(SKILL_ID) : -1) {
        case SKILL_AIR_SUPPORT: drawSkill2004(); break;
        case SKILL_CHANNELLED: drawSkill2005(); break;
        default: drawSkillDefaultDummy();
    }
}

// All of a skill but for when its strikes end.
int PlayerHero::drawSkillPhases() {
    // Each skill has three slots of attack data, one for each phase, found by adding currentSkill
    // to the first slot of each group.
    const int slot = SLOT_SKILL + currentSkill;
    AttackPhases phases = phasesAround(attackRow(slot), slot);
    phases[PHASE_WIND_UP].slot = SLOT_SKILL_WIND_UP + currentSkill;
    phases[PHASE_RECOVERY].slot = SLOT_SKILL_RECOVERY + currentSkill;

    const int ended = drawAttack(phases, skillTable[currentSkill]);
    if (ended == PHASE_RECOVERY) {
        endLockedMotion(restingMotion());
        if (isTutorialAt(STEP_USE_SKILL)) DialogueManager::Instance()->setNextStep();
    }
    setMove();
    return ended;
}

// Counts the strikes that have ended and moves on to the recovery at the given number. With 1, the
// first one is enough.
int PlayerHero::drawSkillDefault(int repeat) {
    const int ended = drawSkillPhases();
    if (ended == PHASE_STRIKE && ++motionRepeat >= repeat) motionPhase = PHASE_RECOVERY;
    return ended;
}

// Help flies in from beyond the screen's edge behind him.
void PlayerHero::drawSkill2004() {
    constexpr int flightRow = 4;

    // The strike's end is reported once, as the recovery follows it, so a single effect is sent
    // out for each use.
    if (drawSkillDefault(1) != PHASE_STRIKE) return;
    KSAnimationInfo* const set = Battle::findOrLoad("hero2_FX");
    if (!set) return;

    // Backward is a signed scale: positive when he is flipped, as his back is then to the right.
    // Unflipped at screen x 300 with scale 1, toEdge is -300 and the start lies 500 to his left,
    // 200 beyond the edge.
    const float backward = facingFlipped ? setScale() : -setScale();
    const float toEdge = (facingFlipped ? graphics->screenWidth : 0) - screenPos.x;
    const Vec2 start = pos + Vec2{toEdge + 200 * backward, -250 * setScale()};
    const SkillInfo& skill = *skillTable[currentSkill];
    FX* const effect = Battle::effects().addFX(FX_SKILL_2009, set, flightRow, 0, start, 1);
    if (!effect) return;

    effect->owner = this;
    effect->targetPos.x = pos.x + 150 * backward;
    effect->hitsOwnSide = enemySide;
    effect->flip = facingFlipped;
    effect->duration = skill.get(SKILL_DURATION) / 1000.0f;
    effect->carry(getDamage(&skill), &skill);
}

// He strikes on for the skill's duration, and nothing hurts him meanwhile.
void PlayerHero::drawSkill2005() {
    // The time runs only during the strikes and stands still while the animation is paused.
    if (motionPhase == PHASE_STRIKE && !graphics->getAniPause()) channelTime -= graphics->frameTime;

    const int ended = drawSkillPhases();
    if (ended == PHASE_WIND_UP) {
        // It is removing that protects him: addDamage() leaves the HP alone while it is set.
        removing = channelling = true;
        channelTime = skillTable[currentSkill]->get(SKILL_DURATION) / 1000.0f;
    }
    // Tested only when a strike ends, so the last one is played out. With 5 seconds and strikes of
    // 0.8 he stops after the seventh, at 5.6 seconds.
    if (ended == PHASE_STRIKE && channelTime < 0) motionPhase = PHASE_RECOVERY;
}
