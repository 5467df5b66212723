/*
 * Leads a purchase from the game server to the store and back, and keeps what is needed to finish
 * it late. The reply with the payload leads to purchase, which files an order under it and calls
 * the store. A sale finds its order by payload and asks for the goods, through okAction if the
 * game still waits and one is set, else through the order's own function. Such requests stay in
 * grants until takeAnsweredGrant meets their reply; sendGrantsAgain repeats them. While atStore is
 * set, no other purchase can start.
 */
#include "Classes/Game/Shop/IAPManager.h"

#include <algorithm>
#include <utility>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Sdk/AdbrixAnalytics.h"
#include "Classes/Game/Sdk/ToastAnalytics.h"
#include "app/GameCanvas.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/ui/PopupManager.h"
#include "net/NetworkManager.h"
#include "platform/services/JsonObject.h"

namespace {

enum GeneralText { TEXT_NO_ANSWER = 71, TEXT_ASK_BEFORE_PAYING = 881 };

constexpr float longestWait = 60;  // seconds of the game's frames

}  // namespace

IAPManager* IAPManager::Instance() {
    static IAPManager* const instance = new IAPManager;
    return instance;
}

// ---- What is sold ----

void IAPManager::init() {
    // A purchase still at the store stops being waited for. The listener is set before
    // getProducts, whose answer comes to it.
    forgetScreens();
    setJsonConfig();
    gginapp::GoogleIAP::setGoogleInAppListener(this);
    gginapp::GoogleIAP::init(config, false);
    gginapp::GoogleIAP::getProducts();
}

void IAPManager::setJsonConfig() {
    Json::Value entries;
    for (const IAP_ITEM& item : items) {
        // An item named abc ends up under android.iap.items.abc, so two items of the same name
        // would share one entry.
        entries[item.name]["type"] = item.type;
        entries[item.name]["id"] = item.productId;
    }
    Json::Value root;
    root["android"]["iap"]["items"] = entries;
    root["android"]["iap"]["key"] = storeKey;
    config = root.toStyledString();
}

const IAP_ITEM* IAPManager::getIapItem(int index) const {
    // The pointer leads into items and holds only until that list changes.
    return index >= 0 && index < static_cast<int>(items.size()) ? &items[index] : nullptr;
}

const IAP_ITEM* IAPManager::findIapItem(const std::string& name) const {
    const auto found = std::ranges::find(items, name, &IAP_ITEM::name);
    return found == items.end() ? nullptr : &*found;
}

void IAPManager::onGetProducts(const std::string& json) {
    const Json::Value root = platform::parseJsonObject(json);
    // An unreadable answer leaves the former products in place.
    if (root.isNull()) return;

    products.clear();
    for (const IAP_ITEM& item : items) {
        const Json::Value& product = root[item.name];
        // The price comes in millionths: 4990000 becomes 4.99.
        products.push_back({
            .productId = platform::textIn(product, "productId"),
            .title = platform::textIn(product, "title"),
            .currency = platform::textIn(product, "price_currency_code"),
            .price = static_cast<float>(platform::numberIn(product, "price_amount_micros") / 1'000'000),
        });
    }
}

// ---- Buying ----

void IAPManager::confirmPurchase(std::function<void()> start) {
    if (NetworkManager::Instance()->market != MARKET_OTHER) return start();
    PopupManager::ask(TEXT_ASK_BEFORE_PAYING, std::move(start));
}

void IAPManager::SendChargeJewel(const IAP_ITEM* item) {
    if (!canBuy(item)) return;
    // The index travels instead of the pointer, since items may change before the reply. It must
    // be the item's place in items, because purchase looks it up there.
    requestPayload(item->index, [index = item->index](const StoreReceipt& receipt) {
        NetworkManager::Instance()->SendChargeJewelRequest(index, receipt);
    });
}

