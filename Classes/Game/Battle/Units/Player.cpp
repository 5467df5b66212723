#include "Classes/Game/Battle/Units/Player.h"

#include <algorithm>

Player::Player() {
    setStat(PLAYER_STATS);
    setDelayInfo(UNIT_TIMERS);
}

void Player::init(const PlayerInfo& record, Vec2 position) {
    static_cast<Stat&>(*this) = record;
    pos = position;
    unitScale = get(PLAYER_SCALE) / 10000.0f * 0.9f;
    setStatFactors();
    initHPGauge();

    removed = removing = knockActive = hpBarShown = false;
    knockable = canChangeMotion = true;
    invisible = get(PLAYER_ID) == OBJECT_ZOMBIE_GATE;  // until it comes on screen

    // Two attacks and two skills; one that the unit lacks has a negative cooldown.
    for (int i = 0; i < 4; ++i) setDelay(UNIT_TIMER_ATTACK1 + i, get(PLAYER_COOLDOWN + i) / 1000.0f, true);
    for (SkillInfo& skill : skills) skill.set(-1, 0, nullptr);
    for (Buff& buff : buffSlots) {
        buff.type = BUFF_NONE;
        buff.active = false;
    }
}

void Player::setStatFactors() {
    moveSpeed = get(PLAYER_MOVE_SPEED) / 10000.0f;
    aniSpeed = get(PLAYER_ATT_SPEED) * 1.5f / 10000;
    for (int type = 0; type < 3; ++type) {
        classDamageFactor[type] = 2 - get(PLAYER_RES_MELEE + type) / 10000.0f;
    }
}

void Player::initHPGauge() {
    hpMax = static_cast<float>(get(PLAYER_MAXHP));
    hpShown = hpLag = hpMax;
}

void Player::setMotion(int newMotion) {
    if (!canChangeMotion) return;

    motion = newMotion;
    if (motion == MOTION_IDLE) retreating = false;
    if (motion == MOTION_DIE) canChangeMotion = false;
}

void Player::resetKnockBack() { knockActive = false; }

bool Player::hasBuff(int type) const {
    return std::ranges::any_of(buffSlots,
                               [type](const Buff& buff) { return buff.active && buff.type == type; });
}
