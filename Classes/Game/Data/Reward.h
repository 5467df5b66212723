#pragma once

#include <vector>

class KSExcel;

// So many of one item.
struct Reward {
    int code = 0;
    int amount = 0;

    friend bool operator==(const Reward&, const Reward&) = default;
};

// What a table's row names in two "|" lists, item codes and amounts. Fields beyond the
// limit are left out.
std::vector<Reward> rewardsInRow(const KSExcel& table, int row, int codeColumn, int amountColumn, int limit);
