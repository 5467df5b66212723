#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "Classes/Game/Data/UpgradeItem.h"
#include "engine/animation/KSTicker.h"

class PlayerInfo;

// The tab on which a hero or an army unit is given experience items.
class LevelupTab {
public:
    struct Rules {};
    explicit LevelupTab(const Rules&) {}
};
