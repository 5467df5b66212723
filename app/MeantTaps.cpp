#include "app/MeantTaps.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "Classes/Game/Battle/Hud/InGameUI.h"
#include "Classes/Game/Dialogue/DialogueManager.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/ui/PopupManager.h"
#include "platform/services/Clock.h"

namespace {

constexpr int64_t doubleTapMs = 400;  // from the first one's lift to the second's press
constexpr int64_t reactionMs = 200;   // nobody answers a popup sooner

// Distances in design units.
constexpr float tapDistance = 20;  // a finger that moves further drags
constexpr float doubleTapDistance = 60;
constexpr float keyTremble = 12;  // while its popup settles

int64_t nowMs() { return platform::Clock::now() / 1000; }

// False also where the clock was set back.
bool isWithin(int64_t ms, int64_t since) {
    const int64_t passed = nowMs() - since;
    return passed >= 0 && passed < ms;
}

bool isNear(Vec2 a, Vec2 b, float distance) {
    return std::abs(a.x - b.x) <= distance && std::abs(a.y - b.y) <= distance;
}

// The topmost, empty where there is none.
Rect keyAt(Vec2 place, const std::vector<Rect>& keys) {
    const auto key = std::find_if(keys.rbegin(), keys.rend(),
                                  [&](const Rect& area) { return KSGraphics::isInside(place, area); });
    return key == keys.rend() ? Rect{} : *key;
}

bool isSameKey(const Rect& a, const Rect& b) {
    return isNear({a.x, a.y}, {b.x, b.y}, keyTremble) &&
           isNear({a.width, a.height}, {b.width, b.height}, keyTremble);
}

}  // namespace

void MeantTaps::look(const KSUICanvas& screen, bool waitsForServer) {
    const Scene shown = sceneOf(screen);
    // Many screens take their keys away while the game waits, and bring them back.
    if (waitsForServer && shown == seen) return;

    seen = shown;
    keys.clear();
    for (int i = 0; const std::optional<Rect> area = KSGraphics::Instance()->getButtonArea(i); ++i)
        keys.push_back(*area);
}

void MeantTaps::press(int finger, Vec2 place) {
    presses[finger] = {place, {}, isCovered(place)};
    if (!isMeant(place)) return;

    presses[finger].on = seen;
    last = {place, nowMs(), seen.openedMs, keys};
}

bool MeantTaps::lift(int finger, Vec2 place, const KSUICanvas& screen) {
    const Press& press = presses[finger];
    if (!isNear(place, press.place, tapDistance)) {
        last.timeMs = 0;  // a tap that follows is no second one
        return false;
    }
    // Who taps on and on gets through a message in the end, but has to pause before a question.
    if (press.on.screen || PopupManager::Instance()->isQuestion()) last.timeMs = nowMs();
    return press.on == sceneOf(screen) && press.wasCovered == isCovered(press.place);
}

MeantTaps::Scene MeantTaps::sceneOf(const KSUICanvas& screen) {
    return {
        .screen = &screen,
        .state = screen.state,
        .step = InGameUI::Instance()->subState,
        .openedMs = KSUICanvas::lastOpeningMs(),
        .hasMessage = PopupManager::Instance()->isOpen(),
    };
}

bool MeantTaps::isCovered(Vec2 place) const {
    const KSGraphics& graphics = *KSGraphics::Instance();
    return DialogueManager::Instance()->isBoxOpen() ||
           isSameKey(keyAt(place, keys), {0, 0, graphics.screenWidth, graphics.screenHeight});
}

bool MeantTaps::isMeant(Vec2 place) const {
    const bool isSecondTap =
        isNear(place, last.place, doubleTapDistance) && isWithin(doubleTapMs, last.timeMs);
    const bool hasOpened = seen.openedMs != last.openedMs;
    if (!isSecondTap) return !hasOpened || !isWithin(reactionMs, seen.openedMs);

    const Rect before = keyAt(place, last.keys);
    // Where the first has pressed nothing, it has opened nothing.
    if (before == Rect{} && !hasOpened) return true;
    // A key that lies there again, as the one that leads back, answers both.
    return isSameKey(before, keyAt(place, keys)) && !(hasOpened && seen.hasMessage);
}
