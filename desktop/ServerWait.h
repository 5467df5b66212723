#pragma once

#include <chrono>

// Holds frames back while the game waits for its server, so that runs without a display
// don't depend on how fast that is. A silent server holds up one frame, not each.
class ServerWait {
public:
    explicit ServerWait(std::chrono::milliseconds patience = std::chrono::seconds(5)) : patience(patience) {}

    // To be called between two frames. Says so in the log when it gives up.
    void pass();

private:
    std::chrono::milliseconds patience;
    bool givenUp = false;
};
