/*
 * Prepares boss dungeon battles from the "boss_dungeon" table, whose rows are found by a stage's
 * value, not by its index. initStageData puts the first stage at value 0 and loads its enemies;
 * loadStageData makes a listed stage current and fills the GameManager's StageInfo for the battle.
 */
#include "Classes/Game/Modes/Records/BossDungeonBattleInfo.h"

#include "Classes/Game/Battle/GameManager.h"
#include "engine/files/KSExcel.h"

namespace {

// Columns of "boss_dungeon".
enum Column {
    COLUMN_STAGE_VALUE = 1,
    COLUMN_MODE = 3,
    COLUMN_ENEMIES = 5,
    COLUMN_TIME_LIMIT = 6,  // ms
    COLUMN_MAP = 8,
    COLUMN_FIELD = 9,
};

}  // namespace

void BossDungeonBattleInfo::initStageData() {
    stageValue = 0;
    if (!stages.empty()) stages[0].value = 0;

    const KSExcel table("boss_dungeon");
    loadEnemies(table.getInt(table.findRow(COLUMN_STAGE_VALUE, stageValue), COLUMN_ENEMIES));
}

bool BossDungeonBattleInfo::loadStageData(int index) {
    if (index < 0 || index >= static_cast<int>(stages.size())) return false;
    const KSExcel table("boss_dungeon");
    const int row = table.findRow(COLUMN_STAGE_VALUE, stages[index].value);
    if (row < 0) return false;

    // Nothing is changed until both checks have passed, so a refused index leaves the former stage
    // current.
    currentStage = index;
    stageValue = stages[index].value;
    // This sets bossId, so it must come before modeParameter is taken from it.
    loadEnemies(table.getInt(row, COLUMN_ENEMIES));

    GameManager& game = *GameManager::Instance();
    StageInfo& stage = game.stage;
    stage.reset();
    stage.type = BATTLE_BOSS_DUNGEON;
    stage.mode = table.getInt(row, COLUMN_MODE);
    // Boss ids count from 1 and this from 0: boss 7 gives 6.
    stage.modeParameter = bossId - 1;
    stage.title = " ";
    stage.set(STAGE_INFO_ROW, stageValue);
    stage.map = static_cast<int8_t>(table.getInt(row, COLUMN_MAP));
    stage.timeLeft = stage.timeLimit = table.getInt(row, COLUMN_TIME_LIMIT) / 1000.0f;
    stage.loadField(table, row, COLUMN_FIELD);
    game.setStorage();
    return true;
}

// The table names a group, or the boss alone by its own id.
void BossDungeonBattleInfo::loadEnemies(int group) {
    enemies.load(group);
    bossId = enemies.count > 0 ? enemies.entries[0].id : group;
}
