/*
 * Checks how the guild's dungeons are read from the design table and how one of them fills the
 * stage that the battle runs on. The table has to be written and loaded first, then the dungeons,
 * then the stage.
 */
#include "Classes/Game/Battle/GameManager.h"
#include "Classes/Game/Data/DesignTables.h"
#include "tests/fixtures/GuildTest.h"

class GuildDungeon : public GuildTest {};

TEST_F(GuildDungeon, PreparesItsBattle) {
    writeTable("guild_dungeon",
               {{10100001, 2001, 3, 5, 0, 0, 300002, 50, 0}, {10100002, 2005, 4, 7, 0, 0, 300001, 60, 0}},
               {{"", "1|2|3|4|5|6", "1|1|1|1|1|1"}, {"", "300001", "9"}});
    DesignTables::loadExcelData();
    GuildDungeonBattleInfo& guildDungeon = account->guildDungeon;
    // Loading twice must replace the dungeons, not double them.
    for (int loads = 0; loads < 2; ++loads) guildDungeon.loadData();
    ASSERT_EQ(guildDungeon.dungeons.size(), 2u);
    EXPECT_EQ(guildDungeon.dungeons[0]->state, GUILD_DUNGEON_OPEN);
    // The row lists six rewards, of which five are kept.
    EXPECT_EQ(guildDungeon.dungeons[0]->rewards.size(), 5u);
    EXPECT_EQ(guildDungeon.dungeons[1]->state, GUILD_DUNGEON_LOCKED);
    EXPECT_EQ(guildDungeon.dungeons[1]->firstReward, (Reward{300001, 60}));

    StageInfo& stage = GameManager::Instance()->stage;
    // With two dungeons, -1 and 2 lie just outside the range. The 17 shows that a refused index
    // leaves the stage alone.
    stage.modeParameter = 17;
    for (const int index : {-1, 2}) EXPECT_FALSE(guildDungeon.loadStageData(index));
    EXPECT_EQ(stage.modeParameter, 17);

    // A generator left over from an earlier stage must not go on in this one.
    stage.generators[0].active = true;
    EXPECT_TRUE(guildDungeon.loadStageData(1));
    EXPECT_EQ(stage.type, BATTLE_GUILD_DUNGEON);
    EXPECT_EQ(stage.modeParameter, 2004);
    EXPECT_EQ(stage.map, 7);
    EXPECT_EQ(stage.get(STAGE_INFO_ENEMY_LEVEL), 15);
    EXPECT_EQ(stage.timeLeft, 180);
    EXPECT_FLOAT_EQ(stage.mapWidth, 2500 * graphics->aniScale);
    EXPECT_FALSE(stage.generators[0].active);
}
