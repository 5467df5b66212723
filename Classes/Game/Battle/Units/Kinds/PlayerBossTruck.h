#pragma once

#include "Classes/Game/Battle/Units/Player.h"

// A boss that drives in, fires without a break and unloads the zombies on its bed.
class PlayerBossTruck : public Player {};
