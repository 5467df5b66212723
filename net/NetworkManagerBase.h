#pragma once

#include <memory>
#include <string>

enum eServerKind { SERVER_NONE = 0, SERVER_LOGIN = 1, SERVER_GAME = 2 };

// The protocol client: the game's one connection, first to the login server and
// then to the game server.
class NetworkManagerBase {
public:
    virtual ~NetworkManagerBase() = default;

    // Once a frame. False when there is no connection.
    virtual bool NetProcess() { return connected; }

    // Drops the connection and, on the game server, makes a new one.
    void doButtonReConnet();
    // Leaves for the title.
    void doActionDisconnect();

    static constexpr int disconnected = -1;
    // The player answers a lost connection with doActionDisconnect.
    virtual void showErrorMessage(int code, const std::string& text);
    bool isDisconnectPopupShowing() const { return !disconnectAction.expired(); }

    bool busy = false;  // a request waits for its reply: the player can't press buttons
    int failedConnectCount = 0;
    eServerKind currentServerKind = SERVER_NONE;
    int networkType = 1;  // of the phone when it connected

protected:
    bool connected = true;

private:
    // Lives as long as the popup holds the action.
    std::weak_ptr<void> disconnectAction;
};
