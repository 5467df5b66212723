#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "Classes/Game/Data/Reward.h"
#include "Classes/Game/Modes/Records/NormalBattleInfo.h"
#include "engine/animation/KSTicker.h"

enum eGuildDungeonState { GUILD_DUNGEON_LOCKED = 0, GUILD_DUNGEON_OPEN = 1, GUILD_DUNGEON_CLEARED = 2 };

struct ViewGuildDungeonInfo {
    int state = GUILD_DUNGEON_LOCKED;
    int id = 0;
    int map = 0;
    int nameCode = 0;  // also the id of its boss
    int monsterAnimation = 0;
    std::vector<Reward> rewards;  // at most 5
    Reward firstReward;
    KSTicker ticker;
};

// The guild's dungeons.
class GuildDungeonBattleInfo {
public:
    void loadData();
    void freeData() { dungeons.clear(); }
    // Prepares the battle of a dungeon. False for one that isn't in the list.
    bool loadStageData(int index);

    NormalBattleInfo deck;
    std::vector<std::unique_ptr<ViewGuildDungeonInfo>> dungeons;
    uint64_t gauge = 0;
    uint64_t gaugeMax = 0;
};
