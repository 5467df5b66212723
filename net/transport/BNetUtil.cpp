/*
 * Small wrappers around socket options and name lookup, together with the transport's log. They
 * keep no state but the two buffer sizes, which GetNetworkBuf overwrites for whichever socket was
 * asked last.
 */
#include "net/transport/BNetUtil.h"

#include <arpa/inet.h>
#include <fcntl.h>
#include <netdb.h>
#include <sys/socket.h>

#include "platform/services/Log.h"

int BNetUtil::NetworkRecvBufSize = 0;
int BNetUtil::NetworkSendBufSize = 0;

// The present flags are read first, so that only O_NONBLOCK changes.
void BNetUtil::SetNonBlock(int socket) { fcntl(socket, F_SETFL, fcntl(socket, F_GETFL) | O_NONBLOCK); }

void BNetUtil::SetBlock(int socket) { fcntl(socket, F_SETFL, fcntl(socket, F_GETFL) & ~O_NONBLOCK); }

bool BNetUtil::SetOptSocket(int socket) {
    const int reuse = 1;
    // All zero means that lingering is off, so close() doesn't wait for unsent data.
    const linger noLinger{};
    return setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &reuse, sizeof(reuse)) == 0 &&
           setsockopt(socket, SOL_SOCKET, SO_LINGER, &noLinger, sizeof(noLinger)) == 0;
}

void BNetUtil::GetNetworkBuf(int socket) {
    socklen_t length = sizeof(int);
    getsockopt(socket, SOL_SOCKET, SO_RCVBUF, &NetworkRecvBufSize, &length);
    getsockopt(socket, SOL_SOCKET, SO_SNDBUF, &NetworkSendBufSize, &length);
}

std::string BNetUtil::DomainToIP(const std::string& host) {
    addrinfo wish{};
    // IPv4 only: the cast below and the connecting code both rely on that kind of address.
    wish.ai_family = AF_INET;
    wish.ai_socktype = SOCK_STREAM;
    addrinfo* found = nullptr;
    if (getaddrinfo(host.c_str(), nullptr, &wish, &found) != 0) return {};

    char text[INET_ADDRSTRLEN];
    inet_ntop(AF_INET, &reinterpret_cast<const sockaddr_in*>(found->ai_addr)->sin_addr, text, sizeof(text));
    // The list is freed only after the address has been turned into text.
    freeaddrinfo(found);
    return text;
}

void BNetUtil::Log(const std::string& text) { platform::log(platform::LogPriority::Debug, "BNetwork", text); }
