/*
 * Sleeps to a schedule or steps the game's clock by hand, and returns the seconds for the frame.
 */
#include "desktop/FramePace.h"

#include <thread>
#include <utility>

#include "platform/Director.h"
#include "platform/services/Clock.h"

using namespace std::chrono;

float FramePace::next() {
    if (headless) {
        ++frame;
        // Counted anew from the frame number, so rounding doesn't add up: frame 1 stands at 16,666
        // µs, frame 3 at 50,000.
        platform::Clock::stopAt(headlessStart.count() + frame * 1'000'000 / 60);
        return 1.0f / 60;
    }

    const duration<double> wanted(platform::Director::Instance().frameInterval());
    const auto interval = duration_cast<steady_clock::duration>(wanted);
    due += interval;
    std::this_thread::sleep_until(due);
    const auto now = steady_clock::now();
    if (now - due > interval) due = now;  // too late to catch up
    return duration<float>(now - std::exchange(last, now)).count();
}
