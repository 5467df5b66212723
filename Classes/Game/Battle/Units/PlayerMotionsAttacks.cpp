// The motions in which a unit attacks.

#include <algorithm>

#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Battle/Units/MotionRows.h"
#include "Classes/Game/Battle/Units/Player.h"
#include "engine/KSRandomUtility.h"

namespace {

// Their second attack begins with a leap at an opponent.
constexpr bool leaps(int id) {
    return id == ZOMBIE_LEAPER1 || id == ZOMBIE_LEAPER2 || id == ZOMBIE_LEAPER3 || id == ZOMBIE_LEAPER4;
}

void leapAtOpponent(Player& unit) {
    const Player* const prey = Battle::units().findNearbyPlayer(unit, !unit.enemySide);
    // Only x changes, so the attacker keeps its lane. It does not leap onto the player's base or
    // at an opponent that cannot be hit just now.
    if (prey && prey != &unit && prey != Battle::units().myBase && prey->canHit()) unit.pos.x = prey->pos.x;
}

}  // namespace

// ---- What all attacks share ----

int Player::drawAttack(const AttackPhases& phases, SkillInfo* skill) {
    // Keeps the phase within the three entries of the table, whatever motionPhase holds.
    const int phase = std::clamp<int>(motionPhase, PHASE_WIND_UP, PHASE_RECOVERY);
    // Callers get PHASE_NONE while the row runs and the finished phase once at its end, so they
    // act on a phase's end exactly once.
    if (!drawHitRow(phases[phase].row, phases[phase].slot, skill)) return PHASE_NONE;

    const auto rewind = [&](int which) {
        if (phases[which].slot != SLOT_NONE) resetAttackInfo(phases[which].slot);
    };
    // The finished slot is made ready to strike again, and so is the next one unless this was the
    // recovery.
    rewind(phase);
    if (phase != PHASE_RECOVERY) {
        rewind(phase + 1);
        // Leads from the wind-up to the strike but also from a strike to another one. The strike
        // therefore repeats until the caller sets PHASE_RECOVERY.
        setPhase(PHASE_STRIKE);
    }
    return phase;
}

bool Player::drawHitRow(int row, int slot, SkillInfo* skill, KSTicker& clock) {
    // checkHit can change the motion or the phase. Both are kept from before, so that the end of
    // the old row is not taken for the end of the new phase.
    const int attack = motion;
    const int phase = motionPhase;
    const bool ended = drawRow(row, clock);
    if (slot != SLOT_NONE) checkHit(slot, skill, clock);
    return ended && motion == attack && motionPhase == phase;  // a bomber's blast starts its recovery
}

// If canAttack picks the same attack, the phase is left alone and the strike repeats without a
// recovery. Any other answer ends the strike, and nextMotion keeps it until the recovery is over.
void Player::chooseNextMotion() {
    attackCheckTimer = 0;
    nextMotion = canAttack();
    if (nextMotion != motion) motionPhase = PHASE_RECOVERY;
}

// ---- The two attacks ----

void Player::drawMotionAttack_1() {
    AttackPhases phases = phasesAround(UnitRow::ATTACK_1, SLOT_ATTACK_1);
    // This attack can hit during its wind-up as well, through a slot of its own.
    phases[PHASE_WIND_UP].slot = SLOT_ATTACK_1_WIND_UP;

    switch (drawAttack(phases, attackSkill(0))) {
        case PHASE_STRIKE: chooseNextMotion(); break;
        case PHASE_RECOVERY: endAttack(nextMotion == MOTION_NONE ? MOTION_WALK : nextMotion, ZOMBIE_BOMBER);
    }
    setMove();
}

void Player::drawMotionAttack_2() {
    const int ended = drawAttack(phasesAround(attackRow(SLOT_ATTACK_2), SLOT_ATTACK_2), attackSkill(1));
    // The leap falls between the wind-up's last frame and the strike's first, so the strike lands
    // where the opponent stood at that moment.
    if (ended == PHASE_WIND_UP && leaps(id())) leapAtOpponent(*this);
    if (ended == PHASE_STRIKE) chooseNextMotion();
    // Unlike the first attack, this one always goes back to walking; nextMotion only decides
    // whether the strike repeats.
    if (ended == PHASE_RECOVERY) endAttack(MOTION_WALK, ZOMBIE_HEAVY_BOMBER);

    if (!enemySide) knockActive = false;
    setMove();
}

