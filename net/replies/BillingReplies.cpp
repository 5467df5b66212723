/*
 * Fills the store with the server's items and passes on the payload for a purchase. The item list
 * is rebuilt from scratch with each reply, after which the event shops are linked to it anew and
 * the store is started.
 */
#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Shop/IAPManager.h"
#include "net/NetworkManager.h"
#include "net/replies/GameReply.h"
#include "net/transport/BInPacket.h"

namespace {

void OnBillingInfoResult(BInPacket& packet) {
    IAPManager& store = *IAPManager::Instance();
    // The key is in the packet only behind a set flag; otherwise the old one stays.
    if (packet.Get<bool>()) store.storeKey = packet.GetString();

    store.items.clear();
    const int count = packet.Get<uint8_t>();
    for (int i = 0; i < count; ++i) {
        IAP_ITEM item;
        item.productId = packet.GetString();
        item.priceText = packet.GetString();
        item.name = item.productId;
        // The name is the product id without its dots: "shop.gem.10" becomes "shopgem10".
        std::erase(item.name, '.');
        item.type = "consumable";
        item.index = i;
        store.items.push_back(std::move(item));
    }
    // First of all: the events still point to the items of before.
    UserDataManager::Instance()->initEventShopIapInfo();
    store.init();
}

void OnPayloadResult(BInPacket& packet) {
    NetworkManager& network = *NetworkManager::Instance();
    // CHECK_ERROR has shown the refusal by now, and the old payload stays.
    if (network.CHECK_ERROR(packet)) return;

    IAPManager& store = *IAPManager::Instance();
    store.payload = packet.GetString();
    network.doNextAction();
    // Set last, since the continuation may be what opens the store; busy then holds until the
    // store is done.
    network.busy = store.isAtStore();
}

}  // namespace

GameReplies billingReplies() {
    static constexpr GameReply replies[] = {
        {Message::PayloadResult, GameReply::OWN, OnPayloadResult},
        {Message::BillingInfoResult, GameReply::UNCODED, OnBillingInfoResult},
    };
    return replies;
}
