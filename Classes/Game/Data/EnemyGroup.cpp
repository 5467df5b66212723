/*
 * Copies the enemies of one table row into the entries without gaps, so the first count entries
 * are the ones in use.
 */
#include "Classes/Game/Data/EnemyGroup.h"

#include <algorithm>

#include "Classes/Game/Data/DesignTables.h"

int EnemyGroup::load(int groupId) {
    constexpr int mostOfOneKind = 100'000;  // keeps the sums of a damaged table in range
    *this = {};
    if (groupId <= 0) return 0;

    const KSExcel& table = DesignTables::table(TABLE_ENEMY_GROUP);
    const int row = table.findRow(0, groupId);
    for (int pair = 0; pair < static_cast<int>(entries.size()); ++pair) {
        const int id = table.getInt(row, 1 + 2 * pair);
        const int number = table.getInt(row, 2 + 2 * pair);
        // A pair whose id or number isn't above 0 is skipped: (7, 3), (0, 5), (9, 2) leave count
        // at 2 and a total of 5.
        if (id > 0 && number > 0) entries[count++] = {id, 0, std::min(number, mostOfOneKind)};
    }
    return total();
}

int EnemyGroup::total() const {
    int sum = 0;
    for (const Entry& entry : entries) sum += entry.count;
    return sum;
}
