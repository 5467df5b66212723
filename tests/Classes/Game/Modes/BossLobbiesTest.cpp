/*
 * Plays the world boss and boss dungeon lobbies as a user would, with a test server that takes its
 * orders as text. A test logs in, sends the request that enters a mode, taps keys by their visible
 * words and then reads labels, the account's records or what the server received. Battles are not
 * fought out: a test sets the end state itself and waits for the result. The steps build on one
 * another, so login, entry, start, end and leaving the result have to keep this order.
 */
#include <string>

#include "Classes/Game/Modes/Screens/LobbyBossDungeonBattleManager.h"
#include "Classes/Game/Modes/Screens/LobbyWorldBossBattleManager.h"
#include "engine/text/KSUtil.h"
#include "platform/widgets/Skeleton.h"
#include "tests/fixtures/ModeTest.h"

namespace {

const std::string startKey = "전투 시작";

class WorldBossLobby : public ModeTest {
protected:
    void open() { enter(&NetworkManagerBase::SendEnterShareBossRequest, LOBBY_WORLD_BOSS); }
    // Runs one battle from the start key to the result. The damage is written straight into the
    // record, and before the end state, because the report to the server follows from that state.
    // A failed ASSERT leaves only this helper, not the test that called it.
    void fight(int64_t damage, int end) {
        tapText(startKey);
        ASSERT_TRUE(fights());
        boss.battleDamage = damage;
        battle->setState(end);
        ASSERT_TRUE(showsResult());
    }

