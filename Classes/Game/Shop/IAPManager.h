#pragma once

#include <json/forwards.h>

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "Classes/Game/Data/EventInfo.h"
#include "Classes/Game/Sdk/GoogleIAP.h"
#include "net/NetworkManagerBase.h"
#include "net/transport/BOutPacket.h"

// Something that the app's store sells for money, as the game server announces it.
struct IAP_ITEM {
    std::string name;  // its key towards the store: the product id without its dots
    std::string type;
    std::string productId;
    std::string priceText;
    int index = 0;
};

// Purchases in the app's store. A purchase asks the game server for a payload, then the
// store for the goods, and then the game server to hand them out. What the player has paid
// for is asked of the game server again and again, until it answers.
class IAPManager : private gginapp::GoogleInAppListener {
public:
    static IAPManager* Instance();

    // Tells the store about key and items, whenever these have changed.
    void init();
    const IAP_ITEM* getIapItem(int index) const;                 // null outside
    const IAP_ITEM* findIapItem(const std::string& name) const;  // null without one

    // ---- Buying ----
    // Some markets want the player to be asked before he pays. A no leaves no trace.
    static void confirmPurchase(std::function<void()> start);

    // Each starts a purchase, unless there is no item or the store is still busy with one.
    void SendChargeJewel(const IAP_ITEM* item);
    void SendEventBuyShopRequest(eEventTrigger type, int event);
    void SendBuyMonthlyTicketRequest(const IAP_ITEM* item);
    void SendBuyRewardEventRequest(int event, const IAP_ITEM* item);

    // Set right after the start. Runs once the store has sold the item, and asks the game
    // server for the goods with the receipt. Without it they are asked for all the same.
    void setOkAction(std::function<void()> action) { okAction = std::move(action); }

    // The store's screen covers the game, which waits for it.
    bool isAtStore() const { return atStore; }
    // The screens go, and nobody waits any more.
    void forgetScreens();

    void sendTracking() const;  // reports the last purchase, once the goods are there

    // ---- Requests for what is paid ----
    static constexpr int noEvent = -1;
    void keepGrant(uint64_t userId, const BOutPacket& request, bool sent, int event = noEvent);
    // After a login: those of this user. A new account may have the goods already.
    void sendGrantsAgain(bool accountIsNew = false);
    // An answer to the oldest grant that this message answers. True when no screen waits for it.
    bool takeAnsweredGrant(int message);
    bool isGrantOut() const;
    bool isGrantAwaited() const;  // by a screen
    int answeredEvent = noEvent;  // whose special rewards that grant asked for: the answer doesn't say
    bool mayCountTwice = false;   // what that answer adds to the account

    std::vector<IAP_ITEM> items;
    std::string storeKey;
    std::string payload;   // for the next purchase, from the game server
    StoreReceipt receipt;  // of the last purchase

private:
    // Asks the game server for the goods.
    using GrantRequest = std::function<void(const StoreReceipt&)>;

    // What the store tells about an item.
    struct Product {
        std::string productId;
        std::string title;
        std::string currency;
        float price = 0;
    };

    struct Order {
        uint64_t userId = 0;
        GrantRequest grant;
        bool sold = false;
    };

    struct Grant {
        uint64_t userId = 0;
        BOutPacket request;
        int event = noEvent;
        bool awaited = true;  // by a screen
        bool mayCountTwice = false;
        bool sent = false;  // since the last login
    };

    IAPManager() = default;

    void setJsonConfig();

    // ---- Steps of a purchase ----
    bool canBuy(const IAP_ITEM* item) const { return item && !atStore; }
    void requestPayloadNext(int item, const GrantRequest& grant);  // once the game server agrees
    void requestPayload(int item, const GrantRequest& grant);
    void purchase(int item, const GrantRequest& grant);
    void sendGrant(const GrantRequest& grant);

    // ---- The store's events ----
    void onGetProducts(const std::string& json) override;
    void onSuccess(const std::string& json) override;
    void onFailure(const std::string& text) override;
    void onCenceled(const std::string& text) override;
    void onSignature(const std::string& signature) override;
    void recordSale(const Json::Value& sale);

    std::string config;
    std::vector<Product> products;
    // By payload, and for good: the store may tell of a sale late, or twice.
    std::map<std::string, Order> orders;
    std::function<void()> okAction;
    bool atStore = false;

    Product bought;
    std::string orderId;
    std::vector<Grant> grants;
};
