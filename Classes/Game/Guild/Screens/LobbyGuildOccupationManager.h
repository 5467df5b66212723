#pragma once

#include "Classes/Game/Lobby/LobbyScreen.h"

// The ground that guilds fight for.
class LobbyGuildOccupationManager : public LobbyScreen {
public:
    static constexpr eLobbyState lobbyState = LOBBY_GUILD_OCCUPATION;
};
