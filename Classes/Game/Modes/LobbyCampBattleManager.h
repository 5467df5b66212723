#pragma once

#include "Classes/Game/Lobby/LobbyScreen.h"

// Attacks on other players' camps, and theirs on this one.
class LobbyCampBattleManager : public LobbyScreen {
public:
    static constexpr eLobbyState lobbyState = LOBBY_CAMP_BATTLE;
};
