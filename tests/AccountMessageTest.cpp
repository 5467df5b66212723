/*
 * Logs in twice and checks the account after each: first that its fields and the links between its
 * records are filled, then that nothing has piled up.
 */
#include "tests/ServerTest.h"

class AccountMessage : public ServerTest {
protected:
    void logIn() {
        lobby->setState(LOBBY_TITLE);
        ASSERT_TRUE(entersGame());
    }
};

TEST_F(AccountMessage, FillsTheAccountToItsLastByte) {
    network->market = MARKET_GAMECENTER;  // its message has one more field at the end
    logIn();
    EXPECT_TRUE(account->couponEntry);
    EXPECT_EQ(account->nickname, "Player");
    EXPECT_EQ(account->get(ACCOUNT_GOLD), 1'000'000);

    const PlayerInfo& hero = *account->heroes[0];
    EXPECT_TRUE(hero.get(PLAYER_OWNED));
    // Compared by address, so the piece must point back to the account's own hero.
    EXPECT_EQ(hero.gear[0]->wearer, &hero);
    EXPECT_EQ(account->stageDeck.getLeader(), &hero);
    EXPECT_EQ(account->getNowChapter()->get(CHAPTER_STARS), account->getNowChapter()->get(CHAPTER_MAX_STARS));
    EXPECT_EQ(account->vehicles[0].get(PLAYER_LEVEL), 3);

    // The next login starts afresh.
    const size_t pieces = account->gear.size();
    const size_t units = account->units.size();
    logIn();
    // Lists that were added to instead of replaced would have grown here.
    EXPECT_EQ(account->gear.size(), pieces);
    EXPECT_EQ(account->units.size(), units);
    EXPECT_EQ(account->stageDeck.getLeader(), account->heroes[0].get());
}
