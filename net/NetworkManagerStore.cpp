/*
 * Sends what the shop asks of the server. Checks, the item list and the payload go through the
 * client's own Send, while paid goods go through sendGrant, which adds the store's receipt and
 * leaves the repeating to IAPManager.
 */
#include "Classes/Game/Shop/IAPManager.h"
#include "net/GameRequest.h"
#include "net/NetworkManagerBase.h"

namespace {

// For goods that are paid already. IAPManager repeats it until the server answers, so it
// goes past the client's own repetition.
void sendGrant(NetworkManagerBase& network, RequestPacket request, const StoreReceipt& receipt) {
    // These three follow the item or event that the caller has put in, in this order.
    request.text(receipt.payload).text(receipt.receipt).text(receipt.signature);
    // Kept before it is sent, so that IAPManager has the grant even if the connection fails during
    // Send.
    IAPManager::Instance()->keepGrant(request);
    // The qualified name skips the Send of NetworkManagerBase.
    network.BNetClient::Send(request);
}

}  // namespace

void NetworkManagerBase::SendBillingInfoRequest() { Send(RequestPacket(Request::BillingInfo)); }

void NetworkManagerBase::SendPayloadRequest(int item) { Send(gameRequest(Request::Payload).u8(item)); }

void NetworkManagerBase::SendChargeJewelRequest(int item, const StoreReceipt& receipt) {
    sendGrant(*this, gameRequest(Request::ChargeJewel).u8(item), receipt);
}

void NetworkManagerBase::SendEventBuyShopCheckRequest(int event) {
    Send(gameRequest(Request::EventBuyShopCheck).u32(event));
}

void NetworkManagerBase::SendEventBuyShopRequest(int event, const StoreReceipt& receipt) {
    sendGrant(*this, gameRequest(Request::EventBuyShop).u32(event), receipt);
}

void NetworkManagerBase::SendBuyMonthlyTicketCheckRequest() {
    Send(gameRequest(Request::BuyMonthlyTicketCheck));
}

void NetworkManagerBase::SendBuyMonthlyTicketRequest(const StoreReceipt& receipt) {
    sendGrant(*this, gameRequest(Request::BuyMonthlyTicket), receipt);
}

// Reward events are numbered in one byte, shop events in four.
void NetworkManagerBase::SendBuyRewardEventCheckRequest(int event) {
    Send(gameRequest(Request::BuyRewardEventCheck).u8(event));
}

void NetworkManagerBase::SendBuyRewardEventRequest(int event, const StoreReceipt& receipt) {
    sendGrant(*this, gameRequest(Request::BuyRewardEvent).u8(event), receipt);
}
