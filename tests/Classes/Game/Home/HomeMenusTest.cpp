/*
 * Tests the menus of the home base: where each button leads, what a locked one says, and how a
 * guide quest presses one for the player. goHome() brings the lobby back to a quiet home base and
 * empties the server's list of requests, so that a case sees just its own. Buttons are tapped by
 * place or by their Korean text, and the outcome is read from the lobby's state, the dialogue and
 * that list.
 */
#include "Classes/Game/Home/LobbyMain.h"
#include "tests/fixtures/CampaignTest.h"
#include "tests/fixtures/GuildTest.h"

// The new account is of level 12: of the battle modes only the camp battle is locked.
class HomeMenus : public CampaignTest {
protected:
    void SetUp() override {
        CampaignTest::SetUp();
        logIn();
        home = lobby->screen<LobbyMain>();
        goHome();
    }

    void goHome() {
        lobby->setState(LOBBY_HOME, true);
        // The buttons are locked while a request is out, so a tap before this would be lost.
        ASSERT_TRUE(until([this] { return !network->busy; }));
        play(0.1f);
        server.order("received");
    }
    // Loads the guild straight into the client. Without members the player belongs to a guild
    // whose member list isn't known yet, a case that has its own message.
    void joinGuild(bool knowsMembers) {
        GuildMessage guild;
        if (knowsMembers) guild.members.push_back({.userId = 1});
        guild.load();
    }
    // True if a tutorial dialogue with this id is running and its first text contains the words,
    // so the level or stage filled into it is checked too.
    bool tells(int id, const std::string& words) const {
        return graphics->tutorialMode && dialogue()->getDialogueId() == id &&
               dialogue()->table.getString(0, 0).find(words) != std::string::npos;
    }

    LobbyMain* home = nullptr;
};

TEST_F(HomeMenus, EachButtonLeadsToItsScreenAndBack) {
    // The camp battle must be open on both sides: here for the button, and by the level on the
    // server for the request it sends.
    account->setBattleContentsOpen(CONTENT_CAMP_BATTLE, true);
    account->heroBattle.league = 1;  // it has been announced
    server.order("level 13");
    server.order("close");  // the server learns of the level at a login
    ASSERT_TRUE(hears("106"));
    // The place of each button across the screen, the state it leads to and the requests that
    // opening it sends; an empty text means none.
    const struct {
        float x;
        int state;
        const char* request;
    } cases[] = {
        {42, LOBBY_HEROES, ""},          {126, LOBBY_UNITS, ""},         {458, LOBBY_INFINITY, ""},
        {562, LOBBY_BOSS_DUNGEON, "90"}, {666, LOBBY_HERO_BATTLE, "82"}, {770, LOBBY_WORLD_BOSS, "113"},
        {914, LOBBY_CAMP_BATTLE, "93"},  {1058, LOBBY_GUILD_SEARCH, ""},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.state);
        goHome();
        tap({c.x, 680});
        ASSERT_TRUE(reaches(c.state));
        EXPECT_EQ(server.order("received"), c.request);
        frames(1);
        pressKey(platform::Key::Back);
        EXPECT_TRUE(reaches(LOBBY_HOME));
    }

    home->doButtonHeroMenu(LobbyMain::MENU_INVENTORY);
    EXPECT_EQ(lobby->state, LOBBY_INVENTORY);
}

TEST_F(HomeMenus, TheCampaignOpensTheCurrentStageInTheChaptersSavedMode) {
    account->set(ACCOUNT_CHAPTER, 0);
    account->eliteChoice[0] = true;
    // Stages are stored from 0, so 2 is the third stage.
    account->eliteChapters[0].currentStage = 2;
    tapText("캠페인");
    EXPECT_EQ(lobby->state, LOBBY_STAGE_SELECT);
    // The stage selection goes on to the mode selection by itself, without another tap.
    play(0.3f);
    EXPECT_EQ(lobby->state, LOBBY_MODE_SELECT);
    EXPECT_TRUE(account->eliteMode);
    EXPECT_EQ(currentStage(), 3);
}

