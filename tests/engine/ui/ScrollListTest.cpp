/*
 * Checks how lists follow a finger, run on after a fling, come back from beyond their ends and
 * settle, and how the helpers for swings and sliding popups count their steps. Two equal lists are
 * set up, one for each of two scroll rectangles. Lists take in a touch when getScrollPos is called
 * for them, so the tests alternate input with listFrames, which calls it for both and then lets a
 * frame pass.
 */
#include <algorithm>
#include <vector>

#include "tests/fixtures/GameTest.h"

class ScrollListTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        // The rectangles reach from 0 to 600 and from 700 to 1200, which leaves a gap between them
        // for touches that belong to neither list.
        graphics->setScrollRect(0, 0, 600, 720);
        graphics->setScrollRect2(700, 0, 500, 720);
        // Ten items of 100 in a window of 450 give a range of 10 * 100 - 450 = 550. The target
        // thus rests between 0 and -550, and a finger can pull it 100 further, to 100 or -650.
        graphics->setScroll(list, 10, 0, 100, 0, 100, 450, 70, false, 1);
        graphics->setScroll(other, 10, 0, 100, 0, 100, 450, 70, false, 1);
    }

    void listFrames(int count) {
        for (int i = 0; i < count; i++) {
            graphics->getScrollPos(list, true);
            // The third argument ties this list to the second rectangle.
            graphics->getScrollPos(other, true, true);
            frames(1);
        }
    }

    // In steps of 30 units a frame.
    void drag(Vec2 from, float dy) {
        // The finger stays down at the end, so the caller decides when it lifts. A way of less
        // than 30 gives no step and so no move; 100 would give three steps of 33.3.
        press(from.x, from.y);
        const int steps = static_cast<int>(std::abs(dy)) / 30;
        for (int i = 1; i <= steps; i++) {
            move(from.x, from.y + dy * i / steps);
            listFrames(1);
        }
    }

    SCROLL list;
    SCROLL other;
};

TEST_F(ScrollListTest, ADragPullsTheListBeyondItsEndsAndItReturns) {
    EXPECT_EQ(list.range, 550);
    struct {
        const char* what;
        float from;
        float dy;
        float pulled;
        float settled;
    } cases[] = {
        {"down from its start", 100, 300, 100, 0},
        {"up past its end", 700, -690, -650, -550},
    };
    // The second case relies on the first having settled at 0. Its 690 units are more than the 650
    // the list can go.
    for (const auto& c : cases) {
        drag({300, c.from}, c.dy);
        EXPECT_EQ(list.target, c.pulled) << c.what;
        EXPECT_EQ(other.target, 0) << "a list of the other rectangle stays still";
        release(300, c.from + c.dy);
        // Without the fling that a release can start, the way back alone moves the list from here
        // on.
        graphics->resetScrollVelocity();
        listFrames(120);
        EXPECT_EQ(list.target, c.settled) << c.what;
        EXPECT_NEAR(list.displayed, c.settled, 1) << c.what;
    }
}

TEST_F(ScrollListTest, DragsOutsideBothRectanglesMoveNothing) {
    drag({650, 600}, -300);
    EXPECT_EQ(list.target, 0);
    EXPECT_EQ(other.target, 0);
}

TEST_F(ScrollListTest, AListFollowsASlowFingerButNoTremblingOne) {
    press(300, 600);
    for (int i = 0; i < 60; i++) {
        // Alternates between 600 and 596, so the finger never gets more than 4 from its start.
        move(300, 600.0f - i % 2 * 4);
        listFrames(1);
    }
    EXPECT_EQ(list.target, 0);

    // One unit a frame is less than the tremble above, but it adds up in one direction. The
    // tolerance leaves room for what the list holds back at first.
    for (int i = 1; i <= 100; i++) {
        move(300, 600.0f - i);
        listFrames(1);
    }
    EXPECT_NEAR(list.target, -100, 5);
}

