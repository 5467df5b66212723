/*
 * Checks for which requests a frame is held back, and that a server which never answers costs the
 * player one wait and not one for each frame.
 */
#include "desktop/ServerWait.h"

#include "Classes/Game/Sdk/PGLogin.h"
#include "tests/fixtures/ServerTest.h"

using namespace std::chrono;

namespace {

class ServerWaitTest : public ServerTest {};

// Its answer comes with the next frame, so holding that frame back would never bring it.
TEST_F(ServerWaitTest, ASignInIsNoReasonToWait) {
    enterHome();
    PGLogin::Instance()->connect();
    EXPECT_TRUE(network->busy);
    EXPECT_FALSE(network->isReplyDue());
}

TEST_F(ServerWaitTest, ASilentServerHoldsUpOneFrame) {
    enterHome();
    server.order("silence");
    network->SendGetEventInfoRequest();
    frames(1);

    constexpr auto patience = 300ms;
    ServerWait wait(patience);
    const auto timeOfPasses = [&](int count) {
        const auto start = steady_clock::now();
        for (int i = 0; i < count; ++i) wait.pass();
        return steady_clock::now() - start;
    };
    // The first pass waits in full. If each of the next twenty did so too, they would take 6
    // seconds; the limit is 3.
    EXPECT_GE(timeOfPasses(1), patience);
    EXPECT_LT(timeOfPasses(20), 10 * patience);
}

}  // namespace
