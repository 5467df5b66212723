#pragma once

#include "Classes/Game/Battle/Units/Player.h"

// A zombie whose second attack blows the units before it back.
class PlayerFanZombie : public Player {
protected:
    void drawMotionAttack_2() override;

private:
    static constexpr float fanPeriod = 3;  // seconds of that attack from one gust to the next

    void drawFanAttack();

    float fanTimer = fanPeriod;
};
