#pragma once

#include "Classes/Game/Lobby/LobbyScreen.h"

// The tower without an end.
class LobbyInfinityBattleManager : public LobbyScreen {
public:
    static constexpr eLobbyState lobbyState = LOBBY_INFINITY;
};
