#pragma once

#include "Classes/Game/Lobby/LobbyScreen.h"

// The boss that all players fight.
class LobbyWorldBossBattleManager : public LobbyScreen {
public:
    static constexpr eLobbyState lobbyState = LOBBY_WORLD_BOSS;
};
