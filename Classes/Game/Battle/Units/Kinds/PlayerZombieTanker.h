#pragma once

#include "Classes/Game/Battle/Units/Player.h"

// A zombie that blocks the way and, once it attacks, never stops firing.
class PlayerZombieTanker : public Player {};
