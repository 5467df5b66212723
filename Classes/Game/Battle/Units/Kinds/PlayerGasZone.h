#pragma once

#include "Classes/Game/Battle/Units/Player.h"

// A trap that charges, then lets out one burst of gas.
class PlayerGasZone : public Player {};
