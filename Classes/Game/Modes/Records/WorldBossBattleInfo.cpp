/*
 * Prepares the battle against the boss of the chosen table row and makes him stronger the longer
 * it lasts. loadStageData fills this object and the shared stage info, and has to run before
 * procBattle, which lives on its timer, intervals and factors. Each time the timer runs out, the
 * boss's attack values are multiplied and the next wait is set.
 */
#include "Classes/Game/Modes/Records/WorldBossBattleInfo.h"

#include <algorithm>
#include <limits>

#include "Classes/Game/Battle/GameManager.h"
#include "Classes/Game/Battle/Units/PlayerManager.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/files/KSExcel.h"

namespace {

// Columns of "share_boss": times in ms, factors per 10000.
enum Column {
    COLUMN_HP = 2,  // in millions
    COLUMN_MAP = 3,
    COLUMN_MAP_WIDTH = 4,
    COLUMN_BOSS = 6,
    COLUMN_LEVEL = 7,
    COLUMN_FIRST_DELAY = 8,
    COLUMN_ATTACK_FACTOR = 9,
    COLUMN_START_INTERVAL = 10,
    COLUMN_MIN_INTERVAL = 11,
    COLUMN_INTERVAL_STEP = 12,
    COLUMN_FACTOR_STEP = 13,
};

}  // namespace

bool WorldBossBattleInfo::loadStageData() {
    const KSExcel table("share_boss");
    // Nothing has been written yet, so a false return leaves the last battle's data in place.
    if (bossRow < 0 || bossRow >= std::min<int>(table.rowCount(), bosses.size())) return false;

    for (size_t row = 0; row < bosses.size(); ++row) {
        bosses[row] = {table.getInt(row, COLUMN_BOSS), rewardsInRow(table, row, 1, 2, 3)};
    }
    const auto cell = [&](int column) { return table.getInt(bossRow, column); };

    bossId = cell(COLUMN_BOSS);
    // Widened before the multiplication, as 3000 million wouldn't fit an int.
    bossHp = int64_t{cell(COLUMN_HP)} * 1'000'000;
    battleDamage = previousDamage = 0;

    enraged = false;
    enrageCount = 0;
    enrageTimer = cell(COLUMN_FIRST_DELAY) / 1000.0f;
    startInterval = cell(COLUMN_START_INTERVAL) / 1000.0f;
    minInterval = cell(COLUMN_MIN_INTERVAL) / 1000.0f;
    intervalStep = cell(COLUMN_INTERVAL_STEP) / 1000.0f;
    attackFactor = cell(COLUMN_ATTACK_FACTOR) / 10000.0f;
    attackFactorStep = cell(COLUMN_FACTOR_STEP) / 10000.0f;

    StageInfo& stage = GameManager::Instance()->stage;
    stage.reset();
    stage.type = BATTLE_WORLD_BOSS;
    stage.mode = STAGE_MODE_NONE;
    stage.modeParameter = bossId - 1;
    stage.map = static_cast<int8_t>(cell(COLUMN_MAP));
    stage.mapWidth = cell(COLUMN_MAP_WIDTH) * KSGraphics::Instance()->aniScale;
    stage.enemyScale = 1;
    stage.set(STAGE_INFO_ENEMY_LEVEL, cell(COLUMN_LEVEL));
    return true;
}

uint64_t WorldBossBattleInfo::today() {
    // The 9000 seconds put the turn of the day at 02:30; until then the number is still
    // yesterday's.
    return (app::FT2ULL(app::FTGetNow()) - dayStart * app::ticksPerSecond) / app::ticksPerDay;
}

void WorldBossBattleInfo::procBattle() {
    enrageTimer -= KSGraphics::Instance()->frameTime;
    if (enrageTimer >= 0) return;

    enraged = true;
    ticker.reset(-1);
    ++enrageCount;
    // With a start of 30, a step of 5 and a minimum of 10, the waits are 25, 20, 15 and then
    // always 10.
    enrageTimer = std::max(startInterval - enrageCount * intervalStep, minInterval);

    const PlayerManager* const units = GameManager::Instance()->playerManager.get();
    if (!units || !units->boss) return;
    // Each time on top of the last: in a long battle more than a slot can hold.
    constexpr float tooLarge = 2147483648;
    // With factor 1.5 and step 0.1, an attack of 1000 becomes 1600 and then, times 1.7, 2720.
    const float factor = attackFactor + enrageCount * attackFactorStep;
    for (const int slot : {PLAYER_ATT, PLAYER_MIN_ATT, PLAYER_ATT_SPREAD}) {
        const float value = units->boss->get(slot) * factor;
        units->boss->set(slot, value < tooLarge ? static_cast<int>(value) : std::numeric_limits<int>::max());
    }
}
