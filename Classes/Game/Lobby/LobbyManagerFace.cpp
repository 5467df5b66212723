#include "Classes/Game/Lobby/LobbyManager.h"

void LobbyManager::releaseFaceAni() {}
