/*
 * Checks gear pieces against small tables: their options, experience, enchants and badges. The
 * set-up writes the tables to the package folder, loads them and empties the account's gear, so
 * the expected numbers follow from the rows there. A piece gets its id, level and enchant and then
 * calculates its values from them. Badges are stored in the piece and have to be worked out again
 * after the gold or the gear has changed.
 */
#include "Classes/Game/Data/DataKind.h"
#include "Classes/Game/Data/DesignTables.h"
#include "Classes/Game/Data/ItemInfo.h"
#include "engine/files/KSFile.h"
#include "tests/fixtures/AccountTest.h"
#include "tests/fixtures/ServerMessage.h"
#include "tests/fixtures/TableFile.h"

namespace {

constexpr int sword = 700101;  // grade 0
constexpr int ring = 700102;   // grade 1, of the type with flat enchants

class GearTest : public AccountTest {
protected:
    void SetUp() override {
        AccountTest::SetUp();
        platform::Files::setFolders(package, writable);
        write("hero_gear",
              TableFile::grid(
                  {{0, sword, 0, 1, 0, 2, 0, 40, ring, 0, 11050, 20, 5, 1, 10500, 0, 0, 0, 0, 0, 0, 0, 90},
                   {0, ring, 1, 1, 1, 3, 2, 41, 0, 1, 300, 10, 5, 0, 0, 0, 0, 0, 0, 0, 0, 0, 80}},
                  {{"ATT", "DEF", "", "NONE", ""}, {"IATT", "", "", "", ""}}));
        // A row is found by grade, type and enchant, and gives the highest enchant and the bonus.
        // The first pair of text lists is the price of a try, the second that of a protected try.
        write("gear_enchant", TableFile::grid({{0, 0, 0, 9, 0}, {0, 0, 1, 9, 3}, {1, 2, 0, 7, 2}},
                                              {{"", "300001", "500", "", "300001|300002", "500|3"},
                                               {"", "300001|60001", "600|2", "", "300002", "5"},
                                               {"", "", "", "", "", ""}}));
        write("string_gear_name_kr", TableFile::texts({"Sword", "Ring"}));
        DesignTables::loadExcelData();
        account->gear.clear();
    }

    void write(const std::string& table, const ByteBuffer& file) {
        writePackage("res/Data/" + table + ".dat", file);
    }

