/*
 * Takes the title's login through to the lobby against a test server, which is told by orders to
 * refuse, close or keep silent at a chosen request. The numbers that the server has received, in
 * their order, show which way the client went. Most faults must end in a popup whose button starts
 * another try, so a fault has to be ordered, or set, before the title starts and be over before
 * the button is pressed. The last test needs no login and reads a version message by itself.
 */
#include <algorithm>

#include "Classes/Game/Battle/Hud/InGameUI.h"
#include "Classes/Game/Dialogue/DialogueManager.h"
#include "engine/files/KSDownloadManager.h"
#include "net/Messages.h"
#include "platform/services/Java.h"
#include "platform/services/Settings.h"
#include "tests/fixtures/ServerMessage.h"
#include "tests/fixtures/ServerTest.h"

class Login : public ServerTest {
protected:
    // A new player skips the first battle here.
    bool entersGame() {
        if (leavesTitle() && canvas->isInBattle()) {
            DialogueManager::Instance()->doButtonCancelTutorial();
            InGameUI::Instance()->leaveBattle(LOBBY_HOME);
        }
        // The inherited way in still has the last word; the step above just gets the first battle
        // out of the way.
        return ServerTest::entersGame();
    }

    // Whatever happens on the way in, the player can press a popup and then gets in.
    void isFollowedByAnotherTry(const char* fault) {
        SCOPED_TRACE(fault);
        // As a new player the client also sends 22, which a known account skips, so faults at that
        // request can strike too.
        server.order("forget");
        server.order(fault);
        startTitle();
        const int64_t start = platform::Clock::now();
        ASSERT_TRUE(opensPopup());
        // Ten seconds in microseconds, well below the thirty or so after which a silent server is
        // given up, so the popup must come from the fault itself.
        EXPECT_LT(platform::Clock::now() - start, 10'000'000) << "no silence has to end first";
        pressPopup();
        ASSERT_TRUE(entersGame());
        network->doActionDisconnect();
    }
};

TEST_F(Login, NewAccountsAreRegisteredFirst) {
    server.order("forget");
    startTitle();
    ASSERT_TRUE(entersGame());
    EXPECT_TRUE(hears("20 21 22 23 26 167 118 161 163 80"));
    EXPECT_NE(account->userId, 0);
    EXPECT_EQ(network->versionText, "1.0.0");

    network->doActionDisconnect();
    startTitle();
    ASSERT_TRUE(entersGame());
    // A known account leaves out 22, 167 and 80, which only the first login needed.
    EXPECT_TRUE(hears("20 21 23 26 118 161 163"));
}

TEST_F(Login, AnAccountThatIsStillLoggedOnIsTriedAgain) {
    // Result 3 comes once, so the client sends 23 a second time and goes on from there.
    server.order("result 23 3");
    startTitle();
    ASSERT_TRUE(entersGame());
    EXPECT_TRUE(hears("20 21 23 23 26 118 161 163"));
}

TEST_F(Login, BeforeTheAccountHasComeThereIsNoSessionToTakeUp) {
    // The connection closes before 26 is answered. No 106, which would take up a session, may
    // follow; the player gets a popup instead.
    server.order("close-after 26");
    startTitle();
    ASSERT_TRUE(opensPopup());
    EXPECT_TRUE(hears("20 21 23 26"));
}

TEST_F(Login, AnotherOneThatTheServerWantsWaitsForTheLobby) {
    for (const int step : {TITLE_EVENTS, TITLE_BILLING, TITLE_HYPER_QUESTS}) {
        SCOPED_TRACE(step);
        startTitle();
        ASSERT_TRUE(until([&] {
            if (lobby->screen<LobbyTitle>()->subState == step) return true;
            if (!network->isWaiting()) playOn();  // its frame might pass the step
            return false;
        }));
        ServerMessage(Message::ReLoginRequest).arrive();
        ASSERT_TRUE(entersGame());
        ASSERT_TRUE(until([this] { return lobby->state == LOBBY_HOME && !network->isWaiting(); }));
        // Only the end is compared, since what was sent earlier depends on the step. The leading
        // space keeps 23 from matching the end of a longer number.
        EXPECT_TRUE(server.order("received").ends_with(" 23 26 118 163"));
        // The new login must not cost the player the lists that the title was still fetching.
        EXPECT_FALSE(account->events.empty() || account->hyperQuests.empty());
        network->doActionDisconnect();
    }
}

TEST_F(Login, EveryLostConnectionLeadsToAnotherTry) {
    for (const char* fault : {"close-before-hello", "bad-hello", "bad-marker", "close-after 20",
                              "close-after 21", "close-after 22", "close-after 23", "close-after 26",
                              "close-after 118", "close-after 161", "close-after 163"})
        isFollowedByAnotherTry(fault);
}

