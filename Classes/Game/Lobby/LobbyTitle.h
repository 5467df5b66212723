#pragma once

#include <functional>
#include <string>

#include "Classes/Game/Lobby/LobbyState.h"
#include "engine/KSUICanvas.h"

enum TitleStep {
    TITLE_START = 1,
    TITLE_LOGIN = 4,
    TITLE_ENTER = 5,
    TITLE_SIGN_IN = 33333,
    TITLE_CHECK_REGISTER = 66666,
    TITLE_NICKNAME = 77777,
    TITLE_CONNECT = 88888,
};

// The title screen: it connects to the login server and brings the player into the
// game. Its sub-state is a TitleStep.
class LobbyTitle : public KSUICanvas {
public:
    static constexpr eLobbyState lobbyState = LOBBY_TITLE;

    LobbyTitle();

    void paint() override;

    void doNetConnet();
    void doNetCheckRegister(const std::string& id, const std::string& password);
    // A new account needs a name.
    void doShowNickName();
    void doNetLogin();
    // Starts over.
    void doButtonError();

    bool loginReady = false;

private:
    void procSilence();
    void drawCentred(const std::string& text);
    void drawStart(const std::function<void()>& start);  // a touch anywhere starts

    void donNetConnectOk();
    void doNetRegister();
    void doNetLoginOK();
};
