#pragma once

#include <string>
#include <vector>

class PlayerInfo;

// What a part of the base does at its level, and would do at the next one, in words and figures.
struct BuildingTexts {
    BuildingTexts() = default;
    explicit BuildingTexts(const PlayerInfo& record);

    struct Stat {
        std::string label;
        std::string current;
        std::string next;  // empty unless it is above 0
    };

    std::string name;
    std::string description;
    std::vector<Stat> stats;  // one to three
    std::string summary;      // of the current ones, in a line
};
