/*
 * Checks which button a touch reaches, when its action runs and how long it looks pressed. Buttons
 * live in a table that is emptied and filled again for each frame: screenFrames resets it, calls
 * the test's paint function and lets the frame handle the input. Actions made by note append to
 * fired, so that one string shows which buttons fired and in what order. The last test covers the
 * fixed rectangles, which are kept apart from that table and looked up by an id.
 */
#include <string>
#include <vector>

#include "net/NetworkManager.h"
#include "platform/services/Log.h"
#include "tests/fixtures/GameTest.h"

class TouchButtonTest : public GameTest {
protected:
    // The test takes the place of a screen: it registers the buttons before each frame.
    void screenFrames(int count) {
        // The order matters: the frame works on the buttons registered just before it, and paint
        // must be set by then, since calling an empty std::function throws.
        for (int i = 0; i < count; i++) {
            graphics->resetButton();
            paint();
            frames(1);
        }
    }

    // Presses, holds for two frames, moves and lifts, with frames in between so that each change
    // is seen by itself. The two frames at the end give the action time to run.
    void tap(Vec2 from, Vec2 to) {
        screenFrames(1);
        press(from.x, from.y);
        screenFrames(2);
        move(to.x, to.y);
        screenFrames(1);
        release(to.x, to.y);
        screenFrames(2);
    }

    ButtonAction note(const std::string& name) {
        // The name is copied, as the action outlives the call. The buttons in these tests pass -1,
        // so "low" leaves "low-1 " behind.
        return [this, name](int argument) { fired += name + std::to_string(argument) + " "; };
    }

    std::function<void()> paint;
    std::string fired;
};

TEST_F(TouchButtonTest, TheTopmostButtonUnderTheFingerFires) {
    SCROLL list;
    list.clip = {500, 0, 200, 200};
    // The order of registration is the order of the layers: "high" covers "low" between 150 and
    // 200. "leaving" reaches from 150 to 270, so its middle, 210, lies below the list's window,
    // which ends at 200, though the tap at 180 is inside both.
    paint = [&] {
        graphics->drawEmptyButton(100, 100, 100, 100, note("low"));
        graphics->drawEmptyButton(150, 100, 100, 100, note("high"));
        graphics->drawEmptyButton(500, 50, 200, 100, note("listed"), true, &list);
        graphics->drawEmptyButton(500, 150, 200, 120, note("leaving"), true, &list);
        graphics->drawEmptyButton(800, 100, 100, 100, note("disabled"), false);
    };
    struct {
        const char* what;
        Vec2 from;
        Vec2 to;
        const char* expected;
    } cases[] = {
        {"alone", {120, 150}, {120, 150}, "low-1 "},
        {"overlapping", {170, 150}, {170, 150}, "high-1 "},
        {"on the edge", {100, 150}, {100, 150}, ""},
        {"ends within 20 of its start", {240, 150}, {230, 170}, "high-1 "},
        {"ends further away", {240, 150}, {219, 150}, ""},
        {"began beside the button", {260, 150}, {245, 150}, "high-1 "},
        {"in its list's window", {600, 100}, {600, 100}, "listed-1 "},
        {"with its middle outside the window", {600, 180}, {600, 180}, ""},
        {"disabled", {850, 150}, {850, 150}, ""},
    };
    // The limit of 20 holds for each axis and includes 20: from (240, 150) to (230, 170) fires,
    // though it is 22 in a straight line, and 21 sideways doesn't. The place of the lift picks the
    // button, as the case that begins at 260, beside "high", shows.
    for (const auto& c : cases) {
        fired.clear();
        tap(c.from, c.to);
        EXPECT_EQ(fired, c.expected) << c.what;
    }
}

TEST_F(TouchButtonTest, EachOfTwoFingersPressesWhatLiesUnderItself) {
    paint = [&] {
        graphics->drawEmptyButton(100, 100, 100, 100, note("left"));
        graphics->drawEmptyButton(800, 100, 100, 100, note("right"));
    };
    // Both fingers are down before the first frame, and the second is lifted first. Its release
    // must fire its own button and leave the other finger's press alone.
    press(150, 150, 0);
    press(850, 150, 1);
    screenFrames(1);
    move(152, 150, 0);  // trembles
    screenFrames(1);
    release(850, 150, 1);
    screenFrames(1);
    EXPECT_EQ(fired, "right-1 ");
    release(152, 150, 0);
    screenFrames(1);
    EXPECT_EQ(fired, "right-1 left-1 ");
}

TEST_F(TouchButtonTest, AFlungListSwallowsTheTap) {
    SCROLL list;
    list.clip = {0, 0, 1280, 720};
    paint = [&] { graphics->drawEmptyButton(100, 100, 100, 100, note("item"), true, &list); };
    // Stands for a list that is still running. The tap that meets it is used up in stopping it and
    // clears the flag, so the next one works again.
    list.movedFast = true;
    tap({150, 150}, {150, 150});
    EXPECT_EQ(fired, "");
    EXPECT_FALSE(list.movedFast);

    tap({150, 150}, {150, 150});
    EXPECT_EQ(fired, "item-1 ");
}

