/*
 * Tells a player on the guild screen that the guild is lost, through one message whose button
 * leads home.
 */
#include "Classes/Game/Guild/LobbyGuildMain.h"

#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/KSGraphics.h"
#include "engine/PopupManager.h"

namespace {
enum Text { TEXT_DISMISSED = 751, TEXT_FIRED = 757 };
}

void LobbyGuildMain::setNotifyFired() { showLoss(TEXT_FIRED); }

void LobbyGuildMain::setNotifyDismiss() { showLoss(TEXT_DISMISSED); }

void LobbyGuildMain::showLoss(int text) {
    LobbyManager* const lobby = LobbyManager::Instance();
    // On another screen nothing is shown and the state stays.
    if (lobby->state != LOBBY_GUILD_MAIN) return;

    PopupManager* const popup = PopupManager::Instance();
    popup->setPopup(PopupKind::Message, PopupButtons::One, graphics->getStrData(text));
    // Captures the lobby rather than this, so the button doesn't depend on the guild screen.
    popup->setButtonAction0([lobby] { lobby->setState(LOBBY_HOME, false); });
}
