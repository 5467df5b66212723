// How an attack becomes a loss of HP and a knockback.

#include <algorithm>
#include <limits>
#include <utility>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Battle/Units/Player.h"
#include "engine/KSMath.h"
#include "engine/KSRandomUtility.h"
#include "platform/services/Log.h"

namespace {

constexpr int lowHpPercent = 30;
constexpr int deathThrow = 10;  // times the knockback
constexpr int selfStunMs = 5000;
constexpr float hpLagSeconds = 2;

constexpr float shortKnockBack = 0.5f;  // seconds
constexpr float longKnockBack = 1.5f;

// Its HP are everybody's, so only its gauge falls.
void hurtWorldBoss(Player& boss, int change) {
    WorldBossBattleInfo& record = UserDataManager::Instance()->worldBoss;
    record.previousDamage = record.battleDamage;
    // A loss comes as a negative change, so subtracting it adds to the record: 2000 with a change
    // of -500 becomes 2500. Healing lowers it, but not below zero.
    record.battleDamage = std::max<int64_t>(record.battleDamage - change, 0);
    Battle::hud().worldBossDamageShown.y = 0;
    boss.hpShown = std::max(boss.hpShown + static_cast<float>(change), 0.0f);
}

void creditGuildBossDamage(int change) {
    GuildInfo& guild = UserDataManager::Instance()->guild;
    if (GuildMember* const own = guild.ownMember) {
        own->bossDamage = std::max<int64_t>(static_cast<int64_t>(own->bossDamage) - change, 0);
    }
    if (!guild.boss) return;

    // Healing may take back only damage that is still pending. With 100 pending, a change of 300
    // passes on -100, while a loss of 300 passes on 300.
    guild.boss->addDamage(static_cast<int>(std::max<int64_t>(-change, -guild.boss->battle.pendingDamage)));
    guild.boss->reOderJoinMembers();
}

// No hit takes the enemy's base past a wave that is still to come.
void holdAtWave(Player& base) {
    // A base that has fallen below the start of an active wave is put back to one HP under it:
    // with a start at 5000, a hit down to 3000 leaves 4999. The first such wave in the list
    // decides.
    for (const StageInfo::Generator& wave : Battle::stage().baseWaves) {
        const double startHp = wave.startHp(base.get(PLAYER_MAXHP));
        if (!wave.active || base.get(PLAYER_HP) >= startHp) continue;
        return base.set(PLAYER_HP, std::max(static_cast<int>(startHp - 1), 0));
    }
}

}  // namespace

// ---- How much ----

tagDAMAGEINFO Player::getDamage(const SkillInfo* skill) const {
    // Gathers the attack as it stands at this moment. The frame's share is read from the current
    // row and hitFrame, so the call belongs to the moment of the hit or launch.
    tagDAMAGEINFO attack;
    attack.attackType = get(PLAYER_ATT_TYPE);
    // Kept within 0 to 2 because getTotalDamage() uses it as an index into classDamageFactor.
    attack.attackClass = static_cast<uint8_t>(std::clamp(attack.attackType, 0, 2));
    attack.damage = get(PLAYER_ATT);
    attack.randomPart = get(PLAYER_ATT_SPREAD);
    attack.scale(buffFactor[BUFF_ATT] * buffFactor[BUFF_ATT_ATT] * buffFactor[BUFF_DEAD_ATT]);
    // Ratios are in ten-thousandths: 15000 makes the damage one and a half times as great.
    if (skill && !skill->isEmpty()) attack.scale(skill->get(SKILL_DAMAGE_RATIO) / 10000.0);

    attack.criticalChance = scaleAmount(
        get(PLAYER_CRI), buffFactor[BUFF_CRI] * buffFactor[BUFF_DEAD_CRI] * buffFactor[BUFF_HP_CRI]);
    attack.criticalPower = scaleAmount(get(PLAYER_CRIPOW), buffFactor[BUFF_CRIPOW]);
    attack.frameRatio = graphics->getFrameInfo(ani, aniIndex, hitFrame, FRAME_DAMAGE_RATIO) / 10000.0f;
    return attack;
}

