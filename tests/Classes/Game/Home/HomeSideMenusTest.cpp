/*
 * Tests the buttons around the home base: their tutorial numbers, the events and packages among
 * them, attendance, and the rankings of Play Games. Conditions are set directly in the account,
 * such as its login type, timers and events, and a frame is drawn before the labels are looked up.
 * Rewards run through a sub-state that leaves 0 when they begin and returns to it when they have
 * been closed.
 */
#include "Classes/Game/Home/LobbyMain.h"
#include "Classes/Game/Sdk/PGLogin.h"
#include "tests/fixtures/ScreenTest.h"

class HomeSideMenus : public ScreenTest {
protected:
    void SetUp() override {
        ScreenTest::SetUp();
        logIn();
        home = lobby->screen<LobbyMain>();
        frames(1);
    }
    // Takes the sub-state by reference because it changes while the loops run; a copy would keep
    // its first value. The first wait is needed because the rewards may not have begun, and 0
    // would then pass for finished.
    void closeRewards(const int& subState) {
        ASSERT_TRUE(until([&] { return subState != 0; }));
        ASSERT_TRUE(until([&] {
            lobby->doButtonNextProcReward();
            return subState == 0;
        }));
    }
    // By a tap on it, whose action is then undone.
    bool isButton(int number, const std::string& text) {
        // Finds the button by its text while the tutorial allows just this number, so it fires
        // only if both belong together. The result is kept before the mode ends; then the request
        // it may have sent is awaited and the home base restored.
        frames(1);
        graphics->tutorialMode = true;
        graphics->tutorialButton = number;
        graphics->tutorialButtonFired = false;
        tapText(text);
        const bool fired = graphics->tutorialButtonFired;
        graphics->tutorialMode = false;
        settles();
        lobby->setState(LOBBY_HOME, true);
        return fired;
    }

    LobbyMain* home = nullptr;
};

// Tutorials name a button by its number.
TEST_F(HomeSideMenus, ButtonsKeepTheirNumbers) {
    EXPECT_TRUE(isButton(28, "수확 상점"));
    EXPECT_TRUE(isButton(29, "보석 이벤트"));
    // Nothing has read the list since the two taps, so it holds the requests of both.
    EXPECT_EQ(server.order("received"), "56 58");

    // The numbers that follow must hold with this shop shut as well.
    account->timers[TIMER_SUPPLY_SHOP] = {};  // long over
    frames(2);
    EXPECT_FALSE(account->shops[SHOP_SUPPLY].open);
    const std::pair<int, const char*> buttons[] = {{32, "가방"},        {34, "캠페인"},   {42, "출석"},
                                                   {43, "우편"},        {45, "퀘스트"},   {46, "가이드"},
                                                   {48, "월간 보급권"}, {53, "특별 임무"}};
    for (const auto& [number, text] : buttons) EXPECT_TRUE(isButton(number, text)) << text;
}

TEST_F(HomeSideMenus, TheNinthEventOpensAThirdColumnAndAPushEventPaysOnce) {
    // Push events take places among the other events. These four fill the second column, and the
    // button looked for lands in the third, at x 1000.
    account->pushEvents = {{1, false}, {1, true}, {2, true}, {3, true}};
    frames(1);
    EXPECT_NEAR(label("알림 선물")->position.x, 1000, 1);

    const int jewels = account->get(ACCOUNT_JEWEL);
    // Just the first two stay, one of them with its reward still to be paid.
    account->pushEvents.resize(2);
    frames(1);
    tapText("알림 선물");
    ASSERT_TRUE(until([this] { return home->subState == MAIN_PUSH_REWARD; }));
    frames(1);
    pressKey(platform::Key::Back);
    EXPECT_FALSE(popup->isVisible()) << "it would ask whether to quit";
    closeRewards(home->subState);
    EXPECT_EQ(account->get(ACCOUNT_JEWEL), jewels + 10);
    EXPECT_FALSE(label("알림 선물"));
    expectSameAfterNewLogin();
}

