// How buffs take hold of a unit, work on it and end.

#include <algorithm>

#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Battle/Units/Player.h"
#include "engine/KSRandomUtility.h"
#include "platform/services/Log.h"

namespace {

// Takes a buff through its life on a unit. addBuff refuses it, acts on it at once, or has setBuff
// put it in one of buffSlots; procBuff then counts it down and expireBuff takes its effect back.
// Beside the slots, buffFactor holds one number for each type, and shields, freezing, confusion
// and speed are judged by it. The two must change together: startBuff sets the factor, and
// expireBuff returns it to neutral before the slot is freed.
constexpr float tickSeconds = 1;
constexpr float healEffectSeconds = 2;
constexpr int shieldBreaksRow = 5;  // of "hero1_FX"

// Their factors are amounts, not changes.
bool isFlat(int type) { return type >= BUFF_I_ATT && type <= BUFF_I_DAMAGE; }

// The value at which a type changes nothing: 1 for a ratio, 0 for an amount or a share.
float neutralFactor(int type) { return type == BUFF_DODGE || type == BUFF_HP_ABSORB || isFlat(type) ? 0 : 1; }

bool isConfusion(int type) { return type == BUFF_CONFUSE || type == BUFF_ATT_CONFUSE; }

bool changesSpeed(int type) { return type == BUFF_SPEED || type == BUFF_ATT_SPD || type == BUFF_ICE_SLOW; }

bool burns(int type) {
    return type == BUFF_FLAME || type == BUFF_POISON || type == BUFF_ATT_POISON || type == BUFF_ATT_FLAME;
}

// Immunity and shields refuse these, also the few among them that would help.
bool isHard(int type) {
    // Relies on the order of the enum: any type placed after BUFF_DEAD_HEAL, or between BUFF_FLAME
    // and BUFF_CONFUSE, becomes hard by its position.
    return type == BUFF_STUN || type == BUFF_DEATH || (type >= BUFF_FLAME && type <= BUFF_CONFUSE) ||
           type > BUFF_DEAD_HEAL;
}

std::optional<ePlayerStat> resistanceTo(int type) {
    switch (type) {
        case BUFF_STUN:
        case BUFF_ATT_STUN: return PLAYER_RES_STUN;
        case BUFF_ICE:
        case BUFF_ICE_SLOW:
        case BUFF_ATT_FREEZE: return PLAYER_RES_FREEZE;
        case BUFF_CONFUSE:
        case BUFF_ATT_CONFUSE: return PLAYER_RES_CONFUSE;
        default: return {};
    }
}

float factorOf(const Buff& slot, int value) {
    // Their value does not matter: 0 is the mark that isFrozen and expireBuff look for.
    if (slot.isFreeze() || isConfusion(slot.type)) return 0;
    if (slot.type == BUFF_DODGE) return static_cast<float>(value - BuffInfo::noChange);
    // A ratio of 15000 becomes 1.5, while a flat 30 stays 30.
    return isFlat(slot.type) ? static_cast<float>(value) : value / 10000.0f;
}

// Of those that show in no other way.
bool showsIcon(const Buff& slot) {
    return !slot.isShield() && !slot.isFreeze() && !isConfusion(slot.type) && !isFlat(slot.type) &&
           slot.type != BUFF_INVISIBLE && slot.type != BUFF_ICE_SLOW && slot.type != BUFF_BOMB;
}

KSAnimationInfo* effectSetOf(const Buff& slot) {
    if (slot.isShield()) return Battle::findOrLoad("hero1_FX");
    return slot.isFreeze() ? Battle::effects().sharedAni : Battle::hud().gameUiAni;
}

std::span<const BuffInfo> buffsOf(const SkillInfo& skill) {
    if (skill.isEmpty()) return {};
    // An object skill uses the first two entries, any other the first four.
    return std::span(skill.buffs).first(skill.get(SKILL_CLASS) == KIND_OBJECT_SKILL ? 2 : 4);
}

}  // namespace

