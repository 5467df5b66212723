/*
 * Forces battles to an outcome and follows the screens after it until the lobby, or a new battle,
 * is reached. A test logs in with orders that shape the server's account, starts a stage with
 * fight(), sets the outcome through battle->setState() or the pause, and taps its way on with the
 * helpers, which wait for hud->subState to reach a step. The checks then compare three sides: the
 * requests the server heard, the client's account and the lobby's state. The order matters: server
 * orders come before the action they are to affect, and fight() comes before anything that reads
 * the stage.
 */
#include <string>

#include "Classes/Game/Dialogue/DialogueManager.h"
#include "tests/fixtures/FightTest.h"

namespace {

// The steps at which the screens wait for the player.
enum Step { WON_SHOWS = 6, WON_REWARDS = 7, WON_CHOICES = 9, LOST_TITLE = 5, LOST_CHOICES = 6 };

// Each test logs in itself, with the account that it needs.
class Results : public FightTest {
protected:
    static constexpr Vec2 anywhere{640, 120};
    static constexpr Vec2 rewardKey{640, 520};
    static constexpr Vec2 countdownKey{640, 430};
    static constexpr Vec2 okKey{640, 510};
    static constexpr Vec2 yesKey{480, 510};

    // Empty on purpose: the base's login is put off until logIn(), because an order such as
    // "cleared 2 3" has to reach the server before the login reads the account.
    void SetUp() override {}
    // The order counts chapters from 1, while fight() counts from 0. After "cleared 2 3", rows 0
    // to 2 of chapter 1 are won, so fight(1, 3) is the first stage without a victory and fight(1,
    // 0) is a repetition.
    void logIn(std::initializer_list<const char*> orders = {"cleared 2 3"}) {
        for (const char* order : orders) server.order(order);
        FightTest::SetUp();
    }

    // As the server has it; both from 0.
    void fight(int chapter, int row) {
        // The state is read before startStage() and written back after it, so whatever the start
        // puts there cannot turn a first victory into a repeated one.
        ChapterInfo& info = account->normalChapters[chapter];
        const int state = info.getSubChapter(row)->get(STAGE_STATE);
        startStage(chapter, row);
        stage = info.getSubChapter(row);
        stage->set(STAGE_STATE, state);
        // Reading the list also empties it. What the login and the start have sent is dropped
        // here, so that a later check sees just the requests of the battle's end.
        server.order("received");
    }
    // The three stars lie in neighbouring fields, so their sum is the number of stars.
    int starsOfStage() const {
        return stage->get(STAGE_STAR) + stage->get(STAGE_STAR + 1) + stage->get(STAGE_STAR + 2);
    }
    int currentStage() const { return account->getNowChapter()->currentStage; }

    // A step can be on the screen while its request is still under way. Waiting for the reply as
    // well means that gold, stars and stamina are settled when the test reads them.
    bool comesTo(int step) {
        return until([=, this] { return hud->subState == step && !network->busy; });
    }
    // Taps there until the step is over.
    void tapThrough(int step, Vec2 place, const char* picture = nullptr) {
        // In a helper, a failed ASSERT leaves just the helper, and the test goes on with its next
        // line. The first wait is needed because subState may still be at an earlier step.
        ASSERT_TRUE(comesTo(step));
        play(2 * framesPerSecond);
        if (picture) savePicture(picture);
        // The tap is repeated, since a step may ignore one that comes too early. The lambda stops
        // tapping once the step or the battle is over, so that no tap falls on a key of the next
        // screen.
        ASSERT_TRUE(until([=, this] {
            if (hud->subState == step && canvas->isInBattle()) tap(place);
            return hud->subState != step;
        }));
    }
    // Stops short of the choices because a new level puts further screens between them and the
    // rewards.
    void winUpToRewards() {
        battle->setState(BATTLE_WON);
        tapThrough(WON_SHOWS, anywhere);
        tapThrough(WON_REWARDS, rewardKey);
    }
    void win() {
        winUpToRewards();
        ASSERT_TRUE(comesTo(WON_CHOICES));
    }
    void lose() {
        // The title is the one step of a defeat that has to be tapped away; after it the choices
        // stand ready.
        battle->setState(BATTLE_LOST);
        tapThrough(LOST_TITLE, anywhere, "defeat");
    }

