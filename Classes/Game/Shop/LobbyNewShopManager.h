#pragma once

#include <array>

#include "engine/KSUICanvas.h"

// The shop with its tabs.
class LobbyNewShopManager : public KSUICanvas {
public:
    // One way to summon, in the order of eSummonKind.
    struct Summon {
        int currency = 0;  // an item's id
        int price = 0;
    };
    using Summons = std::array<Summon, 3>;

    Summons unitSummons;
    Summons gearSummons;
};
