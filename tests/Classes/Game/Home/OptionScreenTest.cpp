/*
 * Drives the lobby's option window through real taps, typed text and the Back key, then checks the
 * stored settings, the messages the test server hears and the labels on screen. Each test logs in
 * through SetUp, and open() must run before anything uses options, since it fetches that pointer.
 * Some steps call the window's methods directly where a tap isn't the point. What one step changes
 * in settings and account is carried into the next, so the order within a test matters.
 */
#include <set>

#include "Classes/Game/Home/LobbyOption.h"
#include "engine/KSSound.h"
#include "engine/bridge/KS.h"
#include "tests/fixtures/ScreenTest.h"

class OptionScreen : public ScreenTest {
protected:
    void SetUp() override {
        ScreenTest::SetUp();
        logIn();
    }
    void open(int tab) {
        options = lobby->screen<LobbyOption>();
        lobby->doShowOption(tab);
        play(0.5f);
    }
    void close() {
        pressKey(platform::Key::Back);
        ASSERT_TRUE(reaches(LOBBY_HOME));
    }
    // The tap in the middle comes first so that the typed text goes to the coupon box, and two
    // frames pass before the reward button is pressed. The box must already be open. A failed
    // ASSERT here leaves this helper but not the calling test.
    void enterCoupon(const std::string& code) {
        tap(graphics->screenCentre);
        input.type(code);
        frames(2);
        tapText("보상 받기");
        ASSERT_TRUE(settles());
    }
    bool hasCouponBox() const { return graphics->layer->findByTag(99999) != nullptr; }

    static constexpr Vec2 closeKey{1144, 78};
    platform::Settings& settings() const { return platform::Settings::Instance(); }
    LobbyOption* options = nullptr;
};

TEST_F(OptionScreen, AChoiceHoldsAtOnceAndTheListBeneathKeepsItsDrag) {
    // The list beneath gets a drag area of width 3, which the last line looks for again once the
    // window has come and gone.
    graphics->setScrollRect(1, 2, 3, 4);
    open(LobbyOption::TAB_OPTIONS);
    // Off comes first, so the second round proves that each row can be switched back. The keys at
    // x 960 turn a row off and those at 760 turn it on, with the four rows 117 apart.
    for (const bool on : {false, true}) {
        for (const float y : {217.0f, 334.0f, 451.0f, 568.0f}) tap({on ? 760.0f : 960.0f, y});
        EXPECT_EQ(settings().getString("LOWGRAPHIC"), on ? "HIGH" : "LOW");
        EXPECT_EQ(KSSound::Instance()->isEffectOn(), on);
        EXPECT_EQ(KSSound::Instance()->isMusicOn(), on);
        EXPECT_EQ(settings().getBool("KEEP_ON_SCREEN"), on);
    }
    close();
    EXPECT_EQ(graphics->getDragArea().rect.width, 3);
}

TEST_F(OptionScreen, NotificationsAreSentOnceAndOutliveALogOut) {
    open(LobbyOption::TAB_NOTIFICATIONS);
    tap({1049, 592});  // the last kind
    EXPECT_EQ(settings().getString("PUSH10"), "OFF");
    tap({960, 204});  // all of them
    server.order("send 0x1008");
    ASSERT_TRUE(hears("23 26 118 163"));
    frames(1);
    EXPECT_FALSE(label(graphics->getStrData(844))) << "also once the account has come anew";
    close();
    EXPECT_TRUE(hears("167"));

    // Opened and closed without touching a switch, before the next change is made.
    open(LobbyOption::TAB_NOTIFICATIONS);
    close();
    open(LobbyOption::TAB_GAME_INFO);
    // The page stays open after this change. The 167 is awaited while the log-out question is
    // still unanswered, so sending can't depend on closing the window.
    options->doButtonPushOnOff(PUSH_SUPPLY, false);
    const auto chosen = account->pushSwitches;
    tapText("로그아웃");
    EXPECT_TRUE(popupShows(854));
    EXPECT_TRUE(hears("167"));
    answerPopup(true);
    EXPECT_EQ(lobby->state, LOBBY_TITLE);
    EXPECT_EQ(settings().getInt("LOGIN_TYPE", -1), LOGIN_NONE);
    EXPECT_EQ(account->nickname, "") << "as a new player's suggestion";

    // Logging out has left LOGIN_NONE in the settings, so a login type is put back before the
    // second login.
    settings().setInt("LOGIN_TYPE", LOGIN_PASSWORD);
    logIn();
    EXPECT_EQ(account->pushSwitches, chosen);
}

