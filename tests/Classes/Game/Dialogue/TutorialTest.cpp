/*
 * Plays the lobby's tutorials from login to their last row and compares the account with what the
 * server keeps. start() makes a beginner with chosen tutorials due, playsUntil() taps whatever the
 * dialogue lights or waits for, and expectKept() logs in anew to see that the result lasts. The
 * first group follows each lesson to its outcome. The second disturbs it with refusals, lost
 * replies, popups and another leader, and expects the player to be free afterwards. The last group
 * checks the locked buttons and the moment of the report with tables of its own.
 */
#include <functional>
#include <string>
#include <vector>

#include "Classes/Game/Dialogue/Taught.h"
#include "Classes/Game/Home/LobbyMain.h"
#include "tests/fixtures/ScreenTest.h"
#include "tests/fixtures/TableFile.h"

namespace {

// A beginner who has just one tutorial left.
class LobbyTutorial : public ScreenTest {
protected:
    void start(eTutorial tutorial, const std::vector<std::string>& orders = {}) {
        server.order("known beginner Player");
        server.order("tutorials " + std::to_string(~(1u << tutorial)));
        // These come after the mask, so a "tutorials" order among them replaces it and can leave
        // more than one due.
        for (const std::string& order : orders) server.order(order);
        ASSERT_NO_FATAL_FAILURE(logIn());
        ASSERT_TRUE(dialogue()->isTutorialRunning(tutorial));
    }

    // As fast as a player can who taps only where he is told to.
    bool playsUntil(const std::function<bool()>& condition) {
        for (int turn = 0; turn < 600 && settles(); ++turn) {
            if (condition()) return true;
            const int state = dialogue()->state;
            // A lit button goes first, as nothing else answers while it's lit. Then comes a
            // finished step, which is tapped where it points, and last a text or panel, which any
            // place closes.
            if (const auto lit = dialogue()->targetRect()) {
                tap({lit->x + lit->width / 2, lit->y + lit->height / 2});
            } else if (dialogue()->isStepComplete()) {
                tap(dialogue()->highlightPos);
            } else if (state == DialogueManager::TUTORIAL_SPOKEN ||
                       state == DialogueManager::TUTORIAL_PANEL) {
                tap(graphics->screenCentre);
            }
            // No time passes once the tap has met the condition, so the test sees the state as it
            // was reached.
            if (!condition()) play(0.1f);
        }
        ADD_FAILURE() << "tutorial " << dialogue()->getDialogueId() << " stands at row "
                      << dialogue()->getStep();
        return false;
    }
    bool playsToRow(int row) {
        // The row must also have its button lit, so this can't be used for rows that light none.
        return playsUntil([&] { return dialogue()->getStep() == row && dialogue()->targetRect(); });
    }
    bool playsToItsEnd() {
        return playsUntil(
            [this, id = dialogue()->getDialogueId()] { return !dialogue()->isTutorialRunning(id); });
    }

    // It isn't due again, and the server has done the same, also when it hears of it twice.
    void expectKept(eTutorial tutorial) {
        ASSERT_TRUE(settles());
        network->SendUpdateTutorialFlagRequest(tutorial);
        // The repeated report is only for the server, so nothing may follow its reply.
        network->setPostAction(nullptr);
        expectSameAfterNewLogin();
        EXPECT_TRUE(account->getTutorialFinish(tutorial));
        EXPECT_FALSE(dialogue()->isTutorialRunning());
    }

