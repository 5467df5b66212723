#pragma once

#include "Classes/Game/Battle/Units/Player.h"

// The guild's boss: a body below all units and an upper layer over them, which strikes.
class PlayerGuildBoss : public Player {};
