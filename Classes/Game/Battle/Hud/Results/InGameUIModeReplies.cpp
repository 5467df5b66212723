// What the replies and keys of the other modes' result screens lead to.

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Lobby/LobbyState.h"

// ---- Back to a mode's screen ----

void InGameUI::doNetFailGuildBossBattle() { leaveBattle(LOBBY_GUILD_BOSS); }

void InGameUI::doNetFailWorldBossBattle() { leaveBattle(LOBBY_WORLD_BOSS); }

void InGameUI::doNetFailBossDungeonBattle() { leaveBattle(LOBBY_BOSS_DUNGEON); }

// The request has marked the camp as won already.
void InGameUI::doNetFailCampBattle() {
    if (auto* const log = UserDataManager::Instance()->campBattle.currentBattle()) log->won = false;
    leaveBattle(LOBBY_CAMP_BATTLE);
}

void InGameUI::doCampBattleResultFinish() { leaveBattle(LOBBY_CAMP_BATTLE); }

void InGameUI::doNetFailWarigariBattleWon() { leaveBattle(LOBBY_WARIGARI); }

void InGameUI::doButtonHeroBattleStop() { leaveBattle(LOBBY_HERO_BATTLE); }
