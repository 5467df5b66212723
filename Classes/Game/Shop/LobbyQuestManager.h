#pragma once

#include "Classes/Game/Lobby/LobbyScreen.h"

// The daily and the main quests.
class LobbyQuestManager : public LobbyOverlay {
public:
    static constexpr eLobbyState lobbyState = LOBBY_QUEST;
};
