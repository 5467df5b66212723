#pragma once

#include <string>
#include <vector>

// One item that an upgrade needs.
struct UpgradeItem {
    int held() const;  // by the account
    bool isMet() const;
    std::string getAmountText() const;   // "held/required", red when short
    std::vector<int> getPlaces() const;  // where an extra item can be found, at most 20

    int itemId = 0;
    int required = 0;
};
