/*
 * Breaks the connection of a player in the lobby and compares what the client sends next. A 106
 * takes up the old session, while 23 26 118 163 is a whole new login. A battle's end, 110, has to
 * reach the server and is sent again after a loss; other requests, such as 117, fail with a popup
 * and the stored error action if they may have got through. Orders to the server mostly wait for a
 * later event, so they come before the request or the loss they are meant for.
 */
#include "net/requests/GameRequest.h"
#include "tests/fixtures/ServerMessage.h"
#include "tests/fixtures/ServerTest.h"

class Reconnect : public ServerTest {
protected:
    void SetUp() override {
        ServerTest::SetUp();
        enterHome();
    }

    // Also used between cases that end at the title. The pair is stored last, since anything set
    // on the way in would replace it.
    void enterHome() {
        ServerTest::enterHome();
        failures = 0;
        network->setPostAction(nullptr, [this] { ++failures; });
    }

    // With zeros for the fields that some have.
    static BOutPacket request(Request::Id id) { return gameRequest(id).u64(0).u64(0); }

    // Until the client has read all that the server has sent so far.
    void readAll() {
        // The client answers this message with 17 and reads messages in their order, so a 17 means
        // that all earlier ones have been read.
        server.order("send 0x1001");
        ASSERT_TRUE(hears("17"));
    }
    // What has changed unheard comes with a new login.
    void readAccount() {
        ASSERT_TRUE(hears("23 26 118 163"));
        // Hearing 163 only shows that the client has asked; the account is complete once the
        // answer is in.
        ASSERT_TRUE(until([this] { return !network->isWaiting(); }));
    }

    int failures = 0;  // of requests, as their screen learns of them
};

TEST_F(Reconnect, EachLossIsRepaired) {
    for (int i = 0; i < 3; ++i) {
        server.order("close");
        ASSERT_TRUE(hears("106"));
        readAll();
        EXPECT_FALSE(network->busy);
        EXPECT_FALSE(popup->isVisible());
    }
    // Ordered before the loss it is meant for: the first 106 is cut off as well, and a second must
    // follow.
    server.order("close-after 106");
    server.order("close");
    EXPECT_TRUE(hears("106 106"));
}

// Between two networks a phone finds no server for a moment.
TEST_F(Reconnect, AFailedConnectIsTriedAgain) {
    server.order("close-before-hello");
    server.order("close-after 110");
    network->SEND(request(Request::WariGariBattleEnd));
    // The failed connect between the two leaves no number behind, as it ended before anything
    // could be sent.
    ASSERT_TRUE(hears("110 106 110"));
    readAll();
    EXPECT_FALSE(popup->isVisible());

    server.order("close-before-hello");
    setNetworkType(0);
    server.order("close");
    ASSERT_TRUE(until([this] { return network->failedConnectCount > 0; }));
    EXPECT_TRUE(network->isDisconnectPopupShowing()) << "not without a network";
}

TEST_F(Reconnect, ABattlesEndIsSentAgainAndOtherRequestsFail) {
    struct {
        const char* what;
        Request::Id id;
        const char* heard;
        bool fails;
    } cases[] = {
        {"battle's end", Request::WariGariBattleEnd, "110 106 110", false},
        {"other", Request::LeaveShareBoss, "117 106", true},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        server.order("close-after " + std::to_string(c.id));
        network->SEND(request(c.id));
        ASSERT_TRUE(hears(c.heard));
        c.fails ? readAccount() : readAll();
        EXPECT_EQ(popup->isVisible(), c.fails);
        if (c.fails) pressPopup();
        // The count isn't reset between the cases, so the one that fails has to stay last: 0 after
        // the first, 1 after the second.
        EXPECT_EQ(failures, c.fails);

        // What has been answered is over.
        server.order("close");
        ASSERT_TRUE(hears("106"));
        readAll();
        EXPECT_FALSE(popup->isVisible());
    }
}