TEST_F(ScrollListTest, TwoThumbsScrollInTurn) {
    drag({300, 600}, -90);
    // The second finger's 140 - 200 = -60 is added to the -90 of the first.
    press(300, 200, 1);
    listFrames(1);
    move(300, 140, 1);
    listFrames(1);
    EXPECT_EQ(list.target, -150);

    // In one frame, one lifts and the other goes on.
    release(300, 140, 1);
    // Counted from this finger's own last place, 510, that is -60 more. Counted from the other's
    // 140, the list would jump down by 310.
    move(300, 450);
    listFrames(1);
    EXPECT_EQ(list.target, -210);

    press(900, 600, 1);
    move(900, 570, 1);
    listFrames(1);
    EXPECT_EQ(list.target, -210);
    EXPECT_EQ(other.target, -30);
}

TEST_F(ScrollListTest, AListStaysUnderItsFingerWhenAnotherTaps) {
    drag({300, 600}, -300);
    press(650, 100, 1);
    listFrames(1);
    // Adds 20 to the drag's 300. Lifting the other finger must neither end this hold nor start a
    // fling, so the target is compared exactly.
    move(300, 280);
    listFrames(1);
    release(650, 100, 1);
    listFrames(10);
    EXPECT_EQ(list.target, -320);
}

TEST_F(ScrollListTest, AFlungListRunsOnThoughAnotherFingerLifts) {
    press(650, 100, 1);
    drag({300, 600}, -90);
    release(300, 510);
    // Read before a frame passes, so it is the place at the release, from which the run is
    // measured.
    const float flung = list.target;
    release(650, 100, 1);
    listFrames(10);
    EXPECT_LT(list.target, flung - 20);
}

TEST_F(ScrollListTest, AFlungListRunsOnAndStopsWithinItsRange) {
    drag({300, 600}, -90);
    const float released = list.target;
    move(300, 503);  // the release cuts the last move short
    release(300, 503);
    listFrames(10);
    EXPECT_LT(list.target, released - 50);
    EXPECT_GE(list.target, -650);
    // On its run the list may enter the 100 beyond its end; by now it must be back inside.
    listFrames(600);
    EXPECT_GE(list.target, -550);
}

// A list on its way back isn't left beyond its end when a finger moves another one.
TEST_F(ScrollListTest, AnotherListsDragDoesNotStrandThisOne) {
    drag({300, 100}, 300);
    release(300, 400);
    graphics->resetScrollVelocity();
    // Two frames leave the list somewhere on its way back from 100 when the other drag begins.
    listFrames(2);
    drag({900, 600}, -90);
    release(900, 510);
    listFrames(60);
    EXPECT_EQ(list.target, 0);
    EXPECT_LT(other.target, -90);
}

TEST_F(ScrollListTest, ANewListEasesInFromZero) {
    // The target starts at 200, the displayed place at 0. With frames of 1/60 second a call covers
    // a quarter of what is left: 200 / 4 = 50, then 50 + 150 / 4 = 87.5.
    graphics->setScroll(list, 10, 200, 100, 0, 100, 450, 70, false, 1);
    graphics->frameTime = 1.0f / 60;
    EXPECT_FLOAT_EQ(graphics->getScrollPos(list, true), 50);
    EXPECT_FLOAT_EQ(graphics->getScrollPos(list, true), 87.5f);
    EXPECT_FALSE(list.movedFast);
}

TEST_F(ScrollListTest, ASnappingListSettlesOnAnItem) {
    const auto settle = [this](float offset, float fling) {
        // Five items of 200 in a window of 200, so one item fills it. Pulled by -70, the first
        // still shows 130 and wins unless a fling carries the list on.
        graphics->setScroll(list, 5, 0, 200, 0, 100, 200, 70, true, 1);
        press(10, 10);
        move(10 + offset, 10);
        graphics->onFling(fling);
        graphics->getScrollPosX(list, true);
        release(10 + offset, 10);
        for (int i = 0; i < 100; i++) {
            graphics->getScrollPosX(list, true);
            frames(1);
        }
        return list.target;
    };
    list.target = 0;
    EXPECT_EQ(settle(-70, 0), 0) << "released at rest on the most visible item";
    EXPECT_EQ(settle(-70, 100), -200) << "still running to the left: one item on";
}

