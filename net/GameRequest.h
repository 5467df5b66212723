#pragma once

#include <string>

#include "Classes/Game/Account/UserDataManager.h"
#include "net/BOutPacket.h"
#include "net/Messages.h"

// Appends fields in the order of the wire, each as wide as its C++ type.
template <class... Fields>
void putFields(BOutPacket& packet, const Fields&... fields) {
    const auto put = [&packet](const auto& field) {
        if constexpr (std::is_convertible_v<decltype(field), std::string_view>) {
            packet.PutString(field);
        } else {
            packet.Put(field);
        }
    };
    (put(fields), ...);
}

// A request to the game server: the account's id comes first in each of them.
template <class... Fields>
BOutPacket gameRequest(Request::Id id, const Fields&... fields) {
    BOutPacket packet(id);
    putFields(packet, UserDataManager::Instance()->userId, fields...);
    return packet;
}

// Likewise, about the account's own guild.
template <class... Fields>
BOutPacket guildRequest(Request::Id id, const Fields&... fields) {
    return gameRequest(id, UserDataManager::Instance()->guild.id, fields...);
}
