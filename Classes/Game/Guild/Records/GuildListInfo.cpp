/*
 * Reads guild list entries in the packet's order; an application is the same entry followed by its
 * time.
 */
#include "Classes/Game/Guild/Records/GuildListInfo.h"

#include "net/transport/BInPacket.h"

void GuildListInfo::Decode(BInPacket& packet) {
    id = packet.Get<uint64_t>();
    name = packet.GetString();
    for (int* field : {&symbol, &edge, &level, &joinType, &memberCount}) *field = packet.Get<uint8_t>();
}

void GuildWaiterClientInfo::Decode(BInPacket& packet) {
    GuildListInfo::Decode(packet);
    time = app::ULL2FT(packet.Get<uint64_t>());
}
