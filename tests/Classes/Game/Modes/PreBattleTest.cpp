/*
 * Checks how a campaign stage is prepared and started: stepping between stages, the checks before
 * a start, what it costs, repeating and the rewards. The tests bring about a situation by writing
 * to the client's account, then use the screen's keys and let the server refuse a request, lose a
 * reply or list what it received. Request 28 starts a stage and 29 ends it. The helpers count
 * chapters and stages from 1, while the account and the requests count from 0, so stage 2-4 is
 * chapter 1, stage 3 there.
 */
#include <functional>

#include "Classes/Game/Battle/GameManager.h"
#include "tests/fixtures/CampaignTest.h"

class PreBattle : public CampaignTest {
protected:
    static constexpr Vec2 previousStage{120, 148};
    static constexpr Vec2 nextStage{760, 148};
    static constexpr int cost = 6;  // of the first stages of chapter 2

    void SetUp() override {
        CampaignTest::SetUp();
        logIn();
        screen = lobby->screen<LobbyModeSelect>();
    }

    void fillGearInventory() {
        // The second number grows with the inventory, so no two added pieces share it: with 10
        // pieces there, the next get 9010 and 9011. A full inventory is left as it is.
        while (std::ssize(account->gear) < account->getMaxGearInven())
            account->addGearItem(701101, 9000 + account->gear.size());
    }
    bool entersBattle() {
        return until([this] { return canvas->isInBattle(); });
    }
    // Reports a victory with no battle behind it. The chapter has to be set before the stage,
    // because getNowChapter() goes by it.
    void win(int chapter, int stage) {
        account->set(ACCOUNT_CHAPTER, chapter - 1);
        account->getNowChapter()->currentStage = stage - 1;
        network->SendStageEndRequest(chapter - 1, stage - 1, true, {true, true, true}, 30);
        network->setPostAction(nullptr);
        ASSERT_TRUE(until([this] { return !network->busy; }));
    }

    // Fetched once in SetUp. The lobby gives up this screen when a battle begins, so it must not
    // be used after that.
    LobbyModeSelect* screen = nullptr;
};

TEST_F(PreBattle, StepsThroughTheOpenStages) {
    openStage(2, 3);
    EXPECT_TRUE(label("2-3 끊어진 다리") && label("좀비 40마리 처치") && label("10/10"));
    const auto step = [this](Vec2 key) {
        tap(key);
        play(1.5f);
        return currentStage();
    };
    EXPECT_EQ(step(nextStage), 4);
    // Stage 4 is row 3, counted from 0. The battle's data and the map have to follow the step, not
    // only the label.
    EXPECT_EQ(GameManager::Instance()->stage.get(STAGE_INFO_ROW), 3);
    EXPECT_EQ(map->targetStage, 3);
    EXPECT_EQ(step(nextStage), 4) << "the next one is locked";
    // Three steps lead from 4 down to 1, and the fourth finds no stage before it and stays.
    for (const int expected : {3, 2, 1, 1}) EXPECT_EQ(step(previousStage), expected);

    tapText("편성");
    play(0.5f);
    ASSERT_EQ(lobby->state, LOBBY_UNIT_SELECT);
    EXPECT_EQ(lobby->currentScreen->returnState, LOBBY_MODE_SELECT);
}

TEST_F(PreBattle, TheSixthRewardStandsForRandomGear) {
    // Stage 2-5 is locked in the sample account, so it is opened here, as index 4 of chapter index
    // 1.
    account->normalChapters[1].getSubChapter(4)->set(STAGE_STATE, STAGE_OPEN);
    openStage(2, 5);
    lobby->resetReward();  // as any reward reply does
    // Read after the reset, so the preview must not depend on the rewards that a reply clears.
    EXPECT_EQ(screen->previewItems, (std::vector{69001, 69002, 67001, 67002, 69011, 703101}));
    tap({240, 364});
    EXPECT_EQ(lobby->state, LOBBY_SMALL_ITEM_INFO);
}

// Each case adds a lack that is checked before all those above it.
TEST_F(PreBattle, TheFirstCheckThatFailsIsTold) {
    openStage(2, 3);
    // Exactly the cost, so that stamina is no lack until the last case takes one away: 6 is
    // enough, 5 is not.
    account->set(ACCOUNT_STAMINA, cost);
    NormalBattleInfo& deck = account->stageDeck;
    const struct {
        int text;
        std::function<void()> lack;
    } cases[] = {
        {849, [&] { fillGearInventory(); }},
        {180,
         [&] {
             // Slot 0 is left as it is and only the members go. The next case clears the deck and
             // adds a single unit; both decks are told by the same text.
             for (int slot = 1; slot <= NormalBattleInfo::members; ++slot)
                 deck.removeSlot(deck.getSlot(slot));
         }},
        {180,
         [&] {
             deck.clearSlots();
             deck.addSlot(account->units[0].get());
         }},
        {221, [&] { account->getNowSubChapter()->set(STAGE_PLAYS, 10); }},
        {181, [&] { account->set(ACCOUNT_STAMINA, cost - 1); }},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.text);
        c.lack();
        // Set anew each round, because the round before has ended it. A lack that forbids the
        // start ends the repeating at once, while the question about the full inventory ends it
        // only when answered with no.
        lobby->autoRepeat = true;
        screen->doButtonGameStart();
        EXPECT_TRUE(popupShows(c.text));
        EXPECT_EQ(lobby->autoRepeat, c.text == 849) << "that one only asks";
        answerPopup(false);
        EXPECT_FALSE(lobby->autoRepeat);
    }
    // The client finds all these lacks by itself, so no start may have been sent.
    EXPECT_EQ(server.order("received"), "");
}

