#pragma once

#include <sys/select.h>

#include <cstdint>
#include <memory>
#include <string>

#include "net/transport/BInPacket.h"

class BNetObj;
class BOutPacket;

// A client with at most one connection, driven by a pump once a frame that never
// waits. Its events are called from inside the pump, and may drop the connection
// or start a new one; those that tell of a loss come when it is already gone.
class BNetClient {
public:
    BNetClient();
    virtual ~BNetClient();

    // Drops the connection, and lets each pump from now on wait so long for the socket.
    bool StartUp(unsigned int seconds, unsigned int microseconds);

    // Refused while there is a connection. A lookup by name blocks. The next pump
    // reports a connection that could not even be started as lost.
    bool Connect(const std::string& host, uint16_t port, bool resolve, bool nonBlocking);
    bool IsConnected() const;
    bool isConnecting() const { return connecting; }

    void ShutDown();          // gone at once, without an event
    void Disconnect();        // closed now, reported as lost by the next pump
    void GracefulShutDown();  // lets the peer close it

    // Queues the message for the next pump. False without a connection, which only
    // the server's hello completes.
    virtual bool Send(const BOutPacket& packet);
    // The pump. False when there is no connection or it has just been lost.
    virtual bool NetProcess();

    // A reply is due, and nothing has come yet that the pump could work on.
    bool isReplyDue() const;

    bool busy = false;  // a request waits for its reply: the player can't press buttons

protected:
    virtual bool isRequestOut() const { return busy; }
    virtual bool isAnyReplyOut() const { return isRequestOut(); }  // also one that holds up nothing

    virtual void OnConnected() = 0;
    // The server's hello has come, or was wrong.
    virtual void OnConnectAuthenticate(bool ok, unsigned int word, bool flag) = 0;
    virtual void OnConnectFailed() = 0;
    virtual void OnDisconnected() = 0;
    virtual void OnRecv(BInPacket& packet) = 0;

private:
    static constexpr int framesPerPump = 17;  // the rest waits for the next frame

    // ---- Stages of the pump ----
    bool RegSelectObject();  // false when there is nothing left to watch
    bool ProcessConnect();
    bool ProcessConnectAuthenticate();
    bool ProcessIO();

    void CleanUp();
    void ClearSet();

    std::unique_ptr<BNetObj> connection;
    BInPacket received;  // the message being handled
    bool connecting = false;
    bool authenticating = false;  // the server's hello is awaited

    timeval selectTimeout{};
    fd_set readSet;
    fd_set writeSet;
    fd_set errorSet;
};
