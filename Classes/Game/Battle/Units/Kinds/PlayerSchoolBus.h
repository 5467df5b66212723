#pragma once

#include "Classes/Game/Battle/Units/Player.h"

// The bus of a guard stage. It drives to the left end of the map, which wins the stage, and
// draws zombie trucks on its way.
class PlayerSchoolBus : public Player {};
