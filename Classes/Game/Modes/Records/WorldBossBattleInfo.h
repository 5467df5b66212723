#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "Classes/Game/Data/Reward.h"
#include "Classes/Game/Modes/Records/NormalBattleInfo.h"
#include "engine/FileTime.h"
#include "engine/animation/KSTicker.h"

// The world boss, hurt by all players together. It grows wilder with time.
class WorldBossBattleInfo {
public:
    static constexpr int dayStart = 9000;  // of the bosses, in seconds after midnight

    struct Boss {
        int id = 0;
        std::vector<Reward> rewards;  // for its defeat, at most 3
    };

    // Prepares the battle against the boss of bossRow. False for a row that doesn't exist.
    bool loadStageData();
    bool initStageData() { return loadStageData(); }
    void procBattle();  // each frame

    // The next boss comes with the first new day after the reward for the last one. The server
    // counts by its own clock, so each of its words about the reward starts the count anew.
    void startDay() { day = today(); }
    bool isNextBossDue() const { return rewardTaken && day < today(); }

    NormalBattleInfo deck;
    int bossRow = 0;  // of the table "share_boss"
    int bossId = 0;
    int64_t bossHp = 0;  // when whole
    int64_t hpLeft = 0;
    int64_t totalDamage = 0;
    int64_t battleDamage = 0;
    int64_t previousDamage = 0;
    static constexpr int unranked = -1;
    int rank = 0;  // the best has 0
    int coinsGained = 0;
    bool bossCleared = false;
    bool rewardTaken = false;
    _FILETIME entryTime;
    std::array<Boss, 7> bosses;

    bool enraged = false;  // it has just happened
    int enrageCount = 0;
    KSTicker ticker;

private:
    static uint64_t today();  // of the bosses

    uint64_t day = 0;
    float enrageTimer = 0;
    float startInterval = 0;
    float minInterval = 0;
    float intervalStep = 0;
    float attackFactor = 0;
    float attackFactorStep = 0;
};
