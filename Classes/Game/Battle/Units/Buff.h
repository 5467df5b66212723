#pragma once

#include <cstdint>

#include "Classes/Game/Data/BuffInfo.h"
#include "engine/animation/KSTicker.h"

struct KSAnimationInfo;

// Damage or HP times a factor: whole ones, from 0 to the most that an int holds.
int scaleAmount(int amount, double factor);

// One attack, as the unit or the bullet that it hits is told of it.
struct tagDAMAGEINFO {
    int roll() const;           // the damage less some of the random part
    void scale(double factor);  // both

    int attackType = 0;  // of the attacker: 0 melee, 1 ranged, 2 magic
    int damage = 0;      // before defence
    int randomPart = 0;  // less than this is taken off
    int knockBack = 0;   // distance, for bullets and effects
    bool doubleKnockBack = false;
    bool noEffects = false;  // neither knockback nor buffs
    float frameRatio = 0;
    int criticalChance = 0;  // per 10000
    int criticalPower = 0;   // per 10000
    uint8_t attackClass = 0;
};

// A buff at work on a unit.
struct Buff {
    enum Step { STARTING = 0, RUNNING = 1, ENDING = 2 };

    bool isShield() const { return type >= BUFF_A_SHIELD && type <= BUFF_M_SHIELD; }
    bool isFreeze() const { return type == BUFF_ICE || type == BUFF_ATT_FREEZE; }

    int type = BUFF_NONE;  // a free slot
    bool active = false;
    float timeLeft = 0;  // seconds
    float duration = 0;  // negative for ever
    KSTicker effectTicker;
    KSTicker secondTicker;
    bool shieldFlash = false;
    int step = STARTING;
    int icon = -1;
    KSAnimationInfo* effect = nullptr;
    tagDAMAGEINFO damage;  // of each tick
    float tickTimer = 0;
    bool blink = false;
};
