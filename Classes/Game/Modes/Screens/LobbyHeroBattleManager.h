#pragma once

#include "Classes/Game/Lobby/LobbyScreen.h"

// The league in which heroes fight those of other players.
class LobbyHeroBattleManager : public LobbyScreen {
public:
    static constexpr eLobbyState lobbyState = LOBBY_HERO_BATTLE;
};
