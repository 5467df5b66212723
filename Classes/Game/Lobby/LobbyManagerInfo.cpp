#include "Classes/Game/Lobby/LobbyManager.h"

void LobbyManager::drawSkillInfo() { closeOverlay(); }

void LobbyManager::drawItemInfo() { closeOverlay(); }

void LobbyManager::drawSmallItemInfo() { closeOverlay(); }
