#pragma once

#include "Classes/Game/Lobby/LobbyScreen.h"

class PlayerInfo;

// The army units with their skills.
class LobbyUnitManager : public LobbyScreen {
public:
    static constexpr eLobbyState lobbyState = LOBBY_UNITS;

    void setUnitInfo(PlayerInfo* unit) { selectedUnit = unit; }

    PlayerInfo* selectedUnit = nullptr;
};
