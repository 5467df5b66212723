/*
 * Checks signing in with Play Games, the Naver community and Facebook, and what the game takes
 * over from them: ids, achievements, scores and posts. The tests set the state of a platform
 * service, start a login and let the waiting answers run, as these arrive on the game thread and
 * not within the call. Between start and answer the network counts as busy; afterwards the title's
 * loginReady tells whether the sign-in has worked.
 */
#include "Classes/Game/Sdk/FacebookLogin.h"
#include "Classes/Game/Sdk/NaverCafe.h"
#include "Classes/Game/Sdk/PGLogin.h"
#include "Classes/Game/Title/LobbyTitle.h"
#include "engine/ui/PopupManager.h"
#include "net/NetworkManager.h"
#include "platform/GameThread.h"
#include "tests/fixtures/AccountTest.h"

using platform::Community;
using platform::PlayGames;
using platform::SocialNetwork;

// The outside services by which a player can sign in, with the title waiting.
class SignInTest : public AccountTest {
protected:
    void SetUp() override {
        AccountTest::SetUp();
        popup = PopupManager::Instance();
        title = &LobbyManager::Instance()->makeScreen<LobbyTitle>();
        ASSERT_EQ(LobbyManager::Instance()->state, LOBBY_TITLE);
    }

    // Some answers lead to another question.
    static void answer() {
        // One round runs what is waiting, so three rounds settle questions that are put by the
        // answer to an earlier one.
        for (int i = 0; i < 3; ++i) platform::GameThread::runWaiting();
    }

    LobbyTitle* title = nullptr;
    NetworkManager* const network = NetworkManager::Instance();
    PopupManager* popup = nullptr;
};

TEST_F(SignInTest, EveryServiceAnswersTheTitle) {
    struct {
        std::function<void()> start;
        std::function<void()> setPlayer;
        std::function<std::string()> id;
        std::string expected;
    } cases[] = {
        {[] { PGLogin::Instance()->connect(); }, [] { PlayGames::Instance().player = {"p1", "Anna"}; },
         [] { return PGLogin::Instance()->getPlayerId(); }, "p1"},
        {[] { NaverCafe::Instance()->login(); }, [] { Community::Instance().playerId = "n1"; },
         [] { return NaverCafe::Instance()->getPlayerId(); }, "n1"},
        {[] { FacebookLogin::Instance()->doLogin(); },
         [] { SocialNetwork::Instance().player = R"({"id":1234,"name":"Anna"})"; },
         [] { return FacebookLogin::Instance()->getAccountId(); }, "F1234"},
    };
    // Each service is tried twice, first with no player, which has to fail with a popup, and then
    // with one.
    for (const auto& c : cases) {
        SCOPED_TRACE(c.expected);
        // Set to a real type, so that LOGIN_NONE below shows that the failure has cleared it.
        account->loginType = LOGIN_PLAYGAMES;
        c.start();
        EXPECT_TRUE(network->busy);
        EXPECT_FALSE(title->loginReady);
        answer();
        EXPECT_FALSE(network->busy);
        EXPECT_FALSE(title->loginReady) << "nobody has an account on this phone";
        EXPECT_TRUE(popup->isVisible());
        EXPECT_EQ(account->loginType, LOGIN_NONE);
        popup->doButton0();
        frames(30);

        c.setPlayer();
        c.start();
        answer();
        EXPECT_FALSE(network->busy);
        EXPECT_TRUE(title->loginReady);
        EXPECT_EQ(c.id(), c.expected);
        // The title is shared by all cases, and the next one begins by expecting false.
        title->loginReady = false;
    }
}

TEST_F(SignInTest, TheNextPlayerOfTheCommunityIsNobodyUntilHisIdHasCome) {
    Community::Instance().playerId = "n1";
    NaverCafe::Instance()->login();
    answer();
    ASSERT_EQ(NaverCafe::Instance()->getPlayerId(), "n1");

    NaverCafe::Instance()->logout();
    NaverCafe::Instance()->login();
    // One round only, not the three of answer(): the login is through, but its id has yet to come.
    // Until then the id of the former player, n1, must not be given out.
    platform::GameThread::runWaiting();
    ASSERT_TRUE(title->loginReady);
    EXPECT_EQ(NaverCafe::Instance()->getPlayerId(), "");
}

TEST_F(SignInTest, SigningOutIsNoFailure) {
    // The answer to this goes through the same game thread, and it must not open the popup of a
    // failed sign-in.
    PGLogin::Instance()->disconnect();
    answer();
    EXPECT_FALSE(network->busy);
    EXPECT_FALSE(popup->isVisible());
}

