#pragma once

#include <sys/select.h>

#include <cstdint>
#include <memory>
#include <string>

#include "net/BInPacket.h"

class BNetObj;
class BOutPacket;

// A client with at most one connection, driven by a pump once a frame that never
// waits. Its events are called from inside the pump, and may drop the connection
// or start a new one.
class BNetClient {
public:
    BNetClient();
    virtual ~BNetClient();

    // Refused while there is a connection. A lookup by name blocks.
    bool Connect(const std::string& host, uint16_t port, bool resolve, bool nonBlocking);
    bool IsConnected() const;
    bool isConnecting() const { return connecting; }

    void ShutDown();          // gone at once, without an event
    void Disconnect();        // closed now, reported as lost by the next pump
    void GracefulShutDown();  // lets the peer close it

    // Queues the message for the next pump. False without a connection.
    virtual bool Send(const BOutPacket& packet);
    // The pump. False when there is no connection or it has just been lost.
    virtual bool NetProcess();

    // A reply is due, and nothing has come yet that the pump could work on.
    bool isReplyDue() const;

    bool busy = false;  // a request waits for its reply: the player can't press buttons

protected:
    virtual void OnConnected() = 0;
    // The server's hello has come, or was wrong.
    virtual void OnConnectAuthenticate(bool ok, unsigned int word, bool flag) = 0;
    virtual void OnConnectFailed() = 0;
    virtual void OnDisconnected() = 0;
    virtual void OnRecv(BInPacket& packet) = 0;

private:
    std::unique_ptr<BNetObj> connection;
    BInPacket packet;  // the message being handled
    bool connecting = false;
};