TEST_F(Reconnect, ASilentServerIsGivenUp) {
    const auto pass = [this](float seconds) {
        for (; seconds > 0; --seconds) director.turn(1);
    };
    // Busy alone, with no request out, must not count as silence. The 17 that follows, with no 106
    // before it, shows that the connection has stayed.
    network->busy = true;  // as at the store
    pass(2 * NetworkManager::longestSilence);
    readAll();

    for (const bool resendIsAnswered : {true, false}) {
        SCOPED_TRACE(resendIsAnswered);
        server.order("ignore 110");
        network->SEND(request(Request::WariGariBattleEnd));
        ASSERT_TRUE(hearsInVain("110"));
        // Stops one second short of the limit. The keep-alive there must not start the count
        // again, so a single second more brings the second 110.
        pass(NetworkManager::longestSilence - 1);
        server.order("send 0x1001");  // a keep-alive is no answer
        ASSERT_TRUE(hearsInVain("17"));

        if (!resendIsAnswered) server.order("ignore 110");
        pass(1);
        ASSERT_TRUE(hearsInVain("110"));
        if (resendIsAnswered) {
            ASSERT_TRUE(until([this] { return !network->isRequestOut(); }));
        }
    }
    // The repeated 110 is given the full time once more, and only then does the client give up.
    pass(NetworkManager::longestSilence);
    EXPECT_TRUE(network->isDisconnectPopupShowing());
    pressPopup();
    EXPECT_EQ(lobby->state, LOBBY_TITLE);
}

TEST_F(Reconnect, ASlowServerIsWaitedFor) {
    server.order("close");
    ASSERT_TRUE(until([&] { return network->isConnecting(); }));
    ASSERT_TRUE(until([&] {
        if (network->isReplyDue()) network->procSilence(16);  // for its hello, and for its answer
        return network->isLoggedIn();
    }));
    EXPECT_EQ(server.order("received"), "106");
}

TEST_F(Reconnect, TheWaitForStaminaGoesOnWhereTheServerIs) {
    // The 1420 seconds below bring four points at 300 seconds each, so with more than five missing
    // the wait is still running at the end.
    ASSERT_LT(account->get(ACCOUNT_STAMINA) + 5, account->get(ACCOUNT_MAX_STAMINA));
    int64_t time = serverStart;
    for (const int away : {420, 1000}) {
        network->procSilence(60);  // the last loss is long ago
        server.order("close");
        platform::Clock::advance(int64_t{away} * 1'000'000);
        server.order("time " + std::to_string(time += away));
        ASSERT_TRUE(hears("106"));
        readAll();
        // After 420 seconds 120 of the current wait are gone and 180 are left; after 1420 it is
        // 220 and 80.
        const int64_t waited = (time - serverStart) % 300;
        EXPECT_NEAR(account->checkStaminaTime(), 300 - waited, 5) << "after " << away;
    }
}

TEST_F(Reconnect, ARequestMadeWithoutAConnectionWaitsForIt) {
    server.order("close");
    ASSERT_TRUE(until([&] { return network->isConnecting(); }));
    network->Send(request(Request::LeaveShareBoss));
    EXPECT_TRUE(network->busy);
    ASSERT_TRUE(hears("106 117"));

    server.order("close");
    ASSERT_TRUE(until([&] { return network->isConnecting(); }));
    setNetworkType(2);
    network->SEND(request(Request::LeaveShareBoss));
    EXPECT_TRUE(hears("106 117"));
}

TEST_F(Reconnect, AnotherNetworkTakesTheRequestAlong) {
    setNetworkType(0x102);  // a phone may have any number for a kind
    network->SEND(request(Request::LeaveShareBoss));
    ASSERT_TRUE(hears("106 117"));
    readAll();
    // The number hasn't changed since the last request, so this one goes out without another 106.
    // Keeping only a part of 0x102 would make it look like a change each time.
    network->SEND(request(Request::LeaveShareBoss));
    ASSERT_TRUE(hears("117"));

    // A message before the new login's result: the server may know the request.
    setNetworkType(3);
    network->SEND(request(Request::LeaveShareBoss));
    ServerMessage(Message::AliveRequest).arrive();
    ASSERT_TRUE(hears("106"));
    readAccount();
    ASSERT_TRUE(popup->isVisible());
    pressPopup();
    EXPECT_EQ(failures, 1);
}

TEST_F(Reconnect, ABattlesEndArrivesWhateverComesBeforeTheNewLogin) {
    for (const char* lost : {"close", "send 0x1008 2"}) {
        SCOPED_TRACE(lost);
        server.order("ignore 110");
        network->Send(request(Request::WariGariBattleEnd));
        ASSERT_TRUE(hearsInVain("110"));
        server.order(lost);
        ASSERT_TRUE(until([this] { return network->isConnecting(); }));
        ServerMessage(Message::AliveRequest).arrive();
        ASSERT_TRUE(until([this] { return !network->isWaiting(); }));
        // The ways to get there differ, so only the 110 is looked for. The space asks that another
        // request went out before it.
        EXPECT_NE(server.order("received").find(" 110"), std::string::npos);
        EXPECT_FALSE(popup->isVisible());
    }
}