void IAPManager::SendEventBuyShopRequest(eEventTrigger type, int event) {
    const EventInfo* const info = UserDataManager::Instance()->findEventInfo(type, event);
    if (!info || !canBuy(info->storeItem)) return;
    // The check goes out before the payload is asked for, so that a refusal comes before the
    // player pays.
    NetworkManager::Instance()->SendEventBuyShopCheckRequest(event);
    requestPayloadNext(info->storeItem->index, [event](const StoreReceipt& receipt) {
        NetworkManager::Instance()->SendEventBuyShopRequest(event, receipt);
    });
}

void IAPManager::SendBuyMonthlyTicketRequest(const IAP_ITEM* item) {
    if (!canBuy(item)) return;
    NetworkManager::Instance()->SendBuyMonthlyTicketCheckRequest();
    requestPayloadNext(item->index, [](const StoreReceipt& receipt) {
        NetworkManager::Instance()->SendBuyMonthlyTicketRequest(receipt);
    });
}

void IAPManager::SendBuyRewardEventRequest(int event, const IAP_ITEM* item) {
    if (!canBuy(item)) return;
    NetworkManager::Instance()->SendBuyRewardEventCheckRequest(event);
    requestPayloadNext(item->index, [event](const StoreReceipt& receipt) {
        NetworkManager::Instance()->SendBuyRewardEventRequest(event, receipt);
    });
}

void IAPManager::requestPayloadNext(int item, const GrantRequest& grant) {
    // The closure holds copies of item and grant, as the references given here may be dead when
    // the reply comes.
    NetworkManager::Instance()->setPostAction([=, this] { requestPayload(item, grant); });
}

void IAPManager::requestPayload(int item, const GrantRequest& grant) {
    NetworkManager* const network = NetworkManager::Instance();
    network->SendPayloadRequest(item);
    network->setPostAction([=, this] { purchase(item, grant); });
}

void IAPManager::purchase(int index, const GrantRequest& grant) {
    const IAP_ITEM* const item = getIapItem(index);
    // Checked again, because another purchase may have reached the store while the replies were
    // under way.
    if (!canBuy(item)) return;

    // Order and atStore are set before the store is called: a sale must find its order, and
    // onCenceled does nothing without atStore. The user is noted now, so that a change of account
    // doesn't alter who has paid.
    orders[payload] = {.userId = UserDataManager::Instance()->userId, .grant = grant};
    atStore = true;
    // After 60 seconds the wait ends like a cancelled purchase. The order stays, so a late sale
    // still leads to the goods.
    GameCanvas::Instance()->scheduler.repeat(this, [this](float) { onCenceled(""); }, 0, 0, longestWait);
    if (!gginapp::GoogleIAP::purchase(item->productId, payload)) onCenceled("");
}

void IAPManager::forgetScreens() {
    okAction = nullptr;
    // The timer runs only while atStore is set, so a second call has nothing to stop. Orders and
    // grants are left alone.
    if (std::exchange(atStore, false)) GameCanvas::Instance()->scheduler.stopAll(this);
}

// ---- The store's answer ----

void IAPManager::onSignature(const std::string& signature) { receipt.signature = signature; }

void IAPManager::onSuccess(const std::string& json) {
    const Json::Value sale = platform::parseJsonObject(json);
    // An empty text still counts as a sale, of the current payload, but one that can't be parsed
    // counts as a failure.
    if (!json.empty()) {
        if (sale.isNull()) return onFailure("");
        receipt.receipt = json;
        recordSale(sale);
    }

    // A purchase that the game has given up may still come true while the next is at the store.
    receipt.payload = platform::textIn(sale, "developerPayload");
    // A sale with an unknown payload, or none, is taken for the current purchase.
    if (!orders.contains(receipt.payload)) receipt.payload = payload;
    if (!orders.contains(receipt.payload)) return;  // a sale of an earlier run
    Order& order = orders.at(receipt.payload);
    // The first report marks the order as sold; a repeated one ends here and asks for nothing.
    if (std::exchange(order.sold, true)) return;
    receipt.userId = order.userId;

    std::function<void()> action;
    // If A has timed out and B is at the store when A's sale arrives, the payloads differ: B goes
    // on waiting and A's own order asks for the goods.
    if (atStore && receipt.payload == payload) {
        // Taken out first, because forgetScreens clears it.
        action = std::move(okAction);
        forgetScreens();
        NetworkManager::Instance()->busy = false;
    }
    action ? action() : sendGrant(order.grant);
}

