/*
 * Runs a BNetClient against a local Peer over real sockets. Connect only starts a connection;
 * NetProcess must then be called again and again to move bytes and call the handlers, which Client
 * turns into a string of events. The fixture pumps until the expected events are there, compares
 * them and clears the string, so each check covers what happened since the last one. Messages can
 * be sent only after the peer's hello has come in whole.
 */
#include <fcntl.h>
#include <gtest/gtest.h>
#include <poll.h>
#include <sys/resource.h>
#include <unistd.h>

#include <algorithm>
#include <functional>
#include <string>
#include <vector>

#include "net/transport/BNetClient.h"
#include "net/transport/BOutPacket.h"
#include "platform/ByteBuffer.h"
#include "platform/services/Log.h"
#include "tests/fixtures/Peer.h"

namespace {

// Writes down its events.
class Client : public BNetClient {
public:
    // Each entry ends in a space, so expected strings can be joined; a message is noted by its
    // type, as in "1 2 ".
    std::string events;
    std::function<void(int id)> onMessage;

private:
    void OnConnected() override { events += "connected "; }
    void OnConnectAuthenticate(bool ok, unsigned int word, bool flag) override {
        events += ok ? "hello " + std::to_string(word) + (flag ? "! " : " ") : "no-hello ";
    }
    void OnConnectFailed() override { events += "failed "; }
    void OnDisconnected() override { events += "lost "; }
    void OnRecv(BInPacket& packet) override {
        const int id = packet.Get<uint16_t>();
        events += std::to_string(id) + " ";
        if (onMessage) onMessage(id);
    }
};

class TransportTest : public ::testing::Test {
protected:
    TransportTest() {
        platform::setLogReader([this](platform::LogPriority, std::string_view tag, std::string_view text) {
            log.append(tag).append(": ").append(text).append("\n");
        });
    }
    // The reader is global and holds this fixture's address, so it has to go before log does.
    ~TransportTest() override { platform::setLogReader({}); }

    void connect() {
        peer.listen();
        ASSERT_TRUE(client.Connect("127.0.0.1", peer.port, false, true));
        // The peer can accept after Connect has returned, because the system completes connections
        // to a listening socket by itself.
        peer.accept();
    }

    void establish() {
        connect();
        peer.write(Peer::hello());
        ASSERT_TRUE(pumpUntil([&] { return client.events == "connected hello 5! "; }));
        client.events.clear();
    }

    bool pumpUntil(const std::function<bool()>& done) {
        // With no descriptors, poll is just a sleep of 1 ms, so patienceMs limits the rounds.
        // NetProcess runs at least once even if the condition already holds.
        for (int i = 0; i < Peer::patienceMs; ++i) {
            client.NetProcess();
            if (done()) return true;
            poll(nullptr, 0, 1);
        }
        return false;
    }
    // Pumps until these are all the events since the last call.
    void expectEvents(const std::string& expected) {
        // Waits for the length, not the content, so wrong events fail in the comparison without
        // using up the whole wait.
        pumpUntil([&] { return client.events.size() >= expected.size(); });
        EXPECT_EQ(client.events, expected);
        client.events.clear();
    }

