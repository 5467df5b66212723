/*
 * Draws texts and looks at the labels left at the end of the frame: their words, colours, edges
 * and clips. The fixture's helpers end the frame themselves, so a test draws first and then
 * collects the labels once. Font size, line width and shader stay in force until they are set
 * again, so the order of steps within a test matters.
 */
#include <vector>

#include "platform/services/Log.h"
#include "tests/fixtures/DrawingTest.h"

namespace {

constexpr Color3B white{255, 255, 255};
constexpr Color3B red{255, 0, 0};
constexpr Color3B gold{0xFF, 0xCC, 0};

struct Piece {
    std::string text;
    Color3B color;

    friend bool operator==(const Piece&, const Piece&) = default;
    friend void PrintTo(const Piece& piece, std::ostream* out) {
        *out << '"' << piece.text << "\" ";
        PrintTo(piece.color, out);
    }
};

class TextDrawing : public DrawingTest {
protected:
    // Ends the frame and gives its labels from the lowest to the topmost.
    std::vector<const platform::Label*> drawnLabels() {
        // The pointers refer to nodes of the frame just ended, so read them before the next one is
        // drawn.
        endFrame();
        std::vector<const platform::Label*> labels;
        for (const platform::Node* node : director.runningLayer()->drawnNodes()) {
            if (const auto* label = dynamic_cast<const platform::Label*>(node)) labels.push_back(label);
        }
        return labels;
    }

    std::vector<Piece> drawnPieces(std::string_view text) {
        graphics->drawString(100, 100, text, ALIGN_LEFT);
        std::vector<Piece> pieces;
        for (const auto* label : drawnLabels()) pieces.push_back({label->text(), label->color});
        return pieces;
    }

    // The left and the upper edge, y downward.
    static Vec2 cornerOf(const platform::Label& label) {
        const Size size = label.boundsSize();
        // A label's position is its centre, with y upward on a screen 720 high: a centre at 420
        // and a height of 40 put the upper edge at 720 - 420 - 20 = 280.
        return {label.position.x - size.width / 2, 720 - label.position.y - size.height / 2};
    }
};

}  // namespace

TEST_F(TextDrawing, FollowsTagsAndDropsThem) {
    // Closing a tag returns to the colour around it, so nested ones work like a stack. A pair of
    // brackets with something else inside is dropped and splits the text, while a bracket without
    // its partner is kept.
    struct {
        std::string_view text;
        std::vector<Piece> pieces;
    } cases[] = {
        {"Gold <cFFCC00>999</c> left", {{"Gold ", white}, {"999", gold}, {" left", white}}},
        {"<cFF0000>a</>b", {{"a", red}, {"b", white}}},
        {"<cFF0000>a<cFFCC00>b</c>c", {{"a", red}, {"b", gold}, {"c", red}}},
        {"a<x>b", {{"a", white}, {"b", white}}},
        {"2 < 3 > 1", {{"2 ", white}, {" 1", white}}},
        // What other players write is not always a tag.
        {"<c12>a<cGG0000>b<c>c<", {{"a", white}, {"b", white}, {"c", white}, {"<", white}}},
        {"a < b", {{"a < b", white}}},
        {"a > b", {{"a > b", white}}},
    };
    for (const auto& c : cases) EXPECT_EQ(drawnPieces(c.text), c.pieces) << c.text;

    EXPECT_EQ(drawnPieces("<cFF0000>never closed"), (std::vector<Piece>{{"never closed", red}}));
    // A colour left open must not reach the next text.
    EXPECT_EQ(drawnPieces("next"), (std::vector<Piece>{{"next", white}}));

    graphics->setAniShader(AniShader::Gray);
    // Gray averages the three parts: 255 / 3 = 85.
    EXPECT_EQ(drawnPieces("<cFF0000>grey"), (std::vector<Piece>{{"grey", {85, 85, 85}}}));
}

TEST_F(TextDrawing, AlignsTheWholeText) {
    const Size size = graphics->getStringLen("text");
    for (const std::string text : {"text", "<cFF0000>te</c>xt"}) {
        // The remainder by 16 counts half widths, the quotient half heights: 33 starts the text
        // half its width to the left and its whole height above the point.
        for (const int align : {0, 1, 2, 16, 17, 18, 32, 33, 34}) {
            graphics->drawString(500, 300, text, align);
            const Vec2 corner = cornerOf(*drawnLabels().front());
            EXPECT_NEAR(corner.x, 500 - size.width * static_cast<float>(align % 16) / 2, 0.01f) << align;
            EXPECT_NEAR(corner.y, 300 - size.height * static_cast<float>(align / 16) / 2, 0.01f) << align;
        }
    }
}

TEST_F(TextDrawing, StartsTaggedLinesAtTheSameEdge) {
    // The second line is the wider one and sets the width of the block. Both lines start at its
    // left edge instead of being centred one by one.
    graphics->drawString(500, 300, "<cFF0000>a</c>b\nlonger", ALIGN_CENTER);
    const auto labels = drawnLabels();
    ASSERT_EQ(labels.size(), 3u);
    const Size line = labels[2]->boundsSize();
    EXPECT_NEAR(cornerOf(*labels[0]).x, 500 - line.width / 2, 0.01f);
    EXPECT_NEAR(cornerOf(*labels[1]).x, cornerOf(*labels[0]).x + labels[0]->boundsSize().width, 0.01f);
    EXPECT_NEAR(cornerOf(*labels[2]).x, cornerOf(*labels[0]).x, 0.01f);
    EXPECT_NEAR(cornerOf(*labels[0]).y, 300 - line.height, 0.01f);
    EXPECT_NEAR(cornerOf(*labels[2]).y, 300, 0.01f);
}