TEST_F(HomeSideMenus, TheRowOfAchievementsIsShutAtEachEntry) {
    // The button for more is shown only for this kind of login.
    account->loginType = LOGIN_PLAYGAMES;
    frames(1);
    tapText("더보기");
    EXPECT_TRUE(label("순위표"));
    // Leaving for another screen and coming back must shut the row, though the screen itself is
    // kept.
    lobby->setState(LOBBY_WORLD_MAP, true);
    lobby->setState(LOBBY_HOME, true);
    frames(1);
    EXPECT_TRUE(label("더보기"));
    EXPECT_FALSE(label("순위표"));
}

TEST_F(HomeSideMenus, ABoughtPackageLosesItsButton) {
    EXPECT_TRUE(label("시작 패키지"));
    // A purchase is known by its event id. An existing event is copied to have its other fields
    // filled; push_back allows an element of the same vector.
    account->userEvents.push_back(account->userEvents.at(0));
    account->userEvents.back().eventId = 102;
    frames(1);
    EXPECT_FALSE(label("시작 패키지"));
}

TEST_F(HomeSideMenus, TheAttendanceBoardCollectsOnceForEachOpening) {
    server.order("result 101 1");
    lobby->doShowAttendance();
    // The board collects by itself, but not before it has been open for a while: after 0.8 seconds
    // nothing has been sent yet.
    play(0.8f);
    EXPECT_EQ(server.order("received"), "");
    ASSERT_TRUE(until([this] { return popup->isVisible(); }));
    answerPopup(true);
    play(0.2f);
    EXPECT_EQ(server.order("received"), "101") << "a refusal isn't tried again";
    pressKey(platform::Key::Back);
    ASSERT_TRUE(reaches(LOBBY_HOME));

    lobby->doShowAttendance();
    // Holds the network busy past the moment when the board would otherwise send. Once it is free,
    // the request must go out without another opening.
    network->busy = true;
    play(1.2f);
    EXPECT_EQ(server.order("received"), "") << "it waits for what is out";
    network->busy = false;
    closeRewards(lobby->popupCanvas.subState);
    EXPECT_EQ(lobby->rewardQueue.size(), 1u);
    EXPECT_EQ(account->attendance.daysAttended, 4);
    EXPECT_EQ(lobby->state, LOBBY_ATTENDANCE);
    expectSameAfterNewLogin();
}

TEST_F(HomeSideMenus, ScoresShowOnlyOnTheRestingHomeBaseOfAPlayerWhoIsSignedIn) {
    EXPECT_FALSE(label("더보기"));
    // Without a sign-in the ranking must not open, even when called directly.
    home->doShowRanking();
    EXPECT_EQ(home->subState, MAIN_NORMAL);

    account->loginType = LOGIN_PLAYGAMES;
    platform::PlayGames& service = platform::PlayGames::Instance();
    // The login type alone shows the button; the service's own sign-in comes later, so it is
    // awaited.
    service.signIn();
    ASSERT_TRUE(until([] { return PGLogin::Instance()->isSignedIn(); }));
    frames(1);
    tapText("더보기");
    savePicture("more_menu");
    tapText("순위표");
    EXPECT_EQ(service.shown, "leaderboards");

    lobby->doShowAttendance();
    // An overlay covers the home base, so the ranking must not open beneath it.
    home->doShowRanking();
    EXPECT_EQ(home->subState, MAIN_NORMAL);
    lobby->closeOverlay();

    service.scores["stages"] = 1200;
    PGLogin::Instance()->showLeaderboard("stages");
    play(0.5f);
    EXPECT_TRUE(label("1200"));
    savePicture("ranking");
    pressKey(platform::Key::Back);
    EXPECT_TRUE(until([this] { return home->subState == MAIN_NORMAL; }));
}
