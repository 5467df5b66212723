// A unit's set-up, its frame, and the changes of its motion.

#include "Classes/Game/Battle/Units/Player.h"

#include <algorithm>

#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Battle/Units/MotionRows.h"
#include "platform/services/Log.h"

namespace {

constexpr float baseAniSpeed = 1.5f;
constexpr float teamDeathAniSpeed = 0.9f;
constexpr float heroDeathGameSpeed = 0.3f;
// Hero 12 would cry with sound 300012.
constexpr int firstDeathCry = 300000;  // and the hero's id

// They walk below the ground, where nobody reaches them.
constexpr bool burrows(int id) { return id == ZOMBIE_BURROWER1 || id == ZOMBIE_BURROWER2; }

// Goes by the name of the set, not by the id. A unit without a set, or with one that isn't listed,
// gets a default entry.
RandomAttack randomAttackOf(const Player& unit) {
    static constexpr std::pair<std::string_view, RandomAttack> bySet[] = {
        {"boss00", {MOTION_SKILL_1, 2, {12, 41}}},
        {"boss01", {MOTION_SKILL_1, 3, {12, 41, 44}}},
        {"boss03", {MOTION_ATTACK_2, 2, {9, 41}}},
        {"zombie_59", {MOTION_ATTACK_2, 2, {9, 41}}},
    };
    for (const auto& [name, attack] : bySet) {
        if (unit.isSetNamed(name)) return attack;
    }
    return {};
}

}  // namespace

// ---- Set-up ----

Player::Player() {
    setStat(PLAYER_STATS);
    setDelayInfo(UNIT_TIMERS);
    initBuff();
    ticker.setSpeed(baseAniSpeed);
    secondTicker.setSpeed(baseAniSpeed);
}

// The order matters: the stats come first because all ratios are read from them, and the set comes
// before the cooldowns, which look at its areas.
void Player::init(const PlayerInfo& record, KSAnimationInfo* set, Vec2 position) {
    static_cast<Stat&>(*this) = record;
    pos = position;
    // A stat of 10000 gives a scale of 0.9.
    unitScale = get(PLAYER_SCALE) / 10000.0f * 0.9f;
    reflectRatio = get(PLAYER_DAMAGE_REFLECT) / 10000.0f;
    absorbRatio = get(PLAYER_HP_ABSORB) / 10000.0f;
    selfStunChance = get(PLAYER_SELF_STUN) / 10000.0f;
    setAnimation(set);
    // A missing body area is only reported; the set-up goes on.
    if (ani && !areas[AREA_BODY]) platform::logAssertion("Classes/Game/Player", "init", __LINE__);

    hitBuffs = {};
    killBuffs = {};
    lowHpBuffs = {};
    lowHpApplied = false;
    hpReserve = 0;
    rebirthBuff = nullptr;
    // This empties all skills, so they have to be filled in after init.
    for (SkillInfo& skill : skills) skill.set(-1, 0, nullptr);
    initBuff();
    clearSpawns();

    wasHit = removed = removing = knockActive = stunPending = hpBarShown = false;
    turnsToHero = summoned = deathPending = emoticonOn = false;
    knockable = canChangeMotion = true;
    invisible = id() == OBJECT_ZOMBIE_GATE;  // until it comes on screen
    hitFlash = 1;
    comboCount = 0;
    lifeTime = 0;
    attackCheckTimer = searchInterval;

    setStatFactors();
    setCooldowns();
    randomAttack = randomAttackOf(*this);
    initHPGauge();
}

void Player::setAnimation(KSAnimationInfo* set) {
    ani = set;
    for (int type = 0; type < UNIT_AREAS; ++type) areas[type] = graphics->getAreaByType(ani, 0, 0, type);
}

void Player::setStatFactors() {
    moveSpeed = get(PLAYER_MOVE_SPEED) / 10000.0f;
    // 10000 is normal speed and gives 1.5, the same as baseAniSpeed.
    aniSpeed = get(PLAYER_ATT_SPEED) * baseAniSpeed / 10000;
    ticker.setSpeed(aniSpeed);
    secondTicker.setSpeed(aniSpeed);
    for (int type = 0; type < 3; ++type) {
        // A resistance of 10000 leaves damage as it is, and 12000 lowers the factor to 0.8. The
        // loop relies on the three resistances following each other in the stats.
        classDamageFactor[type] = 2 - get(PLAYER_RES_MELEE + type) / 10000.0f;
    }
}

// The record has none for the third skill.
void Player::setCooldowns() {
    for (int timer = UNIT_TIMER_ATTACK1; timer <= UNIT_TIMER_SKILL3; ++timer) {
        const int attack = timer - UNIT_TIMER_ATTACK1;
        // An attack without a range in the set never cools down, so its timer stands. Timers,
        // areas and cooldown stats share one order, which lets a single index serve all three.
        const bool runs = timer != UNIT_TIMER_SKILL3 && areas[AREA_ATTACK_1 + attack];
        setDelay(timer, runs ? get(PLAYER_COOLDOWN + attack) / 1000.0f : 0, runs);
    }
}

