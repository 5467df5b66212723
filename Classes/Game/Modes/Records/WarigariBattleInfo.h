#pragma once

#include <array>
#include <vector>

#include "Classes/Game/Data/EnemyGroup.h"
#include "Classes/Game/Modes/Records/NormalBattleInfo.h"
#include "engine/animation/KSTicker.h"
#include "engine/files/KSExcel.h"

// The Warigari mode: a hero defends a phone booth against five waves.
class WarigariBattleInfo {
public:
    struct Level {
        int code = 0;
        int stage = 0;
        int maxGold = 0;
    };
    struct Generator {
        bool active = false;
        float countdown = 0;
        EnemyGroup group;
        int currentEntry = 0;
        float spawnTimer = 0;
        float spawnInterval = 0;
        float reverseRatio = 0;  // how many come from the other side
    };
    struct Wave {
        int enemyLevel = 0;
        int markStep = 0;  // the HUD's mark for it plays an animation at its start and its end
        KSTicker ticker;
        std::array<Generator, 7> generators;
    };

    void loadLevelData();
    // False for a level that isn't in the list.
    bool loadWaveData(int level);
    void addPhoneBooth();
    void procWaveData();  // each frame
    void addGold(int amount);

    const Level* currentLevel() const;  // null outside the list

    NormalBattleInfo deck;
    std::vector<Level> levels;
    int levelIndex = 0;
    int waveIndex = 0;  // past the last one once all have come
    std::array<Wave, 5> waves;
    std::vector<int> preload;  // at most 4 enemies
    int heroIndex = 0;         // the chosen hero, kept in the progress file
    float shownGold = 0;       // counts up to the deck's, anew with each pickup
    float goldCountStart = 0;
    float goldCountProgress = 0;  // 0 to 1
    KSTicker ticker;

private:
    void loadWave(const KSExcel& table, int index);
    void collectPreload();
    bool namesEnemies() const;
    void procGenerator(Generator& generator);
    void spawn(int enemyId, bool fromOwnSide);

    bool ended = false;
    float endTimer = 0;
};
