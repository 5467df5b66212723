#include "Classes/Game/Modes/Screens/LobbyBattleMode.h"

#include "Classes/Game/Lobby/LobbyManager.h"

// Its way back leads to the screen beneath, also from the guide quests that lie over it.
void LobbyBattleMode::open(eLobbyState mode) { LobbyManager::Instance()->setState(mode, true); }
