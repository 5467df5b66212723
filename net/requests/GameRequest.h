#pragma once

#include <algorithm>
#include <string_view>
#include <vector>

#include "Classes/Game/Account/UserDataManager.h"
#include "net/Messages.h"
#include "net/transport/BOutPacket.h"

// A request, written field by field in the order of the wire:
//
//     Send(gameRequest(Request::SellItem).u64(item).u16(count));
class RequestPacket : public BOutPacket {
public:
    explicit RequestPacket(Request::Id id) : BOutPacket(id) {}

    RequestPacket& flag(bool value) { return put(value); }
    RequestPacket& u8(int value) { return put(static_cast<uint8_t>(value)); }
    RequestPacket& u16(int value) { return put(static_cast<uint16_t>(value)); }
    RequestPacket& u32(uint32_t value) { return put(value); }
    RequestPacket& u64(uint64_t value) { return put(value); }
    RequestPacket& f32(float value) { return put(value); }
    RequestPacket& text(std::string_view value) {
        PutString(value);
        return *this;
    }

    RequestPacket& uidOf(const PlayerInfo* record) { return u64(record ? record->uid : 0); }
    RequestPacket& result(bool won) { return u8(won ? 0 : 1); }  // of a battle

    // Its length has 8 bits: what they can't count stays out.
    template <class Entry, class Write>
    RequestPacket& list(const std::vector<Entry>& entries, Write write) {
        const int count = static_cast<int>(std::min<size_t>(entries.size(), 255));
        u8(count);
        for (int i = 0; i < count; ++i) write(*this, entries[i]);
        return *this;
    }
    RequestPacket& list(const std::vector<uint64_t>& uids) {
        return list(uids, [](RequestPacket& packet, uint64_t uid) { packet.u64(uid); });
    }

private:
    template <class T>
    RequestPacket& put(T value) {
        Put(value);
        return *this;
    }
};

// To the game server: the account's id comes first.
inline RequestPacket gameRequest(Request::Id id) {
    return RequestPacket(id).u64(UserDataManager::Instance()->userId);
}

// Likewise, about the account's own guild.
inline RequestPacket guildRequest(Request::Id id) {
    return gameRequest(id).u64(UserDataManager::Instance()->guild.id);
}
