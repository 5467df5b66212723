#pragma once

#include "engine/KSUICanvas.h"

class PlayerInfo;

// The management of the base's units and buildings.
class LobbyCommanderManager : public KSUICanvas {
public:
    PlayerInfo* selectedObject = nullptr;
};