float Player::getDef() const {
    const double factor =
        buffFactor[BUFF_DEF] * buffFactor[BUFF_HP_DEF] * buffFactor[BUFF_ATT_DEF] * buffFactor[BUFF_DEAD_DEF];
    // The flat bonus is added after the factors and the rounding, so no percentage enlarges it.
    return static_cast<float>(KSMath::round(get(PLAYER_DEF) * factor, 0)) + buffFactor[BUFF_I_DEF];
}

// The chance is in ten-thousandths: 2500 dodges one hit in four, and 10000 or more dodges all.
bool Player::dodges() const { return get(PLAYER_DODGE) + buffFactor[BUFF_DODGE] > randomBelow(10000); }

Player::Damage Player::getTotalDamage(const tagDAMAGEINFO& attack) const {
    if (dodges()) return {.miss = true};
    if (attack.damage <= 0) return {};

    const double rolled = attack.roll();
    const double resisted = rolled + getDef();
    // Defence weakens a hit but does not stop it outright: a roll of 100 against a defence of 100
    // lets 50 through, against 300 only 25. The test avoids dividing by zero or less when the
    // defence is negative.
    const double passed = resisted > 0 ? KSMath::round(rolled * rolled / resisted, 0) : 0;
    // Capped before the cast, because a double beyond the range of int has no defined result
    // there.
    int amount = static_cast<int>(std::min<double>(passed, std::numeric_limits<int>::max()));

    amount = scaleAmount(amount, classDamageFactor[attack.attackClass]);
    for (const int type : {BUFF_RES_ALL_ATTACK, BUFF_A_SHIELD, BUFF_P_SHIELD, BUFF_R_SHIELD, BUFF_M_SHIELD}) {
        amount = scaleAmount(amount, buffFactor[type]);
    }
    amount = scaleAmount(amount, attack.frameRatio);

    const bool critical = randomBelow(10000) < attack.criticalChance;
    if (critical) amount = scaleAmount(amount, attack.criticalPower / 10000.0);
    // A hit worn down to zero counts as a miss, so setHit() applies no buffs and no knockback for
    // it.
    return {amount, critical, amount == 0};
}

// ---- One hit of this unit ----

void Player::setHit(Player* victim, SkillInfo* skill) {
    // Order matters from here on: the HP change first, then death or revival, then knockback,
    // buffs and the numbers shown, and last what falls back on the attacker.
    if (!victim || victim == this || victim->isOutOfReach()) return;
    if (victim->dodges()) return victim->showDamage(0);

    // An attack that has no damage by design is not a miss; its buffs and knockback still land.
    const Damage taken = damageInfo.damage > 0 ? victim->getTotalDamage(damageInfo) : Damage{};
    const int knockBack = getKnockBack(victim);
    const bool wasAlive = victim->get(PLAYER_HP) > 0;  // one killed while it lies is still being hit
    // Evaluated from left to right: revive() is asked only when the HP are gone, so its single
    // chance is not wasted on a hit that the victim survives. A revived victim is treated as a
    // survivor.
    const bool killed = !taken.miss && victim->addDamage(-taken.amount) && !victim->revive();
    if (killed) {
        victim->fall(knockBack);
        for (const BuffInfo* const buff : killBuffs) {
            if (buff && wasAlive) applyBuff(*buff, &damageInfo, this);
        }
    } else {
        victim->applyLowHpBuffs();
    }
    if (taken.miss) return;

    // One that was killed has already been thrown by fall().
    if (!killed) victim->setKnockBack(static_cast<float>(knockBack), -1);
    applyHitBuffs(*victim, skill);
    victim->showDamage(-taken.amount, taken.critical);
    takeBacklash(*victim, knockBack);
}