    int gold() const { return account->get(ACCOUNT_GOLD); }
    static constexpr int firstGold = 10'000;
};

// ---- The sample's tables ----

TEST_F(LobbyTutorial, TheInvasionIsFollowedByTheBase) {
    // Only bit 0 is set here, so the base's tutorial is still due and can follow.
    start(TUTORIAL_EVENTS, {"tutorials 1"});
    ASSERT_TRUE(playsToItsEnd());
    EXPECT_EQ(account->get(ACCOUNT_JEWEL), 20);
    EXPECT_TRUE(account->getTutorialFinish(TUTORIAL_EVENTS));
    EXPECT_TRUE(dialogue()->isTutorialRunning(TUTORIAL_BASE));
}

TEST_F(LobbyTutorial, TheBaseProducesAndTheFirstStageStarts) {
    start(TUTORIAL_BASE);
    ASSERT_TRUE(playsToItsEnd());
    // The report has to reach the server ahead of request 28.
    EXPECT_TRUE(hears("80 28"));
    EXPECT_EQ(account->get(ACCOUNT_MATERIAL1), 400);
    EXPECT_EQ(account->stageDeck.getSlot(1), account->findUnit(Taught::evolvedUnit));
    expectKept(TUTORIAL_BASE);
}

TEST_F(LobbyTutorial, SkillsRise) {
    start(TUTORIAL_SKILL, {"cleared 1 1"});
    ASSERT_TRUE(playsToItsEnd());
    EXPECT_EQ(account->heroes[0]->skills[0].get(SKILL_LEVEL), 2);
    EXPECT_EQ(account->findUnit(Taught::evolvedUnit)->skills[0].get(SKILL_LEVEL), 2);
    expectKept(TUTORIAL_SKILL);
}

TEST_F(LobbyTutorial, AnEnchantedUnitJoinsTheDeck) {
    start(TUTORIAL_ENCHANT, {"cleared 1 3"});
    ASSERT_TRUE(playsToItsEnd());
    const PlayerInfo* const unit = account->findUnit(Taught::enchantedUnit);
    EXPECT_EQ(unit->get(PLAYER_ENCHANT), 1);
    EXPECT_EQ(account->stageDeck.getSlot(2), unit);
    // The gold is back at its first amount, so the lesson has cost the player nothing.
    EXPECT_EQ(gold(), firstGold);
    expectKept(TUTORIAL_ENCHANT);
}

TEST_F(LobbyTutorial, TheHeadquartersRise) {
    start(TUTORIAL_HEADQUARTERS, {"cleared 1 4"});
    ASSERT_TRUE(playsToItsEnd());
    EXPECT_EQ(account->findPlayer(OBJECT_OWN_BASE)->get(PLAYER_LEVEL), 2);
    EXPECT_EQ(gold(), firstGold);
    EXPECT_EQ(account->get(ACCOUNT_MATERIAL1), 300 - 150);
    // From here on this name hides the method gold(), which can't be called below.
    const Reward& gold = account->mails.back()->rewards.front();
    EXPECT_EQ(gold.code, ITEM_GOLD);
    EXPECT_EQ(gold.amount, 1000);
    expectKept(TUTORIAL_HEADQUARTERS);
}

TEST_F(LobbyTutorial, TheHeadquartersRiseForFreeWithoutTheirIron) {
    // One iron short of the 150 that the rise costs above.
    start(TUTORIAL_HEADQUARTERS, {"cleared 1 4", "item 300010 149"});
    ASSERT_TRUE(playsToItsEnd());
    EXPECT_EQ(account->findPlayer(OBJECT_OWN_BASE)->get(PLAYER_LEVEL), 2);
    EXPECT_EQ(gold(), firstGold);
    expectKept(TUTORIAL_HEADQUARTERS);
}

// The server knows of neither work.
TEST_F(LobbyTutorial, WorkEndsAsTaughtAlsoWhenItsTimeRunsOut) {
    // A fatal failure only leaves this lambda, which is why its calls are wrapped.
    const auto waitsADayAt = [this](int row) {
        ASSERT_TRUE(playsToRow(row));
        // A day in microseconds is 86,400,000,000, too much for an int, so the product starts with
        // an int64_t.
        platform::Clock::advance(int64_t{24} * 3600 * 1'000'000);
        play(1);
        ASSERT_TRUE(playsToItsEnd());
    };
    start(TUTORIAL_HEADQUARTERS, {"cleared 1 4"});
    ASSERT_NO_FATAL_FAILURE(waitsADayAt(5));
    EXPECT_EQ(account->findPlayer(OBJECT_OWN_BASE)->get(PLAYER_LEVEL), 2);
    expectKept(TUTORIAL_HEADQUARTERS);

    // start() logs in again below, which needs the old connection gone.
    network->doActionDisconnect();
    start(TUTORIAL_BASE, {"cleared 1 0"});
    ASSERT_NO_FATAL_FAILURE(waitsADayAt(6));
    expectKept(TUTORIAL_BASE);
}

TEST_F(LobbyTutorial, AUnitEvolvesWithTheCellsOfASummons) {
    start(TUTORIAL_EVOLUTION, {"cleared 1 5"});
    ASSERT_TRUE(playsToItsEnd());
    EXPECT_EQ(account->findUnit(Taught::evolvedUnit)->get(PLAYER_EVOLUTION), 2);
    EXPECT_EQ(account->getItemAmount(Taught::evolutionCell), 10);
    EXPECT_TRUE(account->guideQuestPending);
    expectKept(TUTORIAL_EVOLUTION);
}

TEST_F(LobbyTutorial, AWeaponIsWornLevelledAndEnchanted) {
    start(TUTORIAL_GEAR, {"cleared 1 2"});
    ASSERT_TRUE(playsToItsEnd());
    ASSERT_EQ(account->gear.size(), 1);
    const ItemInfo& weapon = *account->gear[0];
    EXPECT_NE(weapon.uid, 0);
    EXPECT_EQ(weapon.wearer, account->heroes[0].get());
    EXPECT_EQ(weapon.get(GEAR_LEVEL), 2);
    EXPECT_EQ(weapon.get(GEAR_ENCHANT), 1);
    expectKept(TUTORIAL_GEAR);
}

TEST_F(LobbyTutorial, AWeaponRisesInGradeBesideTheWornOne) {
    // The mask leaves bits 7 and 8 open, so the lessons on gear and on its grade are both due.
    start(TUTORIAL_GEAR, {"cleared 1 5", "tutorials 0xfffffe7f"});
    ASSERT_TRUE(playsToItsEnd());
    // Entering the home screen anew is what starts the next tutorial that is due.
    lobby->setState(LOBBY_HOME, true);
    ASSERT_TRUE(dialogue()->isTutorialRunning(TUTORIAL_GEAR_GRADE));
    ASSERT_TRUE(playsToItsEnd());
    ASSERT_EQ(account->gear.size(), 2);
    EXPECT_EQ(account->gear[1]->get(GEAR_ID), 705101);
    EXPECT_EQ(gold(), firstGold + 15'000);
    expectKept(TUTORIAL_GEAR_GRADE);
}

TEST_F(LobbyTutorial, EachModeIsShownOnItsScreen) {
    const std::pair<eTutorial, eLobbyState> modes[] = {{TUTORIAL_HERO_BATTLE, LOBBY_HERO_BATTLE},
                                                       {TUTORIAL_INFINITY, LOBBY_INFINITY},
                                                       {TUTORIAL_BOSS_DUNGEON, LOBBY_BOSS_DUNGEON},
                                                       {TUTORIAL_WORLD_BOSS, LOBBY_WORLD_BOSS}};
    // Bits 9 to 12 are open, one for each mode. The list above has to name them in the order in
    // which they come up.
    start(TUTORIAL_HERO_BATTLE, {"level 11", "tutorials 0xffffe1ff"});
    for (const auto& [tutorial, screen] : modes) {
        ASSERT_TRUE(dialogue()->isTutorialRunning(tutorial)) << tutorial;
        ASSERT_TRUE(playsToItsEnd());
        EXPECT_EQ(lobby->state, screen);
        lobby->setState(LOBBY_HOME, true);
    }
    expectKept(TUTORIAL_WORLD_BOSS);
}

// ---- Nobody is locked in ----

TEST_F(LobbyTutorial, ARefusedStartEndsTheWayToTheNextStage) {
    // The player has none of the item left, so the start of the stage is refused with a popup.
    start(TUTORIAL_NEXT_STAGE, {"cleared 1 2", "item 300009 0"});
    ASSERT_TRUE(playsToItsEnd());
    EXPECT_EQ(account->getNowChapter()->currentStage, 2);
    answerPopup(false);
    EXPECT_FALSE(graphics->tutorialMode);
    // The way wasn't completed, so it stays due and nothing is reported.
    EXPECT_FALSE(account->getTutorialFinish(TUTORIAL_NEXT_STAGE));
    EXPECT_EQ(server.order("received"), "");
}

// As when a level-up on another screen starts it: the base is entered anew, and its invasion is over.
TEST_F(LobbyTutorial, NoInvasionIsWaitedForThatIsOver) {
    start(TUTORIAL_EVENTS);
    // Ends the running tutorial without finishing it, so it's still due.
    dialogue()->release();
    lobby->setState(LOBBY_HEROES, true);
    // Starts it away from the base. On coming home it must not wait for an invasion that won't
    // appear.
    account->checkTutorial(true);
    lobby->setState(LOBBY_HOME, true);
    ASSERT_TRUE(dialogue()->isTutorialRunning(TUTORIAL_EVENTS));
    ASSERT_TRUE(playsToItsEnd());
    expectKept(TUTORIAL_EVENTS);
}

TEST_F(LobbyTutorial, TheWayToTheNextStageWaitsForALinkedBuilding) {
    constexpr int ironworks = 600101;
    start(TUTORIAL_NEXT_STAGE, {"cleared 1 2"});
    dialogue()->release();
    LobbyMain* const home = lobby->screen<LobbyMain>();
    home->doButtonBuilding(ironworks);
    play(1);
    home->doLinkBuildingPopup(OBJECT_OWN_BASE);
    play(2);
    ASSERT_TRUE(home->isBuildingPopupOpen());
    // The linked building's popup is still open, and the tutorial holds back until it's hidden.
    EXPECT_FALSE(dialogue()->isTutorialRunning());

    home->doHideBuildingPopup();
    play(1);
    EXPECT_TRUE(dialogue()->isTutorialRunning(TUTORIAL_NEXT_STAGE));

    home->doLinkBuildingPopup(OBJECT_OWN_BASE);
    play(1);
    EXPECT_FALSE(home->isBuildingPopupOpen()) << "it would cover the tutorial's button";
}

// What a building produces may be ready while a shop lies over its popup.
TEST_F(LobbyTutorial, TheWayToTheNextStageStartsBeneathNoShop) {
    constexpr int ironworks = 600101;
    start(TUTORIAL_NEXT_STAGE, {"cleared 1 2"});
    dialogue()->release();
    PlayerInfo& record = *account->findPlayer(ironworks);
    record.workState = WORK_PRODUCING;
    // One minute ahead, so the work is still going on when the popup opens. Further down its end
    // is set to now, and it finishes beneath the shop.
    record.workEnd = app::FTAddMin(app::FTGetNow(), 1);
    LobbyMain* const home = lobby->screen<LobbyMain>();
    home->doButtonBuilding(ironworks);
    play(1);
    lobby->doShowShop();
    record.workEnd = app::FTGetNow();
    play(1);
    EXPECT_FALSE(home->isBuildingPopupOpen());
    // The building's popup is gone, but the tutorial would start under the shop. It waits until
    // the Back key has closed that too.
    EXPECT_FALSE(dialogue()->isTutorialRunning());

    pressKey(platform::Key::Back);
    EXPECT_TRUE(until([this] { return dialogue()->isTutorialRunning(); }));
}

TEST_F(LobbyTutorial, AfterARefusalItComesAgainAndGivesNothingTwice) {
    // The second order has the server refuse request 34 with result 7.
    start(TUTORIAL_GEAR, {"cleared 1 2", "result 34 7"});
    // Taken after the login, so it includes what the lesson hands out at its start. The same
    // amount after the second start shows that nothing was added.
    const int goldWithGift = gold();
    ASSERT_TRUE(playsToItsEnd());
    answerPopup(true);
    EXPECT_FALSE(graphics->tutorialMode);
    EXPECT_FALSE(account->getTutorialFinish(TUTORIAL_GEAR));

    lobby->setState(LOBBY_HOME, true);
    EXPECT_EQ(account->gear.size(), 2);
    EXPECT_EQ(gold(), goldWithGift);
    ASSERT_TRUE(playsToItsEnd());
    expectKept(TUTORIAL_GEAR);
}

TEST_F(LobbyTutorial, AnotherLeaderTakesNoLessonFromTheFirstHero) {
    // Bits 2, 7 and 8 are open: skill, gear and grade of gear.
    start(TUTORIAL_SKILL, {"cleared 1 5", "tutorials 0xfffffe7b"});
    // The lessons are about Taught::hero, so they must find him although he no longer leads.
    account->stageDeck.setLeader(account->findHero(2));
    for (const eTutorial tutorial : {TUTORIAL_SKILL, TUTORIAL_GEAR, TUTORIAL_GEAR_GRADE}) {
        ASSERT_TRUE(dialogue()->isTutorialRunning(tutorial)) << tutorial;
        ASSERT_TRUE(playsToItsEnd());
        lobby->setState(LOBBY_HOME, true);
    }
    // The leader was changed only on this side. He is put back before the account is compared with
    // that of a new login.
    account->stageDeck.setLeader(account->findHero(Taught::hero));
    expectKept(TUTORIAL_GEAR_GRADE);
}

TEST_F(LobbyTutorial, ALostReplyLeavesThePlayerFree) {
    start(TUTORIAL_BOSS_DUNGEON, {"level 7"});
    // The server takes the request but its answer never arrives, so the tutorial waits for
    // something that won't come.
    server.order("lose-reply " + std::to_string(Request::EnterBossDungeon));
    ASSERT_TRUE(playsToItsEnd());
    answerPopup(true);
    EXPECT_FALSE(graphics->tutorialMode);
    EXPECT_FALSE(account->getTutorialFinish(TUTORIAL_BOSS_DUNGEON));
}

TEST_F(LobbyTutorial, ItsReportOutlastsTheConnection) {
    // The connection closes at the report and its reply is lost. The report must get through on a
    // new one without giving the weapon twice.
    start(TUTORIAL_GEAR, {"cleared 1 2", "close-after 80", "lose-reply 80"});
    ASSERT_TRUE(playsToItsEnd());
    ASSERT_EQ(account->gear.size(), 1);
    EXPECT_NE(account->gear[0]->uid, 0);
    expectKept(TUTORIAL_GEAR);
}

TEST_F(LobbyTutorial, AfterALostConnectionItStartsAnew) {
    start(TUTORIAL_GEAR, {"cleared 1 2"});
    ASSERT_TRUE(playsToRow(15));
    network->doActionDisconnect();
    EXPECT_FALSE(graphics->tutorialMode);

    logIn();
    // The lesson starts again with both its weapons, and one of them is gone by the end. Leftovers
    // from the broken attempt would raise either count.
    EXPECT_EQ(account->gear.size(), 2);
    ASSERT_TRUE(playsToItsEnd());
    EXPECT_EQ(account->gear.size(), 1);
    expectKept(TUTORIAL_GEAR);
}

// ---- Any table ----

TEST_F(LobbyTutorial, OnlyTheLitButtonAnswers) {
    start(TUTORIAL_SKILL, {"cleared 1 1"});
    ASSERT_TRUE(playsToRow(1));
    // The button beside the lit one. value() throws if it has no area, so the test can't go on to
    // tap nowhere.
    const Rect units = graphics->getButtonArea(graphics->tutorialButton + 1).value();
    tap({units.x + units.width / 2, units.y + units.height / 2});
    pressKey(platform::Key::Back);
    frames(2);
    EXPECT_EQ(lobby->state, LOBBY_HOME);
    EXPECT_FALSE(popup->isVisible());
    EXPECT_EQ(dialogue()->getStep(), 1);

    dialogue()->release();
    // No button stays lit, or the lobby would keep answering to that one alone.
    EXPECT_EQ(graphics->tutorialButton, -1);
}

TEST_F(LobbyTutorial, ItIsReportedShortlyBeforeItsEnd) {
    constexpr int never = -1;
    const struct {
        eTutorial tutorial;
        int rows;
        int reportedAt;
    } cases[] = {
        {TUTORIAL_SKILL, 10, 8},   {TUTORIAL_BASE, 10, 9},           {TUTORIAL_RESCUE, 10, 2},
        {TUTORIAL_INFINITY, 1, 0}, {TUTORIAL_NEXT_STAGE, 10, never}, {TUTORIAL_WORLD_BOSS, 0, 0},
    };
    logIn();
    for (const auto& c : cases) {
        SCOPED_TRACE(c.tutorial);
        // Every row just waits, so the step moves on by itself and only its number matters.
        const std::vector<std::vector<int>> waits(c.rows, {0, DialogueManager::TUTORIAL_WAIT, 0, 0, 0, 0, 1});
        const std::vector<std::vector<std::string>> texts(c.rows, {""});
        writeDownload("waits.dat", c.rows > 0 ? TableFile::grid(waits, texts) : ByteBuffer());
        account->setTutorialFinish(c.tutorial, false);
        dialogue()->init(c.tutorial, true);
        // This replaces the table that init() has chosen, so it has to come second.
        dialogue()->table.load("waits", false);

        int reportedAt = never;
        ASSERT_TRUE(until([&] {
            // Looked at in each frame, and only the first step with the flag set is kept. Of ten
            // rows the skill's tutorial reports at 8 and the rescue's already at 2; a table with
            // one row or none reports at 0.
            if (reportedAt == never && account->getTutorialFinish(c.tutorial))
                reportedAt = dialogue()->getStep();
            return !dialogue()->isTutorialRunning() && !network->isWaiting();
        }));
        EXPECT_EQ(reportedAt, c.reportedAt);
        // Exactly one report, or none at all for the tutorial that doesn't send its own.
        EXPECT_EQ(server.order("received"), c.reportedAt == never ? "" : "80");
    }
}

}  // namespace
