#pragma once

#include "engine/animation/KSAnimationInfo.h"
#include "engine/animation/KSTicker.h"
#include "platform/Geometry.h"

// One of the zombies that overrun the home base. It rises on its lane, stands about, and
// flinches at each tap until the sixth fells it.
class ZombieInvasion {
public:
    static constexpr int lanes = 8;

    ZombieInvasion(int ownLane, float secondsToWait);

    // These two at the current animation size, from the set "loby_z".
    Vec2 place(const KSAnimationInfo* ani, Vec2 mapOrigin) const;
    void draw(KSAnimationInfo* ani, Vec2 pos);  // moves it on as well

    void hit();
    bool isKilled() const { return state == FALLING || state == DEAD; }
    bool isDead() const { return state == DEAD; }  // its fall is over

    const int lane;

private:
    enum State { IDLE_A = 0, IDLE_B = 4, HIT = 9, FALLING = 10, WAITING = 15, DEAD = 27 };

    int row() const;
    void finishMove();

    const int facing;  // 0 or 1: which of the two looks it has
    State state = WAITING;
    int hitPoints = 5;
    float delay;  // seconds before it shows
    KSTicker ticker;
    KSTicker burstTicker;
};
