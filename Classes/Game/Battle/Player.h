#pragma once

enum eMotion { MOTION_IDLE = 0, MOTION_WALK = 1, MOTION_DOWN = 9 };

// A unit on the battlefield.
class Player {
public:
    virtual ~Player() = default;

    // Does nothing while the unit's motion is locked.
    virtual void setMotion(int newMotion);
    void resetKnockBack();

    int motion = MOTION_IDLE;
    bool canChangeMotion = true;
    bool facingFlipped = false;
    bool knockActive = false;

    // Heroes: the player walks them back, and afterwards they look the other way.
    bool retreating = false;
    bool turnedBack = false;
    float retreatTime = 0;  // seconds left
    int footstep = 0;
    int currentSkill = 0;
};
