#pragma once

#include <vector>

#include "Classes/Game/Data/EnemyGroup.h"
#include "Classes/Game/Modes/Records/NormalBattleInfo.h"

// The boss dungeon: a few stages that change with the day.
class BossDungeonBattleInfo {
public:
    struct Stage {
        bool open = false;
        int value = 0;
    };

    void initStageData();
    // Prepares the battle of a stage. False for one that isn't in the list or the table.
    bool loadStageData(int index);

    NormalBattleInfo deck;
    std::vector<Stage> stages;
    int currentStage = -1;
    int stageValue = 0;  // of the current stage, kept in the progress file
    int bossId = 0;
    EnemyGroup enemies;  // of the current stage; the first is the boss
    bool canEditDeck = false;

private:
    void loadEnemies(int group);
};
