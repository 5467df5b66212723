#pragma once

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/ui/KSUICanvas.h"
#include "engine/ui/PopupManager.h"

// A screen for the members of a guild. A notice can take the guild away at any time, and
// only the main screen tells the player so.
class GuildScreen : public KSUICanvas {
protected:
    // For the end of paint(): without a guild the current screen gives way to the home base,
    // as soon as no message is up. True when it has.
    bool leaveWithoutGuild() const {
        LobbyManager* const lobby = LobbyManager::Instance();
        const bool isOnTop = lobby->currentScreen == this && lobby->state == lobby->screenState();
        if (!isOnTop || UserDataManager::Instance()->guild.id != 0 || PopupManager::Instance()->isVisible())
            return false;

        lobby->setState(LOBBY_HOME, false);
        return true;
    }
};
