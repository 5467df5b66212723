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

// A text field of the phone, which lies on top of the game.
class TextField {
public:
    virtual ~TextField() = default;

    // A finger went down here. True takes it: the game never hears of that finger.
    virtual bool press(Vec2 location) = 0;

    // Only while the field has the keyboard.
    virtual void type(const std::string& text) = 0;
    virtual void erase() = 0;  // the last letter
    virtual void done() = 0;   // the keyboard has gone away
};

// Hands fingers and keys to whoever listens. The view feeds it from the window,
// the start-up program from a script.
class Input {
public:
    static Input& Instance();

    // Whoever adds something removes it before it goes.
    void addListener(const TouchListener& listener) { touchListeners.push_back(&listener); }
    void addListener(const KeyListener& listener) { keyListeners.push_back(&listener); }
    void removeListener(const TouchListener& listener) { std::erase(touchListeners, &listener); }
    void removeListener(const KeyListener& listener) { std::erase(keyListeners, &listener); }

    void addField(TextField& field) { fields.push_back(&field); }
    void removeField(TextField& field);

    // Gives the keyboard to a field; another one that had it is done.
    void openKeyboard(TextField& field);
    bool isKeyboardOpen() const { return editing != nullptr; }

    // Locations in design units with y upward. A move or release of an unknown id does nothing.
    void press(int id, Vec2 location);
    void move(int id, Vec2 location);
    void release(int id, Vec2 location);

    // While the keyboard is open, keys belong to its field: Backspace erases, Back is Done,
    // and so is a touch beside the field.
    void keyPress(Key key);
    void keyRelease(Key key);

    // Text typed on the phone's keyboard, and its Done key.
    void type(const std::string& text);
    void done();

private:
    Touch* findTouch(int id) const;
    void tell(std::function<void(const Touches&)> TouchListener::* event, const Touch& touch) const;

    std::vector<const TouchListener*> touchListeners;
    std::vector<const KeyListener*> keyListeners;
    std::vector<std::unique_ptr<Touch>> touches;
    std::vector<TextField*> fields;  // the topmost last
    TextField* editing = nullptr;
    Key fieldKey = Key::None;  // pressed for a field; its release is not the game's either
};

}  // namespace platform
