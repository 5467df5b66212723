#include "Classes/Game/Battle/GameManager.h"

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/Field/MapManager.h"
#include "Classes/Game/Battle/Hud/InGameUI.h"
#include "Classes/Game/Battle/Units/PlayerManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/drawing/KSGraphics.h"
#include "net/NetworkManager.h"

GameManager* GameManager::Instance() {
    static GameManager* const instance = new GameManager;
    return instance;
}

GameManager::GameManager() {
    setDelayInfo(1);
    loadCommonArt();
}

GameManager::~GameManager() = default;

void GameManager::loadCommonArt() {
    graphics->lockAni(mainAni, false);
    graphics->freeAniData(mainAni, true);
    mainAni = graphics->loadAniData("common_ui", graphics->aniScale, true, false, true);
    graphics->lockAni(mainAni, true);
    graphics->badgeAni = mainAni;
}

void GameManager::setState(int newState) {
    // Whatever decides a battle first: it can't be won and lost.
    const bool isDecided = state == BATTLE_LOST || state == BATTLE_WON;
    const bool decides = newState == BATTLE_LOST || newState == BATTLE_WON;
    if (isDecided && decides && newState != state) return;

    KSUICanvas::setState(newState);
}

void GameManager::setBattleTutorial() {
    UserDataManager::Instance()->setTutorialFinish(TUTORIAL_FIRST_BATTLE, true);
    NetworkManager* const network = NetworkManager::Instance();
    network->SendUpdateTutorialFlagRequest(TUTORIAL_FIRST_BATTLE);
    network->setPostAction(nullptr, nullptr);
    LobbyManager::Instance()->setState(LOBBY_LOADING, true);
}

void GameManager::setAnimationSpeed(float factor) {
    graphics->timeScale = (1.2f + 0.3f * InGameUI::Instance()->speedLevel) * factor;
}

Player* GameManager::mainHero() const { return playerManager ? playerManager->mainHero : nullptr; }
