#pragma once

#include <cstdint>
#include <string>

#include "platform/ByteBuffer.h"

class BInPacket;
class BOutPacket;

// One connection: its socket, what waits to be read and written, and the rolling
// key of each direction. It connects once; too many errors close it.
class BNetObj {
public:
    static constexpr int maxErrorCount = 4;

    BNetObj() = default;
    ~BNetObj() { Disconnect(); }
    BNetObj(const BNetObj&) = delete;
    BNetObj& operator=(const BNetObj&) = delete;

    // Dotted addresses only.
    bool ConnectNonBlock(const std::string& address, uint16_t port);
    bool ConnectBlock(const std::string& address, uint16_t port, bool setNonBlock);
    void Disconnect();
    void GracefulShutdown();  // half-close: the peer may still send

    // Reads what has arrived. False when the connection is lost.
    bool Recv();

    // The server's first bytes, in clear: they bring the keys. The word has no use
    // for the transport.
    enum class Hello { Awaited, Wrong, Read };
    Hello ReadHello(uint16_t& word);

    // A whole frame has been received.
    bool IsFinishRecv() const;
    // Takes the first frame out. False leaves it in place.
    bool CopyRecvPakcet(BInPacket& packet);

    bool Send(const BOutPacket& packet);  // queues it
    bool Send();                          // writes what the socket takes
    bool isSendPending() const { return !sendBuffer.empty(); }
    void AddErrorCount();

    bool connected = false;
    int socket = -1;

private:
    static constexpr int bufferLength = 102400;

    bool createSocket(const char* purpose);
    int connectSocket(const std::string& address, uint16_t port);  // 0, or the number of the error
    void removeReceived(int length);

    ByteBuffer receiveBuffer = ByteBuffer(bufferLength);
    int receivePending = 0;
    ByteBuffer sendBuffer;
    size_t sendLimit = bufferLength;
    int errorCount = 0;
    uint32_t sendKey = 0;
    uint32_t receiveKey = 0;
};
