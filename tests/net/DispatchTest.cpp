/*
 * Hands made-up server messages to the client and checks that stored actions stay for later
 * replies until the next pair replaces them, while messages with unknown ids leave both the
 * actions and the busy flag alone.
 */
#include "net/Messages.h"
#include "tests/fixtures/GameTest.h"
#include "tests/fixtures/ServerMessage.h"

class Dispatch : public GameTest {
protected:
    static void replyWithSuccess() { ServerMessage(Message::RegisterResult).u16(255).arrive(); }

    NetworkManager* const network = NetworkManager::Instance();
};

TEST_F(Dispatch, ActionsStayUntilTheNextPair) {
    std::string log;
    network->setPostAction([&] { log += "first "; });
    replyWithSuccess();
    replyWithSuccess();
    EXPECT_EQ(log, "first first ");

    // An action that sets the next pair may still use what it holds.
    const std::string held(100, 'x');
    // The copy of held lives in the stored action itself, so replacing the pair in mid-run must
    // not destroy it before the last line reads it.
    network->setPostAction([&, held] {
        network->setPostAction([&] { log += "next"; });
        log = held;
    });
    network->busy = true;
    replyWithSuccess();
    EXPECT_EQ(log, held);
    EXPECT_FALSE(network->busy);
    replyWithSuccess();
    EXPECT_EQ(log, held + "next");
}

TEST_F(Dispatch, UnknownMessagesAreDropped) {
    network->busy = true;
    network->setPostAction([] { FAIL(); }, [] { FAIL(); });
    for (const int id : {0, 0x1002, 0x1009, 0x100A, 0x10AD, 0xFFFF}) ServerMessage(id).u16(255).arrive();
    EXPECT_TRUE(network->busy);
}
