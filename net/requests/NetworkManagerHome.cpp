/*
 * Builds and sends the requests for objects of the home base and for the player's face and
 * account. The object requests all have the same body, the account's id and the object's id, so
 * the request id alone tells upgrading, producing and harvesting apart, as well as the direct
 * variants. No object is changed here.
 */
#include "net/NetworkManagerBase.h"
#include "net/requests/GameRequest.h"

// ---- Objects of the home base ----

void NetworkManagerBase::SendObjectUpgradeRequest(uint64_t object) {
    SEND(gameRequest(Request::ObjectUpgrade).u64(object));
}

void NetworkManagerBase::SendObjectUpgradeFinishRequest(uint64_t object) {
    Send(gameRequest(Request::ObjectUpgradeFinish).u64(object));
}

void NetworkManagerBase::SendObjectUpgradeFinishDirectlyRequest(uint64_t object) {
    SEND(gameRequest(Request::ObjectUpgradeFinishDirectly).u64(object));
}

void NetworkManagerBase::SendObjectProduceRequest(uint64_t object) {
    Send(gameRequest(Request::ObjectProduce).u64(object));
}

void NetworkManagerBase::SendObjectHarvestRequest(uint64_t object) {
    Send(gameRequest(Request::ObjectHarvest).u64(object));
}

void NetworkManagerBase::SendObjectHarvestDirectlyRequest(uint64_t object) {
    Send(gameRequest(Request::ObjectHarvestDirectly).u64(object));
}

void NetworkManagerBase::SendLobbyEventCompleteRequest() { Send(gameRequest(Request::LobbyEventComplete)); }

// ---- The player ----

void NetworkManagerBase::SendChangeFaceRequest(int face) { Send(gameRequest(Request::ChangeFace).u8(face)); }

void NetworkManagerBase::SendChangeGuestAccountRequest(eMarket market, const std::string& id,
                                                       const std::string& password) {
    // The market is narrowed to one byte. Both texts have the same type, so only their order tells
    // the id from the password.
    Send(gameRequest(Request::ChangeGuestAccount).u8(market).text(id).text(password));
}
