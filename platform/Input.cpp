/*
 * Routes touches and keys either to a text field or to the game's listeners. A touch that a field
 * takes is never stored, so its later moves and release find nothing and reach nobody. The editing
 * pointer decides where keys and text go; text typed without a field is dropped.
 */
#include "platform/Input.h"

#include <algorithm>
#include <utility>

namespace platform {

Input& Input::Instance() {
    static Input& input = *new Input;
    return input;
}

void Input::removeField(TextField& field) {
    std::erase(fields, &field);
    // The field loses the keyboard without a call of its done().
    if (editing == &field) editing = nullptr;
}

void Input::openKeyboard(TextField& field) {
    if (editing == &field) return;
    done();
    editing = &field;
}

void Input::press(int id, Vec2 location) {
    if (findTouch(id)) return;

    // By index: a field may remove itself when it is touched.
    for (size_t i = fields.size(); i-- > 0;) {
        // The topmost field is asked first. The bound is checked again because the list may have
        // shrunk during a call.
        if (i < fields.size() && fields[i]->press(location)) return;
    }
    done();

    touches.push_back(std::make_unique<Touch>(Touch{id, location, location, location}));
    tell(&TouchListener::began, *touches.back());
}

void Input::move(int id, Vec2 location) {
    Touch* touch = findTouch(id);
    if (!touch) return;
    touch->previous = std::exchange(touch->location, location);
    tell(&TouchListener::moved, *touch);
}

void Input::release(int id, Vec2 location) {
    auto found = std::find_if(touches.begin(), touches.end(), [id](auto& touch) { return touch->id == id; });
    if (found == touches.end()) return;

    // Off the list before the listeners hear of it, so the id is already free inside their calls,
    // while this pointer keeps the touch alive.
    std::unique_ptr<Touch> touch = std::move(*found);
    touches.erase(found);
    touch->previous = std::exchange(touch->location, location);
    tell(&TouchListener::ended, *touch);
}

void Input::keyPress(Key key) {
    if (editing) {
        // Back closes the keyboard before its own release arrives; the remembered key lets
        // keyRelease swallow that one too.
        fieldKey = key;
        if (key == Key::Backspace) editing->erase();
        if (key == Key::Back) done();
        return;
    }
    // By index, as a listener may add another during the call.
    for (size_t i = 0; i < keyListeners.size(); ++i) {
        if (keyListeners[i]->pressed) keyListeners[i]->pressed(key);
    }
}

void Input::keyRelease(Key key) {
    if (editing || key == fieldKey) {
        fieldKey = Key::None;
        return;
    }
    for (size_t i = 0; i < keyListeners.size(); ++i) {
        if (keyListeners[i]->released) keyListeners[i]->released(key);
    }
}

void Input::type(const std::string& text) {
    if (editing) editing->type(text);
}

void Input::done() {
    // Cleared first, so that a nested done() finds no field to tell again.
    if (TextField* field = std::exchange(editing, nullptr)) field->done();
}

Touch* Input::findTouch(int id) const {
    for (const auto& touch : touches) {
        if (touch->id == id) return touch.get();
    }
    return nullptr;
}

void Input::tell(std::function<void(const Touches&)> TouchListener::* event, const Touch& touch) const {
    for (const TouchListener* const listener : touchListeners) {
        if (listener->*event) (listener->*event)({&touch});
    }
}

}  // namespace platform
