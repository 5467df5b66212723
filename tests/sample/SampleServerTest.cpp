#include "desktop/SampleServer.h"

#include <arpa/inet.h>
#include <curl/curl.h>
#include <signal.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <bit>
#include <fstream>
#include <stdexcept>

#include "net/Messages.h"
#include "net/transport/BInPacket.h"
#include "net/transport/BOutPacket.h"
#include "net/transport/CCipher.h"
#include "net/transport/SharedKeys.h"
#include "tests/fixtures/GameFolders.h"

namespace {

// A client that waits for each answer.
class PlainClient {
public:
    explicit PlainClient(uint16_t port) : connection(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)) {
        const timeval limit = {20, 0};
        setsockopt(connection, SOL_SOCKET, SO_RCVTIMEO, &limit, sizeof limit);
        const sockaddr_in address = {AF_INET, htons(port), {htonl(INADDR_LOOPBACK)}, {}};
        if (connect(connection, reinterpret_cast<const sockaddr*>(&address), sizeof address) != 0)
            throw std::runtime_error("no connection to the sample server");

        const ByteBuffer hello = receive(12);
        sendKey = std::bit_cast<uint32_t>(std::array{hello[4], hello[5], hello[6], hello[7]});
        receiveKey = std::bit_cast<uint32_t>(std::array{hello[8], hello[9], hello[10], hello[11]});
    }
    ~PlainClient() { close(connection); }

    BInPacket ask(const BOutPacket& request) {
        ByteBuffer frame(request.length() + 4);
        request.Encode(frame.data(), SharedKeys::clientFrameMarker, sendKey);
        advance(sendKey);
        EXPECT_EQ(write(connection, frame.data(), frame.size()), static_cast<ssize_t>(frame.size()));

        ByteBuffer answer = receive(4);
        const ByteBuffer message = receive(BInPacket::frameLength(answer.data()) - 4);
        answer.insert(answer.end(), message.begin(), message.end());
        BInPacket packet;
        EXPECT_TRUE(packet.SetPacket(answer.data(), static_cast<int>(answer.size())));
        EXPECT_TRUE(packet.Decode(static_cast<uint16_t>(~SharedKeys::clientFrameMarker), receiveKey));
        advance(receiveKey);
        return packet;
    }

    bool isClosedByServer() {
        char next;
        return read(connection, &next, 1) == 0;
    }

private:
    ByteBuffer receive(size_t size) {
        ByteBuffer bytes(size);
        if (recv(connection, bytes.data(), size, MSG_WAITALL) != static_cast<ssize_t>(size))
            throw std::runtime_error("no answer from the sample server");
        return bytes;
    }

    static void advance(uint32_t& key) {
        const auto bytes = std::bit_cast<std::array<uint8_t, 4>>(key);
        key = CCipher::Hash(bytes.data(), 4, nullptr);
    }

    int connection;
    uint32_t sendKey;
    uint32_t receiveKey;
};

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
    EXPECT_EQ(server.order("received"), "21 21 21");
    EXPECT_EQ(server.order("received"), "");
}

class SampleAccounts : public GameFolders {
protected:
    static BInPacket ask(const SampleServer& server, Request::Id id, const std::vector<std::string>& texts) {
        BOutPacket request(id);
        request.Put<uint8_t>(0);
        for (const std::string& text : texts) request.PutString(text);
        BInPacket reply = PlainClient(server.gamePort).ask(request);
        reply.Get<uint16_t>();
        return reply;
    }
    static int logIn(const SampleServer& server, const std::string& password) {
        return ask(server, Request::Login, {"somebody", password}).Get<uint16_t>();
    }
};

TEST_F(SampleAccounts, AreKnownToTheNextServer) {
    const std::vector<std::string> options = {"--accounts", writable + "accounts.json"};
    ask(SampleServer(options), Request::Register, {"somebody", "secret", "닉네임", "", "", "", ""});

    const SampleServer next(options);
    BInPacket reply = ask(next, Request::CheckRegister, {"somebody"});
    EXPECT_EQ(reply.Get<uint16_t>(), 255);
    EXPECT_TRUE(reply.Get<bool>());
    EXPECT_EQ(logIn(next, "secret"), 255);
    EXPECT_EQ(logIn(next, "guess"), 1);
}

class SampleDownloads : public GameFolders {
protected:
    static long statusOf(const std::string& url, const std::string& login) {
        CURL* transfer = curl_easy_init();
        curl_easy_setopt(transfer, CURLOPT_URL, url.c_str());
        curl_easy_setopt(transfer, CURLOPT_USERPWD, login.c_str());
        curl_easy_setopt(transfer, CURLOPT_NOBODY, 1L);
        EXPECT_EQ(curl_easy_perform(transfer), CURLE_OK);
        long status = 0;
        curl_easy_getinfo(transfer, CURLINFO_RESPONSE_CODE, &status);
        curl_easy_cleanup(transfer);
        return status;
    }
};

TEST_F(SampleDownloads, NeedTheLoginAndStayInTheirFolder) {
    writePackage("data.zip", bytesOf("content"));
    SampleServer server({"--patch", package});
    const std::string address = "http://127.0.0.1:" + std::to_string(server.downloadPort);

    EXPECT_EQ(statusOf(address + "/live1/1/data.zip", server.downloadLogin), 200);
    EXPECT_EQ(statusOf(address + "/live1/1/data.zip", "sample:wrong"), 401);
    EXPECT_EQ(statusOf(address + "/%2e%2e%2fpackage%2fdata.zip", server.downloadLogin), 404);
}

TEST(SampleServer, EndsWhenItsOwnerIsKilled) {
    int ports[2];
    ASSERT_EQ(pipe(ports), 0);
    const pid_t owner = fork();
    if (owner == 0) {
        SampleServer server;
        if (write(ports[1], &server.gamePort, sizeof server.gamePort) > 0) pause();
        _exit(1);
    }
    uint16_t port = 0;
    ASSERT_EQ(read(ports[0], &port, sizeof port), static_cast<ssize_t>(sizeof port));
    PlainClient client(port);

    kill(owner, SIGKILL);
    waitpid(owner, nullptr, 0);
    EXPECT_TRUE(client.isClosedByServer());
}

TEST(SampleServer, SaysWhyItFails) {
    const auto reasonOf = [](auto action) -> std::string {
        try {
            action();
        } catch (const std::runtime_error& error) {
            return error.what();
        }
        return "none";
    };
    EXPECT_NE(reasonOf([] {
                  SampleServer({"--patch", "/missing"});
              }).find("no folder /missing"),
              std::string::npos);

    SampleServer server;
    EXPECT_NE(reasonOf([&] { server.order("dance"); }).find("no such order"), std::string::npos);
}

}  // namespace