void Player::applyHitBuffs(Player& victim, const SkillInfo* skill) {
    // A skill's own effect takes the place of the hit buffs; the two are not combined.
    if (skill && !skill->isEmpty()) return victim.applyBuff(*skill, &damageInfo, this);

    for (const BuffInfo* const buff : hitBuffs) {
        if (buff) victim.applyBuff(*buff, &damageInfo, this);
    }
}

// What a hit does to the one who lands it.
void Player::takeBacklash(const Player& victim, int knockBack) {
    const auto reflect = [&](float ratio) {
        // Reckoned from the attack's own damage and not from what the victim lost: 1000 with a
        // ratio of 0.3 returns 300, even if armour let little through.
        const int amount = scaleAmount(damageInfo.damage, ratio);
        if (amount == 0) return;

        showDamage(-amount);
        if (addDamage(-amount)) fall(knockBack);
    };
    reflect(victim.reflectRatio);
    // A factor of 1 means that no such buff is at work. Without the test it would throw the whole
    // damage back.
    if (victim.buffFactor[BUFF_DAMAGE_REFLECT] < 1) reflect(victim.buffFactor[BUFF_DAMAGE_REFLECT]);

    // Only plain attacks steal life. lastDamage is what addDamage() took off after the victim's
    // own factor; it is zero when the victim was protected or has just revived.
    if (motion == MOTION_ATTACK_1 || motion == MOTION_ATTACK_2) stealLife(victim.lastDamage);

    // Unlike most chances here this one is a fraction, so 0.05 becomes 500 in ten thousand.
    if (selfStunChance > 0 && randomBelow(10000) < selfStunChance * 10000) {
        setMotion(MOTION_STUN);
        setDelay(UNIT_TIMER_STUN, selfStunMs / 1000.0f, true);
    }
}

void Player::stealLife(int damageDealt) {
    for (const float ratio : {absorbRatio, buffFactor[BUFF_HP_ABSORB]}) {
        // Each source heals and shows its number separately. An attacker already felled by
        // reflected damage gets nothing.
        const int amount = scaleAmount(damageDealt, ratio);
        if (amount == 0 || isDying()) continue;

        showDamage(amount);
        addDamage(amount);
    }
}

// ---- Being hit ----

// The chance is spent either way.
bool Player::revive() {
    const BuffInfo* const rebirth = std::exchange(rebirthBuff, nullptr);
    if (!rebirth || randomBelow(10000) >= rebirth->get(BUFF_STAT_CHANCE)) return false;

    // The value is a share of the greatest HP: 3000 brings it back with 30 percent. If that comes
    // to nothing, it stays dead.
    addDamage(scaleAmount(get(PLAYER_MAXHP), rebirth->get(BUFF_STAT_VALUE) / 10000.0));
    return get(PLAYER_HP) > 0;
}

void Player::fall(int knockBack) {
    setMotion(MOTION_DIE);
    // Set because setKnockBack() turns away a unit that is not knockable. The throw asked for is
    // ten times the usual one, but that method still limits it to half a screen.
    knockable = true;
    setKnockBack(static_cast<float>(knockBack * deathThrow), -1);
}

// Once each time that its HP get low.
void Player::applyLowHpBuffs() {
    if (get(PLAYER_MAXHP) < 1) platform::logAssertion("Classes/Game/Player", "setHit", __LINE__);

    // The exchange stores the present state and gives back the former one, so only the step from
    // high to low gets through. From 35 to 25 percent applies the buffs, on to 20 does not, and
    // after healing above the limit they can come again.
    const bool wasLow = std::exchange(lowHpApplied, hpPercent() < lowHpPercent);
    if (wasLow || !lowHpApplied) return;

    for (const BuffInfo* const buff : lowHpBuffs) {
        if (buff) addBuff(*buff, nullptr);
    }
}

