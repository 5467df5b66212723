#pragma once

#include "engine/KSUICanvas.h"

enum eLobbyState { LOBBY_TITLE = 0, LOBBY_HOME = 1 };

// The top-level screen outside battles. Its state says which lobby screen shows.
class LobbyManager : public KSUICanvas {
public:
    static LobbyManager* Instance();

    // The sign that a request waits for its reply.
    void drawNetLoading();

private:
    LobbyManager();

    KSAnimationInfo* loadingAni = nullptr;
    KSTicker netLoadingTicker;
};
