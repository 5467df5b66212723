/*
 * Reads the system clock until stopAt() replaces it with a stored instant; nothing here starts it
 * again.
 */
#include "platform/services/Clock.h"

#include <atomic>
#include <chrono>

namespace platform::Clock {
namespace {

std::atomic<bool> stopped = false;
std::atomic<int64_t> standingAt = 0;

}  // namespace

int64_t now() {
    if (stopped) return standingAt;

    const auto sinceEpoch = std::chrono::system_clock::now().time_since_epoch();
    return std::chrono::duration_cast<std::chrono::microseconds>(sinceEpoch).count();
}

void stopAt(int64_t microseconds) {
    // Stored before the flag, so that a thread which sees the clock stopped also finds this
    // instant.
    standingAt = microseconds;
    stopped = true;
}

void advance(int64_t microseconds) { standingAt += microseconds; }

}  // namespace platform::Clock