TEST_F(SignInTest, AProfileWithoutAnIdIsNoSignIn) {
    // In turn: no id, no object at all, an object as the id, a number that isn't whole, and an
    // empty text.
    for (const char* profile :
         {"{}", "[1]", R"({"id":{"a":1}})", R"({"id":1.5})", R"({"id":"","name":"A"})"}) {
        SocialNetwork::Instance().player = profile;
        FacebookLogin::Instance()->doLogin();
        answer();
        EXPECT_FALSE(title->loginReady) << profile;
        EXPECT_FALSE(network->busy) << profile;
    }
}

TEST_F(SignInTest, AWholeNumberIsTheSameIdHoweverItIsWritten) {
    // Numbers are brought to one form: 1.235e3 is 1.235 times 1000, so 1235. The longest is the
    // largest unsigned 64-bit number; a double would round it up by one, so it can't be read as
    // one.
    struct {
        std::string written;
        const char* expected;
    } cases[] = {
        {"1234.0", "F1234"},
        {"1.235e3", "F1235"},
        {"18446744073709551615", "F18446744073709551615"},
        {R"("1234.0")", "F1234.0"},  // a text stays as it is
    };
    for (const auto& c : cases) {
        SocialNetwork::Instance().player = R"({"id":)" + c.written + "}";
        FacebookLogin::Instance()->doLogin();
        answer();
        EXPECT_EQ(FacebookLogin::Instance()->getAccountId(), c.expected);
    }
}

TEST_F(SignInTest, UnreadableStepsLeaveTheKnownOnes) {
    // The login object has to exist first, because the service's listener is called directly
    // below.
    PGLogin::Instance();
    // The member goes in before the closing brace and brings its own comma, so an empty one leaves
    // an entry with a name only.
    const auto stepsAfter = [&](const std::string& member) {
        const std::string list = R"([{"name":"ACCOUNT_LEVELUP")" + member + "}]";
        PlayGames::Instance().listener->onAchievementsLoaded(true, list);
        return account->platformAchieves[ACHIEVE_ACCOUNT_LEVEL].steps;
    };
    // A fraction is cut off, not rounded: 7.9 gives 7. That 7 is the known value which the
    // unreadable ones below must leave alone.
    EXPECT_EQ(stepsAfter(R"(,"current_steps":7.9)"), 7);
    EXPECT_EQ(stepsAfter(""), 7);
    // Wrong types, a negative number and one too large for an int are all passed over. Zero,
    // checked last, is a proper value and does replace the 7.
    for (const std::string steps : {"null", R"("3")", "true", "[3]", "-3", "1e30"})
        EXPECT_EQ(stepsAfter(R"(,"current_steps":)" + steps), 7) << steps;
    EXPECT_EQ(stepsAfter(R"(,"current_steps":0)"), 0);
}

TEST_F(SignInTest, ScoresAndAchievementsComeFromTheGameService) {
    PlayGames& service = PlayGames::Instance();
    service.player = {"p1", "Anna"};
    service.achievements["ACCOUNT_LEVELUP"] = 4;
    service.scores["ZOMBIE_KILL_ELITE"] = 40;
    PGLogin* const login = PGLogin::Instance();

    // Asked for before signing in, so the answer is a popup and no scores.
    login->showLeaderboard("ZOMBIE_KILL_ELITE");
    EXPECT_TRUE(network->busy);
    answer();
    EXPECT_FALSE(network->busy);
    EXPECT_TRUE(popup->isVisible()) << "not signed in";

    login->connect();
    answer();
    // Nothing asks for the achievements here: signing in fetches them by itself.
    EXPECT_EQ(account->platformAchieves[ACHIEVE_ACCOUNT_LEVEL].steps, 4);
    login->showLeaderboard("ZOMBIE_KILL_ELITE");
    answer();
    ASSERT_EQ(login->scores.size(), 1);
    EXPECT_EQ(login->scores[0].name, "Anna");
    EXPECT_EQ(login->scores[0].score, "40");
}

TEST_F(SignInTest, PicturesOfTheGameGoToTheCommunity) {
    Community::Instance().listener->onCafeSdkWidgetScreenshotClick();
    // Gives the game time to take the picture. The post then holds the path of a file, which has
    // to exist.
    frames(3);
    ASSERT_EQ(Community::Instance().posts.size(), 1);
    EXPECT_TRUE(std::filesystem::exists(Community::Instance().posts[0]));
}
