#pragma once

#include <array>

#include "Classes/Game/Lobby/LobbyScreen.h"

// The shop with its tabs.
class LobbyNewShopManager : public LobbyOverlay {
public:
    static constexpr eLobbyState lobbyState = LOBBY_SHOP;

    void doNetTapChangeOk(int tab) { selection = tab; }

    // One way to summon, in the order of eSummonKind.
    struct Summon {
        int currency = 0;  // an item's id
        int price = 0;
    };
    using Summons = std::array<Summon, 3>;

    Summons unitSummons;
    Summons gearSummons;
};
