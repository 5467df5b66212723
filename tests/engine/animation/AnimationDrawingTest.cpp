/*
 * Draws the demo set and compares pixels, kept pictures, texts and the number of things drawn. The
 * tests change the loaded set directly, so they can try sizes, texts and links that the art itself
 * lacks. A ticker holds the state of a play from frame to frame, and drawOrder, which
 * removeUnusedSprite() sets back, counts what has been drawn since.
 */
#include <algorithm>

#include "platform/services/Log.h"
#include "tests/fixtures/DrawingTest.h"

class AnimationDrawing : public DrawingTest {
protected:
    AnimationDrawing() {
        graphics->loadStrData();
        demo = graphics->loadAniData("demo", graphics->aniScale, true, false, true);
    }

    // Plays a row for half a second and keeps its last frame as a picture.
    void show(int row, const std::string& name) {
        ticker->reset(-1);
        for (int frame = 0; frame < 30; ++frame) {
            graphics->frameTime = 1.0f / 60;
            graphics->drawAniCenter(demo, row, ticker.get());
            endFrame();
        }
        savePicture(name);
    }

    KSAnimationInfo* demo = nullptr;
    const std::unique_ptr<KSTicker> ticker = std::make_unique<KSTicker>();
};

TEST_F(AnimationDrawing, EveryKindOfObject) {
    show(0, "animation-objects");
    const Color3B cart = pixel(1080, 460);
    const KSEmitterId effect = ticker->main.emitters[0];
    EXPECT_TRUE(graphics->getParticleAlive(effect));

    graphics->setAniFlip(true);
    show(0, "animation-objects-mirrored");
    // Mirrored on a screen 1280 wide, 1080 becomes 200.
    EXPECT_EQ(pixel(200, 460), cart);
    EXPECT_FALSE(graphics->isParticleAlive(effect)) << "it ends with the ticker's play";
}

TEST_F(AnimationDrawing, TilesCoverTheScreenWhateverSizeTheSetClaims) {
    std::vector<KSAniObjInfo>& objects = demo->subs[0].frames[0].objects;
    // Puts a picture in the first place, so that object 0 is certain to be one that can be tiled.
    objects[0] = *std::ranges::find_if(objects, &KSAniObjInfo::isImage);
    const KSImage& image = *graphics->getImage(demo, 0, 0, 0);
    const float across = graphics->screenWidth / image.width;
    const float down = graphics->screenHeight / image.height;

    // Steps of zero would never cross the screen, and huge ones would leave it bare, so the number
    // of tiles has to follow from the picture's own size.
    for (const float extent : {0.0f, 2e9f, -2e9f}) {
        demo->extent = {extent, extent};
        graphics->removeUnusedSprite();
        graphics->drawAniOneTiledLayer(demo, graphics->screenCentre, 0, 0);
        EXPECT_GE(graphics->drawOrder, across * down) << extent;
        // Up to four more tiles each way are allowed for the edges.
        EXPECT_LE(graphics->drawOrder, (across + 4) * (down + 4)) << extent;
    }
}

TEST_F(AnimationDrawing, TextsOfObjects) {
    KSAniObjInfo& object = *demo->objectAt(0, 0, 17);
    graphics->setObjStr(demo, 0, 0, 17, "for one draw");
    graphics->drawAniOneFrameCenter(demo, 0, 0, nullptr);
    // The text set for one draw is gone after it.
    EXPECT_EQ(object.displayText, "");

    // A hidden object keeps the text that it was to show.
    object.visible = false;
    graphics->drawAniOneObjIntUseAniStrCenter(demo, 0, 0, 17, 3, nullptr);
    EXPECT_EQ(object.displayText, "3 of 10");
    graphics->setObjStrAllFrame(demo, 0, 17, "%s of frame %d");
    graphics->drawAniOneObjStrUseAniStrCenter(demo, 0, 0, 17, "Text", nullptr);
    EXPECT_EQ(object.displayText, "Text of frame 0");
}

