#pragma once

#include <string>
#include <vector>

// One item that an upgrade needs, or that a reward gives.
struct UpgradeItem {
    // What the account holds of it, and the text of both amounts.
    void setAmountInfo();
    // Where an extra item can be found.
    void setAreaInfo();

    int itemId = 0;
    int required = 0;
    int held = 0;
    std::string text;         // "held/required", red when short
    std::vector<int> places;  // at most 20
};
