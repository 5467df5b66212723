/*
 * Tests a table of two countdowns that run on the frame time: expiresAfter sets
 * graphics->frameTime by hand and then has delayProc count that much off one delay, so a test can
 * pass seconds of game time in a single call.
 */
#include "Classes/Game/Battle/Units/DelayInfo.h"
#include "engine/drawing/KSGraphics.h"
#include "platform/services/Log.h"
#include "tests/fixtures/GameTest.h"

class DelayTest : public GameTest {
protected:
    // After so many seconds of game time.
    bool expiresAfter(int index, float seconds) {
        graphics->frameTime = seconds;
        return delays.delayProc(index);
    }

    DelayTest() { delays.setDelayInfo(2); }
    DelayInfo delays;
};

TEST_F(DelayTest, ADelayStaysExpiredUntilItStartsAgain) {
    delays.setDelay(0, 1, true);
    EXPECT_FALSE(expiresAfter(0, 0.5f));
    EXPECT_EQ(delays.getDelay(0), 0.5f);
    EXPECT_TRUE(expiresAfter(0, 3));
    EXPECT_TRUE(expiresAfter(0, 0.1f));
    // A frame of 0 s reports no expiry although the delay is done; getDoneDelay still says so.
    EXPECT_FALSE(expiresAfter(0, 0)) << "the game is paused";
    EXPECT_TRUE(delays.getDoneDelay(0));

    delays.resetDelay(0);
    EXPECT_FALSE(delays.getDoneDelay(0));
    // The 3 s frame overran the delay by 2.5 s; carried over, that would end the new second at
    // once. Instead 0.1 s is left here.
    EXPECT_FALSE(expiresAfter(0, 0.9f)) << "what the long frame had over is lost";
    EXPECT_TRUE(expiresAfter(0, 0.2f));
}

TEST_F(DelayTest, WhatIsOffNeverExpires) {
    delays.setDelay(0, 0, false);
    // Off by its negative time, though its flag is true.
    delays.setDelay(1, -1, true);
    for (const int index : {0, 1}) {
        delays.resetDelay(index);
        EXPECT_FALSE(expiresAfter(index, 5));
        EXPECT_FALSE(delays.getDoneDelay(index));
    }
}

TEST_F(DelayTest, DelaysThatDoNotExistAreRefused) {
    int lines = 0;
    platform::setLogReader([&](auto, auto, auto) { ++lines; });
    for (const int index : {-1, 2}) {
        delays.setDelay(index, 1, true);
        delays.resetDelay(index);
        EXPECT_FALSE(delays.delayProc(index));
        EXPECT_FALSE(delays.getDoneDelay(index));
        EXPECT_EQ(delays.getDelay(index), 0);
    }
    // The reader refers to the local counter, so it has to go before the test returns.
    platform::setLogReader(nullptr);
    // Five calls for each of two bad indices.
    EXPECT_EQ(lines, 10);
}