TEST_F(AnimationDrawing, ATextThatTheArtLacksIsReportedOnce) {
    std::vector<std::string> lines;
    // The reader writes into a local variable, so it is taken away again before the test ends.
    platform::setLogReader([&](auto, auto, std::string_view text) { lines.emplace_back(text); });
    ASSERT_NE(demo->objectAt(0, 0, 0)->kind, AniObjectKind::Text);
    // Three rounds must still give four lines, one for each place that lacks a text.
    for (int frame = 0; frame < 3; ++frame) {
        for (const int object : {0, 99}) graphics->setObjStr(demo, 0, 0, object, "lost");
        graphics->drawAniOneObjIntCenter(demo, 0, 0, 99, 7, nullptr);
        graphics->drawAniOneObjIntUseAniStrCenter(demo, 99, 0, 0, 7, nullptr);
        graphics->setObjStrAllFrame(demo, 0, 98, "lost");
        // Object 17 is a text, so nothing is reported, and neither is an empty text for an object
        // that isn't there, as below.
        graphics->setObjStrAllFrame(demo, 0, 17, "shown");
        graphics->setObjStr(demo, 0, 0, 97, "");
    }
    platform::setLogReader({});
    EXPECT_EQ(lines, (std::vector<std::string>{
                         "demo has no text at row 0, frame 0, object 0",
                         "demo has no text at row 0, frame 0, object 99",
                         "demo has no text at row 99, frame 0, object 0",
                         "demo has no text at row 0, frame 0, object 98",
                     }));
}

// A set whose rows have one frame each: a box, and links to a row of the same set.
class LinkedFrames : public AnimationDrawing {
protected:
    // The reference is set after the base class has loaded its art and before this body runs.
    LinkedFrames() { set.subs.clear(); }

    void addRow(int linkedRow, int links, AniObjectKind kind = AniObjectKind::LinkedFrame) {
        KSAniObjInfo box, link;
        box.kind = AniObjectKind::FilledRect;
        link.kind = kind;
        // A linked frame is numbered row * 100 + frame, here always frame 0, while a linked
        // animation has the row alone.
        link.index = kind == AniObjectKind::LinkedFrame ? linkedRow * 100 : linkedRow;
        std::vector<KSAniObjInfo>& objects = set.subs.emplace_back().frames.emplace_back().objects;
        objects.assign(links, link);
        // The box comes first, so the links are objects 1 and up.
        objects.insert(objects.begin(), box);
    }

    int boxesOf(int row) {
        graphics->removeUnusedSprite();
        graphics->drawAniCenter(&set, row, ticker.get());
        // Links draw nothing themselves, so this is the number of boxes.
        return graphics->drawOrder;
    }

    KSAnimationInfo& set = *graphics->findAnimation("demo_part");  // its first link is "SELF"
};

TEST_F(LinkedFrames, AreNotDrawnInsideThemselves) {
    addRow(0, 1);
    addRow(2, 2);
    addRow(1, 1);
    EXPECT_EQ(boxesOf(0), 1);
    // Row 1 draws its box and row 2 twice; the link from there back to row 1 is left out: 1 + 2 =
    // 3.
    EXPECT_EQ(boxesOf(1), 3) << "side by side a frame may come twice";
}

TEST_F(LinkedFrames, EndAtADepth) {
    for (int row = 0; row < 10'000; ++row) addRow(row + 1, 1);
    // The box of the row itself and those of 16 links down the chain, out of 10,000.
    EXPECT_EQ(boxesOf(0), 1 + 16);
}

TEST_F(LinkedFrames, EndAtANumberForEachDraw) {
    addRow(1, 200, AniObjectKind::LinkedAnimation);
    // Ten links in each row multiply by ten at every level, so only a limit on the total can end
    // the draw.
    for (int row = 1; row < 40; ++row) addRow(row + 1, 10);
    EXPECT_EQ(boxesOf(1), 4500);
    // Few enough to be drawn in full: row 39 adds ten boxes, and its own links lead to row 40,
    // which doesn't exist.
    EXPECT_EQ(boxesOf(38), 1 + 10);

    // Linked animations draw on the same number: the first of them leaves none to the others.
    set.objectAt(0, 0, 2)->linkSlot = 1;
    // Time has to pass for a link that is played to leave a trace in its accumulator; the second
    // link has a slot of its own, so its zero shows that it wasn't reached.
    graphics->frameTime = 0.01f;
    boxesOf(0);
    EXPECT_GT(ticker->linked(0).accumulator, 0);
    EXPECT_EQ(ticker->linked(1).accumulator, 0);
}