    // Bound when the fixture is built, before any login, so the account object has to exist by
    // then and outlive later logins.
    WorldBossBattleInfo& boss = account->worldBoss;
};

// 90,000 less 42,000 leaves 48,000 on the gauge, and 42,000 damage is worth 42 coins. The second
// battle without damage shows that the coins of the first are not carried over.
TEST_F(WorldBossLobby, DamageLowersTheGaugeAndItsCoinsCountOnce) {
    logIn({"boss 90000"});
    open();
    fight(42000, BATTLE_LOST);
    EXPECT_TRUE(label(KSUtil::addComma(boss.battleDamage, false, 0)));
    EXPECT_EQ(boss.coinsGained, 42);
    leaveResult();
    EXPECT_TRUE(label("48,000/"));

    fight(0, BATTLE_LOST);
    EXPECT_EQ(boss.coinsGained, 0);
}

// A defeat slows the battle down before the server is told.
TEST_F(WorldBossLobby, EachBlowUpToTheReportCountsAndNoneAfterIt) {
    logIn({"boss 90000"});
    open();
    tapText(startKey);
    ASSERT_TRUE(fights());
    Player& unit = *battle->playerManager->boss;
    battle->setState(BATTLE_LOST);
    // A negative amount is a blow. It falls after the defeat is set but before the result appears,
    // so it still has to count. The check below is a lower bound because the running battle may
    // add blows of its own.
    unit.addDamage(-42000);
    ASSERT_TRUE(showsResult());
    EXPECT_GE(boss.totalDamage, 42000);

    // This blow comes after the report. The label and the stored total must still agree a frame
    // later.
    unit.addDamage(-3000);
    play(1);
    EXPECT_TRUE(label(KSUtil::addComma(boss.totalDamage, false, 0)));
}

TEST_F(WorldBossLobby, TheGaugeFallsAlsoWhenTheReplyWasLost) {
    logIn({"boss 90000"});
    open();
    // Ordered before the battle, so that the server's answer to the end of it gets lost. The gauge
    // then has to fall by what the phone itself knows.
    server.order("lose-reply " + std::to_string(Request::ShareBossBattleEnd));
    fight(42000, BATTLE_LOST);
    leaveResult();
    EXPECT_TRUE(label("48,000/"));
}

TEST_F(WorldBossLobby, ADeadBossPaysOnceAndTheNextComesAtHalfPastTwo) {
    logIn({"boss 500"});
    open();
    // The low 32 bits of this number are all zero. Merely cutting it to 32 bits would report no
    // damage, and the boss with 500 HP would live on.
    fight(int64_t{1} << 32, BATTLE_WON);  // more than a request holds
    leaveResult();
    ASSERT_TRUE(boss.bossCleared);
    server.order("received");
    tapText(startKey);
    tapText("보상 받기");
    EXPECT_TRUE(hears("116"));
    // Popups are confirmed as they turn up, however many there are, until the reward is booked and
    // the boss panel is back.
    ASSERT_TRUE(until([this] {
        if (label("확인")) tapText("확인");
        return boss.rewardTaken && lobby->currentScreen->subState == LobbyWorldBossBattleManager::BOSS_PANEL;
    }));
    EXPECT_FALSE(label("보상 받기"));
    expectSameAfterNewLogin();

    open();
    tapText("2nd");
    ASSERT_TRUE(label("다음 보스"));
    tapText("1st");
    const int64_t wait = account->getRemainTime(TIMER_WORLD_BOSS);
    constexpr int64_t day = 24 * 3600;
    // The two steps add up to wait - 2 seconds: first a day back, then to two seconds before the
    // next boss is due. The first boss has to stay in both cases.
    for (const int64_t seconds : {-day, day + wait - 2}) {  // a phone may put its clock back
        platform::Clock::advance(seconds * 1'000'000);
        play(1);
        EXPECT_EQ(boss.bossRow, 0);
    }
    lobby->setState(LOBBY_HOME, true);  // and back without a word from the server, as from a shop
    // Three seconds pass while another screen is open, more than the two that were left, so the
    // change falls due out of the world boss screen's sight.
    play(3 * framesPerSecond);
    lobby->setState(LOBBY_WORLD_BOSS, false);
    play(1);
    EXPECT_EQ(boss.bossRow, 1);
    EXPECT_FALSE(boss.bossCleared || boss.rewardTaken);
    EXPECT_EQ(boss.hpLeft, 2'000'000);
    EXPECT_EQ(boss.totalDamage, 0);
    EXPECT_TRUE(boss.deck.rankers.empty());
    // The first call adds the player to the emptied ranking, the second has to update that entry
    // from 500 to 700 instead of adding another.
    for (const uint32_t damage : {500, 700}) {
        boss.deck.rankPlayer(0, damage);
        ASSERT_EQ(boss.deck.rankers.size(), 1u) << "who has hurt it first";
        EXPECT_EQ(boss.deck.rankers[0].score, damage);
    }
}

// The start key is tapped twice, once on a boss that is not the current one and once with four
// deck slots emptied. The check at the end covers both taps.
TEST_F(WorldBossLobby, OnlyTheCurrentBossIsFoughtAndOnlyByAWholeDeck) {
    logIn();
    open();
    tapText("3rd");
    tapText(startKey);
    tapText("1st");
    for (int slot = 1; slot <= 4; ++slot) boss.deck.removeSlot(boss.deck.getSlot(slot));
    tapText(startKey);
    EXPECT_TRUE(popupShows(180));
    EXPECT_EQ(server.order("received"), "");
}

TEST_F(WorldBossLobby, TheBackKeyClosesTheRankingBeforeItLeaves) {
    logIn();
    open();
    // A ranker without members must not stop the list from being drawn.
    boss.deck.rankers[0].user->members.clear();
    tapText("순위 보기");
    play(framesPerSecond);
    EXPECT_TRUE(label("10,000" + graphics->getStrData(0)));
    pressKey(platform::Key::Back);
    // Stops at the first frame without the ranking, so the next line tests that very frame and
    // would notice a gap before the panels return.
    ASSERT_TRUE(playUntil([this] { return !label("나의 순위"); }, 1));
    EXPECT_TRUE(label("처치 보상")) << "no frame without the panels";
    EXPECT_EQ(server.order("received"), "");
    pressKey(platform::Key::Back);
    EXPECT_TRUE(ScreenTest::reaches(LOBBY_HOME));
}

using OpenLobby = ModeTest;

// One loop serves three modes through pointers to their entry requests. Tries are set to 0, then
// the phone's clock moves by exactly the time the daily timer has left, and a single frame must
// show 3/3. The clock is not put back, so each later mode starts on a later day.
TEST_F(OpenLobby, MidnightBringsTheTriesBack) {
    logIn();
    const struct {
        void (NetworkManagerBase::*request)();
        eLobbyState screen;
        eAccountStat left;
    } cases[] = {
        {&NetworkManagerBase::SendEnterMuhanWarRequest, LOBBY_HERO_BATTLE, ACCOUNT_HERO_BATTLE_LEFT},
        {&NetworkManagerBase::SendEnterShareBossRequest, LOBBY_WORLD_BOSS, ACCOUNT_WORLD_BOSS_LEFT},
        {&NetworkManagerBase::SendEnterBossDungeonRequest, LOBBY_BOSS_DUNGEON, ACCOUNT_BOSS_DUNGEON_LEFT},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.screen);
        enter(c.request, c.screen);
        account->set(c.left, 0);
        play(1);
        EXPECT_TRUE(label("0/3"));
        platform::Clock::advance(account->getRemainTime(TIMER_DAILY_CHARGES) * 1'000'000);
        play(1);
        EXPECT_TRUE(label("3/3"));
    }
}

