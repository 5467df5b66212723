#pragma once

#include "Classes/Game/Lobby/LobbyScreen.h"

// The heroes to choose from for a deck.
class LobbyHeroSelect : public LobbyScreen {
public:
    static constexpr eLobbyState lobbyState = LOBBY_HERO_SELECT;
};
