/*
 * Loads one active and one passive skill from small tables and checks what SkillInfo makes of
 * them. The fixture writes the packed files, then loads the strings and the tables, so each test
 * starts with both rows in place. The tests call set() with an id, a kind, an owner and a level,
 * and read back numbers, texts, costs and whether the skill may be used. Owner and account gold
 * are set by hand, as they decide what opens and what can rise.
 */
#include "Classes/Game/Data/SkillInfo.h"

#include "Classes/Game/Data/DataKind.h"
#include "Classes/Game/Data/DesignTables.h"
#include "tests/fixtures/AccountTest.h"
#include "tests/fixtures/TableFile.h"

namespace {

class SkillTest : public AccountTest {
protected:
    void SetUp() override {
        AccountTest::SetUp();
        platform::Files::setFolders(package, writable);

        // The row is 28 numbers wide; what isn't set below stays 0.
        std::vector<int> slash(28);
        const int numbers[] = {0, 2001, 0, 7, 5, 4, 100, 50, 12000, 0, 0, 15000, 1000, 8000, 3000, 500};
        std::copy(std::begin(numbers), std::end(numbers), slash.begin());
        slash[17] = 13000;
        slash[20] = 3000;
        write("active_skill", TableFile::grid({slash}, {{"ATT", "DMG_REF", "HEAL", ""}}));
        write("passive_skill", TableFile::grid({{0, 3001, 9, 1, 3, 200, 20, 4}}, {{"", ""}}));
        write("string_skill_name_kr", TableFile::texts({"Slash", "Guard"}));
        write("string_skill_desc_kr",
              TableFile::texts({"#ATT# #ATT# for #MT#s, #B1_PW#, #B2_PW#, #B1_RT#, #B1_PWT#", "-"}));

        std::vector<std::string> texts(42);
        texts[19] = "Damage";
        texts[30] = "Duration";
        texts[33] = "Cooldown";
        texts[36] = "%s%s%.0f%%%s";
        write("string_etc_kr", TableFile::texts(texts));
        // Both loads read the files written above, so every write has to come before them.
        graphics->loadStrData();
        DesignTables::loadExcelData();
    }

    void write(const std::string& table, const ByteBuffer& file) {
        writePackage("res/Data/" + table + ".dat", file);
    }
};

TEST_F(SkillTest, ItsLevelSetsItsNumbersAndTexts) {
    SkillInfo slash;
    slash.set(2001, KIND_ACTIVE_SKILL, nullptr, 3);
    EXPECT_EQ(slash.text, "Slash");
    // Level 3 is two steps above the first: 15000 + 2 * 1000 = 17000. The least damage is 80% of
    // it, 13600, and the spread is the remaining 3400.
    EXPECT_EQ(slash.get(SKILL_DAMAGE_RATIO), 17000);
    EXPECT_EQ(slash.get(SKILL_MIN_DAMAGE_RATIO), 13600);
    EXPECT_EQ(slash.get(SKILL_DAMAGE_SPREAD), 3400);
    // 3000 + 2 * 500 milliseconds, shown as 4.0s below.
    EXPECT_EQ(slash.get(SKILL_DURATION), 4000);
    EXPECT_EQ(slash.get(SKILL_ICON), 7);
    EXPECT_EQ(slash.cooldown, 12);
    // The cost grows in the same way: 100 + 2 * 50.
    EXPECT_EQ(slash.getLevelupCost(), 200);
    EXPECT_TRUE(slash.canUse());
    EXPECT_EQ(slash.getInfo().labels, "Damage\nDuration\nCooldown");
    EXPECT_EQ(slash.getInfo().values, "170.0%\n4.0s\n12.0s");
    // Only the first mark of each kind is filled; a reflected share isn't a change.
    EXPECT_EQ(slash.getDesc(), "170.0 #ATT# for 4.0s, 30.0, 30.0, 100.0, 13.0");

    EXPECT_EQ(slash.getBuffLines(), "\nDamage 170.0%\n30%Duration 4.0s");
    slash.set(2001, KIND_ACTIVE_SKILL, nullptr, 1);
    // Without any growth the damage is the row's own 15000, and the line with the duration is
    // gone.
    EXPECT_EQ(slash.getBuffLines(), "\nDamage 150.0%");

    slash.set(3001, KIND_PASSIVE_SKILL, nullptr);
    // The same object held the other skill before, so effects left over from it would show here.
    for (const BuffInfo& buff : slash.buffs) EXPECT_EQ(buff.get(BUFF_STAT_TYPE), BUFF_NONE);
}

TEST_F(SkillTest, ItsOwnerOpensIt) {
    PlayerInfo owner;
    struct {
        int kind;
        int level;
        int evolution;
        bool expected;
    } cases[] = {
        {KIND_HERO, 2, 9, false}, {KIND_HERO, 3, 0, true}, {KIND_UNIT, 9, 2, false}, {KIND_UNIT, 1, 3, true}};
    // The guard opens at 3, but a hero is measured by his level and a unit by its evolution. The
    // other number is high or low on purpose and mustn't count.
    for (const auto& c : cases) {
        owner.Stat::set(PLAYER_KIND, c.kind);
        owner.Stat::set(PLAYER_LEVEL, c.level);
        owner.Stat::set(PLAYER_EVOLUTION, c.evolution);
        SkillInfo guard;
        guard.set(3001, KIND_PASSIVE_SKILL, &owner);
        EXPECT_EQ(guard.canUse(), c.expected) << c.kind << ", " << c.level << ", " << c.evolution;

        // Another owner's skills can't take over what was locked.
        guard.set(-1, 0, nullptr);
        EXPECT_TRUE(guard.isEmpty());
        EXPECT_EQ(guard.text, "NONE");
        guard.set(3001, KIND_PASSIVE_SKILL, nullptr);
        EXPECT_TRUE(guard.canUse());
    }
}

TEST_F(SkillTest, RisesForGoldUpToItsOwnersLevel) {
    PlayerInfo owner;
    owner.Stat::set(PLAYER_KIND, KIND_HERO);
    owner.Stat::set(PLAYER_LEVEL, 5);
    SkillInfo& guard = owner.skills[3];
    guard.set(3001, KIND_PASSIVE_SKILL, &owner, 3);
    // At level 3 the step costs 200 + 2 * 20 = 240, so 239 is one short.
    account->set(ACCOUNT_GOLD, 239);
    EXPECT_FALSE(guard.checkCanUpgrade());

    account->set(ACCOUNT_GOLD, 500);
    EXPECT_TRUE(guard.checkCanUpgrade());
    EXPECT_TRUE(guard.upgradeBadge);
    guard.doLevelup(true);
    EXPECT_EQ(account->get(ACCOUNT_GOLD), 260);
    EXPECT_EQ(guard.getLevelupCost(), 260);
    EXPECT_TRUE(guard.isMaxLevel());
    // The 260 left just pay the next price, 200 + 3 * 20. This check looks at the gold alone,
    // whereas the badge also respects the highest level, 4.
    EXPECT_TRUE(guard.checkCanUpgrade());
    EXPECT_FALSE(guard.upgradeBadge) << "it rises no further";

    guard.set(3001, KIND_PASSIVE_SKILL, &owner, 3);
    owner.Stat::set(PLAYER_LEVEL, 3);
    // Gold is enough again, but the skill already stands at its owner's level, so no badge shows.
    EXPECT_TRUE(guard.checkCanUpgrade());
    EXPECT_FALSE(guard.upgradeBadge);
}

}  // namespace
