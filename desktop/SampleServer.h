#pragma once

#include <sys/types.h>

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// The sample's login and game server, a process of its own on free ports of this
// machine. It ends with this object, and with the program however that ends.
class SampleServer {
public:
    // See sample/server/server.py for its options. Throws std::runtime_error with the
    // server's own words when it doesn't start.
    explicit SampleServer(const std::vector<std::string>& options = {});
    ~SampleServer();
    SampleServer(const SampleServer&) = delete;
    SampleServer& operator=(const SampleServer&) = delete;

    // Orders a fault or a message, such as "close-after 28" or "send 0x1001". Done
    // when it returns; the text is the server's answer. Throws for an unknown order.
    std::string order(std::string_view command);

    uint16_t gamePort = 0;      // the protocol, login and game server in one
    uint16_t downloadPort = 0;  // patch files over HTTP
    std::string downloadLogin;  // "user:password" for them

private:
    void stop();
    std::string readUntil(char end);

    pid_t process = -1;
    int channel = -1;  // orders and their answers
};
