#pragma once

#include "Classes/Game/Lobby/LobbyScreen.h"

// The settings and the account page.
class LobbyOption : public LobbyOverlay {
public:
    static constexpr eLobbyState lobbyState = LOBBY_OPTION;
    static constexpr int accountTab = 4;

    using LobbyOverlay::init;
    void init(int tab) {
        init();
        selection = tab;
    }
};