TEST_F(HomeMenus, ALockedButtonTellsWhatOpensIt) {
    tapText("13레벨");
    EXPECT_TRUE(tells(236, "13레벨"));
    dialogue()->release();

    account->setTutorialFinish(TUTORIAL_EVOLUTION, false);
    lobby->guideQuestMove = 20;  // not one of the home base's
    frames(1);
    tapText("스테이지 5");
    EXPECT_TRUE(tells(237, "1-5"));
    // A locked button must also end the guide quest's move; left in place, it would still be
    // waiting after the dialogue.
    EXPECT_EQ(lobby->guideQuestMove, LobbyManager::noMove);
    EXPECT_EQ(lobby->state, LOBBY_HOME);
    EXPECT_EQ(server.order("received"), "");
}

TEST_F(HomeMenus, AModeThatCantBeEnteredLeavesTheHomeBaseAnswering) {
    // The server first refuses the request, then drops the connection after it. In both cases the
    // popup must leave the home base usable, which the last tap shows by getting through.
    for (const char* fault : {"result 82 120", "close-after 82"}) {
        SCOPED_TRACE(fault);
        server.order(fault);
        tapText("영웅 전투");
        ASSERT_TRUE(opensPopup());
        answerPopup(true);
        EXPECT_EQ(lobby->state, LOBBY_HOME);
        frames(1);
    }
    tapText("영웅 전투");
    EXPECT_TRUE(reaches(LOBBY_HERO_BATTLE));
}

// Tutorials wait for these marks.
TEST_F(HomeMenus, AnOpeningButtonPlaysOnceAndCanBePressedMeanwhile) {
    for (const int menu : {0, 3}) account->setPlayMainLobbyOpenMenu(menu);
    // Five seconds are enough for both animations to end and clear their marks. A mark left
    // standing would hold up the tutorial that waits for it.
    play(5);
    EXPECT_EQ(account->lobbyMenuOpening, (std::array<bool, 4>{}));
    EXPECT_GT(account->lobbyMenuTicker.main.frame, 0) << "the padlock again";

    account->setPlayMainLobbyOpenMenu(0);
    // After one frame the animation is still running, and the tap must count all the same.
    frames(1);
    tap({1058, 680});
    EXPECT_EQ(lobby->state, LOBBY_GUILD_SEARCH);
}

TEST_F(HomeMenus, AGuideQuestPressesTheButton) {
    // Sets a move and lets the home base act on it. With goesOn the move must stay for the next
    // screen to continue; otherwise it must be used up. The exchange also clears it for the next
    // case.
    const auto follow = [this](int move, int state, bool goesOn) {
        SCOPED_TRACE(move);
        goHome();
        lobby->guideQuestMove = move;
        frames(1);
        EXPECT_TRUE(reaches(state));
        EXPECT_EQ(std::exchange(lobby->guideQuestMove, LobbyManager::noMove), goesOn ? move : -1);
    };
    follow(11, LOBBY_SHOP, true);
    follow(13, LOBBY_INFINITY, false);
    follow(14, LOBBY_HEROES, false);
    follow(18, LOBBY_HEROES, true);
    follow(20, LOBBY_HOME, true);
    follow(27, LOBBY_UNITS, true);
    follow(29, LOBBY_WORLD_BOSS, false);
    // Without a guild this move ends at the search. Once the player has joined, the same move
    // leads to the guild and stays set.
    follow(24, LOBBY_GUILD_SEARCH, false);
    joinGuild(true);
    follow(23, LOBBY_GUILD_MAIN, false);
    follow(24, LOBBY_GUILD_MAIN, true);
    joinGuild(false);
    follow(25, LOBBY_HOME, false);  // or the message would come again in every frame
    EXPECT_TRUE(popupShows(774));
}
