/*
 * Walks through the popups for buying back stage plays, for the finish count and for tips. SetUp
 * uses up the stage's daily plays and notes the jewels, so each test can tell a paid reset from a
 * free or refused one by comparing plays, jewels and the messages the server received. Closing is
 * always measured as the return to the mode select screen.
 */
#include "Classes/Game/Battle/GameManager.h"
#include "tests/fixtures/CampaignTest.h"

// Over the screen of stage 2-3. The account may reset a stage once a day.
class CountPopups : public CampaignTest {
protected:
    void SetUp() override {
        CampaignTest::SetUp();
        logIn();
        openStage(2, 3);
        stage().set(STAGE_PLAYS, GameManager::Instance()->stage.dailyPlays);
        jewels = account->get(ACCOUNT_JEWEL);
    }

    SubChapterInfo& stage() const { return *account->getNowSubChapter(); }
    void openReset() {
        lobby->doShowResetStagePlayCount();
        play(0.5f);
    }
    bool closes() {
        return until([this] { return lobby->state == LOBBY_MODE_SELECT; });
    }

    static constexpr Vec2 buyKey{755, 516};
    static constexpr Vec2 closeKey{970, 140};
    int jewels = 0;
};

TEST_F(CountPopups, UsedUpPlaysAreBoughtBackAsOftenAsTheDayAllows) {
    // Starting with no plays left raises a question, and agreeing to it leads to the reset popup
    // in place of a battle.
    lobby->screen<LobbyModeSelect>()->doButtonGameStart();
    answerPopup(true);
    play(0.5f);
    ASSERT_EQ(lobby->state, LOBBY_PLAY_COUNT_RESET);
    EXPECT_TRUE(label("1/1") && label("X10"));
    tap(buyKey);
    ASSERT_TRUE(closes());
    EXPECT_EQ(stage().get(STAGE_PLAYS), 0);
    EXPECT_EQ(account->get(ACCOUNT_JEWEL), jewels - 10);

    openReset();
    EXPECT_TRUE(label("0/1") && label(graphics->getStrData(326)));
    EXPECT_FALSE(label("X10"));
    // Called directly although the day's reset is spent. The received messages are read at the
    // very end, so a single 105 there covers both the purchase above and this refused call.
    lobby->doButtonResetStagePlayCount();
    tap(closeKey);
    EXPECT_TRUE(closes());
    EXPECT_EQ(server.order("received"), "105");
}

TEST_F(CountPopups, AResetThatFailsLeavesThePopupAsItWas) {
    openReset();
    // One jewel short of the price of 10, so the shop is offered and no 105 may go out.
    account->set(ACCOUNT_JEWEL, 9);
    tap(buyKey);
    EXPECT_TRUE(popupShows(47));
    answerPopup(true);  // to the jewel shop, and back
    ASSERT_TRUE(reaches(LOBBY_SHOP));
    frames(1);
    pressKey(platform::Key::Back);
    ASSERT_TRUE(reaches(LOBBY_PLAY_COUNT_RESET));
    EXPECT_EQ(server.order("received").find("105"), std::string::npos);

    account->set(ACCOUNT_JEWEL, jewels);
    // Whichever way the request goes wrong, the popup has to stay open and the jewels untouched,
    // or the next round and the final purchase couldn't start from here.
    for (const char* fault : {"result 105 120", "close-after 105"}) {
        SCOPED_TRACE(fault);
        play(0.5f);
        server.order(fault);
        tap(buyKey);
        ASSERT_TRUE(opensPopup());
        answerPopup(true);
        EXPECT_EQ(lobby->state, LOBBY_PLAY_COUNT_RESET);
        EXPECT_EQ(account->get(ACCOUNT_JEWEL), jewels);
    }
    ASSERT_TRUE(settles());
    stage().set(STAGE_PLAYS, 1);  // the server, which the game has asked anew, knows of none
    frames(1);
    tap(buyKey);
    EXPECT_TRUE(closes());
    EXPECT_EQ(account->get(ACCOUNT_JEWEL), jewels - 10);
}

TEST_F(CountPopups, MidnightBringsThePlaysBackForNothing) {
    openReset();
    // Moves the daily timer a day into the past. The buy key then restores all 10 plays by itself,
    // with nothing sent to the server.
    account->timers[TIMER_DAILY_CHARGES] = app::FTAddDay(app::FTGetNow(), -1);
    tap(buyKey);
    ASSERT_TRUE(closes());
    EXPECT_TRUE(label("10/10"));
    EXPECT_EQ(server.order("received"), "");
}

TEST_F(CountPopups, TheFinishCountOnlyInforms) {
    account->set(ACCOUNT_FINISH_MAX, 3);
    account->set(ACCOUNT_FINISH_USED, 3);
    lobby->doShowResetFinishCount();
    play(0.5f);
    EXPECT_TRUE(label("0/3") && label(graphics->getStrData(326)));
    // The place of the other popup's buy key does nothing here.
    tap(buyKey);
    EXPECT_EQ(lobby->state, LOBBY_FINISH_COUNT);
    pressKey(platform::Key::Back);
    EXPECT_TRUE(closes());
    EXPECT_EQ(server.order("received"), "");
}

TEST_F(CountPopups, ATipIsFreedWhenItCloses) {
    for (const int tip : {1, 99}) {  // there is no picture for the second
        lobby->doShowTip(tip);
        play(0.5f);
        // Tip 1 must have its animation loaded and tip 99 must not, though both open and close
        // alike.
        EXPECT_EQ(graphics->findAnimation("tip1") != nullptr, tip == 1);
        tap({20, 700});
        EXPECT_TRUE(closes());
        EXPECT_FALSE(graphics->findAnimation("tip1"));
    }
}
