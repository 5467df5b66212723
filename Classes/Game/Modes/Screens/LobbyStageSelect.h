#pragma once

#include "Classes/Game/Lobby/LobbyScreen.h"

// The stages of a chapter on its map.
class LobbyStageSelect : public LobbyScreen {
public:
    static constexpr eLobbyState lobbyState = LOBBY_STAGE_SELECT;

    void doButtonStageSelect(int stage) { selection = stage; }

    float zoom = 1;
    float targetZoom = 1;
    Vec2 cameraOffset;
};
