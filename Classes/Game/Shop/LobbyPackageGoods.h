#pragma once

#include "Classes/Game/Lobby/LobbyScreen.h"

// The packages on offer.
class LobbyPackageGoods : public LobbyOverlay {
public:
    static constexpr eLobbyState lobbyState = LOBBY_PACKAGE_GOODS;
};
