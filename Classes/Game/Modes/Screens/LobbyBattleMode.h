#pragma once

#include "Classes/Game/Lobby/LobbyScreen.h"

// The choice among the battle modes.
class LobbyBattleMode : public LobbyScreen {
public:
    static constexpr eLobbyState lobbyState = LOBBY_BATTLE_MODE;
};
