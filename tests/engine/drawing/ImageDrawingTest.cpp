/*
 * Draws small images of plain colours and reads single pixels back after endFrame, so a wrong
 * place, turn or order shows up as a wrong colour. Drawing calls are collected over a frame: there
 * is a limit to how many it takes, and the next frame starts empty. The images are made in memory,
 * and the draw settings are set on the graphics object before the call they are meant for.
 */
#include <array>

#include "tests/fixtures/DrawingTest.h"

namespace {

constexpr Color3B black{0, 0, 0};
constexpr Color3B red{255, 0, 0};
constexpr Color3B blue{0, 0, 255};
constexpr Color3B green{0, 255, 0};

// Image 0 is 40 x 20, red on its left half and blue on its right one, its anchor a
// quarter from the left and half way up. Image 1 is a green square of 10.
class ImageDrawing : public DrawingTest {
protected:
    ImageDrawing() {
        group.images.resize(2);
        setImage(group.images[0], 40, 20, {0.25f, 0.5f}, [](int x) { return x < 20 ? red : blue; });
        setImage(group.images[1], 10, 10, {0.5f, 0.5f}, [](int) { return green; });
    }

    // The colour depends on the column alone, so all rows look the same. Pixels go row by row,
    // four bytes each, with full alpha.
    template <class ColorOfColumn>
    static void setImage(KSImage& image, int width, int height, Vec2 anchor, ColorOfColumn colorOf) {
        std::vector<uint8_t> pixels;
        for (int i = 0; i < width * height; ++i) {
            const Color3B color = colorOf(i % width);
            pixels.insert(pixels.end(), {color.r, color.g, color.b, 255});
        }
        image.width = static_cast<float>(width);
        image.height = static_cast<float>(height);
        image.anchor = anchor;
        image.texture = std::make_unique<platform::Texture>(width, height, pixels.data());
    }

    KSGid group;
};

}  // namespace

// The anchor is 10 from the left and 10 from the top. Placed at (100, 100), the plain image covers
// x 90 to 130 and y 90 to 110, with blue from 110 on. Mirrored it covers x 70 to 110, and at
// double size 80 to 160. The spots lie 2 pixels to either side of these edges.
TEST_F(ImageDrawing, MirrorsScalesAndTurnsAboutTheAnchor) {
    struct Spot {
        int x;
        int y;
        Color3B color;
    };
    struct {
        const char* what;
        KSDrawSettings settings;
        std::array<Spot, 4> spots;
    } cases[] = {
        {"plain", {}, {{{88, 100, black}, {92, 100, red}, {112, 100, blue}, {112, 88, black}}}},
        {"mirrored",
         {.flip = true},
         {{{68, 100, black}, {72, 100, blue}, {108, 100, red}, {112, 100, black}}}},
        {"larger", {.size = 2}, {{{82, 118, red}, {118, 82, red}, {158, 82, blue}, {162, 100, black}}}},
    };
    for (const auto& c : cases) {
        graphics->draw = c.settings;
        graphics->drawGID(group, 0, 100, 100);
        endFrame();
        for (const Spot& spot : c.spots) {
            EXPECT_EQ(pixel(spot.x, spot.y), spot.color) << c.what << " at " << spot.x << ", " << spot.y;
        }
    }
}

