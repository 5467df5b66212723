#pragma once

#include "Classes/Game/Lobby/LobbyScreen.h"

// One shop on a screen of its own, such as the one for battle coins.
class LobbyShopManager : public LobbyScreen {
public:
    static constexpr eLobbyState lobbyState = LOBBY_ONE_SHOP;

    void doButtonOnlyOneShop(int kind) { selection = kind; }
};
