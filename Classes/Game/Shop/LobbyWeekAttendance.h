#pragma once

#include "Classes/Game/Lobby/LobbyScreen.h"

// The rewards for a week's visits.
class LobbyWeekAttendance : public LobbyOverlay {
public:
    static constexpr eLobbyState lobbyState = LOBBY_WEEK_ATTENDANCE;
};
