#pragma once

#include "Classes/Game/Lobby/LobbyScreen.h"

// The dungeons of the bosses, one for each day.
class LobbyBossDungeonBattleManager : public LobbyScreen {
public:
    static constexpr eLobbyState lobbyState = LOBBY_BOSS_DUNGEON;
};
