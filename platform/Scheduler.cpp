#include "platform/Scheduler.h"

#include <algorithm>
#include <utility>

namespace platform {

void Scheduler::everyFrame(Callback callback) { frameCallbacks.push_back(std::move(callback)); }

Scheduler::Handle Scheduler::repeat(const void* owner, Callback callback, float interval, unsigned repeats,
                                    float delay) {
    requests.push_back({++lastHandle, owner, std::move(callback), interval, uint64_t{repeats} + 1, delay});
    return lastHandle;
}

void Scheduler::stop(Handle handle) {
    for (Request& request : requests) {
        if (request.handle == handle) request.left = 0;
    }
}

void Scheduler::stopAll(const void* owner) {
    for (Request& request : requests) {
        if (request.owner == owner) request.left = 0;
    }
}

void Scheduler::update(float seconds) {
    for (size_t i = 0; i < frameCallbacks.size(); ++i) frameCallbacks[i](seconds);

    // A callback may stop requests and hand in new ones, which wait for the next frame.
    const size_t count = requests.size();
    for (size_t i = 0; i < count; ++i) run(i, seconds);
    std::erase_if(requests, [](const Request& request) { return request.left == 0; });
}

void Scheduler::run(size_t index, float seconds) {
    requests[index].wait -= seconds;
    while (requests[index].left > 0 && requests[index].wait <= 0) {
        --requests[index].left;
        requests[index].wait += requests[index].interval;

        // Called from a place of its own, since the list may move meanwhile.
        Callback callback = std::move(requests[index].callback);
        callback(seconds);
        requests[index].callback = std::move(callback);
        if (requests[index].interval <= 0) break;  // once a frame
    }
}

}  // namespace platform
