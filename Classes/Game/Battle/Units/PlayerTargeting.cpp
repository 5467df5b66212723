// What a unit attacks next, and when the hits of an attack are due.

#include <algorithm>

#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Battle/Units/Player.h"
#include "engine/KSMath.h"
#include "engine/KSRandomUtility.h"

namespace {

constexpr float healerGap = 100;  // that it leaves to those ahead

// Ties an attack's motion to its range, its cooldown and the slots of its hits. Choosing and
// timing both look attacks up in the table below.
struct Attack {
    eMotion motion;
    eUnitArea range;
    eUnitTimer cooldown;
    int slot;
    int windUpSlot;
};

// The strongest first.
constexpr Attack attacks[] = {
    {MOTION_SKILL_3, AREA_SKILL_3, UNIT_TIMER_SKILL3, SLOT_SKILL + 2, SLOT_SKILL + 2},
    {MOTION_SKILL_2, AREA_SKILL_2, UNIT_TIMER_SKILL2, SLOT_SKILL + 1, SLOT_SKILL_WIND_UP + 1},
    {MOTION_SKILL_1, AREA_SKILL_1, UNIT_TIMER_SKILL1, SLOT_SKILL, SLOT_SKILL_WIND_UP},
    {MOTION_ATTACK_2, AREA_ATTACK_2, UNIT_TIMER_ATTACK2, SLOT_ATTACK_2, SLOT_ATTACK_2_WIND_UP},
    {MOTION_ATTACK_1, AREA_ATTACK_1, UNIT_TIMER_ATTACK1, SLOT_ATTACK_1, SLOT_ATTACK_1_WIND_UP},
};

// Takes the first match in list order, which need not be the nearest. Null if none fits or the
// list is empty.
template <class Wanted>
Player* firstOf(std::span<Player* const> units, Wanted wanted) {
    const auto found = std::ranges::find_if(units, [&](const Player* unit) { return wanted(*unit); });
    return found == units.end() ? nullptr : *found;
}

bool searchesEveryFrame() {
    const eBattleType type = Battle::stage().type;
    return type == BATTLE_HERO || type == BATTLE_WORLD_BOSS || type == BATTLE_CAMP;
}

bool isInjured(const Player& unit) { return unit.get(PLAYER_HP) < unit.get(PLAYER_MAXHP); }

bool isInHealersCare(const Player& unit) { return unit.kind() != KIND_BASE_UNIT && unit.canHit(); }

// Walls are found by address in their side's list. Beyond them, the enemy has a base and a sub
// gate, the player a base only.
bool isStructure(const Player& unit, bool ofEnemy) {
    const PlayerManager& units = Battle::units();
    const auto& walls = ofEnemy ? units.enemyWalls : units.myWalls;
    if (std::ranges::find(walls, &unit) != walls.end()) return true;
    return ofEnemy ? &unit == units.enemyBase || &unit == units.subGate : &unit == units.myBase;
}

}  // namespace

// ---- Where it is ----

bool Player::liesIn(const _HitRectF& rect, Vec2 origin, float scale) const {
    // A unit without a body lies in no area.
    const _HitRectF* const body = getHitRect();
    return body && KSMath::isCollisionRectX(origin, pos, rect, *body, scale, unitScale);
}

Vec2 Player::randomBodyPoint() const {
    const _HitRectF* const body = getHitRect();
    if (!body) return pos;

    const float x = body->x + randomBelow(static_cast<int>(body->width));
    const float y = body->y + randomBelow(static_cast<int>(body->height));
    return pos + Vec2{x, y};
}

// ---- Choosing ----

int Player::canAttack() {
    // The answer is the motion to take up next, and MOTION_NONE leaves the present one alone.
    if (!Battle::manager().isPlaying() || graphics->getAniPause() || attackCheckTimer > 0) return MOTION_NONE;

    // Set before the search, so that one without success has to wait for the next interval as
    // well.
    attackCheckTimer = searchesEveryFrame() ? 0 : searchInterval;
    // A unit that retreatFromFront has marked walks before any attack is considered, but only in
    // battles that search every frame.
    if (searchesEveryFrame() && retreating) return MOTION_WALK;

    for (const Attack& attack : attacks) {
        const _HitRectF* const range = getRect(areas[attack.range]);
        // A missing area means that the unit lacks this attack. One that still cools down is
        // passed over for a weaker one.
        if (!range || !getDoneDelay(attack.cooldown)) continue;

        if (Player* const found = findTarget(attack.motion, range)) {
            // The target must be in place first, since canEtcAttack looks at its motion.
            target = found;
            return canEtcAttack(attack.motion);
        }
        // This sets motion directly and the search goes on. waitForCooldown then sees the new
        // motion.
        if (id() == ZOMBIE_HEALER) followAllies();
    }
    return waitForCooldown();
}

Player* Player::findTarget(int attack, const _HitRectF* range) const {
    // For a healer the choice of attack changes only the range, since it looks for injured allies
    // with all of them. The medics do so with their second attack alone and fight with the others.
    if (id() == ZOMBIE_HEALER) return findPatient(range);
    if (attack == MOTION_ATTACK_2 && (id() == UNIT_MEDIC || id() == UNIT_SUMMONED_MEDIC)) {
        return firstOf(allies(), [&](const Player& ally) { return reaches(range, ally) && isInjured(ally); });
    }
    return firstOf(opponents(), [&](const Player& unit) { return canReach(range, unit) && mayAttack(unit); });
}

Player* Player::findOpponent(const _HitRectF* range) const {
    return firstOf(opponents(), [&](const Player& unit) { return canReach(range, unit); });
}

