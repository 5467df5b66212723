#include "Classes/Game/Lobby/LobbyManager.h"

#include "engine/KSGraphics.h"

namespace {
constexpr int netLoadingRow = 5;
}

LobbyManager* LobbyManager::Instance() {
    static LobbyManager* const instance = new LobbyManager;
    return instance;
}

LobbyManager::LobbyManager() {
    loadingAni = graphics->loadAniData("loading", graphics->aniScale, true, false, true);
    graphics->lockAni(loadingAni, true);
    setState(LOBBY_TITLE);
}

void LobbyManager::setState(int newState) {
    KSUICanvas::setState(newState);
    title = state == LOBBY_TITLE ? std::make_unique<LobbyTitle>() : nullptr;
}

void LobbyManager::paint() {
    if (title) title->paint();
}

void LobbyManager::drawNetLoading() {
    graphics->drawAni(loadingAni, graphics->screenWidth, graphics->screenHeight, netLoadingRow,
                      &netLoadingTicker);
}
