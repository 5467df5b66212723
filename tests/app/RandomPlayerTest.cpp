#include "tests/fixtures/RandomPlayer.h"

#include <iostream>
#include <vector>

#include "desktop/SampleStore.h"
#include "tests/fixtures/ScreenTest.h"
#include "tests/fixtures/SearchSetting.h"

namespace {

// A longer search, from another seed:
//
//     SEED=7 FRAMES=100000 build/test/tests --gtest_filter=RandomPlay.AsABeginner
class RandomPlay : public ScreenTest {
protected:
    void SetUp() override {
        ScreenTest::SetUp();
        SampleStore::open();
        player.startClock();
        server.order("invasions");
    }

    // Far enough for every mode, and just short of a level that opens something.
    void enrichAccount() {
        for (const char* order : {"level 17 3550", "fighters 15", "item 300001 5000000", "item 300002 50000"})
            server.order(order);
    }

    bool isGranted() {
        network->setPostAction(nullptr);
        return settles() && !popup->isVisible();
    }

    // From the home base his rounds start on these screens in turn: those that chance seldom finds.
    void playRounds(const std::vector<eLobbyState>& starts) {
        const int frames = static_cast<int>(searchSetting("FRAMES", 1'000));
        for (size_t round = 0; player.framesPlayed() < frames && !HasFailure(); ++round)
            playRound(starts[round % starts.size()]);

        std::cout << player.report();
        if (!HasFailure()) return;
        std::cout << player.lastDeeds();
        savePicture("random_play");
    }

    void playRound(eLobbyState start) {
        constexpr int framesPerRound = 1'000;
        ASSERT_TRUE(until([this] {
            if (player.isOnTitle()) playOn();
            return !player.isOnTitle();
        }));
        if (player.isHome()) lobby->setState(start, true);

        player.play(framesPerRound);
        const RandomPlayer::Arrival arrival = player.goHome();
        ASSERT_NE(arrival, RandomPlayer::Arrival::Trapped);
        if (arrival == RandomPlayer::Arrival::Home) expectSameAfterNewLogin();
    }

    RandomPlayer player{searchSetting("SEED", 1), app, server};
};

TEST_F(RandomPlay, AsABeginner) {
    server.order("known beginner Player");
    startTitle();
    playRounds({LOBBY_HOME});
}

TEST_F(RandomPlay, AsAnAdvancedPlayer) {
    enrichAccount();
    server.order("cleared 1 19");  // his next victory opens a chapter
    startTitle();
    playRounds({LOBBY_HOME, LOBBY_WORLD_MAP});
}

// Chance alone would seldom found a guild and bring its boss on.
TEST_F(RandomPlay, AsTheMasterOfAGuild) {
    constexpr int supportsForTheBoss = 5;
    enrichAccount();
    ASSERT_NO_FATAL_FAILURE(logIn());
    network->SendCreateGuildRequest("Chance", 0, 0);
    ASSERT_TRUE(isGranted());
    for (int i = 0; i < supportsForTheBoss; ++i) {
        network->SendGuildBossSupportRequest(true);
        ASSERT_TRUE(isGranted());
    }
    playRounds({LOBBY_GUILD_MAIN});
}

}  // namespace
