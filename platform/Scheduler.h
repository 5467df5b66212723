#pragma once

#include <cstdint>
#include <functional>
#include <vector>

namespace platform {

// Callbacks on the game's thread between frames, in real seconds.
class Scheduler {
public:
    using Callback = std::function<void(float seconds)>;
    using Handle = uint64_t;

    void everyFrame(Callback callback);

    // Runs the callback after the delay and then at each interval, repeats + 1
    // times in all. The owner is only a mark by which stopAll finds its requests.
    Handle repeat(const void* owner, Callback callback, float interval, unsigned repeats, float delay = 0);
    void stop(Handle handle);
    void stopAll(const void* owner);

    void update(float seconds);

private:
    void run(size_t index, float seconds);

    struct Request {
        Handle handle;
        const void* owner;
        Callback callback;
        float interval;
        uint64_t left;  // calls; 0 once it is over
        float wait;     // seconds to the next call
    };

    std::vector<Callback> frameCallbacks;
    std::vector<Request> requests;
    Handle lastHandle = 0;
};

}  // namespace platform