    static ItemInfo make(int id, int level = 1, int enchant = 0) {
        ItemInfo item;
        item.set(GEAR_ID, id);
        item.set(GEAR_LEVEL, level);
        item.set(GEAR_ENCHANT, enchant);
        // Comes last, as it looks the values up by what was set above.
        item.calBaseStat();
        return item;
    }
};

TEST_F(GearTest, LevelAndEnchantRaiseItsOption) {
    const ItemInfo enchanted = make(sword, 3, 1);
    EXPECT_EQ(enchanted.text, "<cbebebe>Sword</c>");
    EXPECT_EQ(enchanted.get(GEAR_OPTION_TYPE), BUFF_ATT);
    // The 331 are taken from 11050, before the levels; 3 % of 11090 would give 332. The sum of
    // 11421 reads 14.21% in the option text.
    EXPECT_EQ(enchanted.get(GEAR_OPTION_VALUE), 11050 + 2 * 20 + 331);  // 3 % of the value, cut off
    EXPECT_EQ(enchanted.get(GEAR_MAX_ENCHANT), 9);
    EXPECT_EQ(enchanted.getEnchantCost(), 600);
    EXPECT_EQ(enchanted.options[0].get(BUFF_STAT_VALUE), 10500);
    EXPECT_EQ(enchanted.options[1].get(BUFF_STAT_TYPE), BUFF_NONE);
    EXPECT_EQ(enchanted.getOptionText(), "14.21%\n\n5.00%\n");

    // The bonus of 2 adds 200 points to this type, where 2 % of 300 would be 6.
    EXPECT_EQ(make(ring).get(GEAR_OPTION_VALUE), 300 + 200);
    EXPECT_TRUE(make(ring).isMaxGrade());
    EXPECT_EQ(make(799999).get(GEAR_SLOT), -1);
}

TEST_F(GearTest, ExperienceMovesItThroughItsLevels) {
    // A sword needs 300, 350 and 400 to leave levels 1, 2 and 3. A loss borrows from the level
    // below: 10 - 20 is -10, and 350 more make 340 at level 2. At level 1 the rest is cut to 0.
    // Lost levels return 0, not a negative number.
    struct {
        int id, level, exp, amount;
        int expectedLevel, expectedExp, gained;
    } cases[] = {
        {sword, 1, 100, 199, 1, 299, 0},         {sword, 1, 100, 250, 2, 50, 1},
        {sword, 1, 0, 300 + 350 + 400, 4, 0, 3}, {ring, 2, 0, 3500, 3, 0, 1},
        {sword, 2, 100, -60, 2, 40, 0},          {sword, 3, 10, -20, 2, 340, 0},
        {sword, 2, 100, -500, 1, 0, 0},
    };
    for (const auto& c : cases) {
        ItemInfo item = make(c.id, c.level);
        item.set(GEAR_EXP, c.exp);
        EXPECT_EQ(item.addLevelExp(c.amount), c.gained) << c.amount;
        EXPECT_EQ(item.get(GEAR_LEVEL), c.expectedLevel) << c.amount;
        EXPECT_EQ(item.get(GEAR_EXP), c.expectedExp) << c.amount;
    }
}

TEST_F(GearTest, AFailedEnchantCostsALevelUnlessProtected) {
    // At enchant 0 a plain try takes 500 gold, and a protected one 3 jewels as well. At 1 the
    // protected price is 5 jewels and no gold. The last case shows that without consume the
    // enchant and the account stay as they are.
    struct {
        int enchant;
        bool protectedTry, consume;
        int expected, gold, jewels;
    } cases[] = {
        {0, false, true, 0, 500, 10},
        {0, true, true, 0, 500, 7},
        {1, true, true, 1, 1000, 5},
        {1, false, false, 1, 1000, 10},
    };
    for (const auto& c : cases) {
        account->set(ACCOUNT_GOLD, 1000);
        account->set(ACCOUNT_JEWEL, 10);
        ItemInfo item = make(sword, 1, c.enchant);
        item.doEnchantDown(c.protectedTry, c.consume);
        EXPECT_EQ(item.get(GEAR_ENCHANT), c.expected);
        EXPECT_EQ(account->get(ACCOUNT_GOLD), c.gold);
        EXPECT_EQ(account->get(ACCOUNT_JEWEL), c.jewels);
    }
}

TEST_F(GearTest, BadgesLookAtTheOtherGear) {
    PlayerInfo* const hero = account->findHero(1);
    ASSERT_NE(hero, nullptr);
    const auto own = [this](int level, int id = sword) {
        return account->addGearItem(std::make_unique<ItemInfo>(make(id, level)));
    };
    // The account holds its pieces by pointer, so these references stay valid while more are
    // added.
    ItemInfo& worn = *own(2);
    ItemInfo& spare = *own(5);
    spare.checkCanUpgrade();
    EXPECT_EQ(spare.comparison, ItemInfo::BETTER);  // than nothing

    hero->addGear(&worn, false);
    account->set(ACCOUNT_GOLD, 0);
    for (ItemInfo* item : {&worn, &spare}) item->checkCanUpgrade();
    EXPECT_TRUE(spare.betterThanWorn);
    EXPECT_TRUE(worn.levelUpBadge);
    EXPECT_FALSE(worn.evolutionBadge);
    EXPECT_FALSE(worn.enchantBadge);

    // Takes the slot from the first sword. The 500 gold are exactly the price of an enchant from
    // 0.
    hero->addGear(&spare, false);
    account->set(ACCOUNT_GOLD, 500);
    for (ItemInfo* item : {&worn, &spare}) item->checkCanUpgrade();
    EXPECT_EQ(worn.comparison, ItemInfo::WORSE);
    EXPECT_FALSE(worn.upgradeBadge);
    EXPECT_FALSE(spare.levelUpBadge);    // as high as it gets
    EXPECT_FALSE(spare.evolutionBadge);  // the other one isn't
    EXPECT_TRUE(spare.enchantBadge);

    own(5);
    spare.checkCanUpgrade();
    EXPECT_TRUE(spare.evolutionBadge);

    // The ring's row names no piece to follow it, so even a second ring at the highest level gives
    // no badge.
    ItemInfo& highest = *own(5, ring);
    own(5, ring);
    hero->addGear(&highest, false);
    highest.checkCanUpgrade();
    EXPECT_FALSE(highest.evolutionBadge) << "no grade follows";
}

}  // namespace
