#pragma once

#include "Classes/Game/Data/Reward.h"
#include "Classes/Game/Lobby/LobbyScreen.h"

class PlayerInfo;

// The home base.
class LobbyMain : public LobbyScreen {
public:
    static constexpr eLobbyState lobbyState = LOBBY_HOME;

    void doShowHarvestInfo(int code, int amount);

    PlayerInfo* selectedBuilding = nullptr;
    int upgradeGold = 0;  // what the last finished upgrade has brought
    Reward harvest;       // the last one
};
