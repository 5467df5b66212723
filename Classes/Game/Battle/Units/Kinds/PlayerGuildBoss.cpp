/*
 * Plays the boss as a body and an upper layer with a clock each, which setMotion restarts
 * together. currentAttack ties an attack's motion to its two rows, its slot and its skill, so both
 * layers draw from the same entry. The body repeats its row for as long as the attack lasts, and
 * the end of the upper row returns the boss to Idle, where the next attack is chosen.
 */
#include "Classes/Game/Battle/Units/Kinds/PlayerGuildBoss.h"

#include "Classes/Game/Battle/Battle.h"
#include "engine/KSRandomUtility.h"

namespace {

enum Row { ROW_IDLE = 0, ROW_ENTERS = 17, ROW_UPPER_IDLE = 27 };

constexpr int whimPercent = 50;

}  // namespace

const PlayerGuildBoss::Attack* PlayerGuildBoss::currentAttack() const {
    static constexpr Attack variant{MOTION_ATTACK_1, 41, 21, SLOT_ATTACK_1, 0};
    static constexpr std::array<Attack, 4> attacks{{
        {MOTION_ATTACK_1, 5, 20, SLOT_ATTACK_1, 0},
        {MOTION_ATTACK_2, 9, 22, SLOT_ATTACK_2, 1},
        {MOTION_SKILL_1, 12, 24, SLOT_SKILL, 2},
        {MOTION_SKILL_2, 15, 28, SLOT_SKILL + 1, 3},
    }};

    // Asked before the table, whose first entry has the same motion and would hide the variant.
    if (motion == variant.motion && secondVariant) return &variant;
    const auto attack = std::ranges::find(attacks, motion, &Attack::motion);
    return attack == attacks.end() ? nullptr : &*attack;
}

void PlayerGuildBoss::setMotion(int newMotion) {
    if (newMotion == MOTION_DIE && isDying()) return;

    motion = newMotion;
    ticker.reset(1);
    secondTicker.reset(1);

    const Attack* const attack = currentAttack();
    if (!attack) return;
    // The strike is set up from the upper row, since that is the layer that hits.
    setAttackInfo(attack->slot, attack->upperRow);
    resetAttackInfo(attack->slot);
}

// ---- The body ----

void PlayerGuildBoss::prePaint() {
    procFrame();
    drawBody(unitScale, false, [this] { drawMotion(); });
}

void PlayerGuildBoss::drawMotion() {
    if (const Attack* const attack = currentAttack()) {
        if (drawRow(attack->bodyRow)) ticker.reset(1);
        return;
    }

    switch (motion) {
        case MOTION_DIE: return drawMotionDie();
        case MOTION_GEN: return drawMotionGen();
        case MOTION_REMOVE: return drawMotionRemove();
        default: return drawMotionIdle();
    }
}

void PlayerGuildBoss::drawMotionIdle() {
    // A new choice is made only when the idle row has run through, not in each frame.
    if (!drawRow(ROW_IDLE)) return;

    ticker.reset(1);
    const int next = canAttack();
    if (retreating) checkBackMove();
    if (next != MOTION_NONE && next != MOTION_WALK) return setMotion(next);
    // With no attack to make, half of the rounds stay idle. The other half is split evenly between
    // the two variants of Attack_1, a quarter of the rounds each.
    if (randomBelow(100) >= whimPercent) return;

    secondVariant = randomBelow(2) == 1;
    setMotion(MOTION_ATTACK_1);
}

void PlayerGuildBoss::drawMotionGen() {
    if (!drawRow(ROW_ENTERS)) return;

    setMotion(MOTION_IDLE);
    // The battle starts running only when the entry row has ended.
    Battle::manager().setState(BATTLE_RUNNING);
}

// In both layers, so at twice its pace.
void PlayerGuildBoss::drawMotionDie() {
    if (drawRow(ROW_IDLE)) removed = true;
}

// ---- The upper layer, whose row ends an attack ----

void PlayerGuildBoss::postPaint() {
    const KSDrawGuard guard(*graphics);
    setLook(unitScale, false);

    if (const Attack* const attack = currentAttack()) {
        if (drawHitRow(attack->upperRow, attack->slot, skillAt(attack->skill), secondTicker)) {
            setMotion(MOTION_IDLE);
        }
    } else if (isDying()) {
        drawMotionDie();
    } else if (motion != MOTION_GEN && motion != MOTION_REMOVE) {
        drawMotionIdleUp();
    }
}

void PlayerGuildBoss::drawMotionIdleUp() {
    if (drawRow(ROW_UPPER_IDLE, secondTicker)) secondTicker.reset(-1);
}
