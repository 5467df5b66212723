#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "platform/Geometry.h"

class KSUICanvas;

// Tells which taps a player means. He can't mean what he hasn't seen: a lift taps nothing on a
// screen, a popup or a dialogue that has come since its finger came down, the second of two quick
// taps at one place no key that wasn't there for the first, and no tap a popup in its first moment.
class MeantTaps {
public:
    static constexpr int fingerCount = 5;

    void look(const KSUICanvas& screen, bool waitsForServer);  // once a frame, when all is drawn
    void press(int finger, Vec2 place);
    bool lift(int finger, Vec2 place, const KSUICanvas& screen);  // true where it taps what lies there

private:
    struct Scene {
        const KSUICanvas* screen = nullptr;  // none for a press that wasn't meant
        int state = 0;
        int step = 0;          // of a battle's result
        int64_t openedMs = 0;  // when the last popup or message has come
        bool hasMessage = false;
        bool operator==(const Scene&) const = default;
    };
    struct Press {
        Vec2 place;
        Scene on;
        bool wasCovered = false;
    };
    static Scene sceneOf(const KSUICanvas& screen);
    bool isCovered(Vec2 place) const;  // by a dialogue, or another key as large as the screen
    bool isMeant(Vec2 place) const;

    // What the player sees. An action or a reply may have changed it since.
    Scene seen;
    std::vector<Rect> keys;  // the topmost last

    std::array<Press, fingerCount> presses;
    // The last press that was meant, of any finger.
    struct {
        Vec2 place;
        int64_t timeMs = 0;  // of its lift, once that has come
        int64_t openedMs = 0;
        std::vector<Rect> keys;
    } last;
};
