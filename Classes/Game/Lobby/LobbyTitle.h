#pragma once

#include <string>

#include "engine/KSUICanvas.h"

enum TitleStep {
    TITLE_START = 1,
    TITLE_CONNECT = 2,
    TITLE_LOGIN = 4,
    TITLE_ENTER = 5,
    TITLE_SIGN_IN = 33333,
    TITLE_CHECK_REGISTER = 66666,
    TITLE_NICKNAME = 77777,
    TITLE_CHECK_DATA = 99999,
};

// The title screen: it connects to the login server and brings the player into the game.
class LobbyTitle : public KSUICanvas {
public:
    void paint() override;

    void doNetConnet();
    void doNetCheckRegister(const std::string& id, const std::string& password);
    // A new account needs a name.
    void doShowNickName();
    void doNetLogin(const std::string& id, const std::string& password);
    // Starts over.
    void doButtonError();
    void removeTextBox() {}

    bool loginReady = false;

private:
    void donNetConnectOk();
    void doNetRegister();
    void doNetRegisterOk();
    void doNetLoginOK();
};
