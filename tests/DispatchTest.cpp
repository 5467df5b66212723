/*
 * Hands made-up server messages to a network manager and looks at which actions run, whether it
 * stays busy and what it sends. The first tests use the game's own manager; the last uses Client,
 * whose Send() notes the type of a packet instead of sending it.
 */
#include <vector>

#include "engine/KS.h"
#include "net/Messages.h"
#include "tests/GameTest.h"
#include "tests/ServerMessage.h"

class Dispatch : public GameTest {
protected:
    static void replyWithSuccess() { ServerMessage(Message::RegisterResult).u16(255).arrive(); }

    NetworkManager* const network = NetworkManager::Instance();
};

TEST_F(Dispatch, ActionsStayUntilTheNextPair) {
    std::string log;
    network->setPostAction([&] { log += "first "; }, nullptr);
    replyWithSuccess();
    // A reply does not use the action up, so the second one runs it again.
    replyWithSuccess();
    EXPECT_EQ(log, "first first ");

    // An action that sets the next pair may still use what it holds.
    const std::string held(100, 'x');
    network->setPostAction(
        [&, held] {
            // This replaces the very function that is running. Were it destroyed at once, its copy
            // of held would be gone before the next line reads it.
            network->setPostAction([&] { log += "next"; }, nullptr);
            log = held;
        },
        nullptr);
    network->busy = true;
    replyWithSuccess();
    EXPECT_EQ(log, held);
    EXPECT_FALSE(network->busy);
    replyWithSuccess();
    EXPECT_EQ(log, held + "next");
}

TEST_F(Dispatch, UnknownMessagesAreDropped) {
    network->busy = true;
    // Either action would fail the test, and busy must stay set, since an unknown message answers
    // no request.
    network->setPostAction([] { FAIL(); }, [] { FAIL(); });
    for (const int id : {0, 0x1002, 0x1009, 0x100A, 0x10AD, 0xFFFF}) ServerMessage(id).u16(255).arrive();
    EXPECT_TRUE(network->busy);
}

// Keeps what it would send.
class Client : public NetworkManagerBase {
public:
    bool Send(const BOutPacket& packet) override {
        sent.push_back(packet.GetType());
        return true;
    }
    std::vector<int> sent;
};

TEST_F(Dispatch, OnlyTheNewLoginsResultKeepsTheSavedRequest) {
    struct {
        int before;
        bool resent;
    } cases[] = {{0, true}, {0x1009, false}, {Message::AliveRequest, false}};
    for (const auto& c : cases) {
        Client client;
        const int phone = KS::isConnected();
        // A type other than the phone's makes SEND() keep the request for after a new login.
        client.networkType = static_cast<uint8_t>(phone + 1);
        BOutPacket request(Request::StageStart);
        request.PutUInt64(1);
        client.SEND(request);

        client.networkType = static_cast<uint8_t>(phone);
        // Forgets what went out so far, so that only a request sent again is counted.
        client.sent.clear();
        if (c.before) ServerMessage(c.before).arrive(client);
        ServerMessage(Message::ReLoginResult).u16(255).text("new key").arrive(client);
        const bool resent = std::ranges::count(client.sent, Request::StageStart) == 1;
        EXPECT_EQ(resent, c.resent) << c.before;
    }
}
