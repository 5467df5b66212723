/*
 * Plays an animation that carries a copy of a unit's attack, and deals that attack to the units it
 * strikes. start() clears what earlier use has left, including owner and attack, so both have to
 * be given after it. land() then applies damage, knockback and buffs to one unit, while passOn()
 * hands the same attack to an effect.
 */
#include "Classes/Game/Battle/Field/RemoteAttack.h"

#include <algorithm>
#include <cmath>

#include "Classes/Game/Battle/Battle.h"

namespace {

constexpr float playSpeed = 1.5f;
constexpr int deathThrow = 3;  // times the knockback

void copyNumbers(Stat& to, const Stat& from) {
    for (int slot = 0; slot < from.count(); ++slot) to.set(slot, from.get(slot));
}

}  // namespace

void RemoteAttack::start(KSAnimationInfo* set, int setRow, Vec2 position, bool loops) {
    alive = dealsDamage = true;
    flip = hitsOwnSide = false;
    ani = set;
    row = setRow;
    scale = 1;
    costume = 0;
    pos = position;
    screenPos = targetPos = {};
    owner = nullptr;
    carry({}, nullptr);
    ticker.reset(loops ? -1 : 1);
    ticker.setSpeed(playSpeed);
}

void RemoteAttack::carry(const tagDAMAGEINFO& attack, const SkillInfo* attackSkill) {
    damage = attack;
    // SKILL_ID alone marks the absence of a skill; the other numbers of an earlier one stay where
    // they are.
    if (!attackSkill || attackSkill->isEmpty()) return skill.set(SKILL_ID, -1);

    copyNumbers(skill, *attackSkill);
    for (size_t i = 0; i < skill.buffs.size(); ++i) copyNumbers(skill.buffs[i], attackSkill->buffs[i]);
}

void RemoteAttack::end() {
    alive = false;
    // The owner may be gone before this object is used again, so the pointer is not kept.
    owner = nullptr;
    ticker.reset(-1);
}

// ---- Hitting ----

std::span<Player* const> RemoteAttack::struckSide() const { return Battle::units().side(!hitsOwnSide); }

const _HitRectF* RemoteAttack::getRectByIdx(int setRow, int frame, int index) const {
    const AREAINFO* const area = graphics->getArea(ani, setRow, frame, index);
    if (!area) return nullptr;
    return flip ? &area->mirrored : &area->rect;
}

const _HitRectF* RemoteAttack::getRect(int setRow, int frame, int kind) const {
    return graphics->getHitRect(ani, setRow, frame, kind, flip);
}

int RemoteAttack::getFrameOption(int setRow, int frame, int value) const {
    return graphics->getFrameInfo(ani, setRow, frame, value);
}

bool RemoteAttack::land(Player& unit, int amount) {
    const auto knock = [&](int times) {
        unit.setKnockBack(unit.getKnockBackLen(static_cast<float>(damage.knockBack * times)), -1);
    };

    // Where no damage is dealt, or the unit is already being removed, addDamage() is not called
    // and the hit goes on to knockback and buffs. The amount comes in positive and is negated
    // here.
    if (dealsDamage && !unit.removing && unit.addDamage(-amount)) {
        unit.setMotion(MOTION_DIE);
        knock(deathThrow);
        unit.hpBarShown = false;
        return true;
    }

    // Spares survivors only: a killed unit has been thrown above, with 3 times the knockback, so
    // 40 became 120.
    if (damage.noEffects) return false;
    knock(damage.doubleKnockBack ? 2 : 1);
    unit.applyBuff(skill, &damage, owner);
    return false;
}

void RemoteAttack::passOn(FX& effect) const {
    effect.hitsOwnSide = hitsOwnSide;
    effect.owner = owner;
    effect.arm(damage, &skill);
}

// ---- Moving and drawing ----

float RemoteAttack::turned(float heading, Vec2 direction, float limit) {
    // remainder() brings the gap into -pi to pi, so the turn takes the shorter way: from 170 to
    // -170 degrees the gap is 20, not -340, and a limit of 5 leads to 175.
    const float gap = std::remainder(std::atan2(direction.y, direction.x) - heading, 2 * pi);
    return std::remainder(heading + std::max(std::min(gap, limit), -limit), 2 * pi);
}

bool RemoteAttack::playRow(KSAnimationInfo* set, Vec2 place, int setRow) {
    if (!isPaused()) return Battle::manager().drawAni(set, place, setRow, &ticker);

    // What a frame that has just begun brings waits for the end of the pause.
    const bool begun = ticker.main.newFrame;
    graphics->drawAni(set, place, setRow, &ticker);
    ticker.main.newFrame = begun;
    return false;
}

bool RemoteAttack::playOutParticles(Vec2 place) {
    bool running = false;
    for (const KSEmitterId emitter : ticker.main.emitters) {
        // In a pause the step is 0, so the particles are shown without ageing and still count as
        // running.
        graphics->updateParticle(emitter, isPaused() ? 0 : graphics->frameTime, place, {});
        running |= graphics->getParticleAlive(emitter);
    }
    return running;
}