TEST_F(TouchButtonTest, ATutorialLeavesOneButtonAndThoseMarkedForIt) {
    paint = [&] {
        graphics->drawEmptyButton(0, 0, 100, 100, note("first"));
        graphics->drawEmptyButton(100, 0, 100, 100, note("wanted"));
        graphics->drawEmptyButton(200, 0, 100, 100, note("marked"), true, nullptr, 1);
    };
    graphics->tutorialMode = true;
    // An index in the order of registration, here "wanted". "marked" gets through by its last
    // argument but doesn't count as the tutorial's button.
    graphics->tutorialButton = 1;
    tap({50, 50}, {50, 50});
    tap({250, 50}, {250, 50});
    EXPECT_EQ(fired, "marked-1 ");
    EXPECT_FALSE(graphics->tutorialButtonFired);

    tap({150, 50}, {150, 50});
    EXPECT_EQ(fired, "marked-1 wanted-1 ");
    EXPECT_TRUE(graphics->tutorialButtonFired);
}

TEST_F(TouchButtonTest, ATapMadeWhileTheClientWaitsIsForgotten) {
    paint = [&] { graphics->drawEmptyButton(100, 100, 100, 100, note("buy")); };
    NetworkManager::Instance()->busy = true;
    // Press and release both happen while the client is busy. The three frames after that would
    // show a tap that was merely put off.
    tap({150, 150}, {150, 150});
    NetworkManager::Instance()->busy = false;
    screenFrames(3);
    EXPECT_EQ(fired, "");
}

TEST_F(TouchButtonTest, AnActionMayReplaceAllButtons) {
    std::vector<int> kept(1000, 7);
    int sum = 0;
    paint = [&] {
        // The action empties the table it was called from and then still reads its captures. The
        // copied vector makes a use after destruction visible to the sanitizers, and 1000 * 7 =
        // 7000 shows that the action ran to its end exactly once. "next" lies under the same
        // finger but must not get the same tap.
        graphics->drawEmptyButton(100, 100, 100, 100, [this, kept, &sum](int) {
            graphics->resetButton();
            graphics->drawEmptyButton(100, 100, 100, 100, note("next"));
            for (int value : kept) sum += value;
        });
    };
    tap({150, 150}, {150, 150});
    EXPECT_EQ(sum, 7000);
    EXPECT_EQ(fired, "");
}

TEST_F(TouchButtonTest, AHeldButtonIsHitFromThePressOn) {
    paint = [&] {
        graphics->drawTextButton("drawn", 0, 1, 0, 0, {500, 150}, false, true);
        graphics->drawEmptyButton(100, 100, 100, 100, note("held"));
    };
    // The empty button, the second in the table, is reported as 1 while the finger is still down;
    // the drawn one at 500 leaves -1. Neither counts as a finished tap yet.
    for (const auto& [x, hit] : {std::pair{150.0f, 1}, {500.0f, -1}}) {
        press(x, 150);
        screenFrames(2);
        EXPECT_EQ(graphics->hitButton, hit) << x;
        EXPECT_FALSE(graphics->getTouchMenuWork());
        release(x, 150);
        screenFrames(2);
    }
}

// Screens ask for taps on buttons without an action. One that nobody asks for must
// not keep the others from working.
TEST_F(TouchButtonTest, ButtonsWithoutAnActionReportTheTap) {
    paint = [&] {
        graphics->drawEmptyButton(0, 0, 100, 100, note("other"));
        graphics->drawEmptyButton(100, 100, 100, 100);
    };
    tap({150, 150}, {150, 150});
    EXPECT_EQ(graphics->hitButton, 1);
    // Asking uses the tap up, so the second question gets no for an answer.
    EXPECT_TRUE(graphics->getTouchMenuWork());
    EXPECT_FALSE(graphics->getTouchMenuWork());

    // Nobody asks for this tap, and the one after it must still reach "other".
    tap({150, 150}, {150, 150});
    tap({50, 50}, {50, 50});
    EXPECT_EQ(fired, "other-1 ");
}

