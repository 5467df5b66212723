#pragma once

#include "Classes/Game/Battle/Units/Player.h"

// A lesser gate that opens when it comes into view; zombies then enter there. In escape
// stages its fall frees captured units.
class PlayerSubZombieGate : public Player {
public:
    int checkpoint = -1;  // of the escape stage
};
