#pragma once

#include <string>

// Help with sockets, and what all parts of the transport share.
class BNetUtil {
public:
    // In front of each message on the wire: the direction's marker, crossed with its
    // key, then the same crossed with the message's length.
    static constexpr int frameHeaderLength = 4;

    static void SetNonBlock(int socket);
    static void SetBlock(int socket);
    static bool SetOptSocket(int socket);
    static void GetNetworkBuf(int socket);

    // The first address of a host as dotted text, empty when it can't be found.
    static std::string DomainToIP(const std::string& host);

    // Never hand it a message's bytes or a key.
    static void Log(const std::string& text);

    static int NetworkRecvBufSize;
    static int NetworkSendBufSize;
};