    std::string log;
    Peer peer;
    Client client;
};

TEST_F(TransportTest, CarriesMessagesBothWays) {
    connect();
    const ByteBuffer hello = Peer::hello();
    // The hello comes in three pieces: 1 byte, then 10, then its last byte together with messages.
    // No piece but the last may raise the hello event.
    peer.write({hello.begin(), hello.begin() + 1});
    expectEvents("connected ");
    EXPECT_FALSE(client.Send(BOutPacket(1))) << "no key yet";
    peer.write({hello.begin() + 1, hello.begin() + 11});
    client.NetProcess();

    // The end of the hello, a whole message and the start of the next in one write.
    ByteBuffer bytes = {hello.back()};
    const ByteBuffer frames = peer.frames({1, 2});
    bytes.insert(bytes.end(), frames.begin(), frames.end() - 3);
    peer.write(bytes);
    expectEvents("hello 5! 1 ");
    peer.write({frames.end() - 3, frames.end()});
    expectEvents("2 ");

    EXPECT_FALSE(client.busy);
    // Send only queues. The next NetProcess writes all three out, and the peer must get them in
    // this order.
    for (const int id : {17, 18, 19}) EXPECT_TRUE(client.Send(BOutPacket(id)));
    EXPECT_TRUE(client.busy);
    EXPECT_TRUE(client.NetProcess());
    for (const int id : {17, 18, 19}) EXPECT_EQ(peer.read(), id);
    EXPECT_EQ(log, "");
}

TEST_F(TransportTest, LeavesManyMessagesForTheNextPump) {
    establish();
    // The parentheses matter: std::vector{20, 7} would hold two numbers instead of twenty sevens.
    peer.write(peer.frames(std::vector(20, 7)));
    peer.drop();  // what it has said before still counts

    pumpUntil([&] { return !client.events.empty(); });
    // One call hands over at most 17 messages, each noted as the two characters "7 ". The next
    // brings the other three, and the loss is told only after them.
    EXPECT_EQ(client.events.size(), 17 * 2u);
    client.NetProcess();
    EXPECT_EQ(client.events.size(), 20 * 2u);
    client.events.clear();
    expectEvents("lost ");
}

TEST_F(TransportTest, RefusesAHelloOfTheWrongLength) {
    struct {
        uint8_t length;
        // The bounds are inclusive: 10 to 128 is accepted, 9 and 129 are not.
        const char* expected;
    } cases[] = {{9, "no-hello "}, {10, "hello 5! "}, {128, "hello 5! "}, {129, "no-hello "}};
    for (const auto& c : cases) {
        connect();
        expectEvents("connected ");
        peer.write(Peer::hello(c.length));
        expectEvents(c.expected);
        client.ShutDown();
    }
}

TEST_F(TransportTest, AWrongMarkerEndsTheConnection) {
    establish();
    ByteBuffer frame = peer.frames({1});
    // The length is the xor of the two header words, so the same bit flipped in both cancels out
    // and only the marker check can fail.
    frame[0] ^= 1, frame[2] ^= 1;  // the length stays right
    peer.write(frame);
    expectEvents("lost ");
    EXPECT_FALSE(client.NetProcess());
    EXPECT_NE(log.find("BNetwork: Incorrect packet header sequencing!!!"), log.npos);
}

TEST_F(TransportTest, SurvivesAPeerThatIsGoneWhileSending) {
    establish();
    peer.drop();
    BOutPacket large(1);
    large.PutString(std::string(10'000, 'a'));
    // The bound of 1000 rounds, about 10 MB, keeps the loop finite should Send never fail. Writing
    // to a closed connection can raise SIGPIPE, which by default ends the process, so a mistake
    // here may kill the whole test run.
    int sent = 0;
    while (sent < 1000 && client.Send(large)) ++sent;
    EXPECT_LT(sent, 1000);
    expectEvents("lost ");
}

TEST_F(TransportTest, TellsWhyThereIsNoConnection) {
    EXPECT_FALSE(client.NetProcess());

    // The peer holds its port without listening.
    ASSERT_TRUE(client.Connect("127.0.0.1", peer.port, false, true));
    // The refused second call must neither disturb the attempt under way nor add an event: just
    // one "failed " follows.
    EXPECT_FALSE(client.Connect("127.0.0.1", peer.port, false, true)) << "one at a time";
    expectEvents("failed ");
    EXPECT_FALSE(client.Connect("127.0.0.1", peer.port, true, false));
    expectEvents("failed ");

    // An address that can't be used ends in "lost ", unlike the refused connections above.
    EXPECT_FALSE(client.Connect("not.an.address", peer.port, false, true));
    expectEvents("lost ");
}

TEST_F(TransportTest, RefusesASocketThatSelectCantWatch) {
    rlimit limit{};
    getrlimit(RLIMIT_NOFILE, &limit);
    // An fd_set has room only for descriptors below FD_SETSIZE, and FD_SET on a higher one is
    // undefined. The soft limit must lie above that for such descriptors to exist.
    limit.rlim_cur = std::min<rlim_t>(limit.rlim_max, FD_SETSIZE + 100);
    setrlimit(RLIMIT_NOFILE, &limit);
    std::vector<int> files;
    // open returns the lowest free descriptor, so once one reaches FD_SETSIZE all lower ones are
    // taken and the client's socket must land above. A failed open ends the loop too.
    do {
        files.push_back(open("/dev/null", O_RDONLY));
    } while (files.back() != -1 && files.back() < FD_SETSIZE);

    peer.listen();
    EXPECT_FALSE(client.Connect("127.0.0.1", peer.port, false, true));
    for (const int file : files) close(file);
    expectEvents("lost ");
}

TEST_F(TransportTest, EndsInThreeWays) {
    establish();
    // ShutDown is silent: no loss is reported, now or by a later pump.
    client.ShutDown();
    EXPECT_FALSE(client.NetProcess());
    EXPECT_EQ(client.events, "");

    establish();
    // Disconnect takes effect at once, but its "lost " comes only with the next pump.
    client.Disconnect();
    EXPECT_FALSE(client.IsConnected());
    EXPECT_EQ(client.events, "");
    expectEvents("lost ");

    establish();
    client.GracefulShutDown();
    // Only the sending side is closed: the peer reads 0 instead of a message type, yet can still
    // send, and the loss follows when it drops.
    EXPECT_EQ(peer.read(), 0);
    peer.write(peer.frames({3}));
    expectEvents("3 ");
    peer.drop();
    expectEvents("lost ");
}

TEST_F(TransportTest, AHandlerMayDropOrReplaceTheConnection) {
    establish();
    // Runs inside NetProcess, while a second message from the same write may already be waiting.
    // That one belongs to the old connection and must not be delivered, even if a new connection
    // has been started.
    client.onMessage = [&](int id) {
        client.ShutDown();
        if (id == 1) client.Connect("127.0.0.1", peer.port, false, true);
    };
    peer.write(peer.frames({1, 2}));
    expectEvents("1 ");

    peer.accept();
    peer.write(Peer::hello());
    expectEvents("connected hello 5! ");
    peer.write(peer.frames({3, 4}));
    expectEvents("3 ");
    EXPECT_FALSE(client.NetProcess());
}

TEST_F(TransportTest, KnowsWhetherItCanOnlyWait) {
    const auto somethingCame = [&] {
        // Doesn't pump, so isReplyDue has to notice arrived bytes by itself, before NetProcess has
        // read them.
        for (int i = 0; i < Peer::patienceMs && client.isReplyDue(); ++i) poll(nullptr, 0, 1);
        return !client.isReplyDue();
    };
    EXPECT_FALSE(client.isReplyDue());

    connect();
    expectEvents("connected ");
    EXPECT_TRUE(client.isReplyDue()) << "the hello";
    peer.write(Peer::hello());
    EXPECT_TRUE(somethingCame());
    expectEvents("hello 5! ");
    EXPECT_FALSE(client.isReplyDue()) << "nothing asked";

    client.Send(BOutPacket(1));
    // While a message is still queued the client has work of its own, so it isn't merely waiting;
    // the pump below changes that.
    EXPECT_FALSE(client.isReplyDue()) << "not sent yet";
    client.NetProcess();
    EXPECT_TRUE(client.isReplyDue());
    peer.write(peer.frames({2}));
    EXPECT_TRUE(somethingCame());

    client.Disconnect();
    EXPECT_FALSE(client.isReplyDue()) << "the loss is to be told";
}

}  // namespace
