/*
 * Ends battles as guild boss, camp or warigari and checks what the result screen shows, what the
 * account keeps and which lobby screen comes next. end starts an ordinary stage and swaps the type
 * in the HUD before it sets the final state; showsResult then waits for the screen, and
 * destination or leaveResult goes back to the lobby and tells where it leads.
 */
#include <string>

#include "tests/fixtures/GuildTest.h"
#include "tests/fixtures/ModeTest.h"

namespace {

// The result screens of the modes, here on a stage's field.
class ModeResults : public ModeTest {
protected:
    void SetUp() override { logIn(); }

    void end(eBattleType type, int state) {
        startStage(1, 0);
        // The type is swapped after the stage has started and before the state ends it, so that
        // the result is the mode's and not the stage's.
        hud->battleType = type;
        battle->setState(state);
    }
    int destination() {
        // Taps until the battle is left, so it doesn't matter how many steps the result has. If
        // that never happens the test fails but a screen is still returned.
        EXPECT_TRUE(playUntil([this] {
            tap({640, 520});
            return !canvas->isInBattle();
        }));
        return lobby->stateAfterLoading;
    }
};

TEST_F(ModeResults, AGuildBossThatTheServerHasClosedIsShownWithoutARequest) {
    for (const auto& [state, screen, picture] : {std::tuple{BATTLE_WON, LOBBY_GUILD_MAIN, "GuildBossWon"},
                                                 {BATTLE_LOST, LOBBY_GUILD_BOSS, "GuildBossLost"}}) {
        end(BATTLE_GUILD_BOSS, state);
        GuildMessage message;
        // 5,000,000,001 doesn't fit into 32 bits, so the label shows that the damage is carried
        // whole.
        message.members = {{.userId = account->userId, .bossDamage = 5'000'000'001}};
        message.load();
        account->guild.boss->battle = {.running = false, .coinsGained = 137};
        ASSERT_TRUE(showsResult());
        savePicture(picture);
        EXPECT_TRUE(label("5000000001"));
        EXPECT_TRUE(label("137"));
        EXPECT_EQ(server.order("received"), "");
        EXPECT_EQ(destination(), screen);
        // The next round reads this field again, so it is set back, or the first round's screen
        // could pass for the second's.
        lobby->stateAfterLoading = LOBBY_HOME;
        account->guild.release();
        arrival();
        // The answer is dropped: it takes up the requests of the arrival, so that the next round
        // starts with an empty list.
        server.order("received");
    }
}

TEST_F(ModeResults, ACampsVictoryShowsItsGainsAndThenItsRewards) {
    end(BATTLE_CAMP, BATTLE_WON);
    ASSERT_TRUE(showsResult());
    account->campBattle.material1 = 111;
    account->campBattle.material2 = 222;
    account->campBattle.gold = 3333;
    // The gains and rewards are put in while the result is already showing, so a frame has to be
    // drawn before their labels exist.
    lobby->resetReward();
    lobby->addReward(ITEM_JEWEL, 10, 0);
    play(1);
    savePicture("CampWon");
    for (const char* gain : {"111", "222", "3333"}) EXPECT_TRUE(label(gain)) << gain;

    tap({640, 120});
    play(2 * framesPerSecond);
    ASSERT_TRUE(label("확인"));
    EXPECT_EQ(destination(), LOBBY_CAMP_BATTLE);
}

TEST_F(ModeResults, InACampsDefeatTheOwnSideFalls) {
    end(BATTLE_CAMP, BATTLE_LOST);
    ASSERT_TRUE(showsResult());
    savePicture("CampLost");
    // Both outcomes count as fallen: the hero is already gone, or he is still dying.
    EXPECT_TRUE(!battle->mainHero() || battle->mainHero()->isDying());
    EXPECT_EQ(destination(), LOBBY_CAMP_BATTLE);
}

TEST_F(ModeResults, ACampWhoseVictoryIsRefusedIsNotWon) {
    // The refusal is arranged first, because ending the battle sends the request.
    server.order("result " + std::to_string(Request::CampBattleEnd) + " 55");
    end(BATTLE_CAMP, BATTLE_WON);
    readError();
    EXPECT_FALSE(account->campBattle.currentBattle()->won);
    EXPECT_EQ(lobby->stateAfterLoading, LOBBY_CAMP_BATTLE);
}

TEST_F(ModeResults, WarigarisStarsFollowItsGold) {
    // 98 of 300 is just under a third and gives one star, while 100 is exactly a third and gives
    // two. 999 is cut to the most there is, 300, and gives three. With a most of 0 there is no
    // share to work out: the 50 are kept, with one star.
    struct {
        int most, gold, kept, stars;
    } cases[] = {{300, 98, 98, 1}, {300, 100, 100, 2}, {300, 999, 300, 3}, {0, 50, 0, 1}};
    WarigariBattleInfo& warigari = account->warigari;
    for (const auto& c : cases) {
        SCOPED_TRACE(c.gold);
        end(BATTLE_WARIGARI, BATTLE_WON);
        // Set after the end but before the result is awaited, which is when the gold is capped and
        // the stars are given.
        warigari.levels = {{.maxGold = c.most}};
        warigari.levelIndex = 0;
        warigari.deck.set(DECK_GOLD, c.gold);
        ASSERT_TRUE(showsResult());
        if (c.stars == 2) savePicture("WarigariTwoStars");
        EXPECT_EQ(warigari.deck.get(DECK_GOLD), c.kept);
        EXPECT_EQ(battle->stars, c.stars);
        EXPECT_EQ(leaveResult(), LOBBY_WARIGARI);
    }
    end(BATTLE_WARIGARI, BATTLE_LOST);
    ASSERT_TRUE(showsResult());
    savePicture("WarigariDefeat");
    EXPECT_EQ(leaveResult(), LOBBY_WARIGARI);
}

}  // namespace
