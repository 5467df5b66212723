#pragma once

#include "Classes/Game/Lobby/LobbyScreen.h"

// What members give for the fight against the guild's boss.
class LobbyGuildBossSupportManager : public LobbyScreen {
public:
    static constexpr eLobbyState lobbyState = LOBBY_GUILD_BOSS_SUPPORT;
};
