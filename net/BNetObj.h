#pragma once

#include <netinet/in.h>

#include <cstdint>
#include <string>

#include "platform/ByteBuffer.h"

class BInPacket;
class BOutPacket;

// One connection: its socket, what waits to be read and written, and the rolling
// key of each direction. Too many errors close it.
class BNetObj {
public:
    static constexpr int maxErrorCount = 4;

    BNetObj();
    ~BNetObj() { Disconnect(); }
    BNetObj(const BNetObj&) = delete;
    BNetObj& operator=(const BNetObj&) = delete;

    // Dotted addresses only.
    bool ConnectNonBlock(const std::string& address, uint16_t port);
    bool ConnectBlock(const std::string& address, uint16_t port, bool setNonBlock);
    void Disconnect();
    int GracefulShutdown();  // half-close: 0, or -1 without a socket

    // Reads what has arrived: its length, or -1 when the connection is lost.
    int Recv();
    bool IsFinishRecv() const;
    // Takes the first whole frame out. False leaves it in place.
    bool CopyRecvPakcet(BInPacket& packet);

    bool Send(const BOutPacket& packet);  // queues it
    bool Send();                          // writes what the socket takes
    void AddErrorCount();

    bool connected = false;
    int socket = -1;

private:
    sockaddr_in address{};
    ByteBuffer receiveBuffer;
    ByteBuffer sendBuffer;
    int receivePending = 0;
    int sendPending = 0;
    int errorCount = 0;
    uint32_t sendKey = 0;
    uint32_t receiveKey = 0;
};