TEST_F(TextDrawing, MeasuresWhatItWouldDraw) {
    const Size plain = graphics->getStringLen("OK OK");
    EXPECT_GT(plain.width, 0);
    EXPECT_EQ(graphics->getStringLen("<cFF0000>OK</c> OK"), plain);
    EXPECT_NEAR(graphics->getStringLen("OK OK", true).width, plain.width * 3.5f, 0.01f);

    // The next text is measured on the same label, without the wrap of this one.
    graphics->fntSetLineWidth(plain.width * 0.7f);
    EXPECT_GT(graphics->getStringLen("OK OK").height, plain.height);
    graphics->fntSetLineWidth(1280);
    EXPECT_EQ(graphics->getStringLen("OK OK"), plain);

    graphics->fntSetSize(0);
    EXPECT_EQ(graphics->getStringLen("OK OK"), Size{});
    graphics->drawString(0, 0, "OK OK", ALIGN_LEFT);
    EXPECT_TRUE(drawnLabels().empty());
}

TEST_F(TextDrawing, ScrollsATextThatIsWiderThanItsBox) {
    const std::string text = "A text that is wider than its box";
    const float width = graphics->getStringLen(text).width;
    const float box = width / 2;
    graphics->rawFrameTime = 0.1f;

    float offset = 0;
    EXPECT_FALSE(graphics->drawMovingString(500, 300, box, text, offset, ALIGN_CENTER));
    // 0.1 seconds at 40 pixels a second. The labels still stand at the old offset, 0, and the new
    // one counts from the next frame.
    EXPECT_FLOAT_EQ(offset, -4);
    const auto labels = drawnLabels();
    ASSERT_EQ(labels.size(), 2u);  // the text and its return
    EXPECT_NEAR(cornerOf(*labels[0]).x, 500, 0.01f);
    EXPECT_NEAR(cornerOf(*labels[1]).x, 500 + width + 50, 0.01f);
    EXPECT_TRUE(labels[0]->clip.changed);
    EXPECT_FLOAT_EQ(labels[0]->clip.rect.x, 500 - box / 2);
    EXPECT_FLOAT_EQ(labels[0]->clip.rect.width, box);

    // Once a lap, on which it goes on where its return was.
    const auto framesUntilTrue = [&](float boxWidth) {
        int frames = 1;
        while (!graphics->drawMovingString(500, 300, boxWidth, text, offset, ALIGN_CENTER) && frames < 1000) {
            // No frame ends in this loop, so what the call drew is cleared by hand before the next
            // one.
            graphics->removeUnusedSprite();
            ++frames;
        }
        return frames;
    };
    EXPECT_LT(framesUntilTrue(box), 1000);
    // The new offset doesn't depend on how many frames the lap took: a text 400 wide in a box of
    // 200 goes on at 100 - 400 + 50 = -250, less the 4 of that frame.
    EXPECT_NEAR(offset, box / 2 - width + 50 - 4, 0.01f);

    // One that fits stands still for five seconds.
    offset = 0;
    // 50 steps of 0.1 seconds, where one more or less allows for rounding.
    EXPECT_NEAR(framesUntilTrue(width * 2), 50, 1);
}

TEST_F(TextDrawing, AMovingTextStaysInOneLine) {
    graphics->fntSetSize(0.4f);
    const Size line = graphics->getStringLen("A text that would wrap");
    graphics->fntSetLineWidth(line.width);
    // The line break has to count as a space, or the bounds would differ from those of the single
    // line.
    for (const char* text : {"A text that would wrap", "<cFF0000>A text that\nwould wrap</c>"}) {
        float offset = 0;
        graphics->drawMovingString(500, 300, line.width * 0.9f, text, offset, ALIGN_CENTER);
        const auto labels = drawnLabels();
        ASSERT_EQ(labels.size(), 2u) << text;  // with its return, since it scrolls
        for (const auto* label : labels) EXPECT_EQ(label->boundsSize(), line) << text;
    }
    // The wrap is set aside for the call and must be back after it.
    EXPECT_EQ(graphics->draw.lineWidth, line.width);
}

TEST_F(TextDrawing, StopsAtTheEndOfItsTables) {
    std::string tags;
    for (int i = 0; i < 200; ++i) tags += "<x>a";
    int reports = 0;
    platform::setLogReader([&](auto, auto, auto) { ++reports; });
    graphics->drawString(0, 0, tags, ALIGN_LEFT);
    // The reader holds a reference to reports, so it is taken out before that goes.
    platform::setLogReader({});
    // One text has room for 50 pieces and one frame for 200 labels. What goes beyond is left out,
    // and the overlong text is reported once, not per piece.
    EXPECT_EQ(drawnLabels().size(), 50u);
    EXPECT_EQ(reports, 1);

    for (int i = 0; i < 200; ++i) graphics->drawString(0, 0, "a", ALIGN_LEFT);
    EXPECT_EQ(graphics->drawTFTString(0, 0, "b"), Size{});
    EXPECT_EQ(graphics->getStringLen("b"), Size{});
    EXPECT_EQ(drawnLabels().size(), 200u);
}

TEST_F(TextDrawing, TakesTextsFromTheStringTable) {
    EXPECT_EQ(graphics->getStrData(1), "");
    graphics->loadStrData();
    EXPECT_NE(graphics->getStrData(1), "");
    EXPECT_EQ(graphics->getStrData(-1), "");
    EXPECT_EQ(graphics->getStrData(100000), "");
}
