#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/KSGraphics.h"

void LobbyManager::doButtonShowMetarialItemInfo(const UpgradeItem* material) {
    if (graphics->tutorialMode) return;
    initShowItemInfo(material);
    openOverlay(LOBBY_ITEM_INFO);
}

void LobbyManager::initShowItemInfo(const UpgradeItem* material) { shownMaterial = *material; }

void LobbyManager::drawSkillInfo() { closeOverlay(); }

void LobbyManager::drawItemInfo() { closeOverlay(); }

void LobbyManager::drawSmallItemInfo() { closeOverlay(); }
