#pragma once

#include "Classes/Game/Lobby/LobbyState.h"
#include "engine/ui/KSUICanvas.h"

// For a lobby state that nothing leads to: only the top bar and its way back.
class LobbyScreen : public KSUICanvas {
public:
    void paint() override;
};

// Likewise for an overlay: it closes as soon as it is open.
class LobbyOverlay : public KSUICanvas {
public:
    void paint() override;
};
