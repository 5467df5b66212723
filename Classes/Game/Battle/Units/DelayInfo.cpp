/*
 * Keeps a row of countdowns that their owner addresses by index. setDelayInfo() has to make them
 * first; then delayProc() takes one frame's time off a timer per call, so it belongs in each frame
 * once. A bad index is logged and yields false or 0.
 */
#include "Classes/Game/Battle/Units/DelayInfo.h"

#include "engine/drawing/KSGraphics.h"
#include "platform/services/Log.h"

void DelayInfo::setDelayInfo(int count) { timers.assign(count, {}); }

void DelayInfo::setDelay(int index, float seconds, bool active) {
    if (isTimer(index, "setDelay")) timers[index] = {active && seconds >= 0, seconds, seconds};
}

// Doesn't switch the timer on: one that was set inactive stays so.
void DelayInfo::resetDelay(int index) {
    if (isTimer(index, "resetDelay")) timers[index].remaining = timers[index].start;
}

bool DelayInfo::delayProc(int index) {
    if (!isTimer(index, "delayProc") || !timers[index].active) return false;

    float& remaining = timers[index].remaining;
    remaining -= KSGraphics::Instance()->frameTime;
    if (remaining >= 0) return false;

    // Held at 0, so the next frame takes it below again and the answer stays true.
    remaining = 0;
    return true;
}

// Takes no time off. A timer set to 0 is done here at once, before any delayProc().
bool DelayInfo::getDoneDelay(int index) const {
    return isTimer(index, "getDoneDelay") && timers[index].active && timers[index].remaining <= 0;
}

float DelayInfo::getDelay(int index) const {
    return isTimer(index, "getDelay") ? timers[index].remaining : 0;
}

float DelayInfo::getFullDelay(int index) const {
    return isTimer(index, "getFullDelay") ? timers[index].start : 0;
}

void DelayInfo::setDelayLeft(int index, float seconds) {
    if (isTimer(index, "setDelayLeft")) timers[index].remaining = seconds;
}

bool DelayInfo::isTimer(int index, const char* function) const {
    if (index >= 0 && index < static_cast<int>(timers.size())) return true;

    platform::logAssertion("Classes/Game/DelayInfo", function, __LINE__);
    return false;
}
