/*
 * Checks how an id leads to its data: the id's range gives the kind, the kind gives the table, and
 * the table is searched for the row. Names and descriptions are reached through an index in that
 * row. Tests write the tables first and load them before any lookup. The last test pairs two text
 * cells of a table into rewards and works on a table opened directly.
 */
#include "Classes/Game/Data/DataKind.h"
#include "Classes/Game/Data/DesignTables.h"
#include "Classes/Game/Data/Reward.h"
#include "engine/drawing/KSGraphics.h"
#include "tests/fixtures/GameFolders.h"
#include "tests/fixtures/TableFile.h"

namespace {

class DesignTablesTest : public GameFolders {
protected:
    // Language 0 reads the string tables whose names end in _kr.
    DesignTablesTest() { KSGraphics::Instance()->setLanguage(0); }

    void writeTable(const std::string& name, const ByteBuffer& file) {
        writePackage("res/Data/" + name + ".dat", file);
    }
};

TEST_F(DesignTablesTest, AnIdsRangeTellsItsKind) {
    // Most ids sit on the edge of a range. Below the first range an id counts as a hero, above the
    // last as a guild mission.
    struct {
        int id;
        int kind;
    } cases[] = {
        {-1, KIND_HERO},
        {999, KIND_HERO},
        {1000, KIND_UNIT},
        {2999, KIND_ACTIVE_SKILL},
        {4999, KIND_VEHICLE},
        {9999, KIND_BASE_UNIT},
        {19999, KIND_ZOMBIE},
        {59999, KIND_BASE_BUILDING},
        {60000, KIND_EXTRA_ITEM},
        {85000, 12},
        {300001, KIND_MONEY},
        {699999, KIND_GOLD_STORAGE},
        {700000, KIND_GEAR},
        {10099999, KIND_GEAR},
        {10100000, KIND_GUILD_DUNGEON},
        {10299999, KIND_GUILD_SKILL},
        {10300000, KIND_GUILD_MISSION},
        {0x7FFFFFFF, KIND_GUILD_MISSION},
    };
    for (const auto& c : cases) EXPECT_EQ(DesignTables::getDataKind(c.id), c.kind) << c.id;
}

TEST_F(DesignTablesTest, AnIdFindsItsRowAndTexts) {
    // The third cell is the index into the texts: hero 7 has 1 and is called Mara, hero 9 has 0.
    // In the guild mission table below, the id is in the first cell instead of the second.
    writeTable("hero", TableFile::grid({{0, 7, 1}, {0, 9, 0}, {0, 8, 5}}, {{"10|20"}, {"30"}, {""}}));
    writeTable("passive_skill", TableFile::grid({{0, 3001, 0, 1}}));
    writeTable("zombie", TableFile::grid({{0, 10001, 0}}));
    writeTable("guild_mission", TableFile::grid({{10300001, 4}}));
    writeTable("string_hero_name_kr", TableFile::texts({"Jin", "Mara"}));
    writeTable("string_hero_desc_kr", TableFile::texts({"A scout", "A medic"}));
    writeTable("string_skill_name_kr", TableFile::texts({"Slash", "Guard"}));
    writeTable("string_zombie_name_kr", TableFile::texts({"Walker"}));
    writeTable("string_buff_name_kr", TableFile::texts({"Health", "Attack"}));
    DesignTables::loadExcelData();

    EXPECT_EQ(DesignTables::getData(9, 2), 0);
    EXPECT_EQ(DesignTables::getName(7), "Mara");
    EXPECT_EQ(DesignTables::getDesc(9), "A scout");
    EXPECT_EQ(DesignTables::getName(8), "");  // its entry lies outside the list
    EXPECT_EQ(DesignTables::getName(3001), "Guard");
    EXPECT_EQ(DesignTables::getName(10001), "Walker");
    EXPECT_EQ(DesignTables::getDesc(10001), "");
    EXPECT_EQ(DesignTables::getData(10300001, 1), 4);
    EXPECT_EQ(DesignTables::getBuffName(1), "Attack");
    EXPECT_EQ(DesignTables::getDataLen(0), 3);

    EXPECT_EQ(DesignTables::getDataCountInStr(7, 0), 2);
    EXPECT_EQ(DesignTables::getDataInStr(7, 0, 1), 20);
    EXPECT_EQ(DesignTables::getDataInStr(9, 0, 0), 30);

    // No such row, no table of that kind, an empty table.
    for (const int id : {1, 85000, 1001}) {
        EXPECT_EQ(DesignTables::getData(id, 0), -1);
        EXPECT_EQ(DesignTables::getStrData(id, 0), "");
        EXPECT_EQ(DesignTables::getName(id), "");
        EXPECT_EQ(DesignTables::getDataCountInStr(id, 0), 0);
    }

    DesignTables::freeExcelData();
    // After the tables are freed, lookups fall back to the same answers as for a missing row.
    EXPECT_EQ(DesignTables::getData(9, 2), -1);
    EXPECT_EQ(DesignTables::getBuffName(1), "");
}

TEST_F(DesignTablesTest, RewardsPairTwoLists) {
    writeTable("prizes", TableFile::grid({{0}, {0}}, {{"300001|60001|300002", "500|2|10"}, {"", ""}}));
    const KSExcel table("prizes");
    // The first id goes with the first amount and so on, up to the limit of two. With a limit of
    // five only the three pairs present are given.
    EXPECT_EQ(rewardsInRow(table, 0, 0, 1, 2), (std::vector<Reward>{{300001, 500}, {60001, 2}}));
    EXPECT_EQ(rewardsInRow(table, 0, 0, 1, 5).size(), 3u);
    EXPECT_TRUE(rewardsInRow(table, 1, 0, 1, 5).empty());
}

}  // namespace
