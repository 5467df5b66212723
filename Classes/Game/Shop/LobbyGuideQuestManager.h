#pragma once

#include "Classes/Game/Lobby/LobbyScreen.h"

// The quests that lead a new player on.
class LobbyGuideQuestManager : public LobbyOverlay {
public:
    static constexpr eLobbyState lobbyState = LOBBY_GUIDE_QUEST;
};
