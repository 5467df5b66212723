#pragma once

#include "Classes/Game/Battle/Units/Player.h"

// A trap that charges, then zaps its zone five times.
class PlayerElectricZone : public Player {};
