/*
 * Checks how a buff gets its type, its numbers and its description. Keywords from the tables
 * become type numbers, and a buff that knows its source kind, id, level and duration then works
 * out the rest from the source's row. The tests write small tables into the package folder, load
 * them, and only then calculate a buff, since the calculation reads the loaded tables. Description
 * texts come from string tables that the fixture writes beforehand.
 */
#include "Classes/Game/Data/BuffInfo.h"

#include "Classes/Game/Data/DataKind.h"
#include "Classes/Game/Data/DesignTables.h"
#include "engine/drawing/KSGraphics.h"
#include "platform/services/Log.h"
#include "tests/fixtures/GameFolders.h"
#include "tests/fixtures/TableFile.h"

namespace {

TEST(BuffType, HasAKeyword) {
    // The types are plain numbers, so renumbering the constants fails here as well.
    struct {
        const char* keyword;
        int type;
    } cases[] = {
        {"MAXHP", 0}, {"PATT", 2},  {"COOL", 22},    {"A_SHIELD", 24}, {"FLAME", 29},
        {"ICE", 31},  {"IATT", 55}, {"REBIRTH", 42}, {"MV_SPEED", 60}, {"NONE", -1},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(setBuffType(c.keyword), c.type) << c.keyword;
        EXPECT_EQ(getBuffTypeStr(c.type), c.keyword);
    }
    // Numbers without a keyword read as NONE, just as -1 does.
    for (const int type : {23, 28, 61}) EXPECT_EQ(getBuffTypeStr(type), "NONE");
}

TEST(BuffType, AnUnknownKeywordIsLogged) {
    int lines = 0;
    platform::setLogReader([&](auto, auto, auto) { lines++; });
    // An empty cell is normal and stays silent; only a word that isn't known is logged.
    EXPECT_EQ(setBuffType(""), BUFF_NONE);
    EXPECT_EQ(lines, 0);
    EXPECT_EQ(setBuffType("INVISIBLE"), BUFF_NONE);
    EXPECT_EQ(lines, 1);
    // The reader refers to the local counter, so it has to go before the function returns.
    platform::setLogReader({});
}

TEST(BuffType, ItsValueIsAChangeInPercent) {
    // 10000 stands for no change, so 12550 gives (12550 - 10000) / 100 = 25.50 percent. BUFF_I_DEF
    // is a flat amount and is shown as it is, without a line break.
    struct {
        int type;
        int value;
        const char* expected;
    } cases[] = {
        {BUFF_DEF, 12550, "25.50%\n"}, {BUFF_DEF, 9000, "-10.00%\n"}, {BUFF_DEF, 10000, "0%\n"},
        {BUFF_I_DEF, 300, "300"},      {BUFF_NONE, 300, ""},
    };
    for (const auto& c : cases) EXPECT_EQ(getBuffTypeDesc(c.type, c.value), c.expected);
}

class BuffTest : public GameFolders {
protected:
    BuffTest() {
        KSGraphics::Instance()->setLanguage(0);
        // The size leaves room for the highest entry used, 713; entries not filled stay empty.
        std::vector<std::string> texts(716);
        texts[30] = " for";
        texts[36] = "%s: %s %.1f%% %s";
        texts[37] = "self";
        texts[38] = "friends";
        texts[40] = "more";
        texts[41] = "less";
        texts[628] = "burns %.0fs, %.2f%% a second";
        texts[713] = "heals %d%%";
        write("string_etc_kr", TableFile::texts(texts));
        write("string_buff_name_kr", TableFile::texts({"health", "attack"}));
        // The files have to be in place before the strings are loaded.
        KSGraphics::Instance()->loadStrData();
    }

    void write(const std::string& table, const ByteBuffer& file) {
        writePackage("res/Data/" + table + ".dat", file);
    }

