#pragma once

#include "Classes/Game/Lobby/LobbyScreen.h"

// The last look at stage and deck before a battle.
class LobbyModeSelect : public LobbyScreen {
public:
    static constexpr eLobbyState lobbyState = LOBBY_MODE_SELECT;
};
