#pragma once

#include "Classes/Game/Lobby/LobbyScreen.h"

// Nothing leads here: the packages are sold on the first tab of the main shop.
class LobbyPackageGoods : public LobbyOverlay {
public:
    static constexpr eLobbyState lobbyState = LOBBY_PACKAGE_GOODS;
};