void IAPManager::recordSale(const Json::Value& sale) {
    const std::string productId = platform::textIn(sale, "productId");
    const auto product = std::ranges::find(products, productId, &Product::productId);
    // An unknown one must not be reported with the title and price of the sale before.
    bought = product == products.end() ? Product() : *product;
    bought.productId = productId;
    orderId = platform::textIn(sale, "orderId");
}

void IAPManager::onFailure(const std::string& text) {
    // A failure that comes after the wait has ended shows no message.
    if (!atStore) return;
    forgetScreens();
    const std::string& shown = text.empty() ? KSGraphics::Instance()->getStrData(TEXT_NO_ANSWER) : text;
    NetworkManager::Instance()->showErrorMessage(0, shown);
}

void IAPManager::onCenceled(const std::string& text) { onFailure(text); }

void IAPManager::sendTracking() const {
    // Reports what recordSale noted last, so it has to run before another sale comes in.
    AdbrixAnalytics::Instance()->purchaseTracking(orderId, bought.productId, bought.title, bought.price, 0, 1,
                                                  "GOOGLE");
    ToastAnalytics::Instance()->tracePurchase(bought.title, bought.price, bought.currency,
                                              UserDataManager::Instance()->get(ACCOUNT_LEVEL));
}

// ---- Requests for what is paid ----

void IAPManager::sendGrant(const GrantRequest& grant) {
    if (!grant) return;
    NetworkManager* const network = NetworkManager::Instance();
    // No screen waits for this request, so the busy flag is put back to what it was.
    const bool wasBusy = network->busy;
    grant(receipt);
    // This relies on the request having passed through keepGrant, which puts its grant at the end.
    grants.back().awaited = false;
    network->busy = wasBusy;
}

void IAPManager::keepGrant(uint64_t userId, const BOutPacket& request, bool sent, int event) {
    grants.push_back({.userId = userId, .request = request, .event = event, .sent = sent});
}

void IAPManager::sendGrantsAgain(bool accountIsNew) {
    NetworkManager* const network = NetworkManager::Instance();
    const bool wasBusy = network->busy;
    for (Grant& grant : grants) {
        const bool isPayerHere = grant.userId == UserDataManager::Instance()->userId;
        grant.awaited = false;
        // Once set, this stays set through later logins, until the grant is answered.
        grant.mayCountTwice |= accountIsNew;
        // Grants of other users stay in the list as not sent, so that no answer is matched to them
        // before their payer logs in.
        grant.sent = isPayerHere && network->BNetClient::Send(grant.request);
    }
    network->busy = wasBusy;
}

bool IAPManager::takeAnsweredGrant(int message) {
    // Replies are matched by type alone. With grants of one type out for events 4 and 7, in this
    // order, the first answer is taken for 4.
    const auto answered = std::ranges::find_if(grants, [message](const Grant& grant) {
        return grant.sent && replyTo(grant.request.GetType()) == message;
    });
    // Both are read before the grant is erased, and reset if none matches, so that nothing of an
    // earlier answer remains.
    answeredEvent = answered == grants.end() ? noEvent : answered->event;
    mayCountTwice = answered != grants.end() && answered->mayCountTwice;
    if (answered == grants.end()) return false;

    const bool awaited = answered->awaited;
    grants.erase(answered);
    // False can mean that a screen waits or, above, that no grant matched.
    return !awaited;
}

// Grants that wait for their payer's login don't count.
bool IAPManager::isGrantOut() const { return std::ranges::any_of(grants, &Grant::sent); }

bool IAPManager::isGrantAwaited() const {
    return std::ranges::any_of(grants, [](const Grant& grant) { return grant.sent && grant.awaited; });
}
