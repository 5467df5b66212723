/*
 * Tests the sample server as a separate process, from its start to its end. A test starts it by
 * constructing SampleServer, steers it with text orders, and talks to it through PlainClient on
 * gamePort or over HTTP on downloadPort. Orders change or report the server's state, which lasts
 * across connections, so they have to come before the request they are meant for.
 */
#include "desktop/SampleServer.h"

#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <stdexcept>

#include "platform/services/HttpTransfer.h"
#include "tests/fixtures/GameFolders.h"
#include "tests/fixtures/PlainClient.h"

namespace {

TEST(SampleServer, AnswersOneRequestAfterAnother) {
    SampleServer server;
    PlainClient client(server.gamePort);
    BOutPacket request(Request::CheckRegister);
    request.Put<uint8_t>(0);
    request.PutString("somebody");

    for (int i = 0; i < 3; ++i) {
        BInPacket reply = client.ask(request);
        EXPECT_EQ(reply.Get<uint16_t>(), Message::CheckRegisterResult);
        EXPECT_EQ(reply.Get<uint16_t>(), 255);
        EXPECT_FALSE(reply.Get<bool>());
    }
    // The order lists the ids received since it was last given and empties the list: three equal
    // requests give 21 three times, then nothing.
    EXPECT_EQ(server.order("received"), "21 21 21");
    EXPECT_EQ(server.order("received"), "");
}

TEST(SampleServer, ForgetsAnAnswerOnceItIsToldToRefuse) {
    constexpr int gearLesson = 7;
    constexpr int done = 54;
    constexpr int refused = 55;
    SampleServer server;
    server.order("known advanced Somebody");
    server.order("tutorials 0");
    // The order of the codes matters, as one server lives through all three rounds. The first
    // report gets 255, the second 55 by order, and the third, without a new order, 54 and not 55
    // again.
    for (const int code : {255, refused, done}) {
        PlainClient client(server.gamePort);
        BInPacket account = client.enter("somebody", "secret");
        account.Get<uint16_t>();
        BOutPacket report(Request::UpdateTutorialFlag);
        report.Put(account.Get<uint64_t>());
        report.Put<uint8_t>(gearLesson);
        if (code == refused) server.order("result 80 55");

        BInPacket reply = client.ask(report);
        reply.Get<uint16_t>();
        EXPECT_EQ(reply.Get<uint16_t>(), code);
    }
}

TEST(SampleServer, TakesOrdersInKoreanWhateverTheLocale) {
    // What Python makes of a locale without UTF-8.
    const char* const locale[][2] = {{"LC_ALL", "C"}, {"PYTHONUTF8", "0"}, {"PYTHONCOERCECLOCALE", "0"}};
    // Set before the server starts, because a process takes its environment at launch, and removed
    // right after so that later tests don't inherit it.
    for (const auto& [name, value] : locale) setenv(name, value, 1);
    SampleServer server;
    for (const auto& [name, value] : locale) unsetenv(name);

    server.order("known advanced 개척자");
    PlainClient client(server.gamePort);
    BInPacket account = client.enter("somebody", "secret");
    // Fields can only be read in sequence, so five are passed over to reach the name, the second
    // string in the reply.
    account.Get<uint16_t>();
    account.Get<uint64_t>();
    account.Get<uint8_t>();
    account.GetString();
    account.Get<uint64_t>();
    EXPECT_EQ(account.GetString(), "개척자");
}

class SampleDownloads : public GameFolders {
protected:
    static long statusOf(const std::string& url, const std::string& login) {
        const platform::HttpTransfer transfer = platform::openHttpTransfer(url, login);
        // Asks for the headers alone, as only the status counts. Without any response the status
        // stays 0, which matches none of the codes expected below.
        curl_easy_setopt(transfer.get(), CURLOPT_NOBODY, 1L);
        curl_easy_perform(transfer.get());
        long status = 0;
        curl_easy_getinfo(transfer.get(), CURLINFO_RESPONSE_CODE, &status);
        return status;
    }
};

TEST_F(SampleDownloads, NeedTheLoginAndStayInTheirFolder) {
    writePackage("data.zip", bytesOf("content"));
    SampleServer server({"--patch", package});
    const std::string address = "http://127.0.0.1:" + std::to_string(server.downloadPort);
    setenv("http_proxy", "http://127.0.0.1:1", 1);  // one that has no way to them

    EXPECT_EQ(statusOf(address + "/live1/1/data.zip", server.downloadLogin), 200);
    EXPECT_EQ(statusOf(address + "/live1/1/data.zip", "sample:wrong"), 401);
    // The escapes decode to ../package/data.zip, a path out of the served folder. The login is the
    // right one, so the 404 is due to the path.
    EXPECT_EQ(statusOf(address + "/%2e%2e%2fpackage%2fdata.zip", server.downloadLogin), 404);
}

TEST(SampleServer, EndsWhenItsOwnerIsKilled) {
    int ports[2];
    ASSERT_EQ(pipe(ports), 0);
    const pid_t owner = fork();
    if (owner == 0) {
        SampleServer server;
        // Sends the port to the parent through the pipe, then sleeps so that the server keeps its
        // owner until the kill. _exit keeps the child from running the rest of the tests.
        if (write(ports[1], &server.gamePort, sizeof server.gamePort) > 0) pause();
        _exit(1);
    }
    uint16_t port = 0;
    ASSERT_EQ(read(ports[0], &port, sizeof port), static_cast<ssize_t>(sizeof port));
    PlainClient client(port);

    // SIGKILL lets no destructor run, so the server has to notice the loss by itself. The client
    // connected beforehand sees this as its connection closing.
    kill(owner, SIGKILL);
    waitpid(owner, nullptr, 0);
    EXPECT_TRUE(client.isClosedByServer());
}

TEST(SampleServer, SaysWhyItFails) {
    const auto reasonOf = [](auto action) -> std::string {
        try {
            action();
        } catch (const std::runtime_error& error) {
            // The text belongs to the exception, which ends with this handler; the std::string
            // return type makes a copy in time.
            return error.what();
        }
        return "none";
    };
    EXPECT_NE(reasonOf([] { SampleServer({"--patch", "/missing"}); }).find("no folder /missing"),
              std::string::npos);

    SampleServer server;
    EXPECT_NE(reasonOf([&] { server.order("dance"); }).find("no such order"), std::string::npos);
}

}  // namespace
