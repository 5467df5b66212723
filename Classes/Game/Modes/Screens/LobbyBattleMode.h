#pragma once

#include "Classes/Game/Lobby/LobbyScreen.h"

// Opens a battle mode's lobby once the server has let the player in. It is kept with the
// screens, so that a late reply finds it gone with them, but it never shows itself.
class LobbyBattleMode : public LobbyScreen {
public:
    static constexpr eLobbyState lobbyState = LOBBY_BATTLE_MODE;

    void doNetCampBattleOk() { open(LOBBY_CAMP_BATTLE); }
    void doNetHeroBattleOk() { open(LOBBY_HERO_BATTLE); }
    void doNetWorldBossBattleOk() { open(LOBBY_WORLD_BOSS); }
    void doNetBossDungeonBattleOk() { open(LOBBY_BOSS_DUNGEON); }

private:
    static void open(eLobbyState mode);
};
