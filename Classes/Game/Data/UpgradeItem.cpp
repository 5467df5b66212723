/*
 * Compares one required item with what the account holds, for the check itself and for a coloured
 * text, and reads the item's places from the tables.
 */
#include "Classes/Game/Data/UpgradeItem.h"

#include <algorithm>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Data/DataKind.h"
#include "Classes/Game/Data/DesignTables.h"

int UpgradeItem::held() const {
    if (itemId == ITEM_ALWAYS_MET) return 9'999'999;

    const UserDataManager& account = *UserDataManager::Instance();
    // An item that has a balance is counted there, any other by its item amount.
    const auto balance = balanceOf(itemId);
    return balance ? account.get(*balance) : account.getItemAmount(itemId);
}

// The first test keeps such an item met even when more than held() reports is required.
bool UpgradeItem::isMet() const { return itemId == ITEM_ALWAYS_MET || held() >= required; }

std::string UpgradeItem::getAmountText() const {
    const std::string color = isMet() ? "1975ff" : "ff2727";
    return "<c" + color + ">" + std::to_string(held()) + "</c>/" + std::to_string(required);
}

std::vector<int> UpgradeItem::getPlaces() const {
    constexpr int placesColumn = 1;
    constexpr int mostPlaces = 20;
    if (DesignTables::getDataKind(itemId) != KIND_EXTRA_ITEM) return {};

    std::vector<int> places(std::min(DesignTables::getDataCountInStr(itemId, placesColumn), mostPlaces));
    for (size_t i = 0; i < places.size(); ++i) {
        places[i] = DesignTables::getDataInStr(itemId, placesColumn, static_cast<int>(i));
    }
    return places;
}
