/*
 * Builds small image group files in memory, byte by byte, and checks how KSGid reads them and the
 * graphics draw them. picture() makes a bitmap, group() puts one or two of them into the layout
 * that the version and the atlas flag call for, and both tests work on its result. The first test
 * draws intact files, the second reads files with one byte changed or the end missing.
 */
#include "tests/fixtures/ContentBytes.h"
#include "tests/fixtures/DrawingTest.h"

namespace {

constexpr uint32_t red = 0xFF0000;
constexpr uint32_t blue = 0x0000FF;

// 2 x 2 pixels, one colour on the left and one on the right.
ByteBuffer picture(uint32_t left, uint32_t right) {
    ContentBytes file;
    file.u8({'B', 'M'}).s32({70, 0, 54, 40, 2, 2}).s16({1, 24}).s32({0, 16, 0, 0, 0, 0});
    for (int row = 0; row < 2; ++row) {
        // A BMP holds blue before green and red. Green is written as 0, so a colour with a green
        // part would lose it here.
        for (uint32_t color : {left, right})
            file.u8({static_cast<int>(color & 255), 0, static_cast<int>(color >> 16)});
        // Rows fill up to a multiple of 4 bytes: two pixels take 6, so 2 follow. Two rows of 8
        // behind 54 header bytes give the 70 written above.
        file.u8({0, 0});
    }
    return file.bytes;
}

// A red image and a blue one as each generation of the format wrote them. Where there
// are costumes, the first image shows the second for costume 3.
ByteBuffer group(char version, bool atlas) {
    ContentBytes file;
    const auto add = [&file](const ByteBuffer& part) {
        file.bytes.insert(file.bytes.end(), part.begin(), part.end());
    };
    const auto addHeader = [&](int number) {
        file.s16({2, 2, 0, 0, 0, 1, 2, 5, 0}).u8({0, number});
        if (version > 'A') file.u8({7});
        if (version > 'C') file.u8({7});
        if (version > '8') file.s32({-1, -1, -1, number == 0 ? 1 : -1, 99, -1, -1, -1, -1, -1});
    };

    file.u8({'G', 'B', version}).s16({2});
    if (version > '7') file.u8({atlas}).zeros(4);
    if (version > 'B') file.u8({7});
    if (atlas) {
        // Two halves of one 2 x 2 picture, each 1 wide and 2 high, the second starting at x 1.
        file.s16({0, 0, 1, 2, 1, 0, 1, 2});
        addHeader(0);
        addHeader(1);
        add(picture(red, blue));
        return file.bytes;
    }

    const size_t offsets = file.bytes.size();
    file.zeros(8);
    for (int i = 0; i < 2; ++i) {
        // Offsets count from the start of the file. Setting the low byte is enough while they stay
        // under 256: in version D the second one is 19 + 62 + 70 = 151.
        file.bytes[offsets + 4 * static_cast<size_t>(i)] = static_cast<uint8_t>(file.bytes.size());
        addHeader(i);
        add(i == 0 ? picture(red, red) : picture(blue, blue));
    }
    return file.bytes;
}

}  // namespace

TEST_F(DrawingTest, ImageGroupsOfEveryVersionShowTheirImages) {
    struct {
        char version;
        bool atlas;
        int costume;
    } cases[] = {{'7', false, -1}, {'8', true, -1}, {'9', false, 1}, {'9', true, 1},
                 {'B', false, 1},  {'B', true, 1},  {'D', false, 1}, {'D', true, 1}};
    for (const auto& each : cases) {
        SCOPED_TRACE(std::string(1, each.version) + (each.atlas ? " atlas" : " separate"));
        KSGid images;
        images.read({group(each.version, each.atlas)});
        ASSERT_EQ(images.images.size(), 2u);

        const KSImage& first = images.images[0];
        EXPECT_EQ(first.anchor, (Vec2{0.5f, 1}));
        EXPECT_EQ(first.costume[3], each.costume);
        EXPECT_EQ(first.costume[4], -1);  // there is no image 99
        EXPECT_TRUE(images.images[1].additive);

        graphics->setAniSize(20);
        graphics->drawGID(images, 0, 100, 100);
        graphics->drawGID(images, 1, 200, 100);
        endFrame();
        EXPECT_EQ(pixel(95, 110), (Color3B{255, 0, 0}));
        EXPECT_EQ(pixel(205, 110), (Color3B{0, 0, 255}));
    }
}

TEST_F(GameFolders, DamagedImageGroupsLoadWholeOrEmpty) {
    for (bool atlas : {false, true}) {
        ByteBuffer whole = group('D', atlas);
        std::replace(whole.begin(), whole.end(), 'M', 'm');  // no picture can be read, so none needs a window
        // One input has byte i overwritten, the other ends just before it, so the prefixes run
        // from empty to one byte short.
        for (size_t i = 0; i < whole.size(); ++i) {
            ByteBuffer wrong = whole;
            wrong[i] = 0xFF;
            for (const auto file : {std::span(wrong), std::span(whole).first(i)}) {
                KSGid images;
                images.read({file});
                EXPECT_TRUE(images.images.empty() || images.images.size() == 2) << i;
            }
        }
    }

    // One that is too old counts as loaded, a missing one doesn't.
    writePackage("res/Ani/old.gid", group('6', false));
    EXPECT_EQ(KSGraphics::Instance()->loadGID("old", 1, true), 0);
    EXPECT_EQ(KSGraphics::Instance()->loadGID("none", 1, true), -1);
}
