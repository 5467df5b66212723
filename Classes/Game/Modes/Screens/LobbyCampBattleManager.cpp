#include "Classes/Game/Modes/Screens/LobbyCampBattleManager.h"

#include "Classes/Game/Home/LobbyMain.h"
#include "Classes/Game/Lobby/LobbyManager.h"

void LobbyCampBattleManager::drawHistory(bool /*active*/) {
    if (auto* const home = LobbyManager::Instance()->screen<LobbyMain>()) home->endDefenceReport();
}
