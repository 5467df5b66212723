#pragma once

#include "Classes/Game/Battle/Units/Player.h"

// An army unit that fires for as long as an enemy is in range, and staggers when hit.
class PlayerCop : public Player {};
