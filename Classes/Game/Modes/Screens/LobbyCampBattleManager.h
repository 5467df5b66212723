#pragma once

#include "Classes/Game/Lobby/LobbyScreen.h"

// Attacks on other players' camps, and theirs on this one.
class LobbyCampBattleManager : public LobbyScreen {
public:
    static constexpr eLobbyState lobbyState = LOBBY_CAMP_BATTLE;

    // Over the home base, after the report of an attack. Closing it ends that report.
    void drawHistory(bool active);
    void doNetFindEnemyOk() {}  // opens the opponent's popup

    bool editsDefenceDeck = false;  // which deck the deck screens change
    bool reopensOpponent = false;   // his popup was open when the player left for the deck
};
