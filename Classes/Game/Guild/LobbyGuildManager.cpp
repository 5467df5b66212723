/*
 * Tells a player who is searching for a guild that he has been accepted, then drops the lists and
 * leads home.
 */
#include "Classes/Game/Guild/LobbyGuildManager.h"

#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/KSGraphics.h"
#include "engine/PopupManager.h"

void LobbyGuildManager::setNotifyApprove() {
    constexpr int text = 746;
    LobbyManager* const lobby = LobbyManager::Instance();
    if (lobby->state != LOBBY_GUILD_SEARCH) return;

    PopupManager* const popup = PopupManager::Instance();
    popup->setPopup(PopupKind::Message, PopupButtons::One, graphics->getStrData(text));
    popup->setButtonAction0([lobby] {
        // The screen is looked up when the button is pressed, as it may be gone by then.
        if (auto* const search = lobby->screen<LobbyGuildManager>()) search->guildListDelete();
        lobby->setState(LOBBY_HOME, false);
    });
}

void LobbyGuildManager::guildListDelete() {
    guilds.clear();
    searchResults.clear();
    applications.clear();
}
