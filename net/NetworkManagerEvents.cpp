/*
 * Sends a guide quest's number as one byte, so only 0 to 255 survive.
 */
#include "net/GameRequest.h"
#include "net/NetworkManagerBase.h"

void NetworkManagerBase::SendGuideQuestCompleteRequest(int quest) {
    Send(gameRequest(Request::GuideQuestComplete, static_cast<uint8_t>(quest)));
}
