#pragma once

#include "Classes/Game/Lobby/LobbyScreen.h"

// Turns cells that fit any unit into those of one.
class LobbyUniversalCell : public LobbyOverlay {
public:
    static constexpr eLobbyState lobbyState = LOBBY_UNIVERSAL_CELL;
};
