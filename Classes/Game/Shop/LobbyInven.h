#pragma once

#include "Classes/Game/Lobby/LobbyScreen.h"

// What the player owns besides heroes and units.
class LobbyInven : public LobbyOverlay {
public:
    static constexpr eLobbyState lobbyState = LOBBY_INVENTORY;
};
