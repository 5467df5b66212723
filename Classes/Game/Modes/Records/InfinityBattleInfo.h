#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "Classes/Game/Data/BuffInfo.h"
#include "Classes/Game/Data/EnemyGroup.h"
#include "Classes/Game/Data/Reward.h"
#include "Classes/Game/Modes/Records/NormalBattleInfo.h"
#include "engine/animation/KSTicker.h"

class Player;

// The infinity mode: one floor after the other, each with its own burden.
class InfinityBattleInfo {
public:
    struct INFINITY_LEVELDATA {
        int level = 0;
        bool singleMonster = false;
        std::vector<Reward> rewards;  // at most 4
        std::array<BuffInfo, 3> buffs;
        EnemyGroup monsters;
    };

    void loadLevelData();
    void setStage();
    // Puts the floor's burden on a unit.
    void setPanaltyPlayer(Player* unit);
    // Brings the floor's monsters and, on the first one, the deck; its units fight on from
    // floor to floor.
    void addPlayer(bool firstWave);
    void procWaveData();  // each frame

    const INFINITY_LEVELDATA* currentLevel() const;  // null outside the list

    NormalBattleInfo deck;
    std::vector<INFINITY_LEVELDATA> levels;
    int levelIndex = 0;
    int hpShare = 100;  // percent of their HP that the monsters start with
    bool started = false;
    int64_t enemyHp = 0;  // of all monsters of the floor when whole
    KSTicker ticker;

private:
    void addDeck();
    void refreshDeck();
    void addMonsters();
};
