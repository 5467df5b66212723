#pragma once

#include <string>

// Help with sockets.
class BNetUtil {
public:
    static void SetNonBlock(int socket);
    static void SetBlock(int socket);
    static bool SetOptSocket(int socket);
    static void GetNetworkBuf(int socket);

    // The first address of a host as dotted text, empty when it can't be found.
    static std::string DomainToIP(const std::string& host);

    static int NetworkRecvBufSize;
    static int NetworkSendBufSize;
};
