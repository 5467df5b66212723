#pragma once

#include <memory>

#include "Classes/Game/Lobby/LobbyTitle.h"
#include "engine/KSUICanvas.h"

enum eLobbyState { LOBBY_TITLE = 0, LOBBY_HOME = 1 };

// The top-level screen outside battles. Its state says which lobby screen shows.
class LobbyManager : public KSUICanvas {
public:
    static LobbyManager* Instance();

    void setState(int newState) override;
    void paint() override;

    // The sign that a request waits for its reply.
    void drawNetLoading();

    std::unique_ptr<LobbyTitle> title;  // while it shows

private:
    LobbyManager();

    KSAnimationInfo* loadingAni = nullptr;
    KSTicker netLoadingTicker;
};
