#pragma once

#include "Classes/Game/Lobby/LobbyScreen.h"

// The army units to choose from for a deck.
class LobbyUnitSelect : public LobbyScreen {
public:
    static constexpr eLobbyState lobbyState = LOBBY_UNIT_SELECT;
};
