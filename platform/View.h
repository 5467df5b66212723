#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "platform/Geometry.h"
#include "platform/graphics/Color.h"

struct SDL_Window;
union SDL_Event;

namespace platform {

// Bits that the game asks of the graphics surface; 0 leaves the choice to the phone.
struct SurfaceAttributes {
    int red = 0;
    int green = 0;
    int blue = 0;
    int alpha = 0;
    int depth = 0;
    int stencil = 0;
};

// The window with its OpenGL surface. The whole design area is always visible. The
// game's texts don't fit a narrow frame, so a narrow window shows a wider one scaled down.
class View {
public:
    // What the start-up program wants of every window: its size and whether it
    // exists in memory only.
    struct Wish {
        int width = 1280;
        int height = 720;
        bool headless = false;
        SurfaceAttributes surface;
    };
    static Wish wish;

    // Throws std::runtime_error when the machine has no usable OpenGL ES 2.
    explicit View(const std::string& title);
    ~View();
    View(const View&) = delete;
    View& operator=(const View&) = delete;

    bool isHeadless() const { return headless; }
    Size windowSize() const;  // pixels
    Size frameSize() const;   // pixels as the game knows them
    Size designSize() const { return design; }
    void setDesignSize(Size size) { design = size; }

    // Feeds the window's events to Input: as on a phone, a finger or the mouse moves once a
    // frame at most. False once the player closed the window.
    bool readEvents();
    void showFrame();

    // The window's pixels as they were just painted: one, with y downward, or all as a PNG file.
    Color3B pixel(int x, int y) const;
    bool savePicture(const std::string& path) const;

private:
    struct Finger {
        int64_t id = 0;
        std::optional<Vec2> moved;  // where to, when the game hasn't heard of it yet
    };

    void followKeyboard();
    bool holdForSyllable(const SDL_Event& event);
    bool readText();  // false when the input method has handed in none
    void handle(const SDL_Event& event);

    // Places are parts of the window, y downward.
    Vec2 windowPart(int x, int y) const;
    void press(int64_t finger, Vec2 place);
    void move(int64_t finger, Vec2 place);
    void release(int64_t finger, Vec2 place);
    void passOnMoves();
    Vec2 designPosition(Vec2 place) const;

    bool headless = wish.headless;
    SDL_Window* window = nullptr;
    void* context = nullptr;
    Size design;
    std::vector<Finger> fingers;  // what presses under each touch id
    bool pressed = false;         // by any of them, in this frame

    bool composing = false;  // an input method shows a syllable that hasn't been typed yet
    std::unique_ptr<SDL_Event> heldEvent;
    int heldFrames = 0;
};

}  // namespace platform
