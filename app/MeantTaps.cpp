#include "app/MeantTaps.h"

#include <algorithm>
#include <cmath>

#include "Classes/Game/Battle/Hud/InGameUI.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/ui/PopupManager.h"
#include "platform/services/Clock.h"

namespace {

constexpr int64_t doubleTapMs = 400;  // from the first one's lift to the second's press
constexpr int64_t reactionMs = 200;   // nobody answers a popup sooner

// Distances in design units.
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

std::vector<Rect> shownKeys() {
    const KSGraphics& graphics = *KSGraphics::Instance();
    std::vector<Rect> keys;
    for (int i = 0; i < graphics.getButtonCount(); ++i) keys.push_back(graphics.getButtonArea(i).value());
    return keys;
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

void MeantTaps::press(int finger, Vec2 place, const KSUICanvas& screen) {
    const Scene shown = sceneAt(place, screen);
    if (!isMeant(place, shown)) {
        pressedOn[finger] = {};
        return;
    }
    pressedOn[finger] = shown;
    last = {place, nowMs(), shown.openedMs, shownKeys()};
}

bool MeantTaps::lift(int finger, Vec2 place, const KSUICanvas& screen) {
    Scene& pressed = pressedOn[finger];
    // Who taps on and on gets through a message in the end, but has to pause before a question.
    if (pressed.screen || PopupManager::Instance()->isQuestion()) last.timeMs = nowMs();

    const Scene shown = sceneAt(place, screen);
    pressed.isCovered &= shown.isCovered;  // a dialogue's end has brought nothing
    return pressed == shown;
}

MeantTaps::Scene MeantTaps::sceneAt(Vec2 place, const KSUICanvas& screen) {
    const KSGraphics& graphics = *KSGraphics::Instance();
    return {
        .screen = &screen,
        .state = screen.state,
        .step = InGameUI::Instance()->subState,
        .openedMs = KSUICanvas::lastOpeningMs(),
        .hasMessage = PopupManager::Instance()->isOpen(),
        .isCovered =
            isSameKey(keyAt(place, shownKeys()), {0, 0, graphics.screenWidth, graphics.screenHeight}),
    };
}

bool MeantTaps::isMeant(Vec2 place, const Scene& shown) const {
    const bool isSecondTap =
        isNear(place, last.place, doubleTapDistance) && isWithin(doubleTapMs, last.timeMs);
    const bool hasOpened = shown.openedMs != last.openedMs;
    if (!isSecondTap) return !hasOpened || !isWithin(reactionMs, shown.openedMs);
    // A key that lies there again, as the one that leads back, answers both.
    return !(hasOpened && shown.hasMessage) && isSameKey(keyAt(place, shownKeys()), keyAt(place, last.keys));
}
