#pragma once

#include "Classes/Game/Data/Reward.h"
#include "engine/KSUICanvas.h"

class PlayerInfo;

// The home base.
class LobbyMain : public KSUICanvas {
public:
    void doShowHarvestInfo(int code, int amount);

    PlayerInfo* selectedBuilding = nullptr;
    int upgradeGold = 0;  // what the last finished upgrade has brought
    Reward harvest;       // the last one
};