void Player::knockDown(int hitKind, int distance) {
    const bool throws = hitKind == HIT_KNOCK_BACK;
    // A throw also works on a unit that already lies; a mere knock-down does not.
    if (isDying() || !(throws || (hitKind == HIT_KNOCK_DOWN && motion != MOTION_DOWN))) return;
    if (get(PLAYER_IMMUNITY) >= randomBelow(10000) || getShieldBuffLive()) return;

    // It is made knockable just for this throw and gets its former setting back below.
    const bool wasKnockable = std::exchange(knockable, true);
    // Set before the motion changes, since setKnockBack() triples the distance for a unit that is
    // lying. Only one that lay there already is thrown farther.
    if (throws) setKnockBack(static_cast<float>(distance), 1);
    setMotion(MOTION_DOWN);
    knockable = wasKnockable;
}

// ---- HP ----

bool Player::addDamage(int change) {
    // A negative change is a loss and a positive one heals. Zero is treated as a hit too. The
    // result tells whether the HP are gone.
    lastDamage = 0;
    if (change < 1) {
        wasHit = true;
        // A unit being removed notes the hit but loses nothing, and can't be reported as killed.
        if (removing) return false;
        lastDamage = scaleAmount(-change, buffFactor[BUFF_DAMAGE]);
        change = -lastDamage;
    }

    changeHp(change);
    hpBarShown = true;
    hpBarTimer = 1;
    if (change < 0) reportHpLoss();

    // Read only now, because holdAtWave() may have raised the HP of the base again.
    const auto hp = static_cast<float>(fullHp());
    if (Battle::stage().type != BATTLE_WORLD_BOSS) {
        hpShown = hp;
        // The delay starts only when none is running and the lagging bar has no more than a point
        // to go, so quick hits in a row share one delay.
        if (hpLagDelay < 0 && hpLag - 1 < hp) hpLagDelay = hpLagSeconds;
    } else if (this != Battle::units().boss) {
        // The world boss is left out, as hurtWorldBoss() has already moved its gauge.
        hpShown = hp;
    }
    return hp < 1;
}

void Player::changeHp(int change) {
    if (this == Battle::units().boss) {
        // Returns before the HP are touched, so this boss can't be brought down by hits in this
        // battle.
        if (Battle::stage().type == BATTLE_WORLD_BOSS) return hurtWorldBoss(*this, change);
        if (Battle::stage().type == BATTLE_GUILD_BOSS) {
            // The server may hear no more of it, and the result shows what it has heard of.
            if (Battle::manager().isDecided()) return;
            creditGuildBossDamage(change);
        }
    }

    // Healing stops at the greatest HP plus whatever still lies in the reserve.
    setFullHp(std::min(fullHp() + change, get(PLAYER_MAXHP) + hpReserve));
}

void Player::setFullHp(int64_t hp) {
    set(PLAYER_HP, static_cast<int>(std::clamp<int64_t>(hp, 0, std::numeric_limits<int>::max())));
    // What doesn't fit into an int is kept in the reserve. With 3,000,000,000 HP the stat holds
    // 2,147,483,647 and the reserve 852,516,353, which losses use up first.
    hpReserve = std::max<int64_t>(hp - get(PLAYER_HP), 0);
}

void Player::reportHpLoss() {
    hitFlash = 0;
    if (this == Battle::units().enemyBase) holdAtWave(*this);
    if (!isMainHero()) return;

    Battle::stage().failureMarks[FAILURE_HERO_DAMAGED] = true;
    if (hpPercent() < lowHpPercent) Battle::messages().addHeroLowHpMessage(hpPercent());
}

void Player::showDamage(int change, bool critical) {
    Battle::messages().addDamageMessage(change, critical, this, getMsgPos(false));
}

void Player::heal(int amount, float effectSeconds) { heal(amount, effectSeconds, FXManager::ROW_HEAL); }

