#pragma once

#include "Classes/Game/Lobby/LobbyScreen.h"

// The mailbox.
class LobbyMail : public LobbyOverlay {
public:
    static constexpr eLobbyState lobbyState = LOBBY_MAIL;
};
