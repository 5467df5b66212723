#pragma once

#include "Classes/Game/Lobby/LobbyScreen.h"

// Attacks on other players' camps, and theirs on this one.
class LobbyCampBattleManager : public LobbyScreen {
public:
    static constexpr eLobbyState lobbyState = LOBBY_CAMP_BATTLE;

    // Over the home base, after the report of an attack. Closing it ends that report.
    void drawHistory(bool active);
};
