/*
 * Opens a window smaller than the 1280-wide design, paints its lower right quarter red through a
 * clip, and checks that the picture and a mouse click are both converted correctly between window
 * pixels and design points.
 */
#include <SDL.h>

#include "tests/fixtures/GameTest.h"

namespace {

struct Window {
    int width;
    int height;
    int frameHeight;
};

void PrintTo(const Window& window, std::ostream* out) { *out << window.width << "x" << window.height; }

class NarrowWindow : public GameTest, public ::testing::WithParamInterface<Window> {
protected:
    // The member window is initialised from GetParam() before this body runs, so it can be read
    // here.
    NarrowWindow() { openWindow(window.width, window.height); }

    const Window window = GetParam();
};

TEST_P(NarrowWindow, ShowsAWideFrameScaledDown) {
    ASSERT_EQ(graphics->screenWidth, 1280);
    ASSERT_EQ(graphics->screenHeight, window.frameHeight);

    // Only the lower right quarter is painted.
    const Vec2 centre = graphics->screenCentre;
    graphics->setClip(centre.x, centre.y, centre.x, centre.y, true);
    graphics->setColor(0xFF0000);
    graphics->fillRect(0, 0, 1280, window.frameHeight);
    frames(1);
    const int x = window.width / 2;
    const int y = window.height / 2;
    EXPECT_EQ(pixel(x, y), (Color3B{255, 0, 0}));
    EXPECT_EQ(pixel(window.width - 1, window.height - 1), (Color3B{255, 0, 0}));
    EXPECT_EQ(pixel(x - 1, y), (Color3B{0, 0, 0}));
    EXPECT_EQ(pixel(x, y - 1), (Color3B{0, 0, 0}));

    SDL_Event click{};
    click.type = SDL_MOUSEBUTTONDOWN;
    click.button.button = SDL_BUTTON_LEFT;
    click.button.x = x;
    click.button.y = y;
    SDL_PushEvent(&click);
    director.view()->readEvents();
    EXPECT_EQ(graphics->tapPosition, centre);
}

// The design height follows from the window's shape at a width of 1280: 1280 / 800 = 1.6 and 480 *
// 1.6 = 768, while 640 x 360 doubles to 720.
INSTANTIATE_TEST_SUITE_P(Sizes, NarrowWindow,
                         ::testing::Values(Window{800, 480, 768}, Window{640, 360, 720}));

}  // namespace
