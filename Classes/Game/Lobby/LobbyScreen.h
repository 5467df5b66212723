#pragma once

#include "Classes/Game/Lobby/LobbyState.h"
#include "engine/ui/KSUICanvas.h"

// A lobby screen with nothing but the top bar and its way back.
class LobbyScreen : public KSUICanvas {
public:
    void paint() override;
    void drawMain(bool active);  // what shows of it beneath a deck screen
};

// An overlay without content. It closes as soon as it is open.
class LobbyOverlay : public KSUICanvas {
public:
    void paint() override;
};
