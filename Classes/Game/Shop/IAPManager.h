#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "net/BOutPacket.h"

// Something that the app's store sells for money, as the game server announces it.
struct IAP_ITEM {
    std::string name;  // its key towards the store: the product id without its dots
    std::string type;
    std::string productId;
    std::string priceText;
    int index = 0;
};

// Purchases in the app's store. What the player has paid for is asked of the game
// server again and again, until it answers.
class IAPManager {
public:
    static IAPManager* Instance();

    void init();                                  // tells the store about key and items
    const IAP_ITEM* getIapItem(int index) const;  // null outside

    // ---- Requests for what is paid ----
    void keepGrant(const BOutPacket& request);
    // After a login: those of this user that have no answer yet.
    void sendGrantsAgain();
    // An answer to the oldest grant that this message answers. True when it had been sent
    // again: no screen waits for it any more.
    bool takeAnsweredGrant(int message);

    std::vector<IAP_ITEM> items;
    std::string storeKey;
    std::string payload;  // for the next purchase, from the game server

private:
    struct Grant {
        uint64_t userId = 0;
        BOutPacket request;
        bool sentAgain = false;
    };

    IAPManager() = default;

    std::vector<Grant> grants;
};
