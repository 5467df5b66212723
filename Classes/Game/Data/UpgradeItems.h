#pragma once

#include <vector>

#include "Classes/Game/Data/UpgradeItem.h"

class KSExcel;

// What an upgrade costs. Without a single requirement the upgrade is impossible.
class UpgradeItems {
public:
    static constexpr int capacity = 6;

    bool isEmpty() const { return items.empty(); }
    void add(int itemId, int required);  // beyond the capacity it is left out
    // Replaces them with "|" lists of a table's row: the ids, and their amounts in the next column.
    // The list that counts them may be another one.
    void read(const KSExcel& table, int row, int countColumn, int idColumn);

    bool checkCanUpgrade() const;
    // Like it, and tells the player what is short.
    bool canUpgrade() const;
    // Pays, all or nothing.
    bool doUpgrade() const;

    // The amount of gold among the requirements, 0 when there is none.
    int goldCost() const;

    std::vector<UpgradeItem> items;
};
