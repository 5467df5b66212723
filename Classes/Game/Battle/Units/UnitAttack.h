#pragma once

#include <array>

#include "Classes/Game/Battle/FrameValues.h"
#include "Classes/Game/Battle/Units/UnitStates.h"
#include "engine/drawing/KSGraphics.h"

class SkillInfo;

// What a unit's attacks are made of. Each has a wind-up, a strike that may repeat and a
// recovery; each of those plays one row, whose frames carry the hits.

// Each holds the hits of one row of the unit's set.
enum eAttackSlot {
    SLOT_NONE = -1,
    SLOT_ATTACK_1 = 0,
    SLOT_ATTACK_2 = 1,
    SLOT_COMBO = 2,
    SLOT_SKILL = 3,  // these three for each of the three skills
    SLOT_SKILL_WIND_UP = 6,
    SLOT_SKILL_RECOVERY = 9,
    SLOT_ATTACK_1_WIND_UP = 12,
    SLOT_ATTACK_2_WIND_UP = 13,
    SLOT_COMBO_WIND_UP = 14,
    ATTACK_SLOTS = 15,
};

struct AttackPhase {
    int row = 0;
    int slot = SLOT_NONE;  // whose hits it fires
};
using AttackPhases = std::array<AttackPhase, 3>;  // by eAttackPhase

// Only the strike hits.
constexpr AttackPhases phasesAround(int strikeRow, int slot) {
    return {{{strikeRow - 1}, {strikeRow, slot}, {strikeRow + 1}}};
}

// Some bosses choose among several rows for one of their attacks.
struct RandomAttack {
    int motion = MOTION_NONE;
    int count = 0;
    std::array<int, 3> rows{};
};

// A hit that is due.
struct FrameHit {
    int value(eFrameValue which) const { return frame.props[which]; }
    int type() const { return value(FRAME_ATTACK_TYPE); }
    int targets() const { return value(FRAME_TARGETS) != 0 ? value(FRAME_TARGETS) : 999; }
    float effectScale() const { return value(FRAME_EFFECT_SCALE) / 10000.0f; }

    int slot;
    const FRAMEINFO& frame;
    const _HitRectF& rect;  // its first area
    SkillInfo* skill;       // never an empty one
};

// What a spawning attack has still to bring.
struct SpawnRun {
    int frame = 0;  // of the hit that started it
    int left = 0;
    float timer = 0;
    float interval = 0;
    int id = 0;
    int level = 0;
    float offset = 0;  // of the stretch where they appear
    float width = 0;
    float lifeTime = 0;
    bool enemySide = false;
};
