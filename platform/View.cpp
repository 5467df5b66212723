/*
 * Opens an SDL window with an OpenGL ES 2 context, measures it, swaps its frames and reads its
 * pixels back. The static wish takes effect only if it is set before a View is made, because the
 * constructor reads it once. Events go to a WindowEvents object that keeps a reference to the view
 * and asks it for sizes.
 */
#include "platform/View.h"

#include <GLES2/gl2.h>
#include <SDL.h>
#include <SDL_image.h>

#include <algorithm>
#include <cmath>
#include <memory>
#include <stdexcept>
#include <vector>

#include "platform/WindowEvents.h"

namespace platform {

namespace {

constexpr float narrowestFrame = 1280;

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

}  // namespace

View::Wish View::wish;

View::View(const std::string& title) : events(std::make_unique<WindowEvents>(*this)) {
    if (headless) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");        // a finger comes as itself only
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");  // the click that brings the window up is a press
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) throw std::runtime_error(SDL_GetError());

    // SDL applies these attributes when the window and context are created, so they must be set
    // first.
    askForSurface(wish.surface);
    window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, wish.width,
                              wish.height, SDL_WINDOW_OPENGL);
    context = window ? SDL_GL_CreateContext(window) : nullptr;
    if (!context) {
        // The destructor doesn't run after a throw from here, so the window is destroyed by hand.
        // The message is copied first, since that call could replace it.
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
    // A window of 640 by 360 gives a frame of 1280 by 720: the height grows by the same factor, so
    // the proportions hold.
    return {narrowestFrame, std::round(size.height * narrowestFrame / size.width)};
}

bool View::readEvents() { return events->read(); }

void View::showFrame() { SDL_GL_SwapWindow(window); }

Color3B View::pixel(int x, int y) const {
    uint8_t bytes[4] = {};
    // OpenGL counts rows from the bottom: in a window 720 high, y = 0 reads row 719.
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
    // OpenGL delivers the bottom row first and the picture starts with the top one, so rows trade
    // places in pairs. With an odd height the middle one stays.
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
    // The surface only borrows the pixels, which are declared earlier and so outlive it. A surface
    // that couldn't be made counts as a failure.
    return picture && IMG_SavePNG(picture.get(), path.c_str()) == 0;
}

}  // namespace platform