TEST_F(Reconnect, ANewLoginThatTheServerWantsOutlivesALoss) {
    server.order("ignore 110");
    network->Send(request(Request::WariGariBattleEnd));
    ASSERT_TRUE(hearsInVain("110"));
    server.order("close-after 23");
    server.order("send 0x1008");
    // The loss cuts off the wanted login after 23. The old session is taken up first, the battle's
    // end goes out again, and then the login starts over from 23.
    EXPECT_TRUE(hears("23 106 110 23 26 118 163"));
}

TEST_F(Reconnect, AKeepAliveLeavesTheWaitAsItIs) {
    for (const bool busy : {false, true}) {
        network->busy = busy;
        // Neither reading the keep-alive nor sending the 17 may set or clear the flag.
        readAll();
        EXPECT_EQ(network->busy, busy);
    }
}

TEST_F(Reconnect, ALostSessionLeadsToTheTitle) {
    struct {
        const char* what;
        std::function<void()> fault;
    } cases[] = {
        {"refused", [&] { server.order("result 106 0"), server.order("close"); }},
        {"logged off", [&] { server.order("send 0x100B"); }},
        {"closed each time",
         [&] {
             server.order("close");
             // The first close and these five make six losses with no quiet time between them,
             // which is where the client stops trying.
             for (int i = 0; i < 5; ++i) {
                 server.order("close-after 106");
                 ASSERT_TRUE(hears("106"));
             }
         }},
        {"no connect works",
         [&] {
             server.order("close");
             // Orders one more failing connect at each check, so the test doesn't depend on how
             // many the client tries.
             EXPECT_TRUE(until([&] {
                 server.order("close-before-hello");
                 return popup->isVisible();
             }));
             server.order("normal");
         }},
        {"closed at a request that must arrive",
         [&] {
             for (int i = 0; i < 6; ++i) {
                 server.order("close-after 110");
                 // Only the first 110 is sent by the test; the client repeats the other five by
                 // itself after each 106.
                 if (i == 0) network->SEND(request(Request::WariGariBattleEnd));
                 ASSERT_TRUE(hears(i == 0 ? "110" : "106 110"));
             }
         }},
        {"closed after each new login",
         [&] {
             // Here each 106 succeeds, but losses in quick succession still add up, and the sixth
             // is the last.
             for (int i = 0; i < 5; ++i) {
                 server.order("close");
                 ASSERT_TRUE(hears("106"));
             }
             server.order("close");
         }},
        {"refused login", [&] { server.order("result 23 4"), server.order("send 0x1008"); }},
        {"no network", [&] { setNetworkType(0), network->SEND(request(Request::LeaveShareBoss)); }},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        c.fault();
        ASSERT_TRUE(until([&] { return popup->isVisible(); }));
        setNetworkType(1);

        // A battle may go on below the popup.
        network->ShutDown();
        network->Send(request(Request::WariGariBattleEnd));
        frames(10);
        EXPECT_FALSE(network->isConnecting());
        // Switched on so that the way back to the title can be seen to switch it off.
        lobby->autoRepeat = true;
        pressPopup();
        ASSERT_EQ(lobby->state, LOBBY_TITLE);
        EXPECT_FALSE(lobby->autoRepeat);
        enterHome();
    }
}

TEST_F(Reconnect, ABattlesEndBesideANewLoginIsAnsweredOnce) {
    for (const bool endComesFirst : {true, false}) {
        SCOPED_TRACE(endComesFirst);
        int answers = 0;
        network->setPostAction([&] { ++answers; });
        if (endComesFirst) network->Send(request(Request::WariGariBattleEnd));
        ServerMessage(Message::ReLoginRequest).arrive();
        if (!endComesFirst) network->Send(request(Request::WariGariBattleEnd));
        // Waits for the login as well as the request. The stored action stays after it has run, so
        // a second answer would raise the count to 2.
        until([this] { return !network->isWaiting() && !network->isReloading(); });
        EXPECT_EQ(answers, 1);
    }
}
