#pragma once

// What the animations of units, bullets and effects tell the battle: the numbers that a
// frame carries, and the types of its areas.

enum eFrameValue {
    FRAME_STEP = 0,          // of a walk; 1.5 times as many units a second
    FRAME_ATTACK_TYPE = 2,   // eAttackType, 0 for no hit
    FRAME_DAMAGE_RATIO = 3,  // per 10000
    FRAME_SPAWN_ID = 3,
    FRAME_KNOCKBACK = 4,
    FRAME_SPAWN_INTERVAL = 4,  // ms
    FRAME_TARGETS = 5,         // or spawns; 0 for any number
    FRAME_BULLET_ANGLE = 6,    // degrees
    FRAME_BULLET_SPEED = 7,
    FRAME_BULLET_ROW = 8,     // rows below 0 are of the own set, others of the shared one
    FRAME_EFFECT_ROW = 10,    // likewise
    FRAME_EFFECT_SCALE = 11,  // per 10000
    FRAME_LOWER_EFFECT_ROW = 12,
    FRAME_CAMERA = 15,       // eCameraEvent
    FRAME_CAMERA_SIZE = 16,  // a zoom per 1000, or a shake's strength
    FRAME_CAMERA_TIME = 17,  // ms
    FRAME_CAMERA_HOLD = 18,  // ms, -1 for ever
};

enum eAttackType {
    ATTACK_NORMAL = 1,
    ATTACK_BULLET_STRAIGHT = 2,
    ATTACK_BULLET_SHELL = 3,
    ATTACK_EXPLODE = 4,  // the attacker does, on contact
    ATTACK_BULLET_ARC = 5,
    ATTACK_BULLET_PIERCING = 6,
    ATTACK_EFFECT = 7,
    ATTACK_CLONE = 8,
    ATTACK_TEAM_BUFF = 9,
    ATTACK_SPAWN = 10,
    ATTACK_TARGET = 11,
    ATTACK_BULLET_ZONE = 12,
    ATTACK_HEAL = 14,
    ATTACK_PUSH = 15,
    ATTACK_RANDOM_STRIKES = 16,
    ATTACK_PULL = 17,
};

enum eCameraEvent { CAMERA_ZOOM_AND_RETURN = 1, CAMERA_ZOOM = 2, CAMERA_SHAKE = 3 };

// In the first frame of a unit's set.
enum eUnitArea {
    AREA_BODY = 0,
    AREA_ATTACK_1 = 1,  // how far each attack reaches
    AREA_ATTACK_2 = 2,
    AREA_SKILL_1 = 3,
    AREA_SKILL_2 = 4,
    AREA_SKILL_3 = 5,
    UNIT_AREAS = 6,
    AREA_OVERHEAD = 100,  // where its gauge and its messages show
};

// In a frame that hits.
enum eHitKind {
    HIT_PLAIN = 0,
    HIT_KNOCK_DOWN = 1,
    HIT_KNOCK_BACK = 2,  // and down
    HIT_PULL = 5,        // of an effect: draws units in
    HIT_ANCHOR = 98,     // an effect at the target, or over the screen
    HIT_ORIGIN = 99,     // where a bullet or an effect starts; it hits nobody
};
