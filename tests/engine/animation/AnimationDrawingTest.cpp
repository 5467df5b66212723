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
    EXPECT_EQ(pixel(200, 460), cart);
    EXPECT_FALSE(graphics->isParticleAlive(effect)) << "it ends with the ticker's play";
}

TEST_F(AnimationDrawing, TextsOfObjects) {
    KSAniObjInfo& object = *demo->objectAt(0, 0, 17);
    graphics->setObjStr(demo, 0, 0, 17, "for one draw");
    graphics->drawAniOneFrameCenter(demo, 0, 0, nullptr);
    EXPECT_EQ(object.displayText, "");

    // A hidden object keeps the text that it was to show.
    object.visible = false;
    graphics->drawAniOneObjIntUseAniStrCenter(demo, 0, 0, 17, 3, nullptr);
    EXPECT_EQ(object.displayText, "3 of 10");
    graphics->setObjStrAllFrame(demo, 0, 17, "%s of frame %d");
    graphics->drawAniOneObjStrUseAniStrCenter(demo, 0, 0, 17, "Text", nullptr);
    EXPECT_EQ(object.displayText, "Text of frame 0");
}

TEST_F(AnimationDrawing, FrameIsNotDrawnInsideItself) {
    KSAnimationInfo* const part = graphics->findAnimation("demo_part");
    ASSERT_TRUE(part->linkNames.at(0).starts_with("SELF"));
    KSAniObjInfo& object = *part->objectAt(2, 1, 1);
    object.kind = AniObjectKind::LinkedFrame;
    object.group = 0;
    object.index = 201;
    graphics->drawAniOneFrameCenter(part, 2, 1, nullptr);
    graphics->drawAniOneObjCenter(part, 2, 1, 1, nullptr);
}
