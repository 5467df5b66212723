#include "Classes/Game/Home/WorkList.h"

#include <algorithm>

#include "platform/services/Settings.h"

namespace {

// All lines. The timer runs faster with each of them, and a line takes 1 of it to come in.
constexpr float paceForLine = 0.8f;
constexpr float lineDelay = 0.2f;
constexpr float slideWay = 15;

// One at a time: it fades in during the first second, and out during the last.
constexpr float secondsForLine = 6;

}  // namespace

void WorkList::init() {
    all = platform::Settings::Instance().getString(key, "OFF") != "OFF";
    rewind();
}

void WorkList::toggle() {
    all = !all;
    platform::Settings::Instance().setString(key, all ? "ON" : "OFF");
    rewind();
    if (all) timer = 0;
}

void WorkList::rewind() {
    index = 0;
    skipFade();
}

void WorkList::advance(int lines, float seconds) {
    if (lines == 0) return;

    timer += all ? static_cast<float>(lines) * paceForLine * seconds : seconds;
    if (!all && timer >= secondsForLine) {
        timer = 0;
        index++;
    }
    if (index >= lines) index = 0;  // also when lines have gone
}

std::optional<WorkList::Look> WorkList::lookOf(int line) const {
    if (!all) {
        if (line != index) return std::nullopt;
        return Look{.alpha = std::min({timer, 1.0f, secondsForLine - timer})};
    }
    if (line == 0) return Look{};

    const float shown = std::min(timer - static_cast<float>(line) * lineDelay, 1.0f);
    if (shown < 0) return std::nullopt;
    return Look{.alpha = shown, .rise = slideWay * (1 - shown)};
}
