#pragma once

#include <array>

#include "Classes/Game/Lobby/LobbyScreen.h"

enum eShopTab {
    SHOP_TAB_PACKAGES = 0,
    SHOP_TAB_UNIT = 1,
    SHOP_TAB_GEAR = 2,
    SHOP_TAB_JEWEL = 3,
    SHOP_TAB_GOLD = 4,
    SHOP_TAB_STAMINA = 5,
};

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
