#pragma once

#include "Classes/Game/Battle/Units/Player.h"

// A zombie whose second attack blows the units before it back.
class PlayerFanZombie : public Player {};
