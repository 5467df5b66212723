/*
 * Reads one mail from a packet, in the order in which its fields were sent.
 */
#include "Classes/Game/Data/MailInfo.h"

#include "net/transport/BInPacket.h"

MailInfo::MailInfo(BInPacket& packet) {
    id = packet.Get<uint64_t>();
    title = packet.GetString();
    message = packet.GetString();

    const int count = packet.Get<uint8_t>();
    for (int i = 0; i < count; ++i) {
        const int code = packet.Get<int>();
        const int amount = packet.Get<int>();
        // Presents beyond the limit are still read, or their bytes would be taken for the fields
        // below.
        if (i < maxRewards) rewards.push_back({code, amount});
    }

    received = packet.Get<bool>();
    time = app::ULL2FT(packet.Get<uint64_t>());
}