    // Choices count from 0 at the left. Here choice 2 is at x = 340 + 200 * 2 = 740; after a
    // defeat and in the pause the keys are wider apart, and it is at 390 + 250 * 2 = 890.
    void chooseAfterVictory(int choice) { tapKey({340.0f + 200 * choice, 540}); }
    void chooseAfterDefeat(int choice) { tapKey({390.0f + 250 * choice, 540}); }
    void chooseInPause(int choice) { tapKey({390.0f + 250 * choice, 560}); }
    // A key can be hit only once its screen has been drawn, so one frame is played before the tap.
    void tapKey(Vec2 place) {
        play(1);
        tap(place);
    }

    // The lobby's first screen after the battle.
    int arrival() {
        // Leaving the battle is not enough, since the lobby passes through its loading state
        // first. EXPECT is used because gtest's ASSERT macros need a function that returns void.
        EXPECT_TRUE(until([this] { return !canvas->isInBattle() && lobby->state != LOBBY_LOADING; }));
        EXPECT_FALSE(battle->playerManager);
        return lobby->state;
    }
    bool fightsAgain() {
        // Waiting for the loading first proves that the battle is built anew and not merely
        // resumed.
        return until([this] { return battle->state == BATTLE_LOADING; }) && reaches(BATTLE_RUNNING);
    }
    void readError() {
        // The frames before and after the tap let the popup open and close. Without them the tap
        // might be lost, or the next one might still land on the popup.
        ASSERT_TRUE(opensPopup());
        play(15);
        tap(okKey);
        play(15);
    }

