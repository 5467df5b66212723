#pragma once

#include <chrono>
#include <cstdint>

// Keeps the frames apart: by the wall clock in a window, by the game's own clock
// without a display, where each frame takes 1/60 s whatever it costs.
class FramePace {
public:
    // Runs without a display all start at this moment, counted from 1970.
    static constexpr std::chrono::microseconds headlessStart =
        std::chrono::sys_days{std::chrono::year{2024} / 1 / 1}.time_since_epoch();

    explicit FramePace(bool headless) : headless(headless) {}

    // Waits until the next frame is due. Returns the seconds since the last one.
    float next();

private:
    bool headless;
    int64_t frame = 0;
    std::chrono::steady_clock::time_point last = std::chrono::steady_clock::now();
    std::chrono::steady_clock::time_point due = last;
};
