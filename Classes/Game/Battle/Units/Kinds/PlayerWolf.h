#pragma once

#include "Classes/Game/Battle/Units/Player.h"

// An army unit that rises once after its death, for a last attack.
class PlayerWolf : public Player {
protected:
    void drawMotion() override;
    void drawMotionDie() override;

private:
    void drawMotionAfterDeath();
};
