/*
 * Reads the requirements of an upgrade from a table, tests them against the account and takes them
 * from it. A caller can ask checkCanUpgrade() silently or canUpgrade() with a message; doUpgrade()
 * repeats the silent test before it takes anything, so a shortage leaves the account untouched.
 */
#include "Classes/Game/Data/UpgradeItems.h"

#include <algorithm>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Data/DataKind.h"
#include "engine/files/KSExcel.h"

void UpgradeItems::add(int itemId, int required) {
    if (items.size() < capacity) items.push_back({itemId, required});
}

void UpgradeItems::read(const KSExcel& table, int row, int countColumn, int idColumn) {
    items.clear();
    // The count comes from its own column. A row with 8 entries still yields 6 requirements, as
    // add() drops the rest.
    for (int i = 0; i < table.getCountInString(row, countColumn); ++i) {
        add(table.getIntInString(row, idColumn, i), table.getIntInString(row, idColumn + 1, i));
    }
}

bool UpgradeItems::checkCanUpgrade() const {
    return !isEmpty() &&
           std::all_of(items.begin(), items.end(), [](const auto& item) { return item.isMet(); });
}

bool UpgradeItems::canUpgrade() const {
    const auto shortItem =
        std::find_if(items.begin(), items.end(), [](const auto& item) { return !item.isMet(); });
    // An empty list has nothing short either, and fails here without a message.
    if (shortItem == items.end()) return !isEmpty();

    switch (shortItem->itemId) {
        case ITEM_GOLD: UserDataManager::Instance()->showCoinErrorMsg(); break;
        case ITEM_JEWEL: UserDataManager::Instance()->showJewelErrorMsg(); break;
        default: UserDataManager::Instance()->showMaterialErrorMsg();
    }
    return false;
}

bool UpgradeItems::doUpgrade() const {
    if (!checkCanUpgrade()) return false;

    UserDataManager& account = *UserDataManager::Instance();
    for (const UpgradeItem& item : items) {
        // What the account keeps as a balance is lowered by adding a negative amount; other items
        // are removed by their id.
        if (const auto balance = balanceOf(item.itemId)) {
            account.add(*balance, -item.required);
        } else {
            account.removeItem(item.itemId, item.required);
        }
    }
    return true;
}

int UpgradeItems::goldCost() const {
    const auto gold =
        std::find_if(items.begin(), items.end(), [](const auto& item) { return item.itemId == ITEM_GOLD; });
    return gold == items.end() ? 0 : gold->required;
}
