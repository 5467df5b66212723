#pragma once

#include "Classes/Game/Lobby/LobbyScreen.h"

// The fight against the guild's boss.
class LobbyGuildBossBattleManager : public LobbyScreen {
public:
    static constexpr eLobbyState lobbyState = LOBBY_GUILD_BOSS;
};