void Player::heal(int amount, float effectSeconds, int effectRow) {
    // The dying can't be healed, so no heal raises the HP of a unit that has already fallen.
    if (amount < 1 || isDying()) return;

    addDamage(amount);
    showDamage(amount);
    Battle::effects().addFX(FX_NORMAL, nullptr, effectRow, effectSeconds, pos, 1);
}

// ---- Knockback ----

int Player::getKnockBack(const Player* victim) const {
    const float distance = graphics->getFrameInfo(ani, aniIndex, hitFrame, FRAME_KNOCKBACK) * setScale();
    return static_cast<int>(victim ? victim->getKnockBackLen(distance) : distance);
}

float Player::getKnockBackLen(float distance) const {
    // Resistance is in ten-thousandths: 2500 shortens a distance of 100 to 75.
    return distance - distance * get(PLAYER_RES_KNOCKBACK) / 10000;
}

void Player::setKnockBack(float distance, float seconds) {
    if (!knockable || retreating || graphics->getAniPause() || distance <= 0 || isFrozen()) return;
    if (get(PLAYER_RES_KNOCKBACK) >= 10000) return;

    if (motion == MOTION_DOWN) distance *= 3;
    // Limited after the tripling, so no throw asks for more than half a screen.
    distance = std::min(distance, graphics->screenWidth / 2);
    // Here -1 stands for the length of the current row. Resistance shortens this time by the same
    // formula as a distance.
    if (seconds == -1) seconds = getKnockBackLen(rowSeconds().value_or(0));
    // Up to one second becomes the short time, longer ones are cut at 1.5. A row of 1.2 seconds
    // stays as it is, but with a resistance of 2500 it comes to 0.9 and so to 0.5.
    seconds = seconds <= 1 ? shortKnockBack : std::min(seconds, longKnockBack);
    startKnockBack(knockedX(distance), seconds);
}

// Skips the refusals of setKnockBack() as well as its tripling and its limit of half a screen.
void Player::setKnockBackForced(float distance, float seconds) {
    const std::optional<float> ofRow = seconds == -1 ? rowSeconds() : std::nullopt;
    startKnockBack(knockedX(distance), std::min(ofRow.value_or(shortKnockBack), longKnockBack));
}

std::optional<float> Player::rowSeconds() const {
    const KSSubAnimation* const row = ani ? ani->row(aniIndex) : nullptr;
    // A row of a single frame or without a length has no useful time, and the callers then fall
    // back on their own.
    if (!row || row->frames.size() <= 1 || row->loopMs <= 0) return {};
    return row->loopMs / 1000.0f;
}

void Player::startKnockBack(float targetX, float seconds) {
    knockActive = true;
    knockTargetX = targetX;
    knockTime = seconds;
    // The time must be above zero. The shorter it is, the faster the unit moves: 0.5 seconds gives
    // 10.
    knockSpeed = 5 / seconds;
}

void Player::resetKnockBack() {
    knockActive = false;
    // Takes the place where the unit stands now, so a caller who moves it must do that first.
    knockTargetX = pos.x;
    knockTime = knockSpeed = 0;
}

// ---- Sums of increases ----

float Player::getPercentStatInc(int a, int b) { return getPercentStatIncInt({a, b}); }

float Player::getPercentStatInc(float a, float b) { return getPercentStatIncfloat({a, b}); }

float Player::getPercentStatIncInt(std::initializer_list<int> values) {
    // The increases are added, not multiplied: 12000 and 11500 give 13500 and so 1.35, where a
    // product would give 1.38. The wide sum can't overflow with a few ints.
    int64_t sum = 10000;
    for (const int value : values) sum += int64_t{value} - 10000;
    return static_cast<float>(sum) / 10000;
}

float Player::getPercentStatIncfloat(std::initializer_list<float> values) {
    float sum = 1;
    for (const float value : values) sum += value - 1;
    return sum;
}
