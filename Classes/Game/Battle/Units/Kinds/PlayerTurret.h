#pragma once

#include "Classes/Game/Battle/Units/Player.h"

// A gun emplacement that shoots at what comes into range and blocks the other side.
class PlayerTurret : public Player {};
