#pragma once

#include <span>

#include "Classes/Game/Battle/Units/Buff.h"
#include "Classes/Game/Data/SkillInfo.h"
#include "engine/drawing/KSGraphics.h"

class FX;
class Player;

// What bullets and effects have in common: an animation on the field that carries a unit's
// attack, and may outlive that unit. While animations are paused it only shows.
class RemoteAttack {
public:
    // Keeps a copy of both. Of the skill only the numbers, so that nothing is allocated.
    void carry(const tagDAMAGEINFO& attack, const SkillInfo* attackSkill);
    void end();  // at once, with its particles

    bool alive = false;
    KSAnimationInfo* ani = nullptr;
    int row = 0;
    float scale = 1;
    bool flip = false;
    int costume = 0;
    Vec2 pos;
    Vec2 screenPos;
    Vec2 targetPos;  // of those that travel

    Player* owner = nullptr;
    bool hitsOwnSide = false;  // the player's
    bool dealsDamage = true;
    tagDAMAGEINFO damage;
    SkillInfo skill;

protected:
    static constexpr float pi = 3.14159265f;

    void start(KSAnimationInfo* set, int setRow, Vec2 position, bool loops);

    bool isPaused() const { return graphics->getAniPause(); }
    bool isNewFrame() const { return ticker.main.newFrame && !isPaused(); }  // ask before the draw
    std::span<Player* const> struckSide() const;
    // Areas of its set, mirrored as it is; null for none.
    const _HitRectF* getRectByIdx(int setRow, int frame, int index) const;
    const _HitRectF* getRect(int setRow, int frame, int kind) const;
    int getFrameOption(int setRow, int frame, int value) const;

    // Takes the HP where it deals damage. True when that kills; a survivor is knocked back
    // and gets the skill's buffs.
    bool land(Player& unit, int amount);
    void passOn(FX& effect) const;  // which then strikes in its place

    static float turned(float heading, Vec2 direction, float limit);  // radians
    bool playRow(KSAnimationInfo* set, Vec2 place, int setRow);       // with its sounds; true at its end
    bool playOutParticles(Vec2 place);                                // true while some are left

    KSGraphics* const graphics = KSGraphics::Instance();
    KSTicker ticker;
};
