/*
 * Loads the levels of this mode and plays a level's five waves frame by frame. loadLevelData has
 * to fill the list before loadWaveData can choose from it and set up the waves; procWaveData then
 * drives the running battle. The generators of a wave work side by side, each bringing the entries
 * of its group one after the other. When all are done and the field is empty, waveIndex moves on,
 * and after the last wave a delay leads to the result.
 */
#include "Classes/Game/Modes/Records/WarigariBattleInfo.h"

#include <algorithm>

#include "Classes/Game/Battle/Field/MapManager.h"
#include "Classes/Game/Battle/GameManager.h"
#include "Classes/Game/Battle/Units/PlayerManager.h"
#include "engine/KSRandomUtility.h"
#include "engine/KSSound.h"
#include "engine/drawing/KSGraphics.h"

namespace {

constexpr size_t maxPreload = 4;
constexpr float endDelay = 4;  // seconds from the last enemy to the result

// Columns of "human_guard".
enum Column { COLUMN_CODE = 0, COLUMN_STAGE = 1, COLUMN_MAX_GOLD = 6 };

// Columns of a level's own table, with a row for each wave.
enum WaveColumn { COLUMN_ENEMY_LEVEL = 1, COLUMN_GENERATORS = 2 };
constexpr int generatorColumns = 4;  // group, delay, interval, reverse ratio

}  // namespace

void WarigariBattleInfo::loadLevelData() {
    const KSExcel table("human_guard");
    levels.clear();
    for (int row = 0; row < table.rowCount(); ++row) {
        levels.push_back({table.getInt(row, COLUMN_CODE), table.getInt(row, COLUMN_STAGE),
                          table.getInt(row, COLUMN_MAX_GOLD)});
    }
}

const WarigariBattleInfo::Level* WarigariBattleInfo::currentLevel() const {
    const bool exists = levelIndex >= 0 && levelIndex < static_cast<int>(levels.size());
    // Points into levels, so it doesn't outlive the next loadLevelData.
    return exists ? &levels[levelIndex] : nullptr;
}

bool WarigariBattleInfo::loadWaveData(int level) {
    // Checked before anything is written, so a wrong level leaves the loaded one as it was.
    if (level < 0 || level >= static_cast<int>(levels.size())) return false;

    levelIndex = level;
    waveIndex = 0;
    ended = false;
    GameManager& game = *GameManager::Instance();
    game.stage.enemyScale = 1;
    game.stage.set(STAGE_INFO_ENEMY_LEVEL, level);

    const KSExcel table("human_guard_" + std::to_string(levels[level].code));
    for (size_t wave = 0; wave < waves.size(); ++wave) loadWave(table, wave);
    // Only before a battle has its units; later calls keep the list gathered earlier.
    if (!game.playerManager) collectPreload();
    return true;
}

void WarigariBattleInfo::loadWave(const KSExcel& table, int index) {
    Wave& wave = waves[index];
    wave.enemyLevel = table.getInt(index, COLUMN_ENEMY_LEVEL);
    wave.markStep = 0;
    wave.ticker.reset(1);

    int column = COLUMN_GENERATORS;
    for (Generator& generator : wave.generators) {
        // Also resets the spawn timer and the current entry, so a level can be played again from
        // its start.
        generator = {};
        // A group without enemies is never active and so doesn't hold up its wave.
        generator.active = generator.group.load(table.getInt(index, column)) > 0;
        // The table has milliseconds, and the ratio per 10000: 1500 becomes 1.5 seconds, 2500 a
        // ratio of 0.25.
        generator.countdown = table.getInt(index, column + 1) / 1000.0f;
        generator.spawnInterval = table.getInt(index, column + 2) / 1000.0f;
        generator.reverseRatio = table.getInt(index, column + 3) / 10000.0f;
        // The third generator starts at column 2 + 2 * 4 = 10; all seven end with column 29.
        column += generatorColumns;
    }
}

// The kinds that come first.
void WarigariBattleInfo::collectPreload() {
    preload.clear();
    for (const Wave& wave : waves) {
        for (const Generator& generator : wave.generators) {
            for (int i = 0; i < generator.group.count; ++i) {
                const int id = generator.group.entries[i].id;
                const bool isNew = std::ranges::find(preload, id) == preload.end();
                // Goes by wave, then generator, then entry, so the four kept are the earliest in
                // the tables, each once.
                if (isNew && preload.size() < maxPreload) preload.push_back(id);
            }
        }
    }
}

