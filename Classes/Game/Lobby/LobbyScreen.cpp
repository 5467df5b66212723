/*
 * Paints two bare canvases; the overlay has the screen beneath drawn before it closes, so its one
 * frame still shows that screen.
 */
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

void LobbyOverlay::paint() {
    LobbyManager* const lobby = LobbyManager::Instance();
    lobby->paintScreenBeneath();
    lobby->closeOverlay();
}
