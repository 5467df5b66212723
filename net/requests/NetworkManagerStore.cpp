/*
 * Sends the shop's requests, which are of two sorts. Questions and checks go out directly through
 * Send. Grants for paid goods carry the store's receipt and pass through sendGrant, which hands
 * them to IAPManager whether or not they could be sent.
 */
#include "Classes/Game/Shop/IAPManager.h"
#include "net/NetworkManagerBase.h"
#include "net/requests/GameRequest.h"

namespace {

// For goods that are paid already. The store may tell of them after another account has come.
RequestPacket grantRequest(Request::Id id, const StoreReceipt& receipt) {
    // The account is the one in the receipt, not the one logged in now, so a late grant still
    // names the payer.
    return RequestPacket(id).u64(receipt.userId);
}

// IAPManager repeats it until the server answers, so it goes past the client's own repetition.
void sendGrant(NetworkManagerBase& network, RequestPacket request, const StoreReceipt& receipt,
               int event = IAPManager::noEvent) {
    // The receipt's texts come after the item or event that the caller has added.
    request.text(receipt.payload).text(receipt.receipt).text(receipt.signature);
    const bool isPayerHere = network.isLoggedIn() && receipt.userId == UserDataManager::Instance()->userId;
    // The qualified call skips any override of the virtual Send. If another account is logged in,
    // nothing is sent at all.
    const bool sent = isPayerHere && network.BNetClient::Send(request);
    // This must come after the attempt, because it records the outcome. A grant that failed to go
    // out is kept too.
    IAPManager::Instance()->keepGrant(receipt.userId, request, sent, event);
}

}  // namespace

void NetworkManagerBase::SendBillingInfoRequest() { Send(RequestPacket(Request::BillingInfo)); }

void NetworkManagerBase::SendPayloadRequest(int item) { Send(gameRequest(Request::Payload).u8(item)); }

void NetworkManagerBase::SendChargeJewelRequest(int item, const StoreReceipt& receipt) {
    sendGrant(*this, grantRequest(Request::ChargeJewel, receipt).u8(item), receipt);
}

void NetworkManagerBase::SendEventBuyShopCheckRequest(int event) {
    Send(gameRequest(Request::EventBuyShopCheck).u32(event));
}

void NetworkManagerBase::SendEventBuyShopRequest(int event, const StoreReceipt& receipt) {
    sendGrant(*this, grantRequest(Request::EventBuyShop, receipt).u32(event), receipt);
}

void NetworkManagerBase::SendBuyMonthlyTicketCheckRequest() {
    Send(gameRequest(Request::BuyMonthlyTicketCheck));
}

void NetworkManagerBase::SendBuyMonthlyTicketRequest(const StoreReceipt& receipt) {
    sendGrant(*this, grantRequest(Request::BuyMonthlyTicket, receipt), receipt);
}

void NetworkManagerBase::SendBuyRewardEventCheckRequest(int event) {
    Send(gameRequest(Request::BuyRewardEventCheck).u8(event));
}

void NetworkManagerBase::SendBuyRewardEventRequest(int event, const StoreReceipt& receipt) {
    // Here the event goes to IAPManager as well; the other grants leave it at noEvent.
    sendGrant(*this, grantRequest(Request::BuyRewardEvent, receipt).u8(event), receipt, event);
}
