#pragma once

#include "Classes/Game/Battle/Units/Player.h"

// The wall that a hero raises for ten seconds.
class PlayerWall : public Player {};