// The zombie that blows itself up with this attack is gone after it.
void Player::endAttack(int next, eUnitId bomber) {
    // Returns before setMotion, so a unit already counted as dead does not start another motion.
    if (id() == bomber) {
        removed = true;
        return Battle::manager().procEnemyDie(*this);
    }
    checkBackMove();
    setMotion(next);
}

// ---- Skills ----

void Player::drawMotionSkill_1() { drawSkillOfSlots(0, attackSkill(2)); }

// The wind-up hits with skill 2, the later phases with skill 3. The choice is made before
// drawAttack moves the phase on.
void Player::drawMotionSkill_2() { drawSkillOfSlots(1, skillAt(motionPhase == PHASE_WIND_UP ? 2 : 3)); }

// Each phase plays the row that its slot is bound to.
void Player::drawSkillOfSlots(int index, SkillInfo* skill) {
    const auto phase = [&](int firstSlot) {
        return AttackPhase{attackRow(firstSlot + index), firstSlot + index};
    };

    const int ended =
        drawAttack({phase(SLOT_SKILL_WIND_UP), phase(SLOT_SKILL), phase(SLOT_SKILL_RECOVERY)}, skill);
    // The first strike is not counted: with motionRepeat at 2 the strike plays three times, as the
    // counter goes to 1, 0 and then -1.
    if (ended == PHASE_STRIKE && --motionRepeat < 0) motionPhase = PHASE_RECOVERY;
    if (ended == PHASE_RECOVERY) setMotion(MOTION_WALK);

    if (!enemySide) knockActive = false;
    setMove();
}

// ---- The parasite sits on its target and bites ----

void Player::drawMotionParasiteAttack() {
    if (motionPhase == PHASE_WIND_UP) {
        if (drawRow(UnitRow::ATTACK_1 - 1)) jumpOnHost();
    } else if (motionPhase == PHASE_STRIKE) {
        drawBite();
    } else if (drawRow(UnitRow::ATTACK_1 + 1)) {
        setMotion(MOTION_WALK);
    }
    setMove();
}

void Player::jumpOnHost() {
    constexpr std::array<int, 3> biteRows = {UnitRow::ATTACK_1, 8, 9};

    // Each jump picks one of three bite rows, which then serves for all its bites.
    setAttackInfo(SLOT_ATTACK_1, biteRows[randomBelow(biteRows.size())]);
    resetAttackInfo(SLOT_ATTACK_1);
    // Two or three bites, since drawBite stops when the counter reaches 0.
    motionRepeat = 2 + randomBelow(2);
    if (!target) pos.x += setScale() * 100;
    // Relies on the order of the motions: a target in one that comes after MOTION_STUN cannot be
    // sat on, so the jump goes straight to its recovery.
    if (!target || target->motion > MOTION_STUN) return setPhase(PHASE_RECOVERY);

    setPhase(PHASE_STRIKE);
    // Kept because drawBite puts the parasite back on its own height when it gets off.
    savedY = pos.y;
    pos.y = target->pos.y + 10;  // in front of it
}

void Player::drawBite() {
    if (target) {
        aniIndex = attackRow(SLOT_ATTACK_1);
        // Drawn at the target's place on the screen, so it clings to the target wherever that
        // moves.
        const bool ended = drawAni(ani, target->screenPos, aniIndex, ticker);
        checkHit(SLOT_ATTACK_1, skillAt(0));
        // The hit may have put the parasite into another motion, which the lines below must not
        // disturb.
        if (motion != MOTION_PARASITE) return;
        if (ended) {
            resetAttackInfo(SLOT_ATTACK_1);
            ticker.reset(1);
            --motionRepeat;
        }
    }
    // It stays on while bites are left and the target is still there and in a motion up to
    // MOTION_STUN.
    if (target && motionRepeat > 0 && target->motion <= MOTION_STUN) return;

    setPhase(PHASE_RECOVERY);
    // It lands beside the target at its old height; without a target it keeps its x.
    pos = {target ? target->pos.x + setScale() * 100 : pos.x, savedY};
}
