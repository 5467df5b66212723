#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "platform/Geometry.h"

class KSUICanvas;

// Tells which taps a player means. He can't mean what he hasn't seen: a lift taps nothing that has
// come since its finger came down, the second of two quick taps at one place no key that wasn't
// there for the first, and no tap a popup in its first moment.
class MeantTaps {
public:
    static constexpr int fingerCount = 5;

    void press(int finger, Vec2 place, const KSUICanvas& screen);
    bool lift(int finger, Vec2 place, const KSUICanvas& screen);  // true where it taps what lies there

private:
    struct Scene {
        const KSUICanvas* screen = nullptr;  // none for a press that wasn't meant
        int state = 0;
        int step = 0;          // of a battle's result
        int64_t openedMs = 0;  // when the last popup or message has come
        bool hasMessage = false;
        bool isCovered = false;  // by a key as large as the screen, such as a dialogue's
        bool operator==(const Scene&) const = default;
    };
    static Scene sceneAt(Vec2 place, const KSUICanvas& screen);
    bool isMeant(Vec2 place, const Scene& shown) const;

    std::array<Scene, fingerCount> pressedOn;
    // The last press that was meant, of any finger.
    struct {
        Vec2 place;
        int64_t timeMs = 0;  // of its lift, once that has come
        int64_t openedMs = 0;
        std::vector<Rect> keys;  // that showed, the topmost last
    } last;
};
