#pragma once

#include "Classes/Game/Lobby/LobbyScreen.h"

// The dungeons of the bosses, one for each day.
class LobbyBossDungeonBattleManager : public LobbyScreen {
public:
    static constexpr eLobbyState lobbyState = LOBBY_BOSS_DUNGEON;

    void doButtonDaySelect(int day) { shownDay = day; }
    void doButtonSelectStage(int stage) { selectedStage = stage; }
    // The boss is a node of the layer: it would show on any screen.
    void showSkeleton(bool /*visible*/) {}

    int shownDay = 0;
    int selectedStage = -1;
};