TEST_F(ScrollListTest, TheWayBackStartsFastEnoughToArrive) {
    struct {
        int destination;
        float speed;
    } cases[] = {{10, 4}, {-10, -4}, {1, 1}, {-1, -1}};
    for (const auto& c : cases) {
        list.target = 0;
        // The speeds fit a way on which each step is one shorter than the last: 4 + 3 + 2 + 1 =
        // 10, while a start at 3 would end at 6.
        graphics->setBackMove(list, c.destination);
        EXPECT_EQ(list.backSpeed, c.speed) << c.destination;
    }
}

TEST_F(ScrollListTest, PlacesOfItems) {
    list.displayed = -30;
    // The middle of the third item: 2 * 100 + 50, moved by the displayed -30.
    EXPECT_EQ(graphics->getScrollMenuPos(list, 2), 220);
    graphics->setScrollMenuPos(list, 3);
    EXPECT_EQ(list.target, -300);
    EXPECT_EQ(graphics->getScrollMenuIdx(list), 3);
    EXPECT_FLOAT_EQ(graphics->getScrollBarPos(list), 300.0f / 550);
    // Item 9 would need -900, so the limit of -650 applies.
    graphics->setScrollMenuPos(list, 9);
    EXPECT_EQ(list.target, -650) << "no further than a drag reaches";

    const SCROLL empty;
    EXPECT_EQ(graphics->getScrollMenuIdx(empty), 0);
    EXPECT_EQ(graphics->getScrollBarPos(empty), 0);
}

TEST_F(ScrollListTest, ASwingDiesDown) {
    BOUNCE bounce;
    graphics->setBounce(bounce, 10, 4);
    std::vector<float> values;
    while (!graphics->bounceProc(bounce)) values.push_back(bounce.value);
    // From 10 it goes by 4 a call. The far points come nearer by 4 each time: -14, 10, -6. The
    // call that ends the swing returns true and sets 0, which is why 0 isn't among the values.
    EXPECT_EQ(values, (std::vector<float>{6, 2, -2, -6, -10, -14, -10, -6, -2, 2, 6, 10, 6, 2, -2, -6}));
    EXPECT_EQ(bounce.value, 0);
}

TEST_F(ScrollListTest, PopupsSlideIn) {
    MOVINGPOPUP popup;
    std::vector<float> positions;

    graphics->setMovingPopup(popup, 100, 0, 10, 0, 0, 0);
    while (!popup.arrived) positions.push_back(graphics->movingPopupProc(popup));
    // The first call gives the start itself; then the steps grow by 10: 10, 20, 30, 40.
    EXPECT_EQ(positions, (std::vector<float>{100, 90, 70, 40, 0}));

    positions.clear();
    // Setting the popup up again must clear arrived, or the loop wouldn't run and there would be
    // no last position to read.
    graphics->setMovingPopup(popup, 0, 100, 10, 2, 1, 1);
    while (!popup.arrived) positions.push_back(graphics->movingPopupProc(popup));
    EXPECT_EQ(*std::max_element(positions.begin(), positions.end()), 130) << "swings past its place";
    EXPECT_EQ(positions.back(), 100);

    positions.clear();
    // This kind of movement depends on the length of a frame, so the test fixes it. Its first call
    // already returns a moved position.
    graphics->frameTime = 0.1f;
    graphics->setMovingPopup2(popup, 0, 100, 6);
    while (!popup.arrived) positions.push_back(graphics->movingPopupProc2(popup));
    EXPECT_FLOAT_EQ(positions.front(), 36);
    EXPECT_EQ(positions.back(), 100);
}
