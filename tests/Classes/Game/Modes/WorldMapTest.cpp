/*
 * Checks the map of chapters: the opening of a new chapter with its hero, the place of the cards
 * and the way into a chapter and back. The tests log in by themselves, because one of them has to
 * change the server's account before the login loads it. open() starts a new visit from the home
 * screen and fetches the map's screen, so settles() and whatever else uses that screen must come
 * after it.
 */
#include "Classes/Game/Modes/Screens/LobbyWorldMap.h"
#include "tests/fixtures/CampaignTest.h"

class WorldMap : public CampaignTest {
protected:
    void open() {
        lobby->state = LOBBY_HOME;
        lobby->setState(LOBBY_WORLD_MAP, true);
        world = lobby->screen<LobbyWorldMap>();
    }

    // As the first victory in 1-20 leaves the account, up to the banner.
    void openSecondChapter() {
        server.order("cleared 1 19");
        logIn();
        ASSERT_FALSE(hasThirdHero());
        // Stage 1-20 counted from 0. The server was told of 19 cleared stages, so this victory
        // completes the chapter.
        account->getNowChapter()->currentStage = 19;
        network->SendStageEndRequest(0, 19, true, {true, true, true}, 30);
        ASSERT_TRUE(until([this] { return lobby->newChapter && !network->busy; }));
        // Empties the list, so that the request of the opening is not mixed up with those before
        // it.
        server.order("received");

        open();
        play(4);
        ASSERT_TRUE(label("Chapter 2   끊어진 다리"));
    }

    bool hasThirdHero() const { return account->heroes[2]->get(PLAYER_OWNED); }
    bool settles() {
        return until([this] { return world->state == WORLD_MAP_NORMAL && !network->busy; });
    }

    LobbyWorldMap* world = nullptr;
};

TEST_F(WorldMap, TheSecondChapterBringsTheThirdHero) {
    openSecondChapter();
    // Marked as not done, or the tutorial would not start after the opening.
    account->setTutorialFinish(TUTORIAL_THIRD_HERO, false);
    tap({40, 30});  // the way back is covered too
    EXPECT_TRUE(hears("31"));
    ASSERT_TRUE(settles());
    ASSERT_TRUE(DialogueManager::Instance()->isTutorialRunning(TUTORIAL_THIRD_HERO));
    // Each check also taps, which leads through the dialogue line by line until it is over.
    ASSERT_TRUE(until([this] {
        tap(graphics->screenCentre);
        return !DialogueManager::Instance()->isTutorialRunning();
    }));
    EXPECT_TRUE(hears("80"));
    EXPECT_TRUE(hasThirdHero());
    EXPECT_EQ(graphics->findAnimation("msg_levelup"), nullptr);

    open();
    EXPECT_EQ(world->state, WORLD_MAP_NORMAL) << "it is shown once";
}

TEST_F(WorldMap, WithoutTheHeroTheOpeningEndsAllTheSame) {
    openSecondChapter();
    // All three strike request 31 in turn. The hero is still missing after each, so the opening
    // can be tried again in the same visit. Only the popup for 94 is answered with no, as a yes
    // would lead away from the map.
    for (const std::string fault : {"result 31 55", "result 31 94", "close-after 31"}) {
        SCOPED_TRACE(fault);
        server.order(fault);
        world->doButtonOpenEvent();
        ASSERT_TRUE(opensPopup());
        answerPopup(!fault.ends_with("94"));  // which offers the shop
        ASSERT_TRUE(settles());
        EXPECT_FALSE(hasThirdHero());
    }

    frames(1);
    pressKey(platform::Key::Back);
    EXPECT_TRUE(until([this] { return lobby->state == LOBBY_HOME; }));
}

TEST_F(WorldMap, NewChaptersOpenOneAVisit) {
    logIn();
    // Two chapters are waiting, and each visit may open only one, the lower first.
    account->normalChapters[2].newChapterShown = account->normalChapters[3].newChapterShown = false;
    for (const int chapter : {2, 3}) {
        // A waiting tutorial decides where the opening ends: with TUTORIAL_GEAR the player is sent
        // home, without one he stays on the map.
        lobby->pendingTutorial = chapter == 3 ? TUTORIAL_GEAR : TUTORIAL_NONE;
        open();
        EXPECT_EQ(account->get(ACCOUNT_CHAPTER), chapter);
        world->doButtonOpenEvent();
        EXPECT_EQ(lobby->state, chapter == 3 ? LOBBY_HOME : LOBBY_WORLD_MAP);
    }
}

TEST_F(WorldMap, TheFirstAndTheLastCardReachTheMiddle) {
    logIn();
    // The ends of the list are the hard cases, since a scroll that stopped at its edge would keep
    // these cards away from the middle, 640.
    for (const int chapter : {0, UserDataManager::chapters - 1}) {
        account->set(ACCOUNT_CHAPTER, chapter);
        open();
        play(3);
        EXPECT_NEAR(graphics->getScrollMenuPos(world->scroll, chapter), 640, 2) << chapter;
    }
}

TEST_F(WorldMap, AChapterOpensInItsOwnModeAndLeadsBackHome) {
    logIn();
    // The elite mode is left on to show that the map resets it on opening. The chosen chapter then
    // decides: the second opens in the normal mode and the first in the elite one.
    map->doButtonEliteMode(true);
    for (const int chapter : {1, 0}) {
        open();
        EXPECT_FALSE(account->eliteMode);
        play(1);
        // Called without a touch on a card, so it must do nothing; the tap below is what selects.
        world->doButtonSelectChapter(2);
        EXPECT_EQ(lobby->state, LOBBY_WORLD_MAP) << "not released";

        tapText(account->normalChapters[chapter].name);
        ASSERT_EQ(lobby->state, LOBBY_STAGE_SELECT);
        EXPECT_EQ(account->get(ACCOUNT_CHAPTER), chapter);
        EXPECT_EQ(account->eliteMode, chapter == 0);
        EXPECT_EQ(map->returnState, LOBBY_HOME);
    }
}