TEST_F(TouchButtonTest, HowLongAButtonLooksPressed) {
    KSAnimationInfo* const popup = graphics->findAnimation("popup");
    KSAnimationInfo* const loading = graphics->findAnimation("loading");
    const Vec2 center = graphics->screenCentre;
    KSBUTTON* button = nullptr;
    // A frame comes first because button is null until paint has run. Paint then renews the
    // pointer in each frame.
    const auto pressMiddle = [&] {
        screenFrames(1);
        press(button->x + button->w / 2.0f, button->y + button->h / 2.0f);
    };
    const auto isPressedAfter = [&](int count) {
        screenFrames(count);
        return button->state != ButtonState::Normal;
    };

    // Until the finger leaves it or is lifted.
    paint = [&] { button = graphics->drawButton(popup, 0, 4, 4, center.x, center.y, false, true); };
    pressMiddle();
    EXPECT_TRUE(isPressedAfter(60));
    move(10, 10);
    EXPECT_FALSE(isPressedAfter(1));
    release(10, 10);

    // Half a second.
    paint = [&] { button = graphics->drawButton(popup, 0, 4, 4, center.x, center.y, true, true); };
    pressMiddle();
    // 25 and 35 frames lie on either side of half a second, which is 30 frames at 60 a second.
    EXPECT_TRUE(isPressedAfter(25));
    EXPECT_FALSE(isPressedAfter(10));
    // Lifted away from the button, so that no tap comes of it and the next part starts without a
    // finger.
    release(10, 10);

    // As long as the finger is on it.
    paint = [&] { button = graphics->drawAniButton(loading, 3, 3, center.x, center.y, true, true); };
    pressMiddle();
    EXPECT_TRUE(isPressedAfter(60));
    move(10, 10);
    EXPECT_FALSE(isPressedAfter(1));
}

// The tap ends with the upper one's action.
TEST_F(TouchButtonTest, AButtonBelowTheOneThatFiresIsLiftedToo) {
    KSAnimationInfo* const popup = graphics->findAnimation("popup");
    KSBUTTON* below = nullptr;
    paint = [&] {
        below = graphics->drawButtonCenter(popup, 0, 4, 4, false, true);
        graphics->drawEmptyButton(below->x, below->y, below->w, below->h, note("upper"));
    };
    // The upper button takes its place from the lower one, whose size is known once it has been
    // drawn.
    screenFrames(1);
    const Vec2 middle{below->x + below->w / 2.0f, below->y + below->h / 2.0f};
    tap(middle, middle);
    EXPECT_EQ(fired, "upper-1 ");
    EXPECT_EQ(below->state, ButtonState::Normal);
}

TEST_F(TouchButtonTest, TheTableEndsAtAHundred) {
    std::vector<std::string> lines;
    platform::setLogReader([&](auto, auto, std::string_view text) { lines.emplace_back(text); });
    KSAnimationInfo* const popup = graphics->findAnimation("popup");
    graphics->resetButton();
    // The hundred that fit are registered without a word in the log. Each one more is refused with
    // a null result and one line, whichever function asks for it.
    for (int i = 0; i < 100; i++) EXPECT_TRUE(graphics->drawEmptyButton(0, 0, 10, 10));
    EXPECT_TRUE(lines.empty());
    EXPECT_FALSE(graphics->drawEmptyButton(0, 0, 10, 10));
    EXPECT_FALSE(graphics->drawButtonCenter(popup, 0, 4, 4, false, true));
    ASSERT_EQ(lines.size(), 2u);
    // Compares the beginning alone, as the line number that follows changes with the source.
    EXPECT_EQ(lines[0].find("KSGraphics function:drawEmptyButton line:"), 0u) << lines[0];
    platform::setLogReader({});
}

TEST_F(TouchButtonTest, FixedRectanglesServeSeveralFingers) {
    graphics->setButtonRect(7, 100, 100, 40, 20);
    graphics->setButtonRect(8, 200, 100, 40, 20);
    graphics->setButtonRectPos(8, 300, 100);
    // Rectangles are given by their centre: 300 - 40 / 2 = 280 and 100 - 20 / 2 = 90.
    EXPECT_EQ(*graphics->getButtonRect(8, 0), (Rect{280, 90, 40, 20}));
    EXPECT_EQ(graphics->checkButtonHit(300, 100), 8);
    EXPECT_EQ(graphics->checkButtonHit(200, 100), -1);

    EXPECT_TRUE(graphics->getButtonHit(7, 100, 100, 0));
    EXPECT_TRUE(graphics->getButtonHit(8, 300, 100, 1));
    EXPECT_FALSE(graphics->getButtonHit(9, 300, 100, 1));
    // Each finger keeps the id it hit, and reading it clears it, so the second call finds none.
    EXPECT_EQ(graphics->getButtonReleaseTypeByTouchIdx(1), 8);
    EXPECT_EQ(graphics->getButtonReleaseTypeByTouchIdx(1), -1);

    // With 7 and 8 these make 92 rectangles, but there is room for 60: index 59 is the last one
    // filled.
    for (int id = 10; id < 100; id++) graphics->setButtonRect(id, 0, 0, 1, 1);
    EXPECT_TRUE(graphics->getButtonRectByIdx(59));
    EXPECT_FALSE(graphics->getButtonRectByIdx(60));
    graphics->resetButtonRect();
    EXPECT_FALSE(graphics->getButtonRect(7, 0));
}
