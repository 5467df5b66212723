#pragma once

#include "Classes/Game/Lobby/LobbyScreen.h"

class PlayerInfo;

// The management of the base's units and buildings.
class LobbyCommanderManager : public LobbyScreen {
public:
    static constexpr eLobbyState lobbyState = LOBBY_COMMANDER;

    PlayerInfo* selectedObject = nullptr;
};
