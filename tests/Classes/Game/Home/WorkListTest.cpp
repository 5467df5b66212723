/*
 * Steps a WorkList by hand to check its two ways of showing lines: one at a time with fades, or
 * all together after toggle().
 */
#include "Classes/Game/Home/WorkList.h"

#include "platform/services/Settings.h"
#include "tests/fixtures/GameTest.h"

using WorkLists = GameTest;

TEST_F(WorkLists, ShowOneLineForSixSeconds) {
    WorkList list("LIST");
    list.init();
    // The first line starts fully visible, so it gives way after 5 seconds instead of 6. The step
    // of 6 overshoots by 0.25, yet the next line starts at alpha 0.
    const struct {
        float seconds;
        int lines;
        int shown;
        float alpha;
    } steps[] = {
        {0, 3, 0, 1},  // at once on the way in
        {4.5f, 3, 0, 0.5f}, {0.5f, 3, 1, 0}, {0.25f, 3, 1, 0.25f},
        {6, 3, 2, 0},       {2, 2, 0, 1},  // the shown one has gone
    };
    for (const auto& step : steps) {
        list.advance(step.lines, step.seconds);
        for (int line = 0; line < step.lines; ++line)
            ASSERT_EQ(list.lookOf(line).has_value(), line == step.shown);
        EXPECT_FLOAT_EQ(list.lookOf(step.shown)->alpha, step.alpha);
    }
}

TEST_F(WorkLists, SlideAllLinesInAndKeepThatChoice) {
    WorkList list("LIST");
    list.init();
    list.toggle();
    list.advance(3, 0.125f);
    EXPECT_FLOAT_EQ(list.lookOf(0)->alpha, 1);
    EXPECT_NEAR(list.lookOf(1)->rise, 13.5f, 0.01f);
    EXPECT_FALSE(list.lookOf(2));
    EXPECT_EQ(platform::Settings::Instance().getString("LIST"), "ON");

    WorkList next("LIST");
    next.init();
    EXPECT_TRUE(next.lookOf(2));
}
