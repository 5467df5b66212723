/*
 * Runs a SampleServer on one account file, puts another in its place and checks what a login is
 * told afterwards. The fixture holds the file, the clock, the server and a plain client; restart
 * replaces both server and client and moves the clock. A login loads its reply into the shared
 * UserDataManager, and the expectations read that. The helper ask checks a reply's code without
 * loading anything, so after a request the account is out of date until the next logIn.
 */
#include <algorithm>
#include <fstream>
#include <optional>
#include <sstream>

#include "Classes/Game/Account/UserDataManager.h"
#include "desktop/SampleServer.h"
#include "net/NetworkManager.h"
#include "tests/fixtures/GameTest.h"
#include "tests/fixtures/PlainClient.h"

// Servers that follow one another on a file. Each is killed, and so can't save at its end.
// That every kind of change is kept, SampleAnswers shows.
class SampleAccounts : public GameTest {
protected:
    // The old server has to be gone before the next one opens the file, since a file in use is
    // refused. The client goes before the server it is connected to.
    void restart(int minutesLater = 0) {
        client.reset();
        server.reset();
        time += 60 * minutesLater;
        server.emplace(std::vector<std::string>{"--accounts", file, "--time", std::to_string(time)});
        client.emplace(server->gamePort);
    }

    // A server that does start is a temporary and ends at once. The text returned then holds none
    // of the reasons the tests look for.
    std::string whyItDoesntStart() const {
        try {
            SampleServer({"--accounts", file});
        } catch (const std::runtime_error& error) {
            return error.what();
        }
        return "it starts";
    }

    void signUp(const std::string& id) { client->ask(Request::Register, {id, "secret", "닉네임"}); }

    void logIn(const std::string& id = "somebody") {
        client.emplace(server->gamePort);
        BInPacket message = client->enter(id, "secret");
        // The message begins with its id, which load doesn't expect.
        message.Get<uint16_t>();
        account->load(message);
    }

    // A request that has to succeed, with fields of a byte each.
    void ask(Request::Id id, const std::vector<uint8_t>& fields) {
        // The request starts with the user id from the last login, so logIn has to come first.
        BOutPacket request(id);
        request.Put<uint64_t>(account->userId);
        for (const uint8_t field : fields) request.Put(field);
        BInPacket reply = client->ask(request);
        reply.Get<uint16_t>();
        EXPECT_EQ(reply.Get<uint16_t>(), NetworkManager::success) << id;
    }

    const std::string file = root + "accounts.db";
    int64_t time = 1'767'571'200;  // a Monday morning
    // Declared before the client, so that the client is destroyed first.
    std::optional<SampleServer> server;
    std::optional<PlainClient> client;
    UserDataManager* const account = UserDataManager::Instance();
};

TEST_F(SampleAccounts, IdsGoOnAfterARestart) {
    restart();
    signUp("somebody");
    logIn();
    ask(Request::UpdateTutorialFlag, {TUTORIAL_GEAR});

    restart();
    logIn();
    ask(Request::UpdateTutorialFlag, {TUTORIAL_GEAR_GRADE});
    signUp("another");
    // Account, gear and mail ids go into one list, so an id given to two kinds of things counts as
    // a duplicate too.
    std::vector<uint64_t> ids;
    for (const char* id : {"somebody", "another"}) {
        logIn(id);
        ids.push_back(account->userId);
        for (const auto& piece : account->gear) ids.push_back(piece->uid);
        for (const auto& mail : account->mails) ids.push_back(mail->id);
    }
    // Sorting puts equal ids side by side, where adjacent_find meets them.
    std::ranges::sort(ids);
    EXPECT_EQ(std::ranges::adjacent_find(ids), ids.end());
}

TEST_F(SampleAccounts, TimeGoesOnWhileNoServerRuns) {
    constexpr int full = 82;
    restart();
    server->order("known advanced Somebody");
    logIn();
    restart(3 * 60);  // more than it takes to fill up, and the rest isn't saved up
    logIn();
    ASSERT_EQ(account->get(ACCOUNT_STAMINA), full);
    server->order("item 69018 1");
    ask(Request::StageAutoClear, {0, 0, 1});
    restart();
    logIn();
    const int left = account->get(ACCOUNT_STAMINA);
    // Leaves room for the two points that follow; at the limit they couldn't be seen.
    ASSERT_LT(left, full - 2);
    ask(Request::LobbyEventComplete, {});

    // Fits a point every five minutes: seven minutes bring one and use two of the next five, so
    // three remain.
    restart(7);
    logIn();
    EXPECT_EQ(account->get(ACCOUNT_STAMINA), left + 1);
    EXPECT_EQ(account->checkStaminaTime(), 3 * 60);
    EXPECT_EQ(account->get(ACCOUNT_INVASIONS_LEFT), 9);

    // A client that is there hears of the next point without asking.
    server->order("time " + std::to_string(time + 3 * 60));
    BInPacket notice = client->next();
    EXPECT_EQ(notice.Get<uint16_t>(), Message::StminaUpdateNotify);
    EXPECT_EQ(notice.Get<int>(), left + 2);

    restart(24 * 60);
    logIn();
    EXPECT_EQ(account->get(ACCOUNT_STAMINA), full);
    EXPECT_EQ(account->get(ACCOUNT_INVASIONS_LEFT), 10);
}

