#pragma once

#include <vector>

// Countdowns in seconds of game time, polled once a frame by their owner. One that
// has run out says so each frame until it is set or reset.
class DelayInfo {
public:
    void setDelayInfo(int count);
    void releaseDelayInfo() { timers.clear(); }

    void setDelay(int index, float seconds, bool active);  // below 0 it stays off
    void resetDelay(int index);                            // the same time again
    bool delayProc(int index);
    bool getDoneDelay(int index) const;
    float getDelay(int index) const;      // what is left
    float getFullDelay(int index) const;  // of this
    void setDelayLeft(int index, float seconds);

private:
    struct Timer {
        bool active = false;
        float start = 0;
        float remaining = 0;
    };

    bool isTimer(int index, const char* function) const;

    std::vector<Timer> timers;
};