void Player::initBuff() {
    // Must be undone through setConfused, which turns side and facing back; freeing the slots
    // would leave them reversed.
    setConfused(false);
    for (Buff& slot : buffSlots) freeBuff(slot);
    for (int type = 0; type < BUFF_TYPES; ++type) buffFactor[type] = neutralFactor(type);
}

bool Player::hasBuff(int type) const {
    return std::ranges::any_of(buffSlots,
                               [type](const Buff& slot) { return slot.active && slot.type == type; });
}

bool Player::getShieldBuffLive() const {
    // Reads the factors, not the slots, so a shield counts once it lowers its factor below 1. One
    // with a value of 10000 does not.
    return std::ranges::any_of(std::array{BUFF_A_SHIELD, BUFF_P_SHIELD, BUFF_R_SHIELD, BUFF_M_SHIELD},
                               [this](int type) { return buffFactor[type] < 1; });
}

bool Player::isFrozen() const { return buffFactor[BUFF_ICE] == 0 || buffFactor[BUFF_ATT_FREEZE] == 0; }

// ---- Who gets them ----

void Player::applyBuff(const BuffInfo& buff, const tagDAMAGEINFO* damage, Player* attacker) {
    // This unit is the one struck, so a buff for oneself goes to the attacker. Without an attacker
    // it is dropped.
    Player* const receiver = buff.get(BUFF_STAT_TARGET) == BUFF_TARGET_SELF ? attacker : this;
    if (receiver) receiver->addBuff(buff, damage);
}

void Player::applyBuff(const SkillInfo& skill, const tagDAMAGEINFO* damage, Player* attacker) {
    for (const BuffInfo& buff : buffsOf(skill)) applyBuff(buff, damage, attacker);
}

void Player::applyBuffToMyTeam(const SkillInfo* skill, const _HitRectF& rect) {
    if (!skill) return;

    for (const BuffInfo& buff : buffsOf(*skill)) {
        const int receivers = buff.get(BUFF_STAT_TARGET);
        if (receivers == BUFF_TARGET_SELF) {
            // Added without an area test and without damage to draw on.
            addBuff(buff, nullptr);
            continue;
        }

        const bool ownSide = receivers == BUFF_TARGET_OWN_SIDE;
        for (Player* const unit : ownSide ? allies() : opponents()) {
            if (unit == this && !ownSide) continue;
            // Hands over this unit's damage, from which burning and healing buffs work out their
            // amounts.
            if (unit->canHit() && unit->liesIn(rect, pos, unitScale)) unit->addBuff(buff, &damageInfo);
        }
    }
}

// ---- Taking hold ----

void Player::addBuff(int type, int value, int durationMs, bool withIcon) {
    static BuffInfo buff;  // making one allocates
    buff.set(BUFF_STAT_TYPE, type);
    buff.set(BUFF_STAT_VALUE, value);
    buff.set(BUFF_STAT_DURATION, durationMs);
    // The roll stays below 10000, so this chance cannot fail. Resistances still apply.
    buff.set(BUFF_STAT_CHANCE, 10000);
    // The object is shared by all calls, so an icon from the last one would remain without this.
    buff.set(BUFF_STAT_ICON, -1);
    if (withIcon) buff.setIcon();
    addBuff(buff, nullptr);
}

void Player::addBuff(const BuffInfo& buff, const tagDAMAGEINFO* damage) {
    const int type = buff.get(BUFF_STAT_TYPE);
    // The range matters beyond this check, as the type later serves as an index into buffFactor.
    if (type < 0 || type >= BUFF_TYPES || resists(type)) return;
    if (buff.get(BUFF_STAT_CHANCE) < randomBelow(10000)) return;

    const int value = buff.get(BUFF_STAT_VALUE);
    // The main hero is stunned where others are confused, with the value read as milliseconds. The
    // resistance rolled above was still the one to confusion.
    if (isConfusion(type) && isMainHero()) return stun(value);
    switch (type) {
        case BUFF_STUN:
        case BUFF_ATT_STUN: return stun(value);
        case BUFF_HEAL:
        case BUFF_DEAD_HEAL:
            // A share of the damage roll: 80 at a value of 5000 heals 40. Without damage the
            // amount is 0.
            return heal(scaleAmount(damage ? damage->roll() : 0, value / 10000.0), healEffectSeconds);
        case BUFF_HEAL2: return heal(scaleAmount(get(PLAYER_MAXHP), value / 10000.0), healEffectSeconds);
        case BUFF_DEATH:
            // Here the value is a chance: 2500 kills in one case out of four.
            if (randomBelow(10000) < value) setMotion(MOTION_DIE);
            return;
    }
    // A buff that renews one already held shows no text.
    if (setBuff(buff, damage)) showBuffText(buff);
}

