/*
 * Builds the reward list of one table row by pairing item codes with amounts.
 */
#include "Classes/Game/Data/Reward.h"

#include <algorithm>

#include "engine/files/KSExcel.h"

std::vector<Reward> rewardsInRow(const KSExcel& table, int row, int codeColumn, int amountColumn, int limit) {
    // The code list sets the size: five codes under a limit of 3 give three rewards.
    std::vector<Reward> rewards(std::clamp(table.getCountInString(row, codeColumn), 0, limit));
    for (int field = 0; field < static_cast<int>(rewards.size()); ++field) {
        rewards[field] = {table.getIntInString(row, codeColumn, field),
                          table.getIntInString(row, amountColumn, field)};
    }
    return rewards;
}
