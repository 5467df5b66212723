/*
 * Sends the user's number, then the quest's, cut to one byte.
 */
#include "net/Messages.h"
#include "net/NetworkManagerBase.h"

void NetworkManagerBase::SendGuideQuestCompleteRequest(uint64_t user, int quest) {
    BOutPacket packet(Request::GuideQuestComplete);
    packet.PutUInt64(user);
    packet.Put(static_cast<uint8_t>(quest));
    Send(packet);
}
