#pragma once

#include "Classes/Game/Battle/Units/Player.h"

// A zombie, or its tamed twin, that vanishes and comes back beside a unit in its reach.
class PlayerPierrot : public Player {
protected:
    void drawMotionAttack_2() override;

private:
    Player* chooseTarget() const;
    void jumpToTarget();
};
