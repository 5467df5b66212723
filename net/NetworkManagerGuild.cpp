#include "net/Messages.h"
#include "net/NetworkManagerBase.h"

// Comes once a second while the player fights: he must be able to press buttons.
bool NetworkManagerBase::SendGuildBossBattleUpdateHPRequest(uint64_t user, uint64_t guild,
                                                            unsigned int damage) {
    const bool wasBusy = busy;
    BOutPacket packet(Request::GuildBossBattleUpdateHP);
    packet.PutUInt64(user);
    packet.PutUInt64(guild);
    packet.Put(damage);
    const bool sent = Send(packet);
    busy = wasBusy;
    return sent;
}
