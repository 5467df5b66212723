#pragma once

#include "Classes/Game/Lobby/LobbyScreen.h"

// The guild's dungeon.
class LobbyGuildDungeonManager : public LobbyScreen {
public:
    static constexpr eLobbyState lobbyState = LOBBY_GUILD_DUNGEON;
};
