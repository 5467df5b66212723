#pragma once

#include <string>
#include <vector>

// Something that the app's store sells for money, as the server announces it.
struct IAP_ITEM {
    std::string name;
    std::string type;
    std::string productId;
    std::string priceText;
    int index = 0;
};

// Purchases in the app's store.
class IAPManager {
public:
    static IAPManager* Instance();

    const IAP_ITEM* getIapItem(int index) const;  // null outside

    std::vector<IAP_ITEM> items;

private:
    IAPManager() = default;
};
