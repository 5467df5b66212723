#pragma once

#include <array>

#include "Classes/Game/Battle/Units/Buff.h"
#include "Classes/Game/Battle/Units/DelayInfo.h"
#include "Classes/Game/Data/PlayerInfo.h"

enum eMotion {
    MOTION_IDLE = 0,
    MOTION_WALK = 1,
    MOTION_DOWN = 9,
    MOTION_DIE = 10,
    MOTION_GEN = 15,  // it appears
};

// How an army unit is built, its PLAYER_SUBTYPE. Any other number is one of the zombies
// that fight for the player.
enum eUnitType { UNIT_TYPE_HERO = 0, UNIT_TYPE_SOLDIER = 1 };

// What its countdowns are for.
enum eUnitTimer {
    UNIT_TIMER_STUN = 0,
    UNIT_TIMER_ATTACK1 = 2,  // two attacks and three skills can be used again
    UNIT_TIMER_ATTACK2 = 3,
    UNIT_TIMER_SKILL1 = 4,
    UNIT_TIMERS = 7,
};

// A unit on the battlefield: a hero, an army unit, a zombie or a building. Its stats
// have the slots of the record that it was made from.
class Player : public Stat, public DelayInfo {
public:
    Player();
    virtual ~Player() = default;

    virtual void init(const PlayerInfo& record, Vec2 position);
    // Does nothing while the unit's motion is locked.
    virtual void setMotion(int newMotion);
    void resetKnockBack();
    void initHPGauge();     // after a change of the maximum
    void setStatFactors();  // after a change of speeds or resistances

    bool isDying() const { return motion == MOTION_DIE; }
    bool hasBuff(int type) const;

    int motion = MOTION_IDLE;
    bool canChangeMotion = true;
    bool facingFlipped = false;
    bool knockable = false;
    bool knockActive = false;
    bool knockDirection = false;  // set: hits push it toward the map's right end
    bool shotDirection = false;   // set: it is drawn facing left, its shots fly the other way
    bool enemySide = false;
    bool removed = false;    // the unit manager takes it off the field
    bool removing = false;   // can't be hurt
    bool invisible = false;  // to other units
    bool autoAdvance = false;
    Vec2 pos;  // on the map

    float unitScale = 1;
    float moveSpeed = 0;
    float aniSpeed = 0;
    std::array<float, 3> classDamageFactor{1, 1, 1};  // by the attack's type

    // ---- HP gauge: what it shows eases toward the HP ----
    float hpShown = 0;
    float hpLag = 0;
    float hpMax = 0;
    bool hpBarShown = false;

    std::array<SkillInfo, 6> skills;
    std::array<Buff, 5> buffSlots;
    int checkpoint = -1;   // an escape stage's gate: its number
    float rescueTime = 0;  // a phone booth: seconds until it opens
    float rescueTimeLeft = 0;

    // Heroes: the player walks them back, and afterwards they look the other way.
    bool retreating = false;
    bool turnedBack = false;
    float retreatTime = 0;  // seconds left
    int footstep = 0;
    int currentSkill = 0;
};
