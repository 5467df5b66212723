#pragma once

#include "engine/drawing/KSGraphics.h"

// An effect's animation: once started, it shows until it has played through.
class Burst {
public:
    void start() {
        active = true;
        ticker.reset(1);
    }
    void stop() { active = false; }
    bool isActive() const { return active; }

    void draw(KSAnimationInfo* ani, Vec2 position, int row) {
        if (active) active = !KSGraphics::Instance()->drawAni(ani, position, row, &ticker);
    }

private:
    bool active = false;
    KSTicker ticker;
};
