#pragma once

#include "Classes/Game/Battle/Units/Buff.h"
#include "Classes/Game/Data/SkillInfo.h"

class Player;

enum eEffectType {
    FX_NORMAL = 0,
    FX_SKILL_2003 = 1,
    FX_SKILL_2009 = 2,
    FX_GOLD = 4,  // pickups, on their way to the HUD
    FX_STORAGE = 5,
    FX_GEN_ON_SCREEN = 6,
    FX_SKILL_2035 = 7,
    FX_CANNON_JOHN = 9,
    FX_CANNON_MINE = 10,
};

// A short animation of the battle: a spark, a blast, a pickup in flight. It may strike the
// units of one side, with the areas of its frames and at their times.
class FX {
public:
    static constexpr float playOnce = 9999;  // as a duration

    void init(int effectType, KSAnimationInfo* set, int setRow, float seconds, Vec2 position, float size,
              bool onScreen);
    bool paint();  // true when it has ended

    void setCanHitCheck(bool on);
    // It hits, with this attack and the skill's buffs.
    void arm(const tagDAMAGEINFO& attack, const SkillInfo* attackSkill = nullptr);

    int type = FX_NORMAL;
    int row = 0;
    KSAnimationInfo* ani = nullptr;
    float scale = 1;
    bool flip = false;
    int costume = 0;
    bool alive = false;
    float duration = 0;  // seconds
    float elapsed = 0;   // FX_GEN_ON_SCREEN: the wait that is left

    Vec2 pos;
    Vec2 screenPos;
    Vec2 targetPos;            // of those that travel
    bool screenSpace = false;  // pos is on the screen; with an owner it follows that
    bool downLayer = false;    // below the units
    bool uiLayer = false;      // over the HUD

    Player* owner = nullptr;
    Player* genUnit = nullptr;  // that it brings in
    bool hitsOwnSide = false;   // the player's
    bool dealsDamage = true;
    tagDAMAGEINFO damage;
    SkillInfo skill;

    // ---- Pickups ----
    uint16_t amount = 0;
    Vec2 flyTarget;
    float flySpeed = 0;
    float angle = 0;    // radians
    float maxTurn = 0;  // a frame
};
