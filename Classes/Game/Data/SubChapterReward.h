#pragma once

#include <cstdint>
#include <string>

#include "engine/animation/KSTicker.h"

// One reward as the player is shown it.
class SubChapterReward {
public:
    void reset();
    void calBaseStat();  // the name

    int code = -1;
    int amount = 0;
    uint64_t uid = 0;
    float scale = 1;
    float marquee = 0;  // how far a long name has scrolled
    bool bonus = false;
    std::string name;
    KSTicker ticker;
};
