#pragma once

#include "Classes/Game/Lobby/LobbyScreen.h"

class CampMissionInfo;
class PlayerInfo;

// The camp's missions.
class LobbyCampMissionManager : public LobbyScreen {
public:
    static constexpr eLobbyState lobbyState = LOBBY_CAMP_MISSION;

    // How the mission that has just ended went, and where its chain goes on.
    struct Result {
        bool success = false;
        int mission = 0;
        int stepCount = 0;
        int progress = 0;
    };

    // A mission keeps nobody from a deck.
    static bool isPlayerInMission(const PlayerInfo* /*record*/) { return false; }

    CampMissionInfo* selectedMission = nullptr;
    Result result;
};
