/*
 * Fills the list of guild dungeons from the design table, one entry a row, and turns a chosen
 * entry into the stage that GameManager holds. loadData has to run first, because loadStageData
 * takes an index into that list and not a dungeon id.
 */
#include "Classes/Game/Guild/Records/GuildDungeonBattleInfo.h"

#include "Classes/Game/Battle/GameManager.h"
#include "Classes/Game/Data/DesignTables.h"
#include "engine/drawing/KSGraphics.h"

void GuildDungeonBattleInfo::loadData() {
    constexpr int mostRewards = 5;

    // Without this a second load would append the same dungeons again. It destroys the old
    // entries, so pointers to them end here.
    freeData();
    const KSExcel& table = DesignTables::table(TABLE_GUILD_DUNGEON);
    for (int row = 0; row < table.rowCount(); ++row) {
        ViewGuildDungeonInfo& dungeon = *dungeons.emplace_back(std::make_unique<ViewGuildDungeonInfo>());
        dungeon.state = row == 0 ? GUILD_DUNGEON_OPEN : GUILD_DUNGEON_LOCKED;
        dungeon.id = table.getInt(row, 0);
        dungeon.nameCode = table.getInt(row, 1);
        dungeon.monsterAnimation = table.getInt(row, 2);
        dungeon.map = table.getInt(row, 3);
        dungeon.rewards = rewardsInRow(table, row, 1, 2, mostRewards);
        dungeon.firstReward = {table.getInt(row, 6), table.getInt(row, 7)};
    }
    gauge = gaugeMax = 1000;
}

bool GuildDungeonBattleInfo::loadStageData(int index) {
    // Refuses before the stage is touched, so a wrong index leaves the previous stage as it was.
    if (index < 0 || index >= static_cast<int>(dungeons.size())) return false;
    const ViewGuildDungeonInfo& dungeon = *dungeons[index];

    GameManager* const game = GameManager::Instance();
    StageInfo& stage = game->stage;
    // Comes before the assignments, which it would otherwise wipe out.
    stage.reset();
    stage.type = BATTLE_GUILD_DUNGEON;
    stage.mode = STAGE_MODE_TARGET;
    stage.modeParameter = dungeon.nameCode - 1;
    stage.title = " ";
    stage.map = static_cast<int8_t>(dungeon.map);

    stage.set(STAGE_INFO_ROW, dungeon.id);
    stage.set(STAGE_INFO_GENERATORS, 0);
    stage.set(STAGE_INFO_ENEMIES, 0);
    stage.set(STAGE_INFO_KILLS, 0);
    stage.set(STAGE_INFO_ENEMY_LEVEL, 15);

    stage.enemyScale = 1;
    stage.mapWidth = 2500 * KSGraphics::Instance()->aniScale;
    stage.timeLeft = stage.timeLimit = 180;
    game->setStorage();
    return true;
}
