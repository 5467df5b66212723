#pragma once

#include "Classes/Game/Lobby/LobbyScreen.h"

// The map of the chapters.
class LobbyWorldMap : public LobbyScreen {
public:
    static constexpr eLobbyState lobbyState = LOBBY_WORLD_MAP;
};