class BossDungeonLobby : public ModeTest {
protected:
    void SetUp() override {
        logIn();
        enter(&NetworkManagerBase::SendEnterBossDungeonRequest, LOBBY_BOSS_DUNGEON);
    }
    LobbyBossDungeonBattleManager& screen() { return *lobby->screen<LobbyBossDungeonBattleManager>(); }
    // Looks through the nodes the running layer has drawn; one skeleton among them is enough.
    bool showsFigure() const {
        return std::ranges::any_of(director.runningLayer()->drawnNodes(), [](const platform::Node* node) {
            return dynamic_cast<const platform::Skeleton*>(node);
        });
    }

    BossDungeonBattleInfo& dungeon = account->bossDungeon;
};

TEST_F(BossDungeonLobby, AVictoryOpensTheNextStage) {
    tapText(startKey);
    ASSERT_TRUE(fights());
    EXPECT_FALSE(showsFigure());
    battle->setState(BATTLE_WON);
    ASSERT_TRUE(showsResult());
    EXPECT_TRUE(label("3,000"));
    leaveResult();
    EXPECT_TRUE(dungeon.stages[1].open);
    EXPECT_FALSE(dungeon.stages[2].open);
}

// The last try is used before midnight and the battle ends after it. The new day brings 3 tries
// and this battle takes one of them, hence 2/3. Phone and server keep separate clocks, so both are
// moved by a day.
TEST_F(BossDungeonLobby, ABattleThatEndsAfterMidnightIsOneOfTheNewDay) {
    account->set(ACCOUNT_BOSS_DUNGEON_LEFT, 1);
    tapText(startKey);
    ASSERT_TRUE(fights());
    constexpr int day = 86'400;
    platform::Clock::advance(int64_t{day} * 1'000'000);
    server.order("time " + std::to_string(serverStart + day));
    battle->setState(BATTLE_LOST);
    ASSERT_TRUE(showsResult());
    leaveResult();
    EXPECT_TRUE(label("2/3"));
    expectSameAfterNewLogin();
}

TEST_F(BossDungeonLobby, TheDeckEditorReturnsToDayAndStageAndNoFigureStaysBehind) {
    // Three days on, modulo 7, is never the day shown now, so a screen that fell back to today
    // would be caught.
    const int day = (screen().shownDay + 3) % 7;
    screen().doButtonDaySelect(day);
    screen().doButtonSelectStage(4);
    tapText("편성");
    ASSERT_EQ(lobby->state, LOBBY_UNIT_SELECT);
    play(framesPerSecond);
    pressKey(platform::Key::Back);
    ASSERT_TRUE(ScreenTest::reaches(LOBBY_BOSS_DUNGEON));
    EXPECT_EQ(screen().shownDay, day);
    EXPECT_EQ(screen().selectedStage, 4);
    play(1);
    // The figure has to be back here, or its absence at the end would prove nothing.
    EXPECT_TRUE(showsFigure());

    lobby->setState(LOBBY_HOME, false);  // not by its back key
    play(1);
    EXPECT_FALSE(showsFigure());
}

TEST_F(BossDungeonLobby, StartsNothingOnAnotherDayWithoutTriesOrWithoutAStage) {
    const int today = screen().shownDay;
    screen().doButtonDaySelect((today + 1) % 7);
    play(1);
    tapText(startKey);

    screen().doButtonDaySelect(today);
    account->set(ACCOUNT_BOSS_DUNGEON_LEFT, 0);
    play(1);
    tapText(startKey);

    // With a try in hand again, the refusals that follow cannot come from a lack of tries.
    account->set(ACCOUNT_BOSS_DUNGEON_LEFT, 1);
    // Stage values far out of range must still give a day from 0 to 6: 1,234,567 and 99 end at 6,
    // -35 at 0.
    for (const auto& [firstStage, day] : {std::pair{1'234'567, 6}, {99, 6}, {-35, 0}}) {
        dungeon.stages.assign(9, {.open = true, .value = firstStage});
        screen().init();
        EXPECT_EQ(screen().shownDay, day);
        play(1);
        tapText(startKey);
    }
    // Without any stage there is nothing to select, and init and the start key must cope with
    // that.
    dungeon.stages.clear();
    screen().init();
    play(1);
    tapText(startKey);
    EXPECT_EQ(server.order("received"), "");

    dungeon.canEditDeck = false;
    tapText("편성");
    EXPECT_TRUE(popupShows(461));
}

TEST_F(BossDungeonLobby, TheBossesPowerGrowsWithTheStage) {
    screen().doButtonDaySelect(0);
    // Five levels add 40 percent: 160 becomes 224, 8000 becomes 11200 and 60 becomes 84. HP counts
    // half, so the sum is 224 + 5600 + 84 = 5908.
    screen().doButtonSelectStage(0);
    // Level 5 at 8 percent each: attack 160, HP 8000, defence 60.
    EXPECT_EQ(screen().getBossPower(), 224 + 11200 / 2 + 84);
}

}  // namespace
