/*
 * Draws numbers with a font made of text frames and checks where each character lands. The fixture
 * builds the font, a case calls drawNumber, and drawn() ends the frame and turns its labels into
 * one line to compare. The first test covers alignment, cell width and size, the second
 * separators, a symbol and leading zeros.
 */
#include <cmath>
#include <map>

#include "tests/fixtures/DrawingTest.h"

namespace {

// Digits as texts: frame 10 is the separator, frame 11 the symbol. Each has an area
// of 20 x 30, the symbol's is 40 wide.
class NumberDrawing : public DrawingTest {
protected:
    NumberDrawing() {
        KSSubAnimation row;
        // A digit's frame index equals its value, so the order of this list must stay.
        for (const char* text : {"0", "1", "2", "3", "4", "5", "6", "7", "8", "9", ",", "%"}) {
            KSAniObjInfo object;
            object.kind = AniObjectKind::Text;
            object.formatText = text;
            AREAINFO area;
            area.rect.width = *text == '%' ? 40 : 20;
            area.rect.height = 30;
            FRAMEINFO frame;
            frame.objects = {object};
            frame.areas = {area};
            row.frames.push_back(frame);
        }
        font.loaded = true;
        font.subs = {row};
        font.elements = {{.first = 50}};
    }

    // The texts from left to right, each behind its centre.
    std::string drawn() {
        endFrame();
        // The map sorts by x, so the order of drawing doesn't matter. Two labels at the same x
        // would leave just one entry.
        std::map<float, std::string> digits;
        for (const platform::Node* node : director.runningLayer()->drawnNodes()) {
            digits[node->position.x] = dynamic_cast<const platform::Label&>(*node).text();
        }
        std::string line;
        for (const auto& [x, text] : digits) line += std::to_string(std::lround(x)) + ":" + text + " ";
        return line;
    }

    KSAnimationInfo font;
};

}  // namespace

TEST_F(NumberDrawing, DrawsDigitsFromTheFirstOn) {
    // The sign isn't drawn, and first is the centre of the leftmost digit: three centred cells of
    // 10 start at 485, which gives 490. A cell of -1 takes the area's width times the size, so at
    // size 2 two digits start at 500 - 2 * 40 = 420.
    struct {
        int value;
        int align;
        int cell;
        float size;
        int first;
        std::string_view drawn;
    } cases[] = {
        {-123, ALIGN_LEFT, 10, 1, 505, "505:1 515:2 525:3 "},
        {123, ALIGN_HCENTER, 10, 1, 490, "490:1 500:2 510:3 "},
        {0, ALIGN_RIGHT, 10, 1, 495, "495:0 "},
        {12, ALIGN_RIGHT, -1, 1, 460, "460:1 480:2 "},
        {12, ALIGN_RIGHT, -1, 2, 420, "420:1 460:2 "},  // digits twice as large are twice as far apart
    };
    for (const auto& c : cases) {
        graphics->setAniSize(c.size);
        EXPECT_EQ(graphics->drawNumber(500, 300, c.value, c.align, &font, 0, c.cell, c.cell), c.first);
        EXPECT_EQ(drawn(), c.drawn);
    }
}

TEST_F(NumberDrawing, DrawsSeparatorsSymbolAndZerosFromTheRightEnd) {
    // Here the result is the right edge of the last digit. A symbol takes the right end for
    // itself: its 40 pixels fill 460 to 500, so the digits end at 460 and the 2 stands at 450.
    struct {
        int value;
        int cell;
        int separator;
        int symbol;
        int digits;
        int end;
        std::string_view drawn;
    } cases[] = {
        {1234, -1, -1, -1, -1, 500, "430:1 450:2 470:3 490:4 "},
        {1234, -1, 10, -1, -1, 500, "410:1 430:, 450:2 470:3 490:4 "},
        {42, -1, -1, 11, -1, 460, "430:4 450:2 480:% "},
        {42, -1, -1, -1, 5, 500, "410:0 430:0 450:0 470:4 490:2 "},
        {123456, -1, 10, -1, -1, 500, "370:1 390:2 410:3 430:, 450:4 470:5 490:6 "},
        {12, 10, -1, -1, -1, 505, "475:1 495:2 "},  // cells are half a step
    };
    for (const auto& c : cases) {
        EXPECT_EQ(graphics->drawNumber(500, 300, c.value, ALIGN_RIGHT, &font, 0, c.cell, c.cell, c.separator,
                                       c.symbol, c.digits),
                  c.end);
        EXPECT_EQ(drawn(), c.drawn);
    }
}
