/*
 * Opens the reward popup on a test screen and counts how many presses of its button it takes until
 * its close action runs. The fixture fills the lobby's queue, replaces the close action by a
 * counter and draws the popup from the screen until that counter rises. Some tests let a page
 * start something of its own, such as unlocking a unit or summoning a hero, which must finish
 * before the page goes on.
 */
#include "tests/fixtures/LobbyTest.h"
#include "tests/fixtures/ServerMessage.h"

class RewardPopupTest : public LobbyTest {
protected:
    void SetUp() override {
        LobbyTest::SetUp();
        setNetworkType(1);
        network->networkType = 1;
    }

    // May also be called from a close action. It sets closed back to 0 at the end, which lets the
    // screen draw the popup again.
    void open(std::initializer_list<int> codes) {
        lobby->resetReward();
        for (const int code : codes) lobby->addReward(code, 10, 1);
        lobby->setRewardCanvas();
        lobby->rewardCloseAction = [this] { ++closed; };
        closed = 0;
        screen->draw = [this] {
            if (closed == 0) lobby->drawRewadCanvas();
        };
        frames(30);
    }

    void pressButton() {
        platform::Clock::advance(500'000);  // or it might be a double click
        tap(640, 520);
        frames(2);
    }
    // Returns 20 if the popup refuses to close, so a test fails by its count instead of running
    // forever.
    int pressesToClose() {
        int presses = 0;
        for (; closed == 0 && presses < 20; ++presses) pressButton();
        return presses;
    }

    // Ten of these free a unit.
    static constexpr int pieces = 66013;
    // Gives two pieces more than needed, so that the remainder shows whether exactly ten were
    // taken.
    PlayerInfo& lockedUnit() {
        PlayerInfo& unit = *account->findUnit(1013);
        unit.set(PLAYER_OWNED, 0);
        account->addItem(pieces, 12, 1);
        return unit;
    }

    int closed = 0;
};

// The first press shows the whole page at once, the next one turns it.
TEST_F(RewardPopupTest, ShowsThreeAtATime) {
    // An empty queue has nothing to reveal and closes at the first press. Four rewards take two
    // pages with two presses each.
    open({});
    EXPECT_EQ(pressesToClose(), 1);
    open({ITEM_GOLD, ITEM_JEWEL, 60013});
    EXPECT_EQ(pressesToClose(), 2);
    open({ITEM_GOLD, ITEM_JEWEL, 60013, 60014});
    EXPECT_EQ(pressesToClose(), 4);

    // Seven rewards fill pages of three, three and one. After 90 frames a page has shown
    // everything by itself, so one press turns it.
    open({ITEM_GOLD, 69018, 703101, 1013, 60013, ITEM_JEWEL, 69049});
    for (int page = 1; page <= 3; ++page) {
        frames(90);
        savePicture("rewards-" + std::to_string(page));
        pressButton();
    }
    EXPECT_EQ(closed, 1);
}

TEST_F(RewardPopupTest, TheBackKeyPressesItsButton) {
    open({ITEM_GOLD});
    for (int presses = 0; presses < 2; ++presses) {
        pressKey(platform::Key::Back);
        frames(30);
    }
    EXPECT_EQ(closed, 1);
}

TEST_F(RewardPopupTest, ClosingMayOpenTheNextRewards) {
    open({ITEM_GOLD});
    // The second popup is opened while the first one's close action still runs. It replaces that
    // action and resets the counter, hence the 0 after two presses.
    lobby->rewardCloseAction = [this] { open({ITEM_JEWEL}); };
    pressButton();
    pressButton();
    EXPECT_EQ(closed, 0);
    EXPECT_EQ(pressesToClose(), 2);
}

TEST_F(RewardPopupTest, ACompletedUnitIsUnlockedBeforeThePageTurns) {
    PlayerInfo& unit = lockedUnit();
    open({pieces, ITEM_GOLD});
    pressButton();
    pressButton();
    // The second press asks the server for the unit instead of turning the page.
    EXPECT_TRUE(network->busy);

    // The code 255 makes the unit owned; the 7 sent in the test of the refusal brings up a popup
    // instead.
    ServerMessage(Message::UnitOpenResult).u16(255).u64(2).u32(1013).u8(1).zeros(4 + 3 + 2 + 16).arrive();
    EXPECT_TRUE(unit.get(PLAYER_OWNED));
    EXPECT_TRUE(unit.isNew);
    EXPECT_EQ(account->getItemAmount(pieces), 2);
    EXPECT_EQ(lobby->selectedHero, &unit);
    frames(2);
    EXPECT_EQ(pressesToClose(), 2 + 1) << "through its summon, and back on the page";
}

TEST_F(RewardPopupTest, MoneyCompletesNoUnit) {
    // Makes jewels the material of the locked unit. There are enough of them, yet a reward of
    // jewels must not start its unlocking.
    lockedUnit().levelUp.items.front() = {ITEM_JEWEL, 10};
    account->set(ACCOUNT_JEWEL, 100);
    open({ITEM_JEWEL});
    EXPECT_EQ(pressesToClose(), 2);
    EXPECT_FALSE(network->busy);
}

// Otherwise each press would ask for it once more, and the popup never close.
TEST_F(RewardPopupTest, ARefusedUnitIsSkipped) {
    PlayerInfo& unit = lockedUnit();
    open({pieces});
    pressButton();
    pressButton();
    ServerMessage(Message::UnitOpenResult).u16(7).arrive();
    ASSERT_TRUE(popup->isVisible());
    popup->doButton0();
    frames(30);
    // The page is still open after the refusal, and the next press turns it without asking again.
    EXPECT_EQ(pressesToClose(), 1);
    EXPECT_FALSE(unit.get(PLAYER_OWNED));
}

TEST_F(RewardPopupTest, AGiftHeroCostsNothing) {
    PlayerInfo& hero = *account->heroes.back();
    account->set(ACCOUNT_JEWEL, 100'000);
    open({ITEM_GOLD});
    // Set after open, so the summon waits behind a page that is already showing.
    lobby->pendingSummonRecord = &hero;
    EXPECT_EQ(pressesToClose(), 2 + 2 + 1) << "the page, his summon, the page";
    EXPECT_TRUE(hero.get(PLAYER_OWNED));
    EXPECT_EQ(account->get(ACCOUNT_JEWEL), 100'000);
}

// Each page stays for a second; nothing is pressed while the player or the server is asked.
TEST_F(RewardPopupTest, RepeatedBattlesTurnThePagesThemselves) {
    open({ITEM_GOLD, ITEM_JEWEL, 60013, 60014});
    canvas->setGameState(GameState::Battle);
    canvas->scheduler.repeat(this, [this](float) { screen->paint(); }, 0, 1000);  // as a result screen would
    lobby->autoRepeat = true;
    network->busy = true;
    // The page's second is long over but the busy network holds it. Once free, it turns almost at
    // once, so the second page ends between 50 and 90 frames later instead of after 120.
    frames(200);
    EXPECT_EQ(closed, 0);
    network->busy = false;
    frames(50);
    EXPECT_EQ(closed, 0) << "the second page has just begun";
    frames(40);
    EXPECT_EQ(closed, 1);
    lobby->autoRepeat = false;
}
