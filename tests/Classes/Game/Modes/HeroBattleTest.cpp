/*
 * Plays hero battles from the lobby through their waves to the result and back. A run starts with
 * request 83; a won wave sends 84 and 85, and stopping or giving up sends 84 again. The fixture
 * kills units or gives up instead of fighting a battle out, then follows the popup's pages, and
 * keeps its own tally of entries and coins. The tests add refusals, lost answers and a lost
 * session to show that a run counts exactly once.
 */
#include <algorithm>
#include <string>

#include "Classes/Game/Battle/Hud/Results/HeroBattleSteps.h"
#include "Classes/Game/Battle/Units/PlayerHero.h"
#include "Classes/Game/Modes/Screens/LobbyHeroBattleManager.h"
#include "tests/fixtures/ModeTest.h"

namespace {

class HeroBattle : public ModeTest {
protected:
    // The two amounts are read after the entry has been answered, as the starting point for
    // expectRunOf.
    void SetUp() override {
        logIn();
        enter(&NetworkManagerBase::SendEnterMuhanWarRequest, LOBBY_HERO_BATTLE);
        screen().doButtonShowLeagueType();
        play(1);
        entries = account->get(ACCOUNT_HERO_BATTLE_LEFT);
        coins = account->get(ACCOUNT_BATTLE_COIN);
    }
    LobbyHeroBattleManager& screen() const { return *lobby->screen<LobbyHeroBattleManager>(); }
    HeroBattleInfo& record() const { return account->heroBattle; }

    // Asking for the received requests also empties the list, so later checks see only what was
    // sent after the start.
    void start() {
        tapText("전투 시작");
        ASSERT_TRUE(fights());
        server.order("received");
    }
    // Empty places are passed over. Members who wait unseen or whose motion is locked must fall as
    // well, so both flags are set before the motion.
    static void kill(Player* unit) {
        if (!unit) return;
        unit->invisible = false;
        unit->canChangeMotion = true;
        unit->setMotion(MOTION_DIE);
    }
    // Leads only up to the end of the wave. winWave goes on to the choice, which can't be reached
    // directly when refusals have to be read in between.
    void beatOpponent() {
        std::ranges::for_each(record().opponentUnits, kill);
        ASSERT_TRUE(reaches(BATTLE_HERO_NEXT_WAVE));
    }
    bool showsPage(eWaveStep page) {
        return until([=, this] { return hud->subState == page; });
    }
    bool offersChoice() {
        return until([this] { return label("그만하기") != nullptr; });
    }
    void winWave() {
        beatOpponent();
        ASSERT_TRUE(offersChoice());
    }
    // Goes by way of the pause, as the key for giving up belongs to it.
    void giveUp() {
        hud->setPause();
        hud->doButtonPause(InGameUI::PAUSE_GIVE_UP);
    }

    // Through the result to the lobby, where one run with so many victories has counted. Without
    // any it is a defeat.
    void expectRunOf(int wins) {
        // A defeat has its own result page, and it is left by a tap on the screen instead of a
        // button.
        const eRunEndStep result = wins > 0 ? RUN_SHOWS : RUN_DEFEAT_SHOWS;
        ASSERT_TRUE(until([&] { return battle->state == BATTLE_WON && hud->subState == result; }));
        play(3 * framesPerSecond / 2);
        savePicture("HeroRunOf" + std::to_string(wins));
        EXPECT_EQ(record().run.coins, 20 * wins);
        wins > 0 ? tapText("확인") : tap({640, 520});
        ASSERT_EQ(arrival(), LOBBY_HERO_BATTLE);
        // The expected amounts move along with the account, so a test may call this after several
        // runs. Two victories add 40 coins and use up one entry.
        EXPECT_EQ(account->get(ACCOUNT_HERO_BATTLE_LEFT), --entries);
        EXPECT_EQ(account->get(ACCOUNT_BATTLE_COIN), coins += 20 * wins);
    }