void Player::setSkillTimer(int index, const SkillInfo* skill, bool byItself) {
    const bool runs = byItself && skill && skill->isOpen();
    // A skill that is empty, closed or left to the player gets a standing timer of 0.
    setDelay(UNIT_TIMER_SKILL1 + index, runs ? skill->cooldownStart : 0, runs);
}

// ---- What it is ----

bool Player::isMainHero() const { return this == Battle::units().mainHero; }

// Rounds down, so a living unit with 1 of 300 HP shows 0. The product is taken in 64 bits, since a
// large HP times 100 would overflow an int.
int Player::hpPercent() const {
    const int64_t maximum = get(PLAYER_MAXHP);
    if (maximum <= 0) return 0;
    return static_cast<int>(std::clamp<int64_t>(get(PLAYER_HP), 0, maximum) * 100 / maximum);
}

std::span<Player* const> Player::allies() const { return Battle::units().side(enemySide); }

std::span<Player* const> Player::opponents() const { return Battle::units().side(!enemySide); }

// Only those built like heroes have a skill for their plain attack.
SkillInfo* Player::attackSkill(int attack) {
    // A hero's Attack_1 uses skills[0]. For a soldier that index would be -1, hence null, and his
    // Attack_2 uses skills[0].
    const int index = get(PLAYER_SUBTYPE) < UNIT_TYPE_SOLDIER ? attack : attack - 1;
    return index >= 0 && !skills[index].isEmpty() ? &skills[index] : nullptr;
}

// ---- A frame ----

void Player::paint() {
    // Position, timers and buffs are brought up to date before the drawing, because the motion
    // that is drawn also fires hits and may choose the next motion.
    procFrame();
    drawBody(unitScale, facingFlipped, [this] { drawMotion(); });
    procMainTainTime();
    drawEmoticon();
    drawBuffText();
}

void Player::procFrame() {
    setScreenPos();
    procPlayer();
    procBuff();
}

void Player::procPlayer() {
    for (int timer = UNIT_TIMER_ATTACK1; timer <= UNIT_TIMER_SKILL3; ++timer) delayProc(timer);
    attackCheckTimer -= graphics->frameTime;
    checkTurn();
    procSpawns();
}

// It asks until it may leave: its time can run out while its motion is locked.
void Player::procMainTainTime() {
    if (lifeTime > 0) {
        // Remembers that it had a limited life once lifeTime has run out. A unit that never had
        // one stays for good.
        summoned = true;
        lifeTime -= graphics->frameTime;
    }
    if (!summoned || lifeTime > 0 || isDying() || motion == MOTION_REMOVE) return;
    setMotion(id() == UNIT_PARATROOPER ? MOTION_DIE : MOTION_REMOVE);
}

// ---- Changes of motion ----

void Player::setMotion(int newMotion) {
    // The lock refuses the death now, but endLockedMotion makes up for it.
    if (!canChangeMotion && newMotion == MOTION_DIE && !isDying()) deathPending = true;
    if (!canChangeMotion || graphics->getAniPause()) return;
    if (newMotion == MOTION_DOWN && removing) return;

    deathPending = false;
    // A stun goes on after a fall, and only after that which follows it at once.
    if (newMotion != MOTION_DOWN) stunPending = false;
    // Has to come before the assignment, since leaveMotion goes by the old motion.
    if (newMotion != motion) leaveMotion();
    motion = newMotion == MOTION_NONE ? MOTION_IDLE : newMotion;
    motionPhase = motionRepeat = 0;
    // The next look for a target needn't wait out the interval.
    attackCheckTimer = 0;
    if (burrows(id())) invisible = motion == MOTION_WALK;
    // A boss left of the screen's centre stands instead of walking on. This comes before
    // enterMotion, so that Idle is what gets set up.
    if (motion == MOTION_WALK && this == Battle::units().boss && pos.x < graphics->screenCentre.x) {
        motion = MOTION_IDLE;
    }
    enterMotion();
}

void Player::leaveMotion() {
    switch (motion) {
        case MOTION_TO_BUS:
        case MOTION_TO_RESCUE: retreating = false; break;
        case MOTION_PARASITE: setAttackInfo(SLOT_ATTACK_1, UnitRow::ATTACK_1); break;
        case MOTION_GEN_AIRBORNE: invisible = false; break;
        case MOTION_GEN_ON_SCREEN:
            facingFlipped = isConfused();  // whose end turns it again
            // Cut short before the landing, it would otherwise stay in the air.
            if (motionPhase != GEN_ON_SCREEN_LANDED) pos.y = Battle::units().getGenPosY();
            break;
    }
}

