#pragma once

#include "Classes/Game/Battle/Units/Player.h"

// A barricade that blocks both sides, until a crowd presses on it or it has been in view
// for five seconds.
class PlayerZombieWall : public Player {};