    int entries = 0;
    int coins = 0;
};

// ---- The lobby ----

TEST_F(HeroBattle, ALeagueIsAnnouncedOnce) {
    EXPECT_EQ(HeroBattleInfo().league, 1) << "the next start remembers it";
    screen().init();
    EXPECT_EQ(screen().subState, LobbyHeroBattleManager::IDLE);

    // A remembered league that differs from the current one brings the announcement; an equal one,
    // as above, doesn't.
    record().league = 0;
    screen().init();
    EXPECT_EQ(screen().subState, LobbyHeroBattleManager::ANNOUNCES_LEAGUE);
}

TEST_F(HeroBattle, TabAndListAgree) {
    tap({852, 144});
    EXPECT_EQ(server.order("received"), "") << "that league is listed";

    // After a refusal the list must still belong to the former league, or the tab would stand over
    // the wrong names.
    server.order("result 81 55");
    tapText("다이아");
    readError();
    EXPECT_EQ(record().rankersLeague, 1);

    play(1);
    tapText("다이아");
    ASSERT_TRUE(settles());
    // Opening the screen anew must keep the chosen list and not fall back to the own league.
    screen().init();  // as after the deck's screen
    EXPECT_EQ(record().rankersLeague, 4);
    EXPECT_EQ(screen().scroll.itemCount, 6);

    play(1);
    ASSERT_NO_FATAL_FAILURE(start());
    giveUp();
    expectRunOf(0);
    EXPECT_EQ(record().rankersLeague, 1) << "the run's end has brought the player's own";
}

TEST_F(HeroBattle, TheRankingShowsTheOwnTeamAsItFights) {
    const auto& rankers = record().deck.rankers;
    const auto own = std::ranges::find(
        rankers, account->userId, [](const NormalBattleInfo::Ranker& ranker) { return ranker.user->userId; });
    ASSERT_NE(own, rankers.end());
    // The ranker's power comes with the list and the other is worked out from the own deck, so the
    // two must count the same members.
    EXPECT_EQ(own->user->totalPower, record().deck.getTotalPower());
}

TEST_F(HeroBattle, ADragOfTheRewardsLeavesTheRankersAlone) {
    screen().doButtonShowReward();
    play(framesPerSecond);
    // The finger stays down while the popup is closed, and the list below must not take over its
    // movement.
    press(640, 450);
    play(1);
    move(640, 350);
    play(1);
    pressKey(platform::Key::Back);
    play(framesPerSecond);
    ASSERT_EQ(screen().subState, LobbyHeroBattleManager::IDLE);
    EXPECT_EQ(screen().scroll.target, screen().scroll.start);
}

TEST_F(HeroBattle, DoesWithoutMembersRankersAndHeroes) {
    // The info is opened for a ranker without members, and then the whole list vanishes under it.
    // Playing on shows that drawing copes with both.
    record().deck.rankers[0].user->members.clear();
    screen().doButtonShowRanKerInfo(1);
    play(5);
    record().deck.rankers.clear();
    record().deck.clearSlots();
    play(2);
    EXPECT_EQ(screen().subState, LobbyHeroBattleManager::IDLE);

    tapText("전투 시작");
    EXPECT_TRUE(popupShows(180));
    // The message comes from the client alone: without heroes no request is sent.
    EXPECT_EQ(server.order("received"), "");
}

TEST_F(HeroBattle, TheRewardsComeInBandsOfRanks) {
    tapText("순위 보상");
    play(15);
    EXPECT_TRUE(label("2 ~ 3") && label("4 ~ 10"));
    // The search would also find this inside a longer text such as 11 ~ 1 with more digits, so the
    // whole text is compared.
    const platform::Label* const first = label("1 ~ 1");
    EXPECT_FALSE(first && first->text() == "1 ~ 1") << "a single rank stands alone";
    EXPECT_TRUE(label("14,000"));
    tapText("골드 리그");
    EXPECT_TRUE(label("42,000"));
}

// ---- A run ----

TEST_F(HeroBattle, ThePopupRunsOnToTheNextWaveWithoutTheFallen) {
    ASSERT_NO_FATAL_FAILURE(start());
    kill(hud->heroPanel[0].hero);
    Player* const survivor = hud->heroPanel[1].hero;
    // An odd value that no refill would give, so the wave after this one shows whether wounds are
    // kept.
    survivor->set(PLAYER_HP, 77);
    ASSERT_NO_FATAL_FAILURE(winWave());
    EXPECT_EQ(server.order("received"), "84 85");

    for (const eWaveStep page : {WAVE_SHOWS_CARDS, WAVE_SHOWS_OPPONENT}) {
        ASSERT_TRUE(showsPage(page));
        // The countdown starts afresh on the page, so nobody is rushed by the time spent on the
        // one before.
        EXPECT_GT(lobby->autoRepeatCountdown, 4.5f);
    }
    ASSERT_TRUE(showsPage(WAVE_STARTS));
    EXPECT_GT(record().opponentUnits[1]->pos.x, battle->map->mapWidth) << "the others wait out of sight";
    ASSERT_TRUE(reaches(BATTLE_HERO_WAVE_START));
    EXPECT_EQ(std::ranges::count(record().cards, 0.0f, &HeroBattleInfo::BuffCard::level), 3);
    EXPECT_FALSE(hud->heroPanel[0].hero);
    EXPECT_FALSE(survivor->invisible) << "he is the first now";
    EXPECT_EQ(survivor->get(PLAYER_HP), 77);
    // The time of the wave is full again, although the first one has used some of it.
    EXPECT_EQ(battle->stage.timeLeft, 60);

    ASSERT_TRUE(reaches(BATTLE_RUNNING));
    ASSERT_NO_FATAL_FAILURE(winWave());
    tapText("그만하기");
    expectRunOf(2);
    EXPECT_EQ(record().deck.league.score, 3700u);
    expectSameAfterNewLogin();
}

TEST_F(HeroBattle, TapsSkipTheCountdownsUpToTheTenthVictory) {
    ASSERT_NO_FATAL_FAILURE(start());
    ASSERT_NO_FATAL_FAILURE(winWave());
    const Player& hero = *hud->heroPanel[0].hero;
    tapText("계속하기");
    play(1);
    tapText("공격력");
    // The card adds a tenth to the value the run began with, cut to a whole number: 105 becomes
    // 115.
    EXPECT_EQ(hero.get(PLAYER_ATT), static_cast<int>(record().baseStats[0].attack * 1.1f));
    tapText("전투 시작");
    // The short limit shows that the tap has started the wave, as the countdown alone would take
    // longer.
    ASSERT_TRUE(reaches(BATTLE_HERO_WAVE_START, 1));

    ASSERT_TRUE(reaches(BATTLE_RUNNING));
    ASSERT_NO_FATAL_FAILURE(winWave());
    // Set by hand instead of winning ten waves. The six seconds are longer than the countdown,
    // which therefore must not run on from here.
    record().run.streak = 10;
    play(6 * framesPerSecond);
    EXPECT_EQ(hud->subState, WAVE_SHOWS_TEAM);
    EXPECT_FALSE(label("계속하기"));
}

TEST_F(HeroBattle, EndsWithTheTeamTheTimeOrThePlayersWish) {
    // Three ways to lose: the whole team falls, the time runs out or the player gives up. They
    // must lead to the same report and the same result.
    const std::function<void()> ends[] = {
        [this] { std::ranges::for_each(hud->heroPanel, kill, &InGameUI::tagHEROINFOPANELINFO::hero); },
        [this] { battle->stage.timeLeft = 0; },
        [this] { giveUp(); },
    };
    for (const auto& end : ends) {
        ASSERT_NO_FATAL_FAILURE(start());
        end();
        ASSERT_TRUE(hears("84"));
        expectRunOf(0);
    }
    expectSameAfterNewLogin();
}

TEST_F(HeroBattle, BehindTheDefeatNobodyWalks) {
    ASSERT_NO_FATAL_FAILURE(start());
    auto& hero = dynamic_cast<PlayerHero&>(*hud->heroPanel[0].hero);
    const Player& waiting = *hud->heroPanel[1].hero;
    // A skill is under way when the run is given up, so the hero has something to finish behind
    // the result.
    ASSERT_TRUE(hero.doSkill(0));
    giveUp();
    ASSERT_TRUE(until([this] { return hud->subState == RUN_DEFEAT_SHOWS; }));

    play(20 * framesPerSecond);
    EXPECT_EQ(hero.motion, MOTION_IDLE);
    // The next hero would walk in from the left after a fallen one; at a negative position he is
    // still out of sight.
    EXPECT_LT(waiting.screenPos.x, 0);
}

TEST_F(HeroBattle, AfterAPauseNoKeyOfItIsLeft) {
    ASSERT_NO_FATAL_FAILURE(start());
    hud->setPause();
    play(2);
    // Two places of the pause are tapped in turn. By the end the fight must have resumed, and
    // nothing left of the pause may have stopped it again.
    tap({515, 560});
    tap({765, 560});
    EXPECT_EQ(battle->state, BATTLE_RUNNING);
}

// ---- Trouble ----

TEST_F(HeroBattle, ARefusedRequestIsSentAgainOrLeavesThingsAsTheyWere) {
    server.order("result 83 55");
    tapText("전투 시작");
    readError();
    EXPECT_FALSE(canvas->isInBattle());
    play(1);
    ASSERT_NO_FATAL_FAILURE(start());

    // Either request is refused once and sent again after its message, so the two messages are
    // read one after the other and the list shows both numbers twice.
    server.order("result 84 55");
    server.order("result 85 55");
    ASSERT_NO_FATAL_FAILURE(beatOpponent());
    readError();
    readError();
    ASSERT_TRUE(offersChoice());
    EXPECT_EQ(server.order("received"), "84 84 85 85");

    server.order("result 84 55");
    tapText("그만하기");
    ASSERT_TRUE(until([this] { return popup->isVisible(); }));
    // Longer than the countdown. If it ran on under the message, the next wave would start while
    // the player is being asked.
    play(6 * framesPerSecond);
    EXPECT_EQ(hud->subState, WAVE_SHOWS_TEAM) << "the countdown stands under the message";
    answerPopup(true);
    play(1);
    tapText("그만하기");
    expectRunOf(1);

    ASSERT_NO_FATAL_FAILURE(start());
    server.order("result 84 55");
    // There is no wave to go back to after giving up, so the result must come once the refused
    // report has gone through.
    giveUp();
    readError();
    expectRunOf(0);
    expectSameAfterNewLogin();
}

TEST_F(HeroBattle, NoWaveStartsWhileTheStopIsUnanswered) {
    ASSERT_NO_FATAL_FAILURE(start());
    ASSERT_NO_FATAL_FAILURE(winWave());
    // Leaves the page of the cards, so the stop is asked for on the last page before the wave.
    hud->doButtonHeroModeSelectBuff(0);
    play(1);
    // The request stays without an answer. Both the countdown, set to its last moment, and the
    // start key are then tried, and neither may leave the page.
    server.order("ignore 84");
    tapText("그만하기");
    lobby->autoRepeatCountdown = 0.1f;
    tapText("전투 시작");
    play(framesPerSecond);
    EXPECT_EQ(hud->subState, WAVE_SHOWS_OPPONENT);
}

TEST_F(HeroBattle, OutlastsALostConnectionAndCountsOnce) {
    // With either fault the server may have handled a request whose answer doesn't arrive. The
    // client sends it again, and the repeat must not use a second entry or pay twice.
    for (const std::string fault : {"close-after", "lose-reply"}) {
        SCOPED_TRACE(fault);
        server.order(fault + " 83");
        ASSERT_NO_FATAL_FAILURE(start());

        server.order(fault + " 84");
        server.order(fault + " 85");
        ASSERT_NO_FATAL_FAILURE(winWave());
        EXPECT_EQ(record().run.streak, 1);
        // The fault above was spent on the report of the wave, so the stop needs an order of its
        // own.
        server.order(fault + " 84");
        tapText("그만하기");
        expectRunOf(1);
    }
    expectSameAfterNewLogin();
}

TEST_F(HeroBattle, ASessionLostForGoodLeadsFromThePopupToTheTitle) {
    ASSERT_NO_FATAL_FAILURE(start());
    ASSERT_NO_FATAL_FAILURE(winWave());
    server.order("result 106 1");
    server.order("close");
    // More than one message may come before the battle is left, so whichever is open is answered
    // until then.
    ASSERT_TRUE(until([this] {
        if (popup->isVisible()) pressPopup();
        return !canvas->isInBattle();
    }));
    // The fixture's own version waits for states of the battle; this one waits for a state of the
    // lobby.
    EXPECT_TRUE(ScreenTest::reaches(LOBBY_TITLE));
}

}  // namespace
