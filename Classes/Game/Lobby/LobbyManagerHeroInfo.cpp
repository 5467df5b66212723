#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/drawing/KSGraphics.h"

void LobbyManager::setPlayerAni(int action) {
    playerAni = action;
    playerAniStep = 0;
    heroAniTicker.reset(action == 0 ? -1 : 1);
}

void LobbyManager::releaseHeroInfo() {
    graphics->freeAniData(heroInfoAni, false);
    heroInfoAni = nullptr;
}
