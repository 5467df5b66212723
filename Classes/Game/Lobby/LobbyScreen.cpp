#include "Classes/Game/Lobby/LobbyScreen.h"

#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/drawing/KSGraphics.h"

void LobbyScreen::paint() {
    LobbyManager* const lobby = LobbyManager::Instance();
    graphics->resetButton();
    lobby->drawLobbyHeader(true, "");
    lobby->drawLobbyHeaderButton(true, true);
    drawFade();
}

void LobbyScreen::drawMain(bool /*active*/) {
    constexpr int rowBackdrop = 1;
    constexpr int frameStaffMap = 1;
    graphics->drawAniOneFrameCenter(graphics->findAnimation("common_mainmenu"), rowBackdrop, frameStaffMap,
                                    nullptr);
    drawFade();
}

void LobbyOverlay::paint() {
    LobbyManager* const lobby = LobbyManager::Instance();
    lobby->paintScreenBeneath();
    lobby->closeOverlay();
}
