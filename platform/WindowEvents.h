#pragma once

#include <SDL_events.h>

#include <cstdint>
#include <deque>
#include <optional>
#include <vector>

#include "platform/Geometry.h"

namespace platform {

class View;

// Turns a window's events into what Input knows: fingers, of which the mouse is one, keys, and
// text in the player's own writing. As on a phone, a finger moves once a frame at most.
class WindowEvents {
public:
    explicit WindowEvents(const View& window) : window(window) {}

    // Once a frame. False once the player closed the window.
    bool read();

private:
    struct Finger {
        int64_t id = 0;
        std::optional<Vec2> moved;  // where to, when the game hasn't heard of it yet
    };

    void followKeyboard();
    void take(const SDL_Event& event);  // at once, or when the syllable before it is there
    void passOnHeld();
    void handle(const SDL_Event& event);

    // Places are parts of the window, y downward.
    Vec2 windowPart(int x, int y) const;
    void press(int64_t finger, Vec2 place);
    void move(int64_t finger, Vec2 place);
    void release(int64_t finger, Vec2 place);
    void passOnMoves();
    Vec2 designPosition(Vec2 place) const;

    const View& window;
    std::vector<Finger> fingers;  // what presses under each touch id
    bool pressed = false;         // by any of them, in this frame

    bool composing = false;      // an input method shows a syllable that hasn't been typed yet
    std::deque<SDL_Event> held;  // what has ended that syllable, and all that came since
    int framesToWait = 0;
};

}  // namespace platform