TEST_F(OptionScreen, ThePhoneAnnouncesWhatTheSwitchesAllow) {
    // What is under way from the start.
    constexpr int firstSupply = 40002;
    constexpr int secondSupply = 40003;
    constexpr int stamina = 300009;
    constexpr int building = 20005;
    constexpr int ironworks = 600101;
    constexpr int mission = 9'000'002;
    // Stands for the phone's own list: showing adds the id from the call's third argument,
    // cancelling removes the id from its first. Being a set, it doesn't tell an id announced twice
    // from one announced once.
    std::set<int> announced;
    platform::Java& java = platform::Java::Instance();
    java.answer(KS::activityClass, "showLocalNotification", "(Ljava/lang/String;II)V", [&](const auto& call) {
        announced.insert(std::get<int>(call[2]));
        return platform::JavaValue();
    });
    java.answer(KS::activityClass, "cancelLocalNotification", "(I)V", [&](const auto& call) {
        announced.erase(std::get<int>(call[0]));
        return platform::JavaValue();
    });

    // All but the building's end comes at night. One notification stands for both ironworks.
    account->set(ACCOUNT_STAMINA, account->get(ACCOUNT_MAX_STAMINA) - 1);
    account->findPlayer(building)->workEnd = app::FTAddHour(app::FTGetNow(), 8);
    // The second ironworks, 600103, ends four minutes after the first, yet the expected set holds
    // 600101 alone.
    PlayerInfo& nextIronworks = *account->findPlayer(ironworks + 2);
    nextIronworks.workState = WORK_PRODUCING;
    nextIronworks.workEnd = app::FTAddMin(account->findPlayer(ironworks)->workEnd, 4);

    const std::set all{firstSupply, secondSupply, stamina, building, ironworks, mission};
    // Each row gives what must remain with that one kind off. PUSH_SUPPLY takes away 40002 and
    // 40003 and PUSH_TIMED takes away the other four, so those two split the whole set between
    // them.
    const struct {
        int kind;
        std::set<int> left;
    } cases[] = {
        {PUSH_MASTER, {}},
        {PUSH_NIGHT, {firstSupply, secondSupply, building}},
        {PUSH_SUPPLY, {stamina, building, ironworks, mission}},
        {PUSH_TIMED, {firstSupply, secondSupply}},
    };
    for (const auto& c : cases) {
        // Switching on last brings the full set back, so that every case starts from the same
        // state.
        for (const bool on : {false, true}) {
            open(LobbyOption::TAB_NOTIFICATIONS);
            options->doButtonPushOnOff(c.kind, on);
            close();
            EXPECT_EQ(announced, on ? all : c.left) << c.kind << ' ' << on;
        }
    }
}

TEST_F(OptionScreen, AWrongCouponLeavesAFreshBoxAndTheRightOnePays) {
    const int jewels = account->get(ACCOUNT_JEWEL);
    account->couponEntry = false;
    open(LobbyOption::TAB_GAME_INFO);
    EXPECT_FALSE(label("쿠폰 입력"));
    account->couponEntry = true;
    frames(1);
    tapText("쿠폰 입력");
    play(0.5f);
    tapText("보상 받기");
    EXPECT_EQ(server.order("received"), "") << "nothing is typed";

    enterCoupon("WRONG");
    answerPopup(true);
    frames(2);
    EXPECT_TRUE(hasCouponBox());
    EXPECT_FALSE(label("WRONG"));

    // The box left by the wrong code is used again without reopening it, which is why it had to
    // come back empty.
    enterCoupon("HARROWLINE");
    EXPECT_EQ(options->subState, LobbyOption::INNER_REWARDS);
    EXPECT_FALSE(hasCouponBox());
    // The number of presses isn't fixed: the reward steps are pressed on until the inner state is
    // gone.
    ASSERT_TRUE(until([this] {
        lobby->doButtonNextProcReward();
        return options->subState == LobbyOption::INNER_NONE;
    }));
    EXPECT_EQ(account->get(ACCOUNT_JEWEL), jewels + 100);

    // Opened once more so that there is a box for the new login to remove.
    options->doButtonEnterCoupon();
    expectSameAfterNewLogin();
    EXPECT_FALSE(hasCouponBox()) << "it goes with the lobby";
}

TEST_F(OptionScreen, TheWindowStaysUnderTheTerms) {
    open(LobbyOption::TAB_GAME_INFO);
    tapText("개인정보 처리방침");
    play(0.5f);
    EXPECT_EQ(options->subState, LobbyOption::INNER_PRIVACY);
    // This spot closes the option window when nothing covers it. Tapped while the terms are open,
    // it must not reach the window, and Back then takes away the terms alone. The same tap at the
    // end does close the window.
    tap(closeKey);
    pressKey(platform::Key::Back);
    play(0.5f);
    EXPECT_EQ(lobby->state, LOBBY_OPTION);
    EXPECT_EQ(options->subState, LobbyOption::INNER_NONE);
    tap(closeKey);
    EXPECT_TRUE(reaches(LOBBY_HOME));
}

TEST_F(OptionScreen, TheAccountPageNamesTheGuildAndTheFurthestOpenStage) {
    // With every normal stage locked there is no furthest one, and the page falls back to 0-0.
    for (ChapterInfo& chapter : account->normalChapters) {
        for (int stage = 0; stage < ChapterInfo::maxStages; ++stage)
            chapter.getSubChapter(stage)->set(STAGE_STATE, STAGE_LOCKED);
    }
    account->guild.id = 1;
    account->guild.name = "새벽의 파수꾼";
    account->histories[HISTORY_ELITE_ZOMBIES] = 4321;
    open(LobbyOption::accountTab);
    EXPECT_TRUE(label("0-0"));
    EXPECT_TRUE(label("새벽의 파수꾼"));

    // Indices count from 0 and the label from 1, so {2, 3} reads 3-4. {2, 5} is open as well but
    // lies behind the locked {2, 4}, and the page isn't expected to name it.
    for (const auto& [chapter, stage] : {std::pair{0, 9}, {2, 3}, {2, 5}})
        account->normalChapters[chapter].getSubChapter(stage)->set(STAGE_STATE, STAGE_OPEN);
    frames(1);
    savePicture("account_page");
    EXPECT_TRUE(label("3-4"));
    EXPECT_TRUE(label("4321"));
}
