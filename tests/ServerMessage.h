#pragma once

#include <string_view>
#include <vector>

#include "net/BInPacket.h"
#include "net/BOutPacket.h"
#include "net/NetworkManager.h"
#include "net/SharedKeys.h"

// A message of the server, written field by field and handed to the client as if it
// had just come in:
//
//     ServerMessage(Message::LoginResult).u16(255).u64(1).u64(2).text("127.0.0.1").u16(14000).arrive();
class ServerMessage {
public:
    explicit ServerMessage(int id) : message(id) {}

    ServerMessage& u8(uint8_t value) { return put(value); }
    ServerMessage& u16(uint16_t value) { return put(value); }
    ServerMessage& u32(uint32_t value) { return put(value); }
    ServerMessage& u64(uint64_t value) { return put(value); }
    ServerMessage& text(std::string_view value) {
        message.PutString(value);
        return *this;
    }
    // Fields of so many bytes that are 0 or empty.
    ServerMessage& zeros(int bytes) {
        for (; bytes > 0; --bytes) u8(0);
        return *this;
    }

    // Returns how many of its bytes the client has left unread.
    int arrive(NetworkManagerBase& client = *NetworkManager::Instance()) const {
        // Lends the access of a derived class.
        struct Receiver : NetworkManagerBase {
            static void receive(NetworkManagerBase& client, BInPacket& packet) {
                (client.*&Receiver::OnRecv)(packet);
            }
        };
        BInPacket packet = received();
        Receiver::receive(client, packet);
        return packet.remaining();
    }

    // Read from its id on.
    BInPacket received() const {
        constexpr uint16_t marker = SharedKeys::clientFrameMarker;
        std::vector<uint8_t> frame(message.length() + frameHeader);
        message.Encode(frame.data(), marker, SharedKeys::defaultKey);
        BInPacket packet;
        packet.SetPacket(frame.data(), static_cast<int>(frame.size()));
        packet.Decode(marker, SharedKeys::defaultKey);
        return packet;
    }

private:
    static constexpr int frameHeader = 4;

    template <class T>
    ServerMessage& put(T value) {
        message.Put(value);
        return *this;
    }

    BOutPacket message;
};