void Player::enterMotion() {
    // Playing once is the rule here. Motions that loop set -1 below, and one that isn't listed
    // loops too.
    ticker.reset(1);
    switch (motion) {
        case MOTION_IDLE: retreating = false; break;
        case MOTION_ATTACK_1: startAttack(SLOT_ATTACK_1_WIND_UP); break;
        case MOTION_ATTACK_2: startAttack(SLOT_ATTACK_2_WIND_UP); break;
        case MOTION_COMBO: startAttack(SLOT_COMBO_WIND_UP); break;
        case MOTION_SKILL_1: startAttack(SLOT_SKILL_WIND_UP); break;
        case MOTION_SKILL_2: startAttack(SLOT_SKILL_WIND_UP + 1); break;
        case MOTION_SKILL_3: startAttack(SLOT_NONE); break;
        // Stays locked until endLockedMotion, so nothing can interrupt the fall.
        case MOTION_DOWN: canChangeMotion = false; break;
        case MOTION_DIE: startDying(); break;
        case MOTION_VICTORY: showEmoticon(EMOTICON_HAPPY); break;
        case MOTION_REMOVE: removing = true; break;
        case MOTION_STUN:
            ticker.reset(-1);
            showEmoticon(EMOTICON_STUNNED);
            if (isMainHero()) Battle::hud().stunTaps = 0;
            break;
        case MOTION_GEN:
        case MOTION_GEN_UNDERGROUND:
        case MOTION_GET_OFF:
        case MOTION_BOARD:
        case MOTION_VEHICLE_STARTS:
        case MOTION_BOSS_GEN: break;
        default: ticker.reset(-1);
    }
}

// Needs the new motion to be set already, since the world boss's announcement depends on it: every
// attack but Attack_1 slows the game and shows a banner.
void Player::startAttack(int windUpSlot) {
    if (windUpSlot != SLOT_NONE) resetAttackInfo(windUpSlot);
    setRandomAttack();

    const bool isWorldBoss = Battle::stage().type == BATTLE_WORLD_BOSS && this == Battle::units().boss;
    if (!isWorldBoss || motion == MOTION_ATTACK_1) return;
    Battle::hud().startSlowMotion();
    Battle::messages().addBanner(UI_ROW_BOSS_ATTACKS);
}

void Player::startDying() {
    if (id() == ZOMBIE_MUTATING) {
        // It changes form instead of dying. The lock has to follow the call, because setMotion
        // refuses everything while it is on.
        setMotion(MOTION_GEN_UNDERGROUND);
        canChangeMotion = false;
        return;
    }

    canChangeMotion = false;
    // The death row is chosen here by kind, before anything of the motion is drawn. Other kinds
    // keep the row they had.
    if (isHero()) aniIndex = HeroRow::DIE;
    if (kind() == KIND_UNIT || kind() == KIND_BASE_UNIT) aniIndex = UnitRow::SOLDIER_DIE;
    if (kind() == KIND_ZOMBIE)
        aniIndex = id() == ZOMBIE_HEAVY_BOMBER ? UnitRow::SOLDIER_DIE : UnitRow::ZOMBIE_DIE;

    GameManager& battle = Battle::manager();
    const bool teamFights = battle.stage.type == BATTLE_HERO || battle.stage.type == BATTLE_WORLD_BOSS;
    // A summoned unit's death isn't reported to the battle and slows nothing down.
    if (!isSummoned()) {
        battle.procEnemyDie(*this);
        if (teamFights) ticker.setSpeed(teamDeathAniSpeed);
        if (!teamFights && isMainHero() && !Battle::units().ridingHero) {
            battle.setAnimationSpeed(heroDeathGameSpeed);
        }
    }
    if (!isMainHero()) return;

    if (isHero()) Battle::playSound(firstDeathCry + id());
    // The leading hero's death loses the battle, except in team fights and the prologue, or when a
    // vehicle holds his place.
    if (!teamFights && battle.stage.type != BATTLE_PROLOGUE && kind() != KIND_VEHICLE) {
        battle.setState(BATTLE_LOST);
    }
}

// Unlocks first, or setMotion would refuse the next motion as well. With 0 HP the unit dies
// whatever next says.
void Player::endLockedMotion(int next) {
    canChangeMotion = true;
    setMotion(deathPending || get(PLAYER_HP) < 1 ? MOTION_DIE : next);
}

// Motions without a cooldown of their own, such as Combo, fall through and change nothing.
void Player::resetDelayMotion(int attack) {
    switch (attack) {
        case MOTION_ATTACK_1: return resetDelay(UNIT_TIMER_ATTACK1);
        case MOTION_ATTACK_2: return resetDelay(UNIT_TIMER_ATTACK2);
        case MOTION_SKILL_1: return resetDelay(UNIT_TIMER_SKILL1);
        case MOTION_SKILL_2: return resetDelay(UNIT_TIMER_SKILL2);
        case MOTION_SKILL_3: return resetDelay(UNIT_TIMER_SKILL3);
    }
}
