#pragma once

// What a unit on the battlefield is doing, how far it has got with that, and what it waits for.

// Their order matters: much is refused from a certain motion on.
enum eMotion {
    MOTION_NONE = -1,  // an answer of canAttack: nothing new
    MOTION_IDLE = 0,
    MOTION_WALK = 1,
    MOTION_TO_BUS = 2,  // heroes in automatic play
    MOTION_TO_RESCUE = 3,
    MOTION_ATTACK_1 = 4,
    MOTION_ATTACK_2 = 5,
    MOTION_COMBO = 6,
    MOTION_PARASITE = 7,
    MOTION_STUN = 8,
    MOTION_DOWN = 9,
    MOTION_DIE = 10,
    MOTION_AFTER_DEATH = 11,
    MOTION_SKILL_1 = 12,
    MOTION_SKILL_2 = 13,
    MOTION_SKILL_3 = 14,
    MOTION_GEN = 15,  // it appears
    MOTION_GEN_UNDERGROUND = 16,
    MOTION_GEN_AIRBORNE = 17,
    MOTION_GEN_ON_SCREEN = 18,
    MOTION_TAKEN = 19,  // carried by another unit
    MOTION_GET_OFF = 20,
    MOTION_VEHICLE_ARRIVES = 21,
    MOTION_BOARD = 22,
    MOTION_VEHICLE_STARTS = 23,
    MOTION_VEHICLE_WAITS = 24,
    MOTION_BOSS_GEN = 25,
    MOTION_VICTORY = 26,
    MOTION_REMOVE = 27,
    MOTION_OFF_SCREEN = 28,  // a hero who waits for his entrance
};

// The motionPhase of an attack.
enum eAttackPhase { PHASE_NONE = -1, PHASE_WIND_UP = 0, PHASE_STRIKE = 1, PHASE_RECOVERY = 2 };

// Those of a death, and of an entrance over the screen's glass.
enum eDeathPhase { DEATH_FALLS = 0, DEATH_FADES = 1 };
enum eGenOnScreenPhase { GEN_ON_SCREEN_STARTS = 0, GEN_ON_SCREEN_WAITS = 1, GEN_ON_SCREEN_LANDED = 2 };

// How an army unit is built, its PLAYER_SUBTYPE. Any other number is one of the zombies
// that fight for the player.
enum eUnitType { UNIT_TYPE_HERO = 0, UNIT_TYPE_SOLDIER = 1 };

// What its countdowns are for.
enum eUnitTimer {
    UNIT_TIMER_STUN = 0,
    UNIT_TIMER_ATTACK1 = 2,  // two attacks and three skills can be used again
    UNIT_TIMER_ATTACK2 = 3,
    UNIT_TIMER_SKILL1 = 4,
    UNIT_TIMER_SKILL2 = 5,
    UNIT_TIMER_SKILL3 = 6,
    UNIT_TIMERS = 7,
};
