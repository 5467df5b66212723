#include "Classes/Game/Battle/GameManager.h"

#include "Classes/Game/Battle/InGameUI.h"
#include "engine/KSGraphics.h"

GameManager* GameManager::Instance() {
    static GameManager* const instance = new GameManager;
    return instance;
}

void GameManager::setAnimationSpeed(float factor) {
    graphics->timeScale = (1.2f + 0.3f * InGameUI::Instance()->speedLevel) * factor;
}
