#pragma once

#include "Classes/Game/Lobby/LobbyScreen.h"

// The battles that go back and forth.
class LobbyWarigariBattleManager : public LobbyScreen {
public:
    static constexpr eLobbyState lobbyState = LOBBY_WARIGARI;

    void doButtonBattleStart() {}
};
