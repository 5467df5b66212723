#pragma once

#include "Classes/Game/Lobby/LobbyScreen.h"

// The army units to choose from for a deck.
class LobbyUnitSelect : public LobbyScreen {
public:
    static constexpr eLobbyState lobbyState = LOBBY_UNIT_SELECT;
    static constexpr int campaignDeck = 0;

    int deckMode = campaignDeck;  // the deck that it changes
};