    // Set by fight() and pointing into the account's chapters, so it has to be fetched again after
    // a new login.
    SubChapterInfo* stage = nullptr;
};

// ---- The pause ----

TEST_F(Results, ThePauseHoldsTheClockAndGivingUpLeadsToTheMap) {
    logIn();
    fight(1, 3);
    // The place of choice 2 in the pause, 390 + 250 * 2. The finger goes down before the pause
    // opens and is lifted over the key that has appeared there since; such a lift must not count
    // as a tap.
    const Vec2 homeKey{890, 560};
    press(homeKey.x, homeKey.y);  // as the hero's walk, since no key is there yet
    play(1);
    pressKey(platform::Key::Back);
    const float time = battle->stage.timeLeft;
    play(30);
    EXPECT_EQ(battle->stage.timeLeft, time);
    release(homeKey.x, homeKey.y);
    play(1);
    ASSERT_FALSE(network->isWaiting()) << "the lift gives the battle up";
    chooseInPause(InGameUI::PAUSE_RESUME);
    EXPECT_EQ(battle->state, BATTLE_RUNNING);

    hud->setPause();
    // The server refuses the first request to give up. The battle must then stay paused, so that
    // the player can choose again.
    server.order("result 29 55");
    chooseInPause(InGameUI::PAUSE_GIVE_UP);
    readError();
    ASSERT_EQ(battle->state, BATTLE_PAUSED);

    lobby->autoRepeat = true;
    chooseInPause(InGameUI::PAUSE_GIVE_UP);
    // Both attempts were sent, the refused one and the one that went through.
    EXPECT_TRUE(hears("29 29"));
    EXPECT_EQ(arrival(), LOBBY_STAGE_SELECT);
    EXPECT_FALSE(lobby->autoRepeat);
    // A victory's next stage moves on from this screen by itself; the extra frames show that
    // giving up does not.
    play(30);
    EXPECT_EQ(lobby->state, LOBBY_STAGE_SELECT) << "and no further";
}

TEST_F(Results, ThePauseLeadsHomeAndSoDoesABeginnersGivingUp) {
    logIn();
    for (const int choice : {InGameUI::PAUSE_HOME, InGameUI::PAUSE_GIVE_UP}) {
        fight(1, 3);
        // True in the first round and false in the second. Giving up therefore happens with this
        // tutorial unfinished, which leads home where the test before arrived at the map.
        account->setTutorialFinish(TUTORIAL_EVOLUTION, choice == InGameUI::PAUSE_HOME);
        hud->setPause();
        chooseInPause(choice);
        EXPECT_EQ(arrival(), LOBBY_HOME);
        // The lobby's own requests must be answered before the next round starts a stage.
        ASSERT_TRUE(until([this] { return !network->busy; }));
    }
}

// ---- Victory ----

TEST_F(Results, AFirstVictoryIsPlayedAgainAndThenLeadsToTheNextStage) {
    logIn();
    fight(1, 3);
    const int gold = account->get(ACCOUNT_GOLD);
    const int stamina = account->get(ACCOUNT_STAMINA);
    battle->stage.timeLeft -= 160;  // too slow for the first star
    battle->setState(BATTLE_WON);
    tapThrough(WON_SHOWS, anywhere, "victory");
    // Three stars less the one for time.
    EXPECT_EQ(battle->stars, 2);
    EXPECT_EQ(starsOfStage(), 2);
    EXPECT_EQ(account->get(ACCOUNT_GOLD), gold + battle->resultReward.amount);
    tapThrough(WON_REWARDS, rewardKey, "victory_rewards");
    ASSERT_TRUE(comesTo(WON_CHOICES));
    play(1);
    savePicture("victory_choices");

    // The first retry is refused and leaves the choices open. The second reaches the server, but
    // the connection closes after it, so the client has to send it again.
    server.order("result 28 55");
    chooseAfterVictory(InGameUI::CHOICE_RETRY);
    readError();
    server.order("close-after 28");
    chooseAfterVictory(InGameUI::CHOICE_RETRY);
    ASSERT_TRUE(fightsAgain());
    // In order: the end of the battle, the refused retry, the retry that was cut off, then 106 and
    // the same retry on the new connection.
    EXPECT_TRUE(hears("29 28 28 106 28"));
    EXPECT_EQ(battle->stage.get(STAGE_INFO_ROW), 3);
    // The retry was sent three times, but its stamina is paid once.
    EXPECT_EQ(account->get(ACCOUNT_STAMINA), stamina - battle->stage.staminaCost);

    battle->stage.failureMarks.fill(true);  // the other two stay all the same
    win();
    // Stars add up over several victories: two from the slow one and the first from this one,
    // which was in time, make 3.
    EXPECT_EQ(starsOfStage(), 3);
    chooseAfterVictory(InGameUI::CHOICE_NEXT_STAGE);
    EXPECT_EQ(arrival(), LOBBY_STAGE_SELECT);
    // The lobby shows the map first and then opens the next stage from there by itself.
    EXPECT_TRUE(until([this] { return lobby->state == LOBBY_MODE_SELECT; }));
    EXPECT_EQ(currentStage(), 4);
    EXPECT_FALSE(lobby->focusStageOnReturn);

    expectSameAfterNewLogin();
    // The new login has filled the account again, so the old pointer is not used any more.
    stage = account->normalChapters[1].getSubChapter(3);
    EXPECT_EQ(starsOfStage(), 3);
}

TEST_F(Results, AFirstVictoryMovesOnOnlyOnce) {
    logIn();
    fight(1, 3);
    win();
    chooseAfterVictory(InGameUI::CHOICE_NEXT_STAGE);
    EXPECT_EQ(arrival(), LOBBY_STAGE_SELECT);
    // Row 3 was won, so row 4 is next. A 5 would mean that the victory and the choice had each
    // moved the map on.
    EXPECT_EQ(currentStage(), 4);
}

TEST_F(Results, ARetryNeedsStaminaAndAPlayOfTheStageThatWasFought) {
    logIn();
    fight(1, 3);
    win();
    // In the first round stamina is missing while plays are left; in the second there is stamina,
    // but the day's plays are used up. Each lack has its own text.
    for (const auto& [stamina, plays, text] : {std::tuple{0, 0, 182}, {50, battle->stage.dailyPlays, 56}}) {
        account->set(ACCOUNT_STAMINA, stamina);
        stage->set(STAGE_PLAYS, plays);
        chooseAfterVictory(InGameUI::CHOICE_RETRY);
        EXPECT_EQ(popup->text(), graphics->getStrData(text));
        readError();
    }
    // Just the battle's end was sent: both refusals come from the client, without asking the
    // server.
    EXPECT_TRUE(hears("29"));
    // The plays are still used up, but the timer now lies a day back, so they no longer count
    // against the retry.
    account->timers[TIMER_DAILY_CHARGES] = app::FTAddDay(app::FTGetNow(), -1);
    chooseAfterVictory(InGameUI::CHOICE_RETRY);
    EXPECT_TRUE(hears("28")) << "a new day brings new plays";
}

TEST_F(Results, AVictoryOutlastsALostConnection) {
    logIn();
    fight(1, 3);
    const int gold = account->get(ACCOUNT_GOLD);
    // The server books the victory and then closes the connection before the client can go on. The
    // end is sent twice, yet the reward must be added once.
    server.order("close-after 29");
    win();
    EXPECT_TRUE(hears("29 106 29"));
    EXPECT_EQ(account->get(ACCOUNT_GOLD), gold + battle->resultReward.amount);
    EXPECT_EQ(starsOfStage(), 3);
    chooseAfterVictory(InGameUI::CHOICE_MAP);
    EXPECT_EQ(arrival(), LOBBY_STAGE_SELECT);
}

TEST_F(Results, ARefusedEndLeadsToTheMapAndChangesNoStar) {
    logIn();
    // Row 3 has not been won before and must stay at 0 stars; row 2 has its 3 stars and must keep
    // them after a defeat.
    for (const auto& [row, end, stars] : {std::tuple{3, BATTLE_WON, 0}, {2, BATTLE_LOST, 3}}) {
        fight(1, row);
        lobby->autoRepeat = true;
        server.order("result 29 55");
        battle->setState(end);
        readError();
        EXPECT_EQ(arrival(), LOBBY_STAGE_SELECT);
        EXPECT_EQ(starsOfStage(), stars);
        EXPECT_FALSE(lobby->autoRepeat);
    }
}

TEST_F(Results, ANewChapterOpensOnTheWorldMapWhateverIsChosen) {
    logIn({"cleared 1 19"});
    fight(0, 19);
    win();
    chooseAfterVictory(InGameUI::CHOICE_RETRY);
    EXPECT_EQ(arrival(), LOBBY_WORLD_MAP);
    // The retry was tapped, but no request for it went out, because the new chapter takes
    // precedence.
    EXPECT_TRUE(hears("29"));
}

TEST_F(Results, AWonChaseHasItsLastWordsBeforeTheResult) {
    logIn();
    fight(0, 13);
    // The stage must have closing words, or the wait for the dialogue below would prove nothing.
    ASSERT_GT(battle->stage.chase.wonDialogue, 0);
    battle->setState(BATTLE_WON);
    ASSERT_TRUE(until([this] { return battle->state == BATTLE_DIALOGUE; }));
    // The state goes from won to dialogue and back to won; the result's first step and its request
    // come after that.
    ASSERT_TRUE(until([this] {
        tap(graphics->screenCentre);
        return battle->state == BATTLE_WON;
    }));
    EXPECT_TRUE(comesTo(WON_SHOWS));
    EXPECT_TRUE(hears("29"));
}

TEST_F(Results, AVictoryUnderATutorialIsNotReported) {
    logIn();
    fight(1, 3);
    graphics->tutorialMode = true;
    battle->setState(BATTLE_WON);
    ASSERT_TRUE(until([this] { return !canvas->isInBattle(); }));
    EXPECT_FALSE(battle->playerManager);
    // Neither the end nor a reward is asked for, and the stage's stars stay as they were.
    EXPECT_EQ(server.order("received"), "");
    EXPECT_EQ(starsOfStage(), 0);
}

TEST_F(Results, ANewLevelAndWhatItOpensComeBeforeTheChoices) {
    // The second order brings the account so near to the next level that this one victory reaches
    // it.
    logIn({"cleared 2 3", "level 12 1919"});
    fight(1, 3);
    winUpToRewards();
    for (const auto& [state, picture] :
         {std::pair{BATTLE_LEVEL_UP, "level_up"}, {BATTLE_CONTENTS_OPENED, "contents_opened"}}) {
        ASSERT_TRUE(reaches(state));
        // The first tap must be ignored, so that a player who is still tapping does not skip the
        // screen unseen. After two seconds the same tap closes it.
        tap(anywhere);  // too early
        play(2 * framesPerSecond);
        ASSERT_EQ(battle->state, state);
        savePicture(picture);
        tap(anywhere);
    }
    play(1);
    EXPECT_EQ(battle->state, BATTLE_WON);
    EXPECT_EQ(hud->subState, WON_CHOICES);

    chooseAfterVictory(InGameUI::CHOICE_HOME);
    EXPECT_EQ(arrival(), LOBBY_HOME);
    EXPECT_TRUE(account->getBattleContentsOpen(CONTENT_CAMP_BATTLE));
    // What was to happen on closing the reward must not be left over for the lobby.
    EXPECT_FALSE(lobby->rewardCloseAction);
}

// ---- Repeating ----

TEST_F(Results, RepeatedBattlesNeedNoTapUntilTheyAreCancelled) {
    logIn({"cleared 2 3", "level 12 1919"});
    fight(1, 0);
    lobby->autoRepeat = true;
    battle->setState(BATTLE_WON);
    // No tap is made between the victory and the next battle, so the screens in between have to
    // end by themselves.
    ASSERT_TRUE(comesTo(WON_CHOICES));
    ASSERT_TRUE(fightsAgain());
    EXPECT_TRUE(hears("29 28"));

    battle->setState(BATTLE_WON);
    ASSERT_TRUE(comesTo(WON_CHOICES));
    play(10);
    savePicture("repeat_countdown");
    tapKey(countdownKey);
    // A countdown that ran on behind the question would start the next battle during these
    // seconds.
    play(7 * framesPerSecond);
    EXPECT_GT(lobby->autoRepeatCountdown, 0) << "it waits for the answer";
    tapKey(yesKey);
    play(7 * framesPerSecond);
    EXPECT_FALSE(lobby->autoRepeat);
    chooseAfterVictory(InGameUI::CHOICE_MAP);
    EXPECT_EQ(arrival(), LOBBY_STAGE_SELECT);
    // No request for another battle followed the second victory.
    EXPECT_TRUE(hears("29"));
}

TEST_F(Results, ARefusedRepeatIsAskedForOnce) {
    logIn();
    fight(1, 0);
    lobby->autoRepeat = true;
    server.order("result 28 55");
    battle->setState(BATTLE_WON);
    ASSERT_TRUE(comesTo(WON_CHOICES));
    readError();
    // Time enough for a second attempt to show itself; the list below must still hold a single 28.
    play(3 * framesPerSecond);
    EXPECT_TRUE(hears("29 28"));
    tapKey(countdownKey);
    EXPECT_EQ(popup->text(), graphics->getStrData(676));
}

// ---- Defeat ----

TEST_F(Results, ALostStageIsLoadedAgainInPlace) {
    logIn();
    fight(1, 3);
    // Both flags would lead away from the defeat's choices: one into the next repetition, the
    // other to the world map. The retry below shows that neither does.
    lobby->autoRepeat = lobby->newChapter = true;  // the latter of an earlier victory
    lose();
    EXPECT_FALSE(lobby->autoRepeat);
    play(1);
    savePicture("defeat_choices");
    chooseAfterDefeat(InGameUI::CHOICE_RETRY);
    ASSERT_TRUE(fightsAgain());
    EXPECT_TRUE(hears("29 28"));

    lose();
    // Choice 2 is the rightmost key, at x = 890.
    chooseAfterDefeat(2);
    EXPECT_EQ(arrival(), LOBBY_HOME);
    EXPECT_EQ(starsOfStage(), 0);
}

TEST_F(Results, OnlyAVictoryFulfilsTheGuideQuestOfTheTargetStage) {
    logIn({"cleared 2 10"});
    fight(1, 9);
    account->guideQuestIndex = 10;
    account->guideQuestPending = false;
    lose();
    chooseAfterDefeat(InGameUI::CHOICE_RETRY);
    ASSERT_TRUE(fightsAgain());
    // Between the defeat's end and the retry no request for the quest was sent.
    EXPECT_TRUE(hears("29 28"));

    battle->setState(BATTLE_WON);
    EXPECT_TRUE(hears("29 " + std::to_string(Request::GuideQuestComplete)));
}

// ---- The other modes, here on a stage's field ----

TEST_F(Results, TheGuildDungeonEndsWithoutARequest) {
    logIn();
    for (const auto& [end, picture] : {std::pair{BATTLE_WON, "dungeon_won"}, {BATTLE_LOST, "dungeon_lost"}}) {
        fight(1, 0);
        // The type is changed once the stage is running, so the field stays a stage's while the
        // results follow the dungeon's rules.
        hud->battleType = BATTLE_GUILD_DUNGEON;
        battle->setState(end);
        // Here both outcomes wait at step 6, which otherwise stands for a victory's first screen
        // or a defeat's choices.
        tapThrough(6, anywhere, picture);
        ASSERT_TRUE(until([this] { return !canvas->isInBattle(); }));
        // Read before arrival(), while the lobby may still be loading.
        EXPECT_EQ(lobby->stateAfterLoading, LOBBY_GUILD_DUNGEON);
        EXPECT_EQ(server.order("received"), "");
        arrival();
        ASSERT_TRUE(until([this] { return !network->busy; }));
    }
}

TEST_F(Results, ARefusedGivingUpLeavesOnlyWorldBossAndInfinity) {
    logIn();
    // For each mode, the request that ends it, whether a refusal still leaves the battle, and the
    // lobby screen that must follow in either case.
    struct {
        eBattleType type;
        Request::Id request;
        bool leaves;
        eLobbyState screen;
    } cases[] = {
        {BATTLE_WORLD_BOSS, Request::ShareBossBattleEnd, true, LOBBY_WORLD_BOSS},
        {BATTLE_INFINITY, Request::SubwayEnd, true, LOBBY_INFINITY},  // whose floor has no life
        {BATTLE_CAMP, Request::CampBattleEnd, false, LOBBY_CAMP_BATTLE},
        {BATTLE_BOSS_DUNGEON, Request::BossDungeonBattleEnd, false, LOBBY_BOSS_DUNGEON},
        {BATTLE_WARIGARI, Request::WariGariBattleEnd, false, LOBBY_WARIGARI},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.type);
        fight(1, 0);
        hud->battleType = c.type;
        hud->setPause();
        server.order("result " + std::to_string(c.request) + " 55");
        // These modes have their key for giving up halfway between choices 1 and 2 of a stage's
        // pause: 390 + 250 * 1.5 = 765.
        tapKey({765, 560});
        readError();
        ASSERT_EQ(canvas->isInBattle(), !c.leaves);
        // The battle goes on after the refusal, so the step that follows an accepted request is
        // called directly. It brings the test back to the lobby for the next case.
        if (!c.leaves) hud->doNetPauseOk(InGameUI::PAUSE_GIVE_UP);
        EXPECT_EQ(arrival(), c.screen);
    }
}

TEST_F(Results, ACardRaisesTheTeamFromItsBaseValuesAndFallsBackToItsCap) {
    logIn();
    fight(1, 0);
    Player* const hero = battle->mainHero();
    hud->setHeroModeHeroInfo(2, hero);
    // The spread is the gap between the two values, 100 - 60 = 40, or 4 tenths of the attack. It
    // has to grow with it: 80 for an attack of 200 and 120 for 300.
    account->heroBattle.baseStats[2] = {.attack = 100, .minAttack = 60};
    account->heroBattle.cards[0] = {.level = 0, .increment = 1, .cap = 1};
    // Each pick works from the base of 100 and not from the attack reached so far, so the third
    // can fall back from 300 to 200.
    for (const int attack : {200, 300, 200}) {
        hud->doButtonHeroModeSelectBuff(0);
        EXPECT_EQ(hero->get(PLAYER_ATT), attack);
        EXPECT_EQ(hero->get(PLAYER_ATT_SPREAD), attack * 4 / 10);
    }
}

}  // namespace
