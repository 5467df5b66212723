#include "platform/View.h"

#include <GLES2/gl2.h>
#include <SDL.h>
#include <SDL_image.h>

#include <algorithm>
#include <cmath>
#include <memory>
#include <stdexcept>
#include <utility>

#include "platform/Input.h"

namespace platform {

namespace {

constexpr float narrowestFrame = 1280;

constexpr int64_t mouse = -1;
constexpr int64_t noFinger = -2;

constexpr int longestHold = 10;  // frames: some input methods drop what is being composed

void askFor(SDL_GLattr attribute, int bits, int withoutWish) {
    SDL_GL_SetAttribute(attribute, bits > 0 ? bits : withoutWish);
}

void askForSurface(const SurfaceAttributes& wish) {
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 2);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    askFor(SDL_GL_RED_SIZE, wish.red, 8);
    askFor(SDL_GL_GREEN_SIZE, wish.green, 8);
    askFor(SDL_GL_BLUE_SIZE, wish.blue, 8);
    askFor(SDL_GL_ALPHA_SIZE, wish.alpha, 8);
    askFor(SDL_GL_DEPTH_SIZE, wish.depth, 0);
    askFor(SDL_GL_STENCIL_SIZE, wish.stencil, 0);
}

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

bool endsEdit(const SDL_Event& event) {
    if (event.type == SDL_MOUSEBUTTONDOWN || event.type == SDL_FINGERDOWN) return true;
    if (event.type != SDL_KEYDOWN) return false;
    return event.key.keysym.sym == SDLK_RETURN || keyOf(event.key.keysym.sym) == Key::Back;
}

void readKey(const SDL_KeyboardEvent& event) {
    Input& input = Input::Instance();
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

View::Wish View::wish;

View::View(const std::string& title) {
    if (headless) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");  // a finger comes as itself only
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) throw std::runtime_error(SDL_GetError());

    askForSurface(wish.surface);
    window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, wish.width,
                              wish.height, SDL_WINDOW_OPENGL);
    context = window ? SDL_GL_CreateContext(window) : nullptr;
    if (!context) {
        const std::string reason = SDL_GetError();
        if (window) SDL_DestroyWindow(window);
        throw std::runtime_error(reason);
    }
    design = frameSize();
}

View::~View() {
    SDL_GL_DeleteContext(context);
    SDL_DestroyWindow(window);
}

Size View::windowSize() const {
    int width = 0;
    int height = 0;
    SDL_GL_GetDrawableSize(window, &width, &height);
    return {static_cast<float>(width), static_cast<float>(height)};
}

Size View::frameSize() const {
    const Size size = windowSize();
    if (size.width >= narrowestFrame) return size;
    return {narrowestFrame, std::round(size.height * narrowestFrame / size.width)};
}

void View::showFrame() { SDL_GL_SwapWindow(window); }

Color3B View::pixel(int x, int y) const {
    uint8_t bytes[4] = {};
    glReadPixels(x, static_cast<int>(windowSize().height) - 1 - y, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, bytes);
    return {bytes[0], bytes[1], bytes[2]};
}

bool View::savePicture(const std::string& path) const {
    const Size size = windowSize();
    const int width = static_cast<int>(size.width);
    const int height = static_cast<int>(size.height);
    const size_t rowLength = static_cast<size_t>(width) * 4;
    std::vector<uint8_t> pixels(rowLength * height);
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    for (int y = 0; y < height / 2; ++y) {
        const auto row = pixels.begin() + static_cast<ptrdiff_t>(rowLength * y);
        std::swap_ranges(row, row + static_cast<ptrdiff_t>(rowLength),
                         pixels.end() - static_cast<ptrdiff_t>(rowLength * (y + 1)));
    }

    // Without the alpha, which means nothing on a screen.
    const std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)> picture(
        SDL_CreateRGBSurfaceWithFormatFrom(pixels.data(), width, height, 32, static_cast<int>(rowLength),
                                           SDL_PIXELFORMAT_XBGR8888),
        &SDL_FreeSurface);
    return picture && IMG_SavePNG(picture.get(), path.c_str()) == 0;
}

bool View::readEvents() {
    followKeyboard();
    if (heldEvent) {
        SDL_PumpEvents();
        if (!readText() && ++heldFrames < longestHold) return true;
        handle(*std::exchange(heldEvent, nullptr));
    }

    bool isOpen = true;
    for (SDL_Event event; !heldEvent && SDL_PollEvent(&event);) {
        if (event.type == SDL_QUIT) isOpen = false;
        if (!holdForSyllable(event)) handle(event);
    }
    // A button goes down, and may be held, only by a press that the game sees for a frame.
    if (!std::exchange(pressed, false)) passOnMoves();
    return isOpen;
}

// Without a field the keys are the game's: an input method would make letters of them.
void View::followKeyboard() {
    const bool isOpen = Input::Instance().isKeyboardOpen();
    if (isOpen == (SDL_IsTextInputActive() == SDL_TRUE)) return;

    isOpen ? SDL_StartTextInput() : SDL_StopTextInput();
    composing = false;
}

// An input method hands in its last syllable from another process, when the press or key
// that ends the edit is here already.
bool View::holdForSyllable(const SDL_Event& event) {
    if (!endsEdit(event)) return false;

    readText();  // after a long frame much of it stands behind the event
    if (!std::exchange(composing, false)) return false;

    SDL_StopTextInput();  // ends the composition
    SDL_StartTextInput();
    heldEvent = std::make_unique<SDL_Event>(event);
    heldFrames = 0;
    return true;
}

bool View::readText() {
    bool typed = false;
    for (SDL_Event event; SDL_PeepEvents(&event, 1, SDL_GETEVENT, SDL_TEXTEDITING, SDL_TEXTINPUT) > 0;) {
        handle(event);
        if (event.type == SDL_TEXTINPUT) typed = true;
    }
    return typed;
}

void View::handle(const SDL_Event& event) {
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

Vec2 View::windowPart(int x, int y) const {
    int width = 1;
    int height = 1;
    SDL_GetWindowSize(window, &width, &height);
    return {static_cast<float>(x) / static_cast<float>(width),
            static_cast<float>(y) / static_cast<float>(height)};
}

void View::press(int64_t finger, Vec2 place) {
    passOnMoves();
    auto slot = std::ranges::find(fingers, noFinger, &Finger::id);
    if (slot == fingers.end()) slot = fingers.insert(slot, Finger{});
    slot->id = finger;
    pressed = true;
    Input::Instance().press(static_cast<int>(slot - fingers.begin()), designPosition(place));
}

void View::move(int64_t finger, Vec2 place) {
    const auto slot = std::ranges::find(fingers, finger, &Finger::id);
    if (slot != fingers.end()) slot->moved = place;
}

void View::release(int64_t finger, Vec2 place) {
    passOnMoves();
    const auto slot = std::ranges::find(fingers, finger, &Finger::id);
    if (slot == fingers.end()) return;
    slot->id = noFinger;
    Input::Instance().release(static_cast<int>(slot - fingers.begin()), designPosition(place));
}

void View::passOnMoves() {
    for (size_t i = 0; i < fingers.size(); ++i) {
        if (const auto place = std::exchange(fingers[i].moved, std::nullopt))
            Input::Instance().move(static_cast<int>(i), designPosition(*place));
    }
}

Vec2 View::designPosition(Vec2 place) const {
    return {place.x * design.width, (1 - place.y) * design.height};
}

}  // namespace platform
