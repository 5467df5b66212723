#pragma once

#include "Classes/Game/Lobby/LobbyScreen.h"

// The guild's missions.
class LobbyGuildMissionManager : public LobbyScreen {
public:
    static constexpr eLobbyState lobbyState = LOBBY_GUILD_MISSION;
};
