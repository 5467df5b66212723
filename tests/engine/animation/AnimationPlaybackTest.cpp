/*
 * Plays rows of frames through KSGraphics with a fixed step of time and checks which call changes
 * the frame or reports an end. The sets are put together in memory, and a KSTicker keeps the place
 * in the row from one call to the next. Plain rows, timelines, backward play and rows that cannot
 * play come first, then the values that a timeline works out for a parent and its child. Delay,
 * pause and frame time belong to the graphics instance and not to the ticker.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "engine/drawing/KSGraphics.h"

namespace {

// A set of one row without objects; the numbers are the frames' holds.
KSAnimationInfo aniOf(std::initializer_list<int> holds, bool timeline) {
    KSSubAnimation row;
    row.timeline = timeline;
    row.frameDelayMs = 100;
    for (int hold : holds) row.frames.emplace_back().props[FRAME_HOLD] = hold;

    KSAnimationInfo ani;
    ani.subs.push_back(std::move(row));
    // The times are worked out from the holds, so the frames have to be in the row and the row in
    // the set before this.
    if (timeline) KSGraphics::Instance()->calTimeLine(&ani, 0);
    return ani;
}

// The index is read before the object is added, so it is the place the object is about to get. The
// link is written on both sides, in the parent's children and in the object's parent, and the
// parent must already be in the same frame.
KSAniObjInfo& addObject(KSAnimationInfo& ani, int frame, AniObjectValues values, int parent = -1) {
    auto& objects = ani.subs[0].frames[frame].objects;
    const auto index = static_cast<uint8_t>(objects.size());
    if (parent >= 0) objects[parent].children.push_back(index);
    KSAniObjInfo& object = objects.emplace_back();
    object.kind = AniObjectKind{};
    object.base = values;
    object.parent = parent;
    return object;
}

class AnimationPlayback : public ::testing::Test {
protected:
    // The members below are initialised before this body runs, although they are declared after
    // it. The frame time is set anew for each test because one of them changes it.
    AnimationPlayback() {
        graphics->frameTime = 1.0f / 60;
        graphics->cullBound = 1920;
    }

    // Each call that changes the frame or ends a play, as "call:frame", with "!" for an end.
    std::string play(KSAnimationInfo& ani, int calls) {
        std::string log;
        for (int call = 1; call <= calls; ++call) {
            const int before = ticker->main.frame;
            const bool ended = graphics->drawAni(&ani, 0, 0, 0, ticker.get());
            if (!ended && ticker->main.frame == before) continue;
            log += std::to_string(call) + ":" + std::to_string(ticker->main.frame) + (ended ? "! " : " ");
        }
        return log;
    }

    KSGraphics* const graphics = KSGraphics::Instance();
    const std::unique_ptr<KSTicker> ticker = std::make_unique<KSTicker>();
};

}  // namespace

// A frame lasts 100 ms and a call a sixtieth of a second. Six calls make just 100 ms, the seventh
// brings the change, and further ones follow every six calls. A hold of 2 makes 300 ms or 18
// calls, so the change comes at call 19. At a speed of 0.7 a call counts 11.67 ms, and the ninth
// passes 100.
TEST_F(AnimationPlayback, FramesChangeAndPlaysEndInTime) {
    struct {
        const char* what;
        std::initializer_list<int> holds;
        bool timeline;
        int plays;
        int extraDelay;
        float speed;
        int calls;
        const char* expected;
    } cases[] = {
        {"a loop", {0, 0, 0, 0}, false, -1, 0, 1, 31, "7:1 13:2 19:3 25:0! 31:1 "},
        {"one play holds its last frame", {0, 0}, false, 1, 0, 1, 25, "7:1 13:1! 19:1! 25:1! "},
        {"three plays, then the count starts again",
         {0, 0},
         false,
         3,
         0,
         1,
         43,
         "7:1 13:0 19:1 25:0 31:1 37:1! 43:0 "},
        {"a hold of 2 stays for 3 delays", {2, 0}, false, -1, 0, 1, 25, "19:1 25:0! "},
        {"an extra delay counts one more on a frame without a hold",
         {0, 2},
         false,
         -1,
         1,
         1,
         43,
         "19:1 43:0! "},
        {"slowed down", {0, 0}, false, -1, 0, 0.7f, 18, "9:1 18:0! "},
        {"a timeline, whose holds are its lengths and whose time is in whole ms",
         {2, 3, 1},
         true,
         -1,
         0,
         1,
         51,
         "13:1 32:2 38:0! 50:1 "},
        {"a timeline that plays once", {2, 1}, true, 1, 0, 1, 21, "13:1 19:1! 20:1! 21:1! "},
    };
    // The timelines count 16 whole ms a call. In the first one, 13 calls make 208 and pass the 200
    // of the first frame, 32 make 512 and pass 500, and 38 make 608 and pass the loop's 600. The 8
    // ms left over are kept, so the next change comes at call 50.
    for (const auto& c : cases) {
        KSAnimationInfo ani = aniOf(c.holds, c.timeline);
        ticker->reset(c.plays);
        ticker->setSpeed(c.speed);
        graphics->setAniDelay(c.extraDelay);
        EXPECT_EQ(play(ani, c.calls), c.expected) << c.what;
    }
}

TEST_F(AnimationPlayback, RowsThatCannotPlay) {
    KSAnimationInfo ani = aniOf({0, 0, 0}, false);
    KSAnimationInfo shorter = aniOf({0, 0}, false);
    // A missing set or a row outside the set counts as ended at once.
    EXPECT_TRUE(graphics->drawAni(nullptr, 0, 0, 0, ticker.get()));
    EXPECT_TRUE(graphics->drawAni(&ani, 0, 0, 1, ticker.get()));
    EXPECT_TRUE(graphics->drawAni(&ani, 0, 0, -1, ticker.get()));

    graphics->setAniPause(true);
    EXPECT_EQ(play(ani, 100), "");
    graphics->setAniPause(false);

    // Going on with a shorter row: a loop starts over, a single play holds the end.
    ticker->main.frame = 2;
    play(shorter, 1);
    EXPECT_EQ(ticker->main.frame, 0);
    ticker->reset(1);
    ticker->main.frame = 2;
    play(shorter, 1);
    EXPECT_EQ(ticker->main.frame, 1);

    ani.skip = ani.subs[0].skip = true;
    EXPECT_TRUE(graphics->drawAni(&ani, 0, 0, 0, ticker.get()));
}

// In steps of a frame such a time would never run out.
TEST_F(AnimationPlayback, NoSpeedHoldsUpTheFrame) {
    KSAnimationInfo ani = aniOf({0, 0}, false);
    ticker->reset(0);
    ticker->setSpeed(1e12f);
    EXPECT_FALSE(graphics->drawAni(&ani, 0, 0, 0, ticker.get()));
}

// Goes by calls and not by time: the frame with a hold of 1 stays for two calls. The log starts
// over after four calls, and the last frame does not show up in it.
TEST_F(AnimationPlayback, BackwardsOneFrameACall) {
    KSAnimationInfo ani = aniOf({0, 1, 0}, false);
    std::string log;
    for (int call = 0; call < 6; ++call) {
        const bool ended = graphics->drawAniReverce(&ani, 0, 0, 0, ticker.get());
        log += std::to_string(ticker->main.frame) + (ended ? "! " : " ");
    }
    EXPECT_EQ(log, "1 1 0 0! 1 1 ");
}

TEST_F(AnimationPlayback, TimelineMovesAChildWithItsParent) {
    KSAnimationInfo ani = aniOf({10, 0}, true);
    addObject(ani, 0, {.x = 100, .scaleX = 2, .scaleY = 2});
    addObject(ani, 0, {.x = 10, .r = 0.5f, .alpha = 0.5f}, 0);
    addObject(ani, 1, {.x = 300, .y = 40, .rotation = 180, .scaleX = 2, .scaleY = 2, .alpha = 0});
    addObject(ani, 1, {.x = 10, .r = 0.5f, .alpha = 0.5f}, 0);
    // The call in aniOf came before there were any objects, so their way to the next frame has to
    // be worked out now.
    graphics->calTimeLine(&ani, 0);
    const KSAniObjInfo& parent = ani.subs[0].frames[0].objects[0];
    const KSAniObjInfo& child = ani.subs[0].frames[0].objects[1];

    graphics->frameTime = 0.5f;  // half way
    graphics->drawAni(&ani, 0, 0, 0, ticker.get());
    // The first frame lasts 10 times 100 ms, so after 500 ms the parent is midway between (100, 0)
    // and (300, 40).
    EXPECT_EQ(parent.livePosition, (Vec2{200, 20}));
    EXPECT_FLOAT_EQ(parent.live.rotation, 90);
    EXPECT_FLOAT_EQ(parent.live.alpha, 0.5f);

    // Turned with the parent to below it; the offset grows with the root of the parent's scale.
    EXPECT_NEAR(child.livePosition.x, 200, 0.01f);
    EXPECT_NEAR(child.livePosition.y, 20 + 10 * std::sqrt(2.0f), 0.01f);
    // The child takes on the parent's values by multiplying: scale 1 by 2, and alpha 0.5 by the
    // parent's current 0.5.
    EXPECT_FLOAT_EQ(child.live.scaleX, 2);
    EXPECT_FLOAT_EQ(child.live.alpha, 0.25f);
    EXPECT_FLOAT_EQ(child.live.r, 0.5f);

    // No time passes, so the difference comes from the settings alone: (200, 20) mirrored and
    // doubled is (-400, 40), and a turn of 90 becomes 270.
    graphics->frameTime = 0;
    graphics->setAniFlip(true);
    graphics->setAniSize(2);
    graphics->drawAni(&ani, 0, 0, 0, ticker.get());
    EXPECT_EQ(parent.livePosition, (Vec2{-400, 40}));
    EXPECT_FLOAT_EQ(parent.live.rotation, 270);

    // Out of sight the time goes on, but nothing is worked out.
    graphics->frameTime = 0.25f;
    graphics->drawAni(&ani, graphics->cullBound + 1, 0, 0, ticker.get());
    // The sum of 500, 0 and 250 ms from the three calls.
    EXPECT_EQ(ticker->main.loopMs, 750);
    EXPECT_EQ(parent.livePosition, (Vec2{-400, 40}));

    ani.subs[0].frames[0].objects[0].visible = false;
    graphics->drawAni(&ani, 0, 0, 0, ticker.get());
    // The child's own flag was not touched; it is hidden through its parent.
    EXPECT_FALSE(child.liveVisible);
}
