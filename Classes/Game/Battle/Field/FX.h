#pragma once

#include <cstdint>

#include "Classes/Game/Battle/Field/RemoteAttack.h"
#include "Classes/Game/Battle/tagATTACKINFO.h"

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
class FX : public RemoteAttack {
public:
    static constexpr float playOnce = 9999;  // as a duration

    void init(int effectType, KSAnimationInfo* set, int setRow, float seconds, Vec2 position, float size,
              bool onScreen);
    bool paint();  // true when it has ended

    void setCanHitCheck(bool on);
    // It hits, with this attack and the skill's buffs.
    void arm(const tagDAMAGEINFO& attack, const SkillInfo* attackSkill = nullptr);
    void resetAttackInfo() { attackInfo.rewind(); }

    int type = FX_NORMAL;
    float duration = 0;  // seconds
    float elapsed = 0;   // FX_GEN_ON_SCREEN: the wait that is left

    bool screenSpace = false;   // pos is on the screen; with an owner it follows that
    bool downLayer = false;     // below the units
    bool uiLayer = false;       // over the HUD
    bool showsDamage = true;    // as numbers
    Player* genUnit = nullptr;  // that it brings in

    // ---- Pickups ----
    uint16_t amount = 0;
    Vec2 flyTarget;
    float flySpeed = 0;
    float angle = 0;    // radians
    float maxTurn = 0;  // a frame

private:
    // ---- Each type's frame: true when it has ended ----
    bool drawNormalFX();
    bool drawFXSkill2003();
    bool drawFXSKill2009();
    bool drawFXSkill2035();
    bool drawFXItem();
    bool drawFXGenOnScreen();
    bool drawFXCannonJohn();
    bool drawFXCannonMine();

    // At screenPos, with the sounds, effects and camera moves of a frame that has just begun.
    bool drawAni(int setRow, float size = 1);  // the size on the zoomed map
    void setStep(int newStep, bool loops = false);
    Vec2 placeOf(const _HitRectF& area) const;  // of its middle, on the map
    void moveBy(float x, float y);              // in its set's pixels
    void addBlast(int sharedRow, const _HitRectF* area);
    void hatch();
    void layMine(Vec2 place);
    bool flyToTarget();  // true when it is there
    void pay();

    // ---- Hits ----
    void setAttackInfo(int setRow);
    bool procAttackInfo() { return attackInfo.countDown(ticker); }
    void procHits();
    void pull(const _HitRectF& area);
    bool strike(Player& unit, const _HitRectF& area);  // false when it isn't in there
    void setHit(Player& unit);

    int step = 0;  // of the types that play several rows
    bool canHit = false;
    tagATTACKINFO attackInfo;
    const _HitRectF* pullRect = nullptr;  // units in it are drawn to the effect
};