TEST_F(SampleAccounts, ProgressIsOrderedBeforeOrAfterRegistering) {
    constexpr int cannon = 6006;  // comes with level 5
    restart();
    // No account exists yet; what is ordered shows in the one that registers next.
    for (const char* order :
         {"level 4 300", "cleared 1 2", "item 300001 77", "item 69003 5", "tutorials 0x5"})
        server->order(order);
    signUp("somebody");
    logIn();
    EXPECT_EQ(account->get(ACCOUNT_LEVEL), 4);
    EXPECT_EQ(account->get(ACCOUNT_EXP), 300);
    EXPECT_FALSE(account->findPlayer(cannon)->get(PLAYER_OWNED));
    // Orders count from 1 and the account from 0: "cleared 1 2" gives index 0 the value 1, and -1
    // means nothing is cleared.
    EXPECT_EQ(account->lastCleared[0], 1);
    EXPECT_EQ(account->lastCleared[1], -1);
    EXPECT_EQ(account->get(ACCOUNT_GOLD), 77);
    EXPECT_NE(account->findItem(69003), nullptr);
    // The mask 0x5 has bits 0 and 2 set, so flag 2 is finished and flag 1 isn't.
    EXPECT_TRUE(account->getTutorialFinish(2));
    EXPECT_FALSE(account->getTutorialFinish(1));

    server->order("level 5");
    server->order("cleared 2 1");
    for (const char* order : {"level 0", "level 5 450", "cleared 1 99", "item 1 1", "item 300001 -1"})
        EXPECT_THROW(server->order(order), std::runtime_error) << order;
    restart();
    logIn();
    EXPECT_TRUE(account->findPlayer(cannon)->get(PLAYER_OWNED));
    EXPECT_GT(account->lastCleared[0], 1);
    EXPECT_EQ(account->lastCleared[1], 0);
}

TEST_F(SampleAccounts, PlayersOfTheFormerFileGetIn) {
    // The stream is a temporary, closed at the end of the statement and so before the server
    // starts.
    std::ofstream(root + "accounts.json")
        << R"([["somebody", ")"
           "567fab3d67cc2aa9535b70e369fd91bc3399d466bb0423cc640f45a2ebe5d7cd"
           "9605b56a2493aa58f79707354108448fd6074d2a62dc3784298f27c203eb4d71"
           R"(", "Former", 0]])";
    restart();
    logIn();
    EXPECT_EQ(account->nickname, "Former");
    EXPECT_THROW(client->enter("somebody", "guess"), std::runtime_error);

    // Only a new file takes them over.
    server->order("forget");
    restart();
    EXPECT_THROW(logIn(), std::runtime_error);
}

TEST_F(SampleAccounts, AreForgottenWithTheirPlacesInTheSameGuilds) {
    restart();
    for (const char* nickname : {"First", "Second"}) {
        server->order("forget");
        server->order(std::string("known advanced ") + nickname);
        logIn();
        // The eight bytes are guild 1, lowest byte first. The second round succeeds only if the
        // first left nothing in the way.
        ask(Request::JoinGuild, {1, 0, 0, 0, 0, 0, 0, 0});
    }
}

TEST_F(SampleAccounts, AFileThatCantBeUsedIsExplainedAndLeftAlone) {
    restart();
    signUp("somebody");
    EXPECT_NE(whyItDoesntStart().find(file + " is in use"), std::string::npos);
    server.reset();

    const auto content = [this] { return (std::ostringstream() << std::ifstream(file).rdbuf()).str(); };
    const std::string whole = content();
    std::string wrongRecord = whole;
    // Both texts are 21 characters long, so the file keeps its size and just the type of one value
    // is wrong.
    wrongRecord.replace(whole.find(R"("infinity_health":100)"), 21, R"("infinity_health":"1")");
    for (const std::string& damaged :
         {std::string(200, 'x'), whole.substr(0, whole.size() / 2), wrongRecord}) {
        std::ofstream(file) << damaged;
        const std::string reason = whyItDoesntStart();
        EXPECT_NE(reason.find(file + " is damaged"), std::string::npos) << reason;
        EXPECT_TRUE(content() == damaged);
    }
}
