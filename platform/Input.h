#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "platform/Touch.h"

namespace platform {

enum class Key { None, Back, Backspace, Left, Right, Q, W, E, R, T, Digit1, Digit2, Digit3 };

using Touches = std::vector<const Touch*>;

struct TouchListener {
    std::function<void(const Touches&)> began;
    std::function<void(const Touches&)> moved;
    std::function<void(const Touches&)> ended;
    std::function<void(const Touches&)> cancelled;
};

struct KeyListener {
    std::function<void(Key)> pressed;
    std::function<void(Key)> released;
};

// Hands fingers and keys to whoever listens. The view feeds it from the window,
// the start-up program from a script.
class Input {
public:
    static Input& Instance();

    void addListener(TouchListener listener) { touchListeners.push_back(std::move(listener)); }
    void addListener(KeyListener listener) { keyListeners.push_back(std::move(listener)); }

    // Locations in design units with y upward. A move or release of an unknown id does nothing.
    void press(int id, Vec2 location);
    void move(int id, Vec2 location);
    void release(int id, Vec2 location);
    void keyPress(Key key);
    void keyRelease(Key key);

    // Text typed on the phone's keyboard, and its Done key.
    void type(const std::string& text);
    void done();

private:
    std::vector<TouchListener> touchListeners;
    std::vector<KeyListener> keyListeners;
    std::vector<std::unique_ptr<Touch>> touches;
};

}  // namespace platform
