#pragma once

#include <cstdint>
#include <functional>

#include "engine/animation/KSTicker.h"

struct SCROLL;

using ButtonAction = std::function<void(int)>;

enum class ButtonKind {
    Drawn = 0,  // stays "just pressed" when the buttons are reset
    Held = 1,   // pressed only while the finger is on it
};

enum class ButtonState { Normal = 0, Pressed = 1, JustPressed = 2 };

// One touch button of the current frame. State and ticker belong to the place in
// the order of registration, not to the button.
struct KSBUTTON {
    int x = 0;
    int y = 0;
    int w = 0;
    int h = 0;
    ButtonKind kind = ButtonKind::Drawn;
    ButtonState state = ButtonState::Normal;
    KSTicker ticker;
    float pressTime = 0;       // seconds spent just pressed
    SCROLL* scroll = nullptr;  // fires only inside this list's window
    uint8_t releaseType = 0;   // not 0: fires also while a tutorial holds the others
    ButtonAction action;       // called with -1
};