// The anchor is also the middle of the red half, so red shows where the object is and blue, 20
// further on, which way it faces. The object's own values turn the image in place, while the
// settings move the place as well: mirrored, 300 + 100 becomes 300 - 100. When both mirror, the
// image faces forward again but stays at 200.
TEST_F(ImageDrawing, PlacesObjectsByTheirOwnValuesAndTheDrawSettings) {
    KSAniObjInfo object;
    object.base.x = 100;
    struct {
        const char* what;
        KSDrawSettings settings;
        bool flipX;
        float rotation;
        Vec2 red;   // in the middle of the red half
        Vec2 blue;  // and of the blue one
    } cases[] = {
        {"plain", {}, false, 0, {400, 300}, {420, 300}},
        {"mirrored by itself", {}, true, 0, {400, 300}, {380, 300}},
        {"mirrored by the setting", {.flip = true}, false, 0, {200, 300}, {180, 300}},
        {"mirrored by both", {.flip = true}, true, 0, {200, 300}, {220, 300}},
        {"turned clockwise by itself", {}, false, 90, {400, 300}, {400, 320}},
        {"turned by the setting, its place too", {.rotation = 90}, false, 0, {300, 400}, {300, 420}},
        {"turned at half the size", {.size = 0.5f, .rotation = 90}, false, 0, {300, 350}, {300, 360}},
    };
    for (const auto& c : cases) {
        graphics->draw = c.settings;
        object.flipX = c.flipX;
        object.base.rotation = c.rotation;
        graphics->drawGID(group, object, 300, 300);
        endFrame();
        EXPECT_EQ(pixel(static_cast<int>(c.red.x), static_cast<int>(c.red.y)), red) << c.what;
        EXPECT_EQ(pixel(static_cast<int>(c.blue.x), static_cast<int>(c.blue.y)), blue) << c.what;
    }
}

TEST_F(ImageDrawing, DrawsTheImageOfTheCostume) {
    // Costume 3 leads to the green image. Costume 2 has no entry set and 12 has none to offer
    // either, so both fall back to the object's own image.
    group.images[0].costume[3] = 1;
    const KSAniObjInfo object;
    for (const auto& [costume, expected] : {std::pair{3, green}, {2, red}, {12, red}}) {
        graphics->setAniCostume(costume);
        graphics->drawGID(group, object, 100, 100);
        endFrame();
        EXPECT_EQ(pixel(100, 100), expected) << costume;
    }
}

TEST_F(ImageDrawing, LeavesOutWhatIsNotThereOrTooMuch) {
    graphics->drawGID(group, 2, 100, 100);
    graphics->drawGID(group, -1, 100, 100);
    graphics->drawGID(KSGid{}, 0, 100, 100);
    // This fills the frame, so the red image after it finds no room. The test depends on the limit
    // being no higher than 4500.
    for (int i = 0; i < 4500; ++i) graphics->drawGID(group, 1, 600, 600);
    graphics->drawGID(group, 0, 100, 100);
    endFrame();
    EXPECT_EQ(pixel(100, 100), black);
    EXPECT_EQ(pixel(600, 600), green);

    graphics->drawGID(group, 0, 100, 100);
    endFrame();
    EXPECT_EQ(pixel(100, 100), red);
    EXPECT_EQ(pixel(600, 600), black);  // the sprites of the frame before are gone
}

// The point lies inside both the square and the arc, so its colour tells which of them is on top.
// The second half turns the order round.
TEST_F(ImageDrawing, LiesInTheOrderOfTheDrawCallsWhateverTheKind) {
    graphics->setColor(0x0000FF);
    graphics->drawGID(group, 1, 100, 100);
    graphics->fillArc(100, 100, 0, 360, 20, 20);
    endFrame();
    EXPECT_EQ(pixel(98, 102).b, 254);

    graphics->fillArc(100, 100, 0, 360, 20, 20);
    graphics->drawGID(group, 1, 100, 100);
    endFrame();
    EXPECT_EQ(pixel(98, 102), green);
}

// Without the fixture there is nothing to draw on, and the calls must simply return. A text then
// measures as an empty size.
TEST(KSGraphics, DrawsNothingBeforeItIsSetUp) {
    KSGraphics& graphics = *KSGraphics::Instance();
    KSGid group;
    graphics.drawGID(group, 0, 0, 0);
    graphics.fillRect(0, 0, 10, 10);
    graphics.drawLine(0, 0, 10, 10, 1);
    graphics.drawString(0, 0, "a <cFF0000>text</c>", ALIGN_LEFT);
    graphics.removeUnusedSprite();
    EXPECT_EQ(graphics.getStringLen("text"), Size{});
}
