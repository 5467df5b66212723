#pragma once

// The rows of a unit's set that its motions play. An attack is named by its strike, which
// lies between its wind-up and its recovery.

// Soldiers, zombies and buildings.
namespace UnitRow {
enum {
    IDLE = 0,
    WALK = 1,
    STUN = 2,
    DOWN = 3,
    ATTACK_1 = 5,
    ZOMBIE_DIE = 7,
    ZOMBIE_RISE = 8,
    SOLDIER_ATTACK_2 = 8,
    ZOMBIE_ATTACK_2 = 9,
    VICTORY = 10,
    VICTORY_LOOP = 11,
    SOLDIER_DIE = 12,
    REMOVE = 14,
};
}

// Heroes, and all that is built like one.
namespace HeroRow {
enum {
    IDLE = 0,
    WALK = 1,
    WALK_BACK = 2,
    STUN = 3,
    DOWN = 4,
    ATTACK_1 = 6,
    ATTACK_2 = 9,
    VICTORY = 20,
    VICTORY_LOOP = 21,
    COMBO = 23,
    DIE = 25,
    APPEAR = 26,
    REMOVE = 27,
    GET_IN = 28,
    GET_OFF = 29,
};
}

// The set "common_hero".
namespace CommonHeroRow {
enum { FOOTSTEP = 9, MARKER_BELOW = 28, MARKER_ABOVE = 29 };
}
