#pragma once

#include "Classes/Game/Battle/Units/Player.h"

// A civilian. One from a booth follows the leading hero to safety, and waits when he is
// left behind.
class PlayerHuman : public Player {
public:
    bool following = false;
};
