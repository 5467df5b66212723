/*
 * Reads a member or a waiting applicant from a packet. The order of the reads is the packet's
 * layout, so a read that is moved or left out shifts everything after it; the user takes its own
 * bytes in between.
 */
#include "Classes/Game/Guild/Records/GuildMember.h"

#include "net/transport/BInPacket.h"

void GuildMember::Decode(BInPacket& packet) {
    role = packet.Get<uint8_t>();
    contribution = packet.Get<uint32_t>();
    user = std::make_unique<ClientUserInfo>(packet);
    presenceDone = packet.Get<bool>();
    online = packet.Get<bool>();
    lastLogin = app::ULL2FT(packet.Get<uint64_t>());

    bossBattlesToday = packet.Get<uint8_t>();
    bossDamage = packet.Get<uint64_t>();
    supportPoints = packet.Get<int16_t>();
    for (int& count : supportCounts) count = packet.Get<uint16_t>();
    for (BossDeck& deck : bossDecks) {
        for (uint64_t& uid : deck) uid = packet.Get<uint64_t>();
    }
    supportsToday = packet.Get<uint8_t>();
    supportDayTime = app::ULL2FT(packet.Get<uint64_t>());
}

// Keeps the decks, bossBattlesToday and supportDayTime.
void GuildMember::resetBossBattleInfo() {
    bossDamage = 0;
    supportPoints = 0;
    supportCounts = {};
    supportsToday = 0;
}

GuildWaiter::GuildWaiter(BInPacket& packet) : user(std::make_unique<ClientUserInfo>(packet)) {
    time = app::ULL2FT(packet.Get<uint64_t>());
}