TEST_F(Login, EveryRefusalLeadsToAnotherTry) {
    platform::Settings::Instance().setString("STORE_PAGE", "market://details?id=game");
    for (const char* fault :
         {"result 20 0", "result 20 1", "result 20 5", "result 21 0", "result 21 2", "result 21 4 No",
          "result 21 9", "result 22 1 Taken", "result 22 13", "result 23 1", "result 23 19 Closed today"})
        isFollowedByAnotherTry(fault);
    // Of all these refusals together, just one may open a page.
    EXPECT_EQ(std::ranges::count(platform::Java::Instance().calls, "openUrl", &platform::JavaCall::method),
              1);
}

TEST_F(Login, EveryStateOfTheNetworkLeadsToAnotherTry) {
    struct {
        const char* what;
        std::function<void()> fault;
        std::function<void()> repair;
    } cases[] = {
        {"no network", [] { setNetworkType(0); }, [] { setNetworkType(1); }},
        {"no server", [&] { network->loginPort = 1; }, [&] { network->loginPort = server.gamePort; }},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        c.fault();
        startTitle();
        ASSERT_TRUE(opensPopup());
        // The repair comes before the button, because pressing it starts the next try, which would
        // otherwise meet the same fault.
        c.repair();
        pressPopup();
        ASSERT_TRUE(entersGame());
    }

    startTitle();
    // Changes the network only once the login is ready, so that an open connection is lost rather
    // than a first connect failing.
    ASSERT_TRUE(until([&] { return lobby->screen<LobbyTitle>()->loginReady; }));
    setNetworkType(2);
    ASSERT_TRUE(opensPopup()) << "the connection went with the old network";
    pressPopup();
    EXPECT_TRUE(entersGame());
}

TEST_F(Login, ASilentServerIsGivenUp) {
    const auto isGivenUp = [this](const std::string& shownBefore) {
        // Lets the time pass in steps of a second and returns the popup's text, or an empty one
        // while it is hidden. The text must be unchanged after 29 seconds and different after 31.
        const auto shownAfter = [this](int seconds) {
            for (; seconds > 0; --seconds) director.runningLayer()->update(1);
            return popup->isVisible() ? popup->text() : "";
        };
        frames(10);
        EXPECT_EQ(shownAfter(29), shownBefore);
        EXPECT_NE(shownAfter(2), shownBefore);
        server.order("normal");
        pressPopup();
        return entersGame();
    };
    server.order("silence");
    startTitle();
    EXPECT_TRUE(isGivenUp(""));

    server.order("silence");
    startTitle();
    // The back key puts up the question whether to quit, which the popup about the silence has to
    // replace.
    pressKey(platform::Key::Back);
    EXPECT_TRUE(isGivenUp("게임을 종료 하시겠습니까?")) << "which nobody can answer meanwhile";

    server.order("forget");
    startTitle();
    ASSERT_TRUE(until([this] {
        if (lobby->screen<LobbyTitle>()->subState == TITLE_OPENING_STORY) return true;
        playOn();
        return false;
    }));
    server.order("silence");
    network->Disconnect();
    EXPECT_TRUE(isGivenUp("")) << "the story can't be skipped meanwhile";
}

TEST_F(Login, ASlowServerIsWaitedFor) {
    startTitle();
    EXPECT_TRUE(until([this] {
        // Each awaited reply uses up 16 seconds. If the count ran on from one reply to the next,
        // the second would bring it to 32 and the client would give up.
        if (network->isReplyDue()) {  // a hello or an answer
            ServerWait(std::chrono::seconds(30)).pass();
            director.turn(16);
        } else if (!canvas->isPastTitle()) {
            playOn();
        }
        return canvas->isPastTitle() || popup->isVisible();
    }));
    EXPECT_FALSE(popup->isVisible());
}

TEST_F(Login, PatchFilesOfAVersion) {
    // The count is set apart from the two entries that follow it, so a test can announce more
    // files than the message holds.
    const auto version = [](uint32_t count) {
        ServerMessage message(Message::CheckVersionResult);
        message.u16(255).text("1.1").u32(count).text("http://patch").u32(7);
        message.u32(6).text("/live1/6/sound.zip").u32(1000).text("");
        message.u32(7).text("data.zip").u32(2000).text("");
        return message;
    };
    const auto& files = KSDownloadManager::Instance()->files;

    version(2).text("Hello").arrive();
    ASSERT_EQ(files.size(), 2);
    EXPECT_EQ(files[0].name, "sound.zip");
    EXPECT_EQ(files[0].size, 1000);
    EXPECT_EQ(files[1].name, "") << "without a folder";
    EXPECT_EQ(files[1].version, 7);
    EXPECT_EQ(account->notice, "Hello");
    EXPECT_EQ(account->downloadAddress, "http://patch");
    EXPECT_EQ(network->dataVersion, 7);

    version(0xFFFFFFFF).arrive();
    EXPECT_EQ(files.size(), 2) << "the message holds no more";
}