Player* Player::findPatient(const _HitRectF* range) const {
    return firstOf(allies(), [&](const Player& ally) {
        return reaches(range, ally) && isInHealersCare(ally) && isInjured(ally);
    });
}

bool Player::mayAttack(const Player& other) const {
    const bool isWrecker = id() == UNIT_WRECKER || id() == ZOMBIE_WRECKER;
    // A wrecker passes over everything but the other side's structures, so it finds no target
    // among plain units.
    return !isWrecker || isStructure(other, !enemySide);
}

// A healer with nobody to heal never goes first.
void Player::followAllies() {
    const Player* const ahead = firstOf(allies(), [this](const Player& ally) {
        // Positive for an ally nearer the other side's end. An enemy healer at 800 with an ally at
        // 650 has a lead of 150 before it, more than the gap of 100 at scale 1, and walks on.
        const float lead = enemySide ? pos.x - ally.pos.x : ally.pos.x - pos.x;
        return lead > Battle::scaled(healerGap) && isInHealersCare(ally);
    });
    motion = ahead ? MOTION_WALK : MOTION_IDLE;
}

// Heroes and bosses stand before an opponent until they can strike again. Others walk on.
int Player::waitForCooldown() {
    const _HitRectF* const range = getRect(areas[AREA_ATTACK_1]);
    // This is for heroes and units with a boss gauge, and only while the first attack cools down.
    // If that attack is ready, the search has already failed to find it a target.
    if (!range || getDoneDelay(UNIT_TIMER_ATTACK1) || !(bossGauge || isHero())) return MOTION_NONE;
    if (motion != MOTION_IDLE && motion != MOTION_WALK) return MOTION_NONE;

    Player* const near = firstOf(opponents(), [&](const Player& unit) { return reaches(range, unit); });
    // One that stood waiting walks again once nobody is in reach, and one that walks just goes on.
    if (!near) return motion == MOTION_IDLE ? MOTION_WALK : MOTION_NONE;

    target = near;
    return MOTION_IDLE;
}

int Player::canEtcAttack(int attack) {
    const bool isPlain = attack == MOTION_ATTACK_1;
    // The parasite's plain attack becomes a motion of its own unless its target is already taken.
    // It returns before the cooldown is reset.
    if (!isHero() && isPlain && id() == ZOMBIE_PARASITE && !(target && target->motion == MOTION_TAKEN)) {
        return MOTION_PARASITE;
    }

    resetDelayMotion(attack);
    // From here on it concerns heroes only: a full gauge turns the plain attack into a combo.
    if (!isHero() || (isPlain && comboGauge != comboMax)) return attack;

    comboTimer = comboTime;
    if (isPlain) {
        ++comboCount;
        return MOTION_COMBO;
    }
    // Any attack but the plain one costs a third of the full gauge and never takes it below zero.
    // With a maximum of 90, a gauge of 50 falls to 20, and the next such attack empties it.
    comboGauge = std::max(static_cast<float>(KSMath::round(comboGauge - comboMax / 3, 0)), 0.0f);
    return attack;
}

// True while nobody is within any of the unit's ranges. Cooldowns do not count, so an opponent in
// reach holds it even when no attack is ready. A healer decides by its first range alone.
bool Player::canMoveForAttack() const {
    if (!Battle::manager().isPlaying()) return false;

    for (const Attack& attack : attacks) {
        const _HitRectF* const range = getRect(areas[attack.range]);
        if (!range) continue;
        if (id() == ZOMBIE_HEALER) return !findPatient(range);
        if (findOpponent(range)) return false;
    }
    return true;
}

// ---- Timing ----

void Player::setAttackInfo(int slot, int row) {
    // Only frames with an attack type above zero count as hits.
    attackInfo[slot].read(ani, row,
                          [](const FRAMEINFO& frame) { return frame.props[FRAME_ATTACK_TYPE] > 0; });
}

// Makes the slot's hits ready to be fired again. If it is the strike slot of an attack, its
// cooldown starts over too; the other slots have none of their own.
void Player::resetAttackInfo(int slot) {
    attackInfo[slot].rewind();
    const auto attack = std::ranges::find(attacks, slot, &Attack::slot);
    if (attack != std::end(attacks)) resetDelay(attack->cooldown);
}

void Player::setRandomAttack() {
    const auto attack = std::ranges::find(attacks, motion, &Attack::motion);
    // Acts only while the unit performs the very attack that has several rows.
    if (motion != randomAttack.motion || attack == std::end(attacks)) return;

    const int row = randomAttack.rows[randomBelow(randomAttack.count)];
    // rows holds strike rows, and the wind-up lies one row before its strike, as in phasesAround.
    // Both slots must be read anew, or the hits would follow the timing of another row.
    setAttackInfo(attack->windUpSlot, row - 1);
    setAttackInfo(attack->slot, row);
}

bool Player::checkHit(int slot, SkillInfo* skill, const KSTicker& clock) {
    if (!procAttackInfo(slot, clock)) return false;

    // Taking the frame moves on to the next hit, even if the checks below then reject this one. It
    // cannot come due a second time.
    hitFrame = attackInfo[slot].takeFrame(clock);
    const FRAMEINFO* const frame = ani ? ani->frameAt(aniIndex, hitFrame) : nullptr;
    if (!frame || frame->props[FRAME_ATTACK_TYPE] <= 0) return false;

    const _HitRectF* const rect = getHitRectByIdx(ani, aniIndex, hitFrame, 0);
    // The hit was due and is used up, but without an area it strikes nobody.
    if (!rect) return true;

    damageInfo = getDamage(skill);
    // An empty skill is passed as null, so whoever receives the hit need test for null only. The
    // hit refers to the frame and area without copying them.
    execute({slot, *frame, *rect, skill && !skill->isEmpty() ? skill : nullptr});
    return true;
}