    static BuffInfo buffOf(int sourceKind, int id, int index, int level, int duration = 0) {
        BuffInfo buff;
        buff.set(BUFF_STAT_SOURCE_KIND, sourceKind);
        buff.set(BUFF_STAT_SOURCE_ID, id);
        buff.set(BUFF_STAT_LEVEL, level);
        buff.set(BUFF_STAT_DURATION, duration);
        // Comes last, because it reads the source, level and duration set above.
        buff.calBaseStat(index);
        return buff;
    }
};

TEST_F(BuffTest, AnActiveSkillsBuffGrowsWithItsLevel) {
    // Four buffs of three cells each fill columns 16 to 27.
    std::vector<int> row(28);
    row[1] = 2001;
    const int cells[] = {1, 11000, 500, 0, 9000, 0, 0, 2500, 0, 0, 3000, 0};  // target, value, growth
    std::copy(std::begin(cells), std::end(cells), row.begin() + 16);
    write("active_skill", TableFile::grid({row}, {{"ATT", "MAXHP", "HEAL", "FLAME"}}));
    DesignTables::loadExcelData();

    const BuffInfo attack = buffOf(KIND_ACTIVE_SKILL, 2001, 0, 3, 4000);
    EXPECT_EQ(attack.get(BUFF_STAT_TYPE), BUFF_ATT);
    EXPECT_EQ(attack.get(BUFF_STAT_TARGET), BUFF_TARGET_OWN_SIDE);
    // Growth starts at the second level: 11000 + 2 * 500 = 12000, which reads as 20 percent more.
    EXPECT_EQ(attack.get(BUFF_STAT_VALUE), 12000);
    EXPECT_EQ(attack.get(BUFF_STAT_CHANCE), 10000);
    EXPECT_EQ(attack.get(BUFF_STAT_ICON), 10);
    EXPECT_EQ(attack.getDesc(), "friends: attack 20.0% more for 4.0s");

    EXPECT_EQ(buffOf(KIND_ACTIVE_SKILL, 2001, 1, 1, 500).getDesc(), "self: health 10.0% less for 0.5s");
    // Healing shows the value itself, 2500 as 25 percent, not its distance from 10000.
    EXPECT_EQ(buffOf(KIND_ACTIVE_SKILL, 2001, 2, 1).getDesc(), "heals 25%");
    // 70 % over 4 s; without a duration as it is.
    EXPECT_EQ(buffOf(KIND_ACTIVE_SKILL, 2001, 3, 1, 4000).getDesc(), "burns 4s, 17.50% a second");
    // The table's 3000 is what remains of 10000, hence the 70. The duration of 0 must not be
    // divided by.
    EXPECT_EQ(buffOf(KIND_ACTIVE_SKILL, 2001, 3, 1, 0).getDesc(), "burns 0s, 70.00% a second");
}

TEST_F(BuffTest, WithoutATypeItHasNeitherIconNorName) {
    EXPECT_EQ(BuffInfo().get(BUFF_STAT_ICON), -1);

    write("active_skill", TableFile::grid({{0, 2001}}, {{"ATT", "NONE"}}));
    DesignTables::loadExcelData();
    BuffInfo buff = buffOf(KIND_ACTIVE_SKILL, 2001, 0, 1);
    ASSERT_EQ(buff.text, "attack");
    // Calculating the same buff again has to wipe the icon and text left from the first type.
    buff.calBaseStat(1);
    EXPECT_EQ(buff.get(BUFF_STAT_ICON), -1);
    EXPECT_EQ(buff.text, "");
}

TEST_F(BuffTest, PassiveAndObjectSkillsSayHowLikelyTheyAre) {
    std::vector<int> passive(20);
    passive[1] = 3001;
    const int cells[] = {5000, 100, 2000, 2, 9500, -250};  // chance, growth, duration, target, value, growth
    std::copy(std::begin(cells), std::end(cells), passive.begin() + 14);
    write("passive_skill", TableFile::grid({passive}, {{"", "DEF"}}));
    write("etc_skill", TableFile::grid({{0, 5001, 0, 0, 0, 0, 0, 1, 15000, 700}}, {{"NONE", "ATT_SPD"}}));
    DesignTables::loadExcelData();

    const BuffInfo armor = buffOf(KIND_PASSIVE_SKILL, 3001, 1, 3, 9999);
    // The values stand in the order of the stat slots. At level 3 the value is 9500 - 2 * 250 =
    // 9000 and the chance 5000 + 2 * 100 = 5200. The table's duration of 2000 replaces the 9999
    // passed in.
    const int expected[] = {BUFF_DEF, KIND_PASSIVE_SKILL, 3, 3001, BUFF_TARGET_OTHER_SIDE, 9000, 2000, 5,
                            5200};
    for (int slot = 0; slot < BUFF_STATS; ++slot) EXPECT_EQ(armor.get(slot), expected[slot]) << slot;

    const BuffInfo speed = buffOf(KIND_OBJECT_SKILL, 5001, 1, 3, 9999);
    // For an object's skill neither value nor chance grows with the level, and the duration passed
    // in is kept.
    const int expectedSpeed[] = {
        BUFF_ATT_SPD, KIND_OBJECT_SKILL, 3, 5001, BUFF_TARGET_OWN_SIDE, 15000, 9999, 4, 700};
    for (int slot = 0; slot < BUFF_STATS; ++slot) EXPECT_EQ(speed.get(slot), expectedSpeed[slot]) << slot;
    EXPECT_EQ(buffOf(KIND_OBJECT_SKILL, 5001, 0, 3).get(BUFF_STAT_TYPE), BUFF_NONE);
}

}  // namespace