TEST_F(PreBattle, AStartThatFailsCostsNothingAndTheNextOneIsPaid) {
    openStage(2, 4);
    const int stamina = account->get(ACCOUNT_STAMINA);
    server.order("result 28 84");
    tapText("전투 시작");
    ASSERT_TRUE(opensPopup());
    answerPopup(true);
    frames(1);
    EXPECT_EQ(account->get(ACCOUNT_STAMINA), stamina);

    // A full inventory doesn't forbid the start. It only asks, and the yes leads on into the
    // battle.
    fillGearInventory();
    tapText("전투 시작");
    answerPopup(true);
    ASSERT_TRUE(entersBattle());
    EXPECT_EQ(account->get(ACCOUNT_STAMINA), stamina - cost);
    EXPECT_EQ(account->getNowSubChapter()->get(STAGE_PLAYS), 1);
    EXPECT_EQ(lobby->screen<LobbyModeSelect>(), nullptr);
}

TEST_F(PreBattle, ALostReplyNeitherCostsNorGivesTwice) {
    openStage(2, 4);
    const int stamina = account->get(ACCOUNT_STAMINA);
    server.order("lose-reply 28");
    tapText("전투 시작");
    ASSERT_TRUE(until([this] { return screen->subState == MODE_SELECT_TO_BATTLE; }));
    EXPECT_EQ(account->get(ACCOUNT_STAMINA), stamina - cost);
    pressKey(platform::Key::Back);
    EXPECT_EQ(screen->subState, MODE_SELECT_TO_BATTLE) << "what is paid for can't be left";

    const int gold = account->get(ACCOUNT_GOLD);
    server.order("received");
    server.order("lose-reply 29");
    win(2, 4);
    // The end is sent, its reply is lost, and after 106 it is sent again. The gold rises by a
    // single 1120, so the server has paid for one victory.
    EXPECT_EQ(server.order("received"), "29 106 29");
    EXPECT_EQ(account->get(ACCOUNT_GOLD), gold + 1120);
}

TEST_F(PreBattle, UsedUpPlaysCanBeBoughtBack) {
    openStage(2, 3);
    // This counts the plays used, while the label shows those left: with 10 used there are none,
    // and 10/10 means that all are back.
    account->getNowSubChapter()->set(STAGE_PLAYS, 10);
    tapText("반복 전투");
    ASSERT_TRUE(popupShows(221));
    answerPopup(true);
    lobby->doButtonResetStagePlayCount();
    ASSERT_TRUE(until([this] { return lobby->state == LOBBY_MODE_SELECT && label("10/10"); }));
}

TEST_F(PreBattle, RepeatingNeedsThreeStarsAndCountsDown) {
    openStage(2, 4);
    tapText("반복 전투");
    EXPECT_TRUE(popupShows(677));
    answerPopup(true);
    EXPECT_FALSE(lobby->autoRepeat);

    openStage(2, 3);
    tapText("반복 전투");
    play(0.5f);
    ASSERT_TRUE(label("4초"));
    EXPECT_TRUE(label("4초")->text().ends_with("다...."));
    tapText("중지");
    ASSERT_TRUE(popupShows(676));
    // The countdown has to stand still while the question is open, or a battle could start behind
    // it.
    const float left = lobby->autoRepeatCountdown;
    play(1);
    EXPECT_EQ(lobby->autoRepeatCountdown, left);
    answerPopup(false);

    // A refused start is not tried again, and its box can be closed.
    server.order("result 28 84");
    // Long enough for the rest of the countdown to run out and send the start. Two more seconds
    // follow below, and still only one 28 may have arrived.
    play(4.5f);
    ASSERT_TRUE(opensPopup());
    answerPopup(true);
    play(2);
    EXPECT_EQ(server.order("received"), "28");
    EXPECT_TRUE(label("0초 뒤"));
    tapText("중지");
    answerPopup(true);
    EXPECT_FALSE(lobby->autoRepeat);

    // With this index the start is followed by request 165, which must not end the repeating.
    account->guideQuestIndex = 17;
    frames(1);
    tapText("반복 전투");
    EXPECT_TRUE(hears("28 165"));
    EXPECT_TRUE(lobby->autoRepeat);
}

TEST_F(PreBattle, TheServerGivesWhatThePreviewShows) {
    const size_t pieces = account->gear.size();
    win(2, 4);
    win(2, 5);
    // Of the two victories only 2-5 has gear in its preview, hence one piece more and not two.
    EXPECT_EQ(account->gear.size(), pieces + 1);
    for (const auto& reward : lobby->rewardQueue) EXPECT_GT(reward->amount, 0) << reward->code;

    // An elite stage gives the item of the first victory every time.
    const int jewels = account->get(ACCOUNT_JEWEL);
    account->eliteMode = true;
    win(1, 2);
    EXPECT_EQ(account->get(ACCOUNT_JEWEL), jewels + 5);
}