bool WarigariBattleInfo::namesEnemies() const {
    return std::ranges::any_of(waves, [](const Wave& wave) {
        return std::ranges::any_of(wave.generators, [](const Generator& g) { return g.group.count > 0; });
    });
}

void WarigariBattleInfo::addPhoneBooth() {
    PlayerManager* const units = GameManager::Instance()->playerManager.get();
    const Level* const level = currentLevel();
    if (units && level) units->addBarricade(OBJECT_WARIGARI_BOOTH, level->stage, false);
}

void WarigariBattleInfo::procWaveData() {
    GameManager& game = *GameManager::Instance();
    if (game.state != BATTLE_RUNNING || !game.playerManager) return;

    if (ended) {
        endTimer -= KSGraphics::Instance()->frameTime;
        // Waves without a single enemy are a fault of the tables, no victory.
        if (endTimer <= 0) game.setState(namesEnemies() ? BATTLE_WON : BATTLE_LOST);
        return;
    }

    const bool fieldEmpty = game.playerManager->enemyCount() == 0;
    if (waveIndex >= static_cast<int>(waves.size())) {
        // Reached with waveIndex 5. From here on the branch for ended takes over, so the delay is
        // set only once.
        if (!fieldEmpty) return;
        ++waveIndex;
        ended = true;
        endTimer = endDelay;
        return;
    }

    Wave& wave = waves[waveIndex];
    // Both are needed: the field can be empty between two spawns, and the last enemies live on
    // after their generator is done.
    if (fieldEmpty && std::ranges::none_of(wave.generators, &Generator::active)) {
        wave.markStep = 0;
        wave.ticker.reset(1);
        ticker.reset(-1);
        ++waveIndex;
        return;
    }
    for (Generator& generator : wave.generators) {
        if (generator.active) procGenerator(generator);
    }
}

void WarigariBattleInfo::procGenerator(Generator& generator) {
    const float frameTime = KSGraphics::Instance()->frameTime;
    // Stops below zero and stays there, so the delay counts only once, before the first enemy.
    if (generator.countdown >= 0) generator.countdown -= frameTime;
    if (generator.countdown >= 0) return;
    // The timer starts at 0, so the first enemy comes in the same frame in which the countdown
    // ends.
    if (generator.spawnTimer > 0) {
        generator.spawnTimer -= frameTime;
        return;
    }

    // Set anew, not added to, so the time by which a frame overshoots is lost and the real gaps
    // are slightly longer than the interval.
    generator.spawnTimer = generator.spawnInterval;
    EnemyGroup::Entry& entry = generator.group.entries[generator.currentEntry];
    spawn(entry.id, KSRandomUtility::getRandomFloatValue(0, 1) < generator.reverseRatio);
    // Counts even if spawn could add no enemy; otherwise a bad id would keep the wave from ending.
    // With a count of 3, the third spawn moves on to the next entry.
    if (++entry.spawned < entry.count) return;
    if (++generator.currentEntry >= generator.group.count) generator.active = false;
}

void WarigariBattleInfo::spawn(int enemyId, bool fromOwnSide) {
    GameManager& game = *GameManager::Instance();
    Player* const enemy = game.playerManager->addEnemy(enemyId, waves[waveIndex].enemyLevel, 1, {});
    if (!enemy) return;

    enemy->pos.x = fromOwnSide ? 0 : game.map->mapWidth;
    enemy->facingFlipped ^= fromOwnSide;  // or it would walk off the map at once
    enemy->knockDirection ^= fromOwnSide;
    if (randomBelow(100) > 50) KSSound::Instance()->playEffect(std::to_string(21 + randomBelow(3)) + ".mp3");
}

void WarigariBattleInfo::addGold(int amount) {
    deck.add(DECK_GOLD, amount);
    // The gold is booked at once, only the display lags: with 30 shown of 50, a pickup of 20 makes
    // it count from 30 to 70.
    goldCountStart = shownGold;
    goldCountProgress = 0;
}
