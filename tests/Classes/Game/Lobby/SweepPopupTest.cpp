/*
 * Sweeps a won stage on the server and reads the rewards in the overlay that opens after the
 * answer. The overlay shares the reward queue with the screen below, so the fixture copies that
 * screen's preview before the request, and a test can compare it after closing.
 */
#include "tests/fixtures/CampaignTest.h"

// Over the screen of stage 2-3, which the account has won.
class SweepPopup : public CampaignTest {
protected:
    void sweep() {
        // The tickets are ordered before the login, so the account already has them when it loads.
        server.order("item " + std::to_string(ITEM_SWEEP_TICKET) + " 5");
        logIn();
        openStage(2, 3);
        preview = queue();
        network->SendStageAutoClearRequest(1, 2, 1);
        network->setPostAction([this] { lobby->doShowSweepBattle(); });
        ASSERT_TRUE(until([this] { return lobby->state == LOBBY_SWEEP; }));
    }
    // Returns the number of pages.
    int readRewards() {
        // Each page gets 1.2 seconds to show itself, so one tap turns it; the limit of 10 ends the
        // loop if the overlay stays.
        int pages = 0;
        for (; lobby->state == LOBBY_SWEEP && pages < 10; ++pages) {
            play(1.2f);
            tap(okKey);
        }
        return pages;
    }
    std::vector<int> queue() const {
        std::vector<int> codes;
        for (const auto& reward : lobby->rewardQueue) codes.push_back(reward->code);
        return codes;
    }

    static constexpr Vec2 okKey{640, 614};
    std::vector<int> preview;
};

TEST_F(SweepPopup, ShowsTheRewardsOneByOneAndPutsThePreviewBack) {
    sweep();
    lobby->rewardCloseAction = [] { FAIL() << "it belongs to an earlier popup"; };
    lobby->resetReward();
    // Four different amounts of one item make each reward recognizable by its label and fill two
    // pages.
    for (const int amount : {771, 772, 773, 774}) lobby->addReward(ITEM_GOLD, amount, 0);

    play(1.8f);
    tap(okKey);  // not there yet
    EXPECT_FALSE(label("771"));
    // After 2.45 seconds in all, the first reward is there and the second isn't.
    play(0.65f);
    EXPECT_TRUE(label("771") && label("2-3 " + account->getNowChapter()->name));
    EXPECT_FALSE(label("772"));
    tap(okKey);  // shows the rest of the page at once
    EXPECT_TRUE(label("773"));

    EXPECT_EQ(readRewards(), 2);
    EXPECT_EQ(lobby->state, LOBBY_MODE_SELECT);
    EXPECT_EQ(queue(), preview);
}

TEST_F(SweepPopup, GoesOnToTheLevelThatItBrought) {
    server.order("level 12 1919");
    sweep();
    play(2);
    readRewards();
    EXPECT_EQ(lobby->state, LOBBY_LEVEL_UP);
    // The level-up overlay takes the place of the sweep and returns to the screen below it.
    EXPECT_EQ(lobby->overlayReturnState(), LOBBY_MODE_SELECT);
    EXPECT_FALSE(account->levelUp);
}
