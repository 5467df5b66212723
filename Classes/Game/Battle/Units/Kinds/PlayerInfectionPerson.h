#pragma once

#include "Classes/Game/Battle/Units/Player.h"

// An infected civilian who flees toward the player's base and may turn into a zombie.
class PlayerInfectionPerson : public Player {};
