#pragma once

#include "Classes/Game/Battle/Units/Player.h"

// The train that pursues the player in escape stages. It rolls at its own pace, whatever its
// frames say.
class PlayerBossMetroEscape : public Player {};
