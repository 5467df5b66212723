#include "tests/fixtures/RandomPlayer.h"

#include <initializer_list>
#include <iostream>

#include "desktop/SampleStore.h"
#include "tests/fixtures/ScreenTest.h"
#include "tests/fixtures/SearchSetting.h"

namespace {

// A longer search, from another seed:
//
//     SEED=7 FRAMES=100000 build/test/tests --gtest_filter='RandomPlay.*'
class RandomPlay : public ScreenTest {
protected:
    void playWith(std::initializer_list<const char*> orders) {
        RandomPlayer player(searchSetting("SEED", 1), app, server);
        SampleStore::open();
        server.order("invasions");
        for (const char* order : orders) server.order(order);
        startTitle();

        const int frames = static_cast<int>(searchSetting("FRAMES", 2'000));
        while (player.framesPlayed() < frames && !HasFailure()) playRound(player);

        std::cout << player.report();
        if (!HasFailure()) return;
        std::cout << player.lastDeeds();
        savePicture("random_play");
    }

    void playRound(RandomPlayer& player) {
        constexpr int framesPerRound = 2'000;
        ASSERT_TRUE(until([&] {
            if (player.isOnTitle()) playOn();
            return !player.isOnTitle();
        }));
        player.play(framesPerRound);
        const RandomPlayer::Arrival arrival = player.goHome();
        ASSERT_NE(arrival, RandomPlayer::Arrival::Trapped);
        if (arrival != RandomPlayer::Arrival::Home) return;

        // After a lost reply only a login tells the game what it owns.
        player.takeLostReply() ? network->doActionDisconnect() : expectSameAfterNewLogin();
    }
};

TEST_F(RandomPlay, AnAdvancedPlayerAlwaysGetsHomeWithWhatHeOwns) {
    playWith({"level 17", "item 300001 5000000", "item 300002 50000"});
}

TEST_F(RandomPlay, ABeginnerAlwaysGetsHomeWithWhatHeOwns) { playWith({"known beginner Player"}); }

}  // namespace
