#pragma once

#include "Classes/Game/Battle/Units/Player.h"

// A base: the player's gate, an opponent's, or that of the zombies, whose aniIndex is how
// far it is damaged.
class PlayerGate : public Player {};
