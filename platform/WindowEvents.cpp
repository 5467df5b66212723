/*
 * Reads SDL's queue once a frame and passes presses, moves, releases, keys and text on to Input.
 * Events go through take, which either hands them to handle at once or holds them until an
 * unfinished syllable has arrived; passOnHeld lets the held ones go in order. Fingers sit in slots
 * whose index is the touch id that Input sees. Moves are only noted in the slot, and go out before
 * a press or release or at the end of a frame without a press.
 */
#include "platform/WindowEvents.h"

#include <SDL.h>

#include <algorithm>
#include <utility>

#include "platform/Input.h"
#include "platform/View.h"

namespace platform {

namespace {

// Ids in the finger slots beside those that SDL gives: the mouse's own, and the mark of a free
// slot.
constexpr int64_t mouse = -1;
constexpr int64_t noFinger = -2;

constexpr int longestHold = 10;  // frames: some input methods drop what is being composed

Key keyOf(SDL_Keycode code) {
    switch (code) {
        case SDLK_ESCAPE:
        case SDLK_AC_BACK: return Key::Back;
        case SDLK_BACKSPACE: return Key::Backspace;
        case SDLK_LEFT: return Key::Left;
        case SDLK_RIGHT: return Key::Right;
        case SDLK_q: return Key::Q;
        case SDLK_w: return Key::W;
        case SDLK_e: return Key::E;
        case SDLK_r: return Key::R;
        case SDLK_t: return Key::T;
        case SDLK_1: return Key::Digit1;
        case SDLK_2: return Key::Digit2;
        case SDLK_3: return Key::Digit3;
        default: return Key::None;
    }
}

bool isPress(const SDL_Event& event) {
    return event.type == SDL_MOUSEBUTTONDOWN || event.type == SDL_FINGERDOWN;
}

bool endsEdit(const SDL_Event& event) {
    if (isPress(event)) return true;
    if (event.type != SDL_KEYDOWN) return false;
    return event.key.keysym.sym == SDLK_RETURN || keyOf(event.key.keysym.sym) == Key::Back;
}

// A blank, digit or mark is typed by its key: the input method lets that through.
bool isComposed(const SDL_Event& event) {
    if (event.type == SDL_TEXTINPUT) return (event.text.text[0] & 0x80) != 0;
    return event.type == SDL_TEXTEDITING;
}

void readKey(const SDL_KeyboardEvent& event) {
    Input& input = Input::Instance();
    // Repeats count only while the keyboard is open, so a held Backspace goes on arriving there
    // but a held game key is pressed once.
    if (event.repeat && !input.isKeyboardOpen()) return;

    const Key key = keyOf(event.keysym.sym);
    if (event.type == SDL_KEYDOWN) {
        if (event.keysym.sym == SDLK_RETURN) input.done();
        if (key != Key::None) input.keyPress(key);
    } else if (key != Key::None) {
        input.keyRelease(key);
    }
}

}  // namespace

bool WindowEvents::read() {
    followKeyboard();
    bool isOpen = true;
    for (SDL_Event event; SDL_PollEvent(&event);) {
        if (event.type == SDL_QUIT) isOpen = false;
        take(event);
    }
    passOnHeld();
    // A button goes down, and may be held, only by a press that the game sees for a frame.
    if (!std::exchange(pressed, false)) passOnMoves();
    return isOpen;
}

// Without a field the keys are the game's: an input method would make letters of them.
void WindowEvents::followKeyboard() {
    const bool isOpen = Input::Instance().isKeyboardOpen();
    if (isOpen == (SDL_IsTextInputActive() == SDL_TRUE)) return;

    isOpen ? SDL_StartTextInput() : SDL_StopTextInput();
    composing = false;
}

// An input method hands in its last syllable from another process, when the press or key
// that ends it is here already.
void WindowEvents::take(const SDL_Event& event) {
    // Composed text overtakes what is held, because it belongs before the press or key that ended
    // it.
    if (isComposed(event)) {
        // The awaited text is here, so passOnHeld may release the queue in this same read.
        if (event.type == SDL_TEXTINPUT) framesToWait = 0;
        handle(event);
    } else if (!held.empty()) {
        held.push_back(event);
    } else if (composing && (event.type == SDL_TEXTINPUT || endsEdit(event))) {
        held.push_back(event);
        framesToWait = isPress(event) ? 0 : longestHold;  // a press has yet to end it
    } else {
        handle(event);
    }
}

// Counts one frame down, then empties the queue from the front. A press that finds a syllable open
// restarts text input and stays queued for up to ten further calls; if the text comes sooner, take
// sets the wait to 0. A key that starts the queue waits first, and restarts text input only if the
// syllable is still open after that.
void WindowEvents::passOnHeld() {
    if (framesToWait > 0) --framesToWait;
    while (!held.empty() && framesToWait == 0) {
        const SDL_Event event = held.front();
        if (endsEdit(event) && std::exchange(composing, false)) {
            SDL_StopTextInput();  // ends the composition
            SDL_StartTextInput();
            framesToWait = longestHold;
            return;
        }
        held.pop_front();
        handle(event);
    }
}

void WindowEvents::handle(const SDL_Event& event) {
    const SDL_MouseButtonEvent& button = event.button;
    const SDL_TouchFingerEvent& finger = event.tfinger;
    switch (event.type) {
        case SDL_MOUSEBUTTONDOWN:
            if (button.button == SDL_BUTTON_LEFT) press(mouse, windowPart(button.x, button.y));
            return;
        case SDL_MOUSEMOTION: return move(mouse, windowPart(event.motion.x, event.motion.y));
        case SDL_MOUSEBUTTONUP:
            if (button.button == SDL_BUTTON_LEFT) release(mouse, windowPart(button.x, button.y));
            return;
        case SDL_FINGERDOWN: return press(finger.fingerId, {finger.x, finger.y});
        case SDL_FINGERMOTION: return move(finger.fingerId, {finger.x, finger.y});
        case SDL_FINGERUP: return release(finger.fingerId, {finger.x, finger.y});
        case SDL_KEYDOWN:
        case SDL_KEYUP: return readKey(event.key);
        case SDL_TEXTEDITING: composing = event.edit.text[0] != '\0'; return;
        case SDL_TEXTINPUT: return Input::Instance().type(event.text.text);
        default: return;
    }
}

// The mouse counts in pixels, as long as the window asks for no high density.
Vec2 WindowEvents::windowPart(int x, int y) const {
    const Size size = window.windowSize();
    return {static_cast<float>(x) / size.width, static_cast<float>(y) / size.height};
}

// Earlier moves go out first so that Input hears things in order. The first free slot is used
// again, which keeps touch ids small: with 0 and 1 taken and 0 released, the next press gets 0.
void WindowEvents::press(int64_t finger, Vec2 place) {
    passOnMoves();
    auto slot = std::ranges::find(fingers, noFinger, &Finger::id);
    if (slot == fingers.end()) slot = fingers.insert(slot, Finger{});
    slot->id = finger;
    pressed = true;
    Input::Instance().press(static_cast<int>(slot - fingers.begin()), designPosition(place));
}

void WindowEvents::move(int64_t finger, Vec2 place) {
    // A later move replaces one that hasn't been passed on yet. A mouse that isn't pressed has no
    // slot, so its motion is dropped.
    const auto slot = std::ranges::find(fingers, finger, &Finger::id);
    if (slot != fingers.end()) slot->moved = place;
}

void WindowEvents::release(int64_t finger, Vec2 place) {
    // This empties the slot's pending move as well, so the next finger in it doesn't inherit one.
    passOnMoves();
    const auto slot = std::ranges::find(fingers, finger, &Finger::id);
    if (slot == fingers.end()) return;
    slot->id = noFinger;
    Input::Instance().release(static_cast<int>(slot - fingers.begin()), designPosition(place));
}

void WindowEvents::passOnMoves() {
    for (size_t i = 0; i < fingers.size(); ++i) {
        if (const auto place = std::exchange(fingers[i].moved, std::nullopt))
            Input::Instance().move(static_cast<int>(i), designPosition(*place));
    }
}

Vec2 WindowEvents::designPosition(Vec2 place) const {
    const Size design = window.designSize();
    // The y axis turns upward: (0.5, 0.25) in a design of 1280 by 720 becomes (640, 540).
    return {place.x * design.width, (1 - place.y) * design.height};
}

}  // namespace platform
