/*
 * Fills rectangles and arcs and probes single pixels to see where clips and angles take effect. A
 * fill of the whole screen shows the clip, since what stays black was cut off. Clips outlive
 * endFrame(), so the steps of the first test build on each other. The last test draws nothing and
 * reads the stored colours.
 */
#include "tests/fixtures/DrawingTest.h"

namespace {

constexpr Color3B black{0, 0, 0};

class ShapeDrawing : public DrawingTest {
protected:
    void fillScreen() { graphics->fillRect(0, 0, 1280, 720); }
    bool isFilled(int x, int y) { return pixel(x, y) != black; }
};

}  // namespace

TEST_F(ShapeDrawing, ClipsFromTheNextSpriteOn) {
    graphics->setClip(-10, 100, 110, 50, true);  // reaches from 0 to 100
    fillScreen();
    // A second clip narrows the first: 50 to 550 and 0 to 120 leave 50 to 100 and 100 to 120. The
    // green fill lands there, and just outside it the earlier colour stays.
    graphics->setClip2(50, 0, 500, 120);
    graphics->fillArc(75, 125, 0, 360, 10, 10);  // shapes leave the new clip to the next sprite
    graphics->setColor(0x00FF00);
    fillScreen();
    endFrame();
    EXPECT_TRUE(isFilled(1, 149));
    EXPECT_TRUE(isFilled(99, 101));
    EXPECT_FALSE(isFilled(101, 101));
    EXPECT_FALSE(isFilled(1, 99));
    EXPECT_FALSE(isFilled(1, 151));
    EXPECT_EQ(pixel(51, 119).r, 0);
    EXPECT_NE(pixel(49, 119).r, 0);
    EXPECT_NE(pixel(51, 121).r, 0);

    graphics->recoverClip();
    // The overlap is empty, and that must mean drawing nothing, not drawing without a clip.
    graphics->setClip2(200, 100, 50, 50);  // beside the current one
    fillScreen();
    endFrame();
    EXPECT_FALSE(isFilled(210, 110));
    EXPECT_FALSE(isFilled(50, 110));

    graphics->reSetClip();
    fillScreen();
    endFrame();
    EXPECT_TRUE(isFilled(0, 0));
    EXPECT_TRUE(isFilled(1279, 719));
}

TEST_F(ShapeDrawing, FillsSectorsAgainstTheClock) {
    // Up left, down left, down right and up right of the centre.
    const Vec2 quarters[] = {{85, 90}, {85, 110}, {115, 110}, {115, 90}};
    // 0 degrees points up and angles grow to the left: the point 15 left and 10 up lies at about
    // 56. An end before the start fills nothing, and a range beyond the full circle fills it once.
    struct {
        int from;
        int to;
        std::string_view filled;
    } cases[] = {
        {1, 90, "1000"},  {0, 90, "1000"},    {91, 180, "0100"}, {0, 270, "1110"},
        {0, 360, "1111"}, {200, 100, "0000"}, {0, -50, "0000"},  {-5, 400, "1111"},
    };
    for (const auto& c : cases) {
        graphics->fillArc(100, 100, c.from, c.to, 40, 20);
        endFrame();
        std::string filled;
        for (const Vec2 quarter : quarters) {
            filled += isFilled(static_cast<int>(quarter.x), static_cast<int>(quarter.y)) ? '1' : '0';
        }
        EXPECT_EQ(filled, c.filled) << c.from << " to " << c.to;
        // 40 and 20 are radii: 25 below the centre is outside, but would be inside if the two were
        // swapped.
        EXPECT_FALSE(isFilled(100, 125)) << "higher than wide";
    }
}

TEST_F(ShapeDrawing, KeepsColoursAsBytesAndParts) {
    graphics->setColor(0x80FF40);
    EXPECT_EQ(graphics->draw.fillColor, (Color3B{0x80, 0xFF, 0x40}));
    // The parts are bytes divided by 256, so 0x80 is exactly 0.5 and 0xFF stays just under 1.
    EXPECT_EQ(graphics->draw.colorF, (Color4F{0.5f, 0.99609375f, 0.25f, 1}));

    // The colour of lines and texts alone; neither form touches the alpha.
    graphics->setAlphaF(0.5f);
    graphics->setARGB(0x11808080);
    EXPECT_EQ(graphics->draw.fillColor, (Color3B{0x80, 0xFF, 0x40}));
    EXPECT_EQ(graphics->draw.textColor, (Color3B{0x80, 0x80, 0x80}));
    EXPECT_EQ(graphics->draw.colorF, (Color4F{0.5f, 0.5f, 0.5f, 0.5f}));
    // The byte is cut, not rounded: 0.5 * 255 = 127.5 gives 127.
    EXPECT_EQ(graphics->draw.alphaByte, 127);

    for (const auto& [alpha, part, byte] : {std::tuple{1.5f, 1.0f, 255}, {-1.0f, 0.0f, 0}}) {
        graphics->setAlphaF(alpha);
        EXPECT_EQ(graphics->draw.colorF.a, part);
        EXPECT_EQ(graphics->draw.alphaByte, byte);
    }
}
