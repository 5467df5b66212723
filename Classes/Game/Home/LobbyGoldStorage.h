#pragma once

#include "Classes/Game/Lobby/LobbyScreen.h"

// The storage of the gold. No button leads here.
class LobbyGoldStorage : public LobbyScreen {
public:
    static constexpr eLobbyState lobbyState = LOBBY_GOLD_STORAGE;
};
