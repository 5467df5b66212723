#pragma once

#include "Classes/Game/Battle/Units/Player.h"

// A stone that hurts what it falls on, then blocks the player's side until it is broken.
class PlayerDropStone : public Player {};
