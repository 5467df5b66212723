/*
 * Checks which taps count as meant when keys come, go or change under a finger. Each test decides
 * what the screen draws, runs frames between touches and compares the counters that the keys
 * raise. These counts carry on within a test, so an expected number includes the presses before
 * it.
 */
#include <utility>

#include "tests/fixtures/LobbyTest.h"

// On a screen with an offer, which covers a key that pays.
class MeantTapsTest : public LobbyTest {
protected:
    void SetUp() override {
        LobbyTest::SetUp();
        screen->draw = [this] {
            drawKey({100, 100, 200, 80}, [this] {
                ++levels;
                screen->showPopup(0);
            });
            drawKey({100, 300, 40, 40}, [this] { ++picks; });
            drawKey({140, 300, 40, 40}, [this] { ++picks; });
            if (isOffered) {
                // Overlaps the opening key below: (700, 330) lies in both, so a second tap there
                // could pay.
                drawKey({640, 300, 300, 60}, [this] { ++payments; });
                drawKey({1100, 100, 60, 60}, [this] { isOffered = false; });
            } else {
                drawKey({600, 280, 200, 200}, [this] { offer(); });
                // Surrounds the closing key, so (1130, 130) lies on this one as soon as the offer
                // is gone.
                drawKey({1050, 60, 160, 160}, [this] { ++payments; });
            }
        };
        frames(60);
    }

    void drawKey(const Rect& area, std::function<void()> press) {
        graphics->drawEmptyButton(area.x, area.y, area.width, area.height, [press](int) { press(); });
    }
    void offer() {
        isOffered = true;
        screen->showPopup(0);
    }

    void tapQuickly(Vec2 first, Vec2 second) {
        for (const Vec2 place : {first, second}) {
            tap(place.x, place.y);
            frames(20);
        }
        // With the loop's last 20 frames this leaves 50 after the second tap, so the next pair
        // starts afresh.
        frames(30);
    }

    bool isOffered = false;
    int levels = 0;
    int picks = 0;
    int payments = 0;
};

TEST_F(MeantTapsTest, TheSecondOfTwoQuickOnesPressesNoNewKey) {
    tapQuickly({700, 330}, {705, 325});
    EXPECT_TRUE(isOffered);
    EXPECT_EQ(payments, 0) << "in what the first has opened";
    tapQuickly({700, 330}, {705, 325});
    EXPECT_EQ(payments, 2);
    tapQuickly({1130, 130}, {1130, 130});
    EXPECT_FALSE(isOffered);
    EXPECT_EQ(payments, 2) << "beneath what the first has closed";

    tapQuickly({200, 140}, {200, 140});
    EXPECT_EQ(levels, 2) << "by a key that stays";
    tapQuickly({120, 320}, {160, 320});
    EXPECT_EQ(picks, 2) << "by the key beside it";

    press(700, 330);
    // Still within the opening key, but below the paying key, which ends at 360, so the lift
    // itself can't pay.
    move(700, 400);
    offer();
    frames(20);
    release(700, 400);
    tap(700, 330);
    EXPECT_EQ(payments, 3) << "the first was a drag";
}

// Screens take their keys away while the game waits for its server, and bring them back.
TEST_F(MeantTapsTest, AReplyMakesNoKeyDead) {
    screen->draw = [this] {
        if (!network->busy) drawKey({100, 300, 40, 40}, [this] { ++picks; });
    };
    frames(1);
    tap(120, 320);
    network->busy = true;
    frames(5);
    // The key is gone at the press and back by the lift, and the press still counts: 1 + 1 = 2.
    press(120, 320);
    network->busy = false;
    frames(5);
    release(120, 320);
    frames(1);
    EXPECT_EQ(picks, 2);
}

TEST_F(MeantTapsTest, NobodyAnswersWhatHasJustCome) {
    offer();
    frames(5);
    tap(700, 330);
    EXPECT_EQ(payments, 0);
    frames(10);
    tap(700, 330);
    EXPECT_EQ(payments, 1);
}

TEST_F(MeantTapsTest, ALiftPressesNothingThatHasComeUnderItsFinger) {
    press(900, 330);
    offer();
    frames(60);
    release(900, 330);
    frames(30);
    EXPECT_EQ(payments, 0);

    int linesRead = 0;
    press(900, 600);
    screen->draw = [&] {  // as a dialogue does
        drawKey({0, 0, graphics->screenWidth, graphics->screenHeight}, [&] { ++linesRead; });
    };
    frames(60);
    release(900, 600);
    frames(1);
    EXPECT_EQ(linesRead, 0);
    tap(900, 600);
    EXPECT_EQ(linesRead, 1);
}

// As a panel's that slides in, or that of a dialogue's next line.
TEST_F(MeantTapsTest, AKeyThatComesByItselfTakesTheNextTap) {
    // Leaves the screen empty, so the first tap hits nothing. Unlike in offer(), no showPopup goes
    // with the keys' return, and 5 frames are enough.
    const auto paint = std::exchange(screen->draw, nullptr);
    frames(5);
    tap(120, 320);
    screen->draw = paint;
    frames(5);
    tap(120, 320);
    EXPECT_EQ(picks, 1);
}
