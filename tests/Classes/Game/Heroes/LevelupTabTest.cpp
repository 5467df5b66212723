/*
 * Drives the level-up tab of the hero and unit screens with simulated key presses and compares
 * item counts, experience, levels and the requests that the server received. The fixture logs in,
 * opens the tab and keeps the screen and its selected record, which the tests then read directly.
 * Several tests end by logging in again, so that what the client shows must also be what the
 * server stored.
 */
#include "Classes/Game/Heroes/LobbyHeroManager.h"
#include "Classes/Game/Heroes/LobbyUnitManager.h"
#include "tests/fixtures/ScreenTest.h"

namespace {

// They give 10, 50, 250 and 1000 experience.
enum Item { TINY, SMALL, MEDIUM, LARGE };

class LevelupTabTest : public ScreenTest {
protected:
    template <class Screen>
    void open() {
        logIn();
        lobby->setState(Screen::lobbyState, true);
        screen = lobby->screen<Screen>();
        screen->doButtonTap(Screen::TAB_LEVELUP);
        record = screen->selectedRecord;
        frames(1);
    }

    int held(Item item) const { return account->getItemAmount(LevelupTab::firstItem + item); }
    static Vec2 keyOf(Item item) { return {725.0f + 115 * int{item}, 414}; }
    void pressItem(Item item) { press(keyOf(item).x, keyOf(item).y); }
    // A failed ASSERT returns from this helper alone; the calling test goes on.
    void releaseItem(Item item) {
        release(keyOf(item).x, keyOf(item).y);
        frames(2);
        ASSERT_TRUE(settles());
    }
    void tapItem(Item item) {
        tap(keyOf(item));
        ASSERT_TRUE(settles());
        frames(1);
    }

    LobbyRoster* screen = nullptr;
    PlayerInfo* record = nullptr;
};

TEST_F(LevelupTabTest, AHeldKeyRepeatsAcrossAGuideQuestAndItsReleaseSpendsNothing) {
    open<LobbyHeroManager>();
    pressItem(MEDIUM);
    ASSERT_TRUE(until([this] { return held(MEDIUM) == 1; }));
    // One item is left at this point, so further frames and the release could still spend it. The
    // four 32s below show that they do not.
    frames(3);
    releaseItem(MEDIUM);

    EXPECT_EQ(server.order("received"), "32 32 32 165 32");
    EXPECT_EQ(record->get(PLAYER_LEVEL), 11);
    // Four items of 250 give 1000, and the experience kept in the record is what exceeds the total
    // for level 10.
    EXPECT_EQ(record->get(PLAYER_EXP), 1000 - PlayerInfo::getTotalExp(10));
    tapItem(TINY);
    EXPECT_EQ(held(TINY), 49) << "the hold is over";
    expectSameAfterNewLogin();
}

TEST_F(LevelupTabTest, AHoldEndsWithItsLastItem) {
    server.order("item 69002 2");
    open<LobbyUnitManager>();
    pressItem(SMALL);
    ASSERT_TRUE(until([this] { return held(SMALL) == 0; }));
    play(0.5f);
    releaseItem(SMALL);
    tapItem(TINY);

    EXPECT_EQ(server.order("received"), "41 41 41");
    // The two small items give 2 * 50 and the tap after the hold gives 10. Holding on with nothing
    // left added no request.
    EXPECT_EQ(record->get(PLAYER_EXP), 110);
    expectSameAfterNewLogin();
}

TEST_F(LevelupTabTest, AutomaticLevelsTakeSmallItemsFirstAndStopAtTheAccountsLevel) {
    open<LobbyHeroManager>();
    const int power = record->getPower();
    tapText("자동 레벨업");
    ASSERT_TRUE(settles());

    // 1279 were missing.
    EXPECT_EQ(held(TINY), 0);
    // Fifty tiny items give 500 of the 1279, which leaves 779. Fifteen small ones would give 750,
    // so 16 of the 20 go. The 21 points too many are not kept, as the experience of 0 shows.
    EXPECT_EQ(held(SMALL), 4);
    EXPECT_EQ(held(MEDIUM), 5);
    EXPECT_EQ(record->get(PLAYER_LEVEL), 12);
    EXPECT_EQ(record->get(PLAYER_EXP), 0);

    // The first fill tells the whole gain.
    ASSERT_TRUE(until([this] { return screen->levelup.shownLevel() == 11; }));
    EXPECT_EQ(lobby->screen<LobbyHeroManager>()->currentPower, record->getPower());
    play(0.3f);
    EXPECT_TRUE(label(std::to_string(record->getPower() - power)));
    ASSERT_TRUE(until([this] { return screen->levelup.shownLevel() == 12; }));

    // Reading the list also empties it, so the next reading covers just the two tries at the level
    // limit.
    server.order("received");
    tapText("자동 레벨업");
    tapItem(MEDIUM);
    EXPECT_EQ(server.order("received"), "");
    ASSERT_EQ(lobby->messages.size(), 1u);
    EXPECT_TRUE(label(graphics->getStrData(243)));
    pressItem(MEDIUM);
    play(2);
    releaseItem(MEDIUM);
    EXPECT_LE(lobby->messages.size(), 1u) << "one for a press, however long it is";
    expectSameAfterNewLogin();
}

TEST_F(LevelupTabTest, ThePowerIsUpToDateWhenTheTabIsLeftBeforeTheGaugeHasFilled) {
    open<LobbyHeroManager>();
    tapItem(LARGE);
    // The tab is left while the gauge is still filling, so the level and power must jump to their
    // final values.
    screen->doButtonTap(LobbyHeroManager::TAB_GEAR);
    EXPECT_EQ(screen->levelup.shownLevel(), 11);
    EXPECT_EQ(lobby->screen<LobbyHeroManager>()->currentPower, record->getPower());
}

TEST_F(LevelupTabTest, ARefusedItemIsNeitherSpentNorAdded) {
    open<LobbyUnitManager>();
    // The refusal holds for one request: the second tap below succeeds and gives 50.
    server.order("result 41 1");
    tapItem(SMALL);
    answerPopup(true);
    EXPECT_EQ(held(SMALL), 20);
    EXPECT_EQ(record->get(PLAYER_EXP), 0);

    frames(1);
    tapItem(SMALL);
    EXPECT_EQ(record->get(PLAYER_EXP), 50);
    expectSameAfterNewLogin();
}

TEST_F(LevelupTabTest, TheComparisonOpensAndClosesOnBothScreens) {
    open<LobbyHeroManager>();
    for (const int state : {LOBBY_HEROES, LOBBY_UNITS}) {
        lobby->setState(state, false);
        frames(1);
        tapText("능력치 비교");
        EXPECT_NE(lobby->currentScreen->state, 0);
        EXPECT_TRUE(label("Lv." + std::to_string(lobby->selectedHero->get(PLAYER_LEVEL) + 1)));
        tap({960, 60});
        EXPECT_EQ(lobby->currentScreen->state, 0);
    }
}

}  // namespace