bool Player::resists(int type) const {
    if (isHard(type) && get(PLAYER_IMMUNITY) == 10000) return true;
    // A bomb is stopped by a shield but not by immunity.
    if ((isHard(type) || type == BUFF_BOMB) && getShieldBuffLive()) return true;

    const std::optional<ePlayerStat> resistance = resistanceTo(type);
    // With a resistance of 3000, rolls from 0 to 2999 resist, which is 30 percent. Types without a
    // resistance are not rolled for.
    return resistance && randomBelow(10000) < get(*resistance);
}

void Player::stun(int milliseconds) {
    setDelay(UNIT_TIMER_STUN, milliseconds / 1000.0f, true);
    // Depends on the order of the motions: one at or beyond MOTION_STUN is not broken off, and the
    // stun is noted as pending. Its timer is already running either way.
    stunPending = motion >= MOTION_STUN;
    if (!stunPending) setMotion(MOTION_STUN);
}

// The one that has this type, or else a free one.
Buff* Player::findBuffSlot(int type) {
    // Looking for the type first keeps it to a single slot. A slot that is still ending matches as
    // well and is taken back into use.
    auto slot = std::ranges::find(buffSlots, type, &Buff::type);
    if (slot == buffSlots.end()) slot = std::ranges::find(buffSlots, false, &Buff::active);
    return slot == buffSlots.end() ? nullptr : &*slot;
}

bool Player::setBuff(const BuffInfo& buff, const tagDAMAGEINFO* damage) {
    Buff* const slot = findBuffSlot(buff.get(BUFF_STAT_TYPE));
    if (!slot) return false;

    // Has to be read before the slot is marked active in the next line.
    const bool isNew = !slot->active;
    slot->active = true;
    slot->type = buff.get(BUFF_STAT_TYPE);
    // A negative duration means no end: procBuff does not expire such a slot.
    slot->timeLeft = slot->duration = buff.get(BUFF_STAT_DURATION) / 1000.0f;
    slot->step = Buff::STARTING;
    slot->tickTimer = tickSeconds;
    slot->blink = slot->shieldFlash = false;
    // showsIcon reads the slot's type, so this must follow its assignment.
    slot->icon = showsIcon(*slot) ? buff.get(BUFF_STAT_ICON) : -1;
    slot->effect = effectSetOf(*slot);
    slot->effectTicker.reset(1);

    const int value = buff.get(BUFF_STAT_VALUE);
    slot->damage = {.frameRatio = 1};
    if (damage) {
        slot->damage.damage = damage->damage;
        slot->damage.randomPart = damage->randomPart;
        // The value sets the strength of each tick: damage of 200 at 5000 leaves 100.
        slot->damage.scale(value / 10000.0);
    }
    // Comes last, as a BUFF_D_HEAL rolls the slot's damage at once.
    startBuff(*slot, value);
    return isNew;
}

void Player::startBuff(Buff& slot, int value) {
    // Goes first, because setBuffedSpeed works from the factors.
    buffFactor[slot.type] = factorOf(slot, value);
    if (changesSpeed(slot.type)) setBuffedSpeed();
    if (isConfusion(slot.type)) setConfused(true);
    if (slot.type == BUFF_INVISIBLE) invisible = true;
    // The first healing comes right away; tickBuff gives the later ones.
    if (slot.type == BUFF_D_HEAL) heal(slot.damage.roll(), healEffectSeconds);
}

