#pragma once

#include "Classes/Game/Data/EventInfo.h"
#include "Classes/Game/Lobby/LobbyScreen.h"

// The events.
class LobbyEventManager : public LobbyOverlay {
public:
    static constexpr eLobbyState lobbyState = LOBBY_EVENT;

    using LobbyOverlay::init;
    void init(bool /*loginPopup*/) { init(); }
    void doButtonTap(int tab) { selection = tab; }
    // Which event opens by itself after the login.
    void setCurrEventPopupIdx() {}
    static bool hasPresent(const UserEvent& status) { return status.claimed != status.available && status.claimed < 7; }

    bool loginList = false;  // those of the login are shown one after the other
    int landedSlot = 0;      // of the roulette
};
