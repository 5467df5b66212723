#pragma once

#include "Classes/Game/Battle/Units/Player.h"

// The base's artillery. It fires only at the player's word, across the whole screen.
class PlayerCannon : public Player {};