void Player::setBuffedSpeed() {
    // Worked out afresh from aniSpeed, so repeated changes do not pile up. Factors of 1.2 and 0.5
    // give 0.6 of the usual speed.
    ticker.setSpeed(aniSpeed * buffFactor[BUFF_SPEED] * buffFactor[BUFF_ATT_SPD] * buffFactor[BUFF_ICE_SLOW]);
}

void Player::setConfused(bool on) {
    // The lines below reverse what is there, so a second call with the same value would undo the
    // first.
    if (confused == on) return;

    confused = on;
    enemySide = !enemySide;
    facingFlipped = !facingFlipped;
    knockDirection = !knockDirection;
}

// ---- Working and ending ----

void Player::procBuff() {
    if (graphics->getAniPause()) return;

    for (Buff& slot : buffSlots) {
        // An ending slot has already lost its effect and merely waits for its icon.
        if (!slot.active || slot.step == Buff::ENDING) continue;

        slot.timeLeft -= graphics->frameTime;
        // Checked before the ticks, so the frame that ends a buff gives no tick.
        if (slot.duration >= 0 && slot.timeLeft < 0) {
            expireBuff(slot);
        } else if (burns(slot.type) || slot.type == BUFF_D_HEAL) {
            tickBuff(slot);
        }
    }
}

void Player::tickBuff(Buff& slot) {
    slot.tickTimer -= graphics->frameTime;
    if (slot.tickTimer >= 0) return;

    // Starts from a full second whatever the overshoot, so there is one tick at most per call.
    slot.tickTimer = tickSeconds;
    const int amount = slot.damage.roll();
    if (slot.type == BUFF_D_HEAL) return heal(amount, healEffectSeconds);

    if (slot.damage.damage == 0) platform::logAssertion("Classes/Game/Player", "procBuff", __LINE__);
    slot.blink = !slot.blink;
    showDamage(-amount);
    // A true result leads to death, and the buff is then ended here without waiting for its time.
    if (!addDamage(-amount)) return;

    setMotion(MOTION_DIE);
    expireBuff(slot);
}

void Player::expireBuff(Buff& slot) {
    // Comes before the speed and confusion below, as both are judged by the factors.
    buffFactor[slot.type] = neutralFactor(slot.type);
    if (changesSpeed(slot.type)) setBuffedSpeed();
    // Two types share one confused state. When one ends while the other's factor is still 0, the
    // unit stays confused.
    if (isConfusion(slot.type))
        setConfused(buffFactor[BUFF_CONFUSE] == 0 || buffFactor[BUFF_ATT_CONFUSE] == 0);
    if (slot.type == BUFF_INVISIBLE) invisible = false;
    // Needs the slot's type, which freeBuff clears.
    addEndEffect(slot);

    if (slot.icon < 0) return freeBuff(slot);
    // Its icon frees it, once that has gone.
    slot.step = Buff::ENDING;
    slot.effectTicker.reset(1);
}

void Player::addEndEffect(const Buff& slot) {
    FXManager& effects = Battle::effects();
    if (slot.isShield()) effects.addOnce(-shieldBreaksRow, slot.effect, pos, shieldScale());
    if (slot.isFreeze()) effects.addOnce(FXManager::ROW_ICE_BREAKS, nullptr, pos, unitScale);
    if (slot.type != BUFF_BOMB) return;

    // The blast is its carrier's own, and so strikes the other side.
    if (FX* const blast = effects.addOnce(FXManager::ROW_EXPLOSION, nullptr, pos, unitScale)) {
        blast->hitsOwnSide = enemySide;
        blast->flip = facingFlipped;
        // Uses the damage stored when the bomb was placed, already scaled by the buff's value.
        blast->arm(slot.damage);
    }
}

// Clears just the slot. The factor is not touched here, so it has to be made neutral separately,
// as expireBuff and initBuff do.
void Player::freeBuff(Buff& slot) {
    if (!slot.active) return;

    slot.active = false;
    // Without this, findBuffSlot would still match the old type in a free slot.
    slot.type = BUFF_NONE;
    slot.timeLeft = 0;
    slot.effectTicker.reset(1);  // with their particles
    slot.secondTicker.reset(1);
}
