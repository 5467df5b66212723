#pragma once

#include "Classes/Game/Battle/Units/Player.h"

// The train that pursues the player in escape stages. In Walk and in Idle it rolls at its own
// pace, whatever its frames say, up to a screen's width before the map's end.
class PlayerBossMetroEscape : public Player {
public:
    void setMove() override;

private:
    void setMoveWalk();
};
