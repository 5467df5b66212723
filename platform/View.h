#pragma once

#include <memory>
#include <string>

#include "platform/Geometry.h"
#include "platform/graphics/Color.h"

struct SDL_Window;

namespace platform {

class WindowEvents;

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

    // Hands what the player did since the last frame to Input. False once he closed the window.
    bool readEvents();
    void showFrame();

    // The window's pixels as they were just painted: one, with y downward, or all as a PNG file.
    Color3B pixel(int x, int y) const;
    bool savePicture(const std::string& path) const;

private:
    bool headless = wish.headless;
    SDL_Window* window = nullptr;
    void* context = nullptr;
    Size design;
    const std::unique_ptr<WindowEvents> events;
};

}  // namespace platform
