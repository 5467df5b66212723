#pragma once

#include <array>

#include "Classes/Game/Battle/Field/RemoteAttack.h"
#include "Classes/Game/Battle/FrameValues.h"

// What a unit fires: a shell, something that rolls along the ground, or a zone that stands.
// It hurts the units that it meets, by itself or through its hit effect.
class Bullet : public RemoteAttack {
public:
    // Of an eAttackType. Without a set it is of the shared one.
    void init(int attackType, KSAnimationInfo* set, int setRow, Vec2 position, Player& shooter);
    // Where that row has areas, the effect strikes in the bullet's place.
    void setHitEffect(KSAnimationInfo* set, int setRow, float size);
    void setTargetPos(Vec2 place);  // and heads for it

    bool paint();  // true when it is finished
    void forget(const Player* unit);

    int type = ATTACK_BULLET_SHELL;
    int hitBudget = -1;    // units that a rolling one may still hit
    float speed = 1;       // a frame
    float angle = 0;       // radians
    bool steered = false;  // turns toward its target; then both speeds are by the second
    float turnSpeed = 0;

private:
    bool isRolling() const { return type == ATTACK_BULLET_STRAIGHT || type == ATTACK_BULLET_PIERCING; }
    bool isZone() const { return type == ATTACK_BULLET_ZONE; }
    const _HitRectF* getRectForAttack(int setRow, int frame) const { return getRectByIdx(setRow, frame, 0); }

    void setCurrentRadian();
    void setTurnSpeed();
    void move();
    void draw();
    void finish();

    void hitUnits(const _HitRectF& rect);
    bool hitCheck(Player& unit, const _HitRectF& rect);
    bool meets(const Player& unit, const _HitRectF& rect) const;
    bool hasArrived(const _HitRectF* rect) const;
    void setHit(Player& unit);
    void hurt(Player& unit);
    void procZone();
    FX* addHitEffect(KSAnimationInfo* set, Vec2 place);

    KSAnimationInfo* effectAni = nullptr;
    int effectRow = 0;
    float effectScale = 1;
    std::array<const Player*, 10> victims{};  // are not hit again
    bool ending = false;                      // only its particles are left
};
