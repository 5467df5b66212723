#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/KSGraphics.h"
#include "engine/KSSound.h"

namespace {

// The top bar's row in "common_mainmenu".
enum TopBarArt { ROW_BAR = 2, FRAME_BACK = 1, FRAME_BACK_WITH_TITLE = 2 };

}  // namespace

void LobbyManager::drawLobbyHeader(bool showTitle, std::string_view /*title*/) {
    graphics->drawAniOneFrame(mainMenuAni, graphics->screenWidth, 0, ROW_BAR, 0, nullptr);
    graphics->drawAniOneFrame(mainMenuAni, 0, 0, ROW_BAR, showTitle ? FRAME_BACK_WITH_TITLE : FRAME_BACK,
                              nullptr);
}

void LobbyManager::drawLobbyHeaderButton(bool active, bool showBack, ButtonAction backAction) {
    if (!backAction) backAction = [this](int) { doButtonHeader(0); };
    graphics->drawEmptyButton(mainMenuAni, ROW_BAR, showBack ? FRAME_BACK_WITH_TITLE : FRAME_BACK, {0, 0},
                              backAction, active);
    if (showBack && !graphics->tutorialMode) graphics->setBackButtonAction(backAction, active);
}

void LobbyManager::doButtonHeader(int button) {
    if (button != 0 || !currentScreen) return;
    setState(currentScreen->returnState, false);
    KSSound::Instance()->playEffect("97.mp3");
}

void LobbyManager::releaseHeroInfo() {
    graphics->freeAniData(heroInfoAni, false);
    heroInfoAni = nullptr;
}
