/*
 * Plays the server over real sockets on the loopback address, so that a test can check what a
 * client sends and how it takes what it gets. A test calls listen(), lets the client connect,
 * calls accept() and sends hello(), which tells the client the keys. From then on each side's key
 * moves on with each frame, so frames must be written and read in order.
 */
#pragma once

#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <vector>

#include "net/BInPacket.h"
#include "net/BOutPacket.h"
#include "net/CCipher.h"
#include "net/SharedKeys.h"
#include "platform/ByteBuffer.h"

// The server's side of connections on this machine.
class Peer {
public:
    static constexpr int patienceMs = 20'000;

    Peer() {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        // The port stays 0 for bind, so the system picks a free one, which getsockname then tells.
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t length = sizeof(address);
        EXPECT_EQ(bind(listener, reinterpret_cast<sockaddr*>(&address), length), 0);
        EXPECT_EQ(getsockname(listener, reinterpret_cast<sockaddr*>(&address), &length), 0);
        port = ntohs(address.sin_port);
    }
    ~Peer() {
        drop();
        close(listener);
    }

    void listen() { EXPECT_EQ(::listen(listener, 4), 0); }

    // Takes the next connection, which starts from fresh keys.
    void accept() {
        drop();
        // On a timeout this leaves only accept(), with no connection set.
        ASSERT_TRUE(isReadable(listener));
        connection = ::accept(listener, nullptr, nullptr);
        sendKey = 0x55667788;
        receiveKey = 0x11223344;
    }
    void drop() {
        if (connection != -1) close(connection);
        connection = -1;
    }

    void write(const ByteBuffer& bytes) {
        // Without MSG_NOSIGNAL, writing to a client that has closed would end the test by SIGPIPE.
        EXPECT_EQ(send(connection, bytes.data(), bytes.size(), MSG_NOSIGNAL),
                  static_cast<ssize_t>(bytes.size()));
    }

    static ByteBuffer hello(uint8_t length = 10) {
        // The last eight bytes are the keys of accept(), lowest byte first: 0x11223344 for what
        // the client sends, then 0x55667788 for what it receives. Another length cuts them off or
        // appends zeros.
        ByteBuffer bytes = {length, 0, 5, 0x80, 0x44, 0x33, 0x22, 0x11, 0x88, 0x77, 0x66, 0x55};
        bytes.resize(2 + length);
        return bytes;
    }

    // Messages with nothing but their ids.
    ByteBuffer frames(const std::vector<int>& ids) {
        // Four bytes of header and two of id.
        constexpr int length = 6;
        ByteBuffer bytes(ids.size() * length);
        for (size_t i = 0; i < ids.size(); ++i) {
            BOutPacket(ids[i]).Encode(&bytes[i * length], ~SharedKeys::clientFrameMarker, sendKey);
            sendKey = next(sendKey);
        }
        return bytes;
    }

    // The client's next message from its id on, nothing when it has closed its side.
    ByteBuffer readMessage() {
        uint8_t bytes[4 + BOutPacket::capacity];
        // Silence for the whole of patienceMs also gives an empty message.
        if (!isReadable(connection) || recv(connection, bytes, 4, MSG_WAITALL) != 4) return {};
        const int length = BInPacket::frameLength(bytes);
        EXPECT_EQ(recv(connection, bytes + 4, length - 4, MSG_WAITALL), length - 4);

        BInPacket packet;
        EXPECT_TRUE(packet.SetPacket(bytes, length));
        EXPECT_TRUE(packet.Decode(SharedKeys::clientFrameMarker, receiveKey));
        receiveKey = next(receiveKey);
        ByteBuffer message(packet.length());
        packet.Get(message.data(), packet.length());
        return message;
    }
    // Its id, 0 for none.
    int read() {
        const ByteBuffer message = readMessage();
        // The id comes lowest byte first: 29, 0 is 29 and 1, 1 is 257.
        return message.empty() ? 0 : message[0] | message[1] << 8;
    }

    uint16_t port = 0;

private:
    static bool isReadable(int socket) {
        pollfd watched{socket, POLLIN, 0};
        return poll(&watched, 1, patienceMs) == 1;
    }
    static uint32_t next(uint32_t key) {
        return CCipher::Hash(reinterpret_cast<const uint8_t*>(&key), sizeof(key), nullptr);
    }

    int listener = socket(AF_INET, SOCK_STREAM, 0);
    int connection = -1;
    uint32_t sendKey = 0;
    uint32_t receiveKey = 0;
};
