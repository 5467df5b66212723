#pragma once

#include "Classes/Game/Lobby/LobbyScreen.h"

// The vehicles to choose from for a deck.
class LobbyVehicleSelect : public LobbyScreen {
public:
    static constexpr eLobbyState lobbyState = LOBBY_VEHICLE_SELECT;

    void setUnitInfoText() {}  // of the vehicle that the info panels show
};
