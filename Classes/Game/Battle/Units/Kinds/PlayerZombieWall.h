#pragma once

#include "Classes/Game/Battle/Units/Kinds/LayeredUnit.h"

// A barricade that blocks both sides, until a crowd presses on it or it has been in view
// for five seconds.
class PlayerZombieWall : public LayeredUnit {
public:
    void setMotion(int newMotion) override { playMotion(newMotion, newMotion == MOTION_DIE); }

private:
    void drawLowerLayer() override;
    void drawUpperLayer() override;

    void drawCollapse();
    void checkDestory();
    bool isCrowded() const;

    bool entered = false;  // the screen
    float timer = 10;      // seconds for which it still blocks
};
