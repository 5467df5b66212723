/*
 * Checks the numbers a record works out from its tables against sums done by hand. A test writes
 * rows as pairs of column and value, loads them, sets kind, level and upgrades, and has the stats
 * calculated. Gear and a hero's own passive skills take part in that calculation, which starts
 * from the tables again, so repeating it must not add anything twice. The last test needs no
 * tables and applies single buffs to bare stats.
 */
#include "Classes/Game/Battle/Units/PlayerManager.h"
#include "Classes/Game/Data/PlayerInfo.h"
#include "platform/services/Log.h"
#include "tests/fixtures/RecordTest.h"

namespace {

class PlayerStats : public RecordTest {
protected:
    struct Expected {
        int slot;
        int value;
    };
    static void expect(const PlayerInfo& record, const std::vector<Expected>& expected) {
        for (const auto& [slot, value] : expected) EXPECT_EQ(record.get(slot), value) << "slot " << slot;
    }
};

TEST_F(PlayerStats, AHeroGrowsWithItsLevel) {
    writeTable(
        "hero",
        {{{1, 7}, {2, 0}, {13, 7}, {14, 1234}, {15, 101}, {16, 333}, {17, 8550}, {10, 11000}, {12, 12000}}},
        {{"jin_ani"}});
    writePackage("res/Data/string_hero_name_kr.dat", TableFile::texts({"Jin"}));
    loadTables();
    PlayerInfo hero;
    set(hero, 7, KIND_HERO, 8);
    hero.set(PLAYER_GRADE, 2);

    // 49 % more: 604.66, 49.49 and 163.17 rounded; the cost is 65 + 3.5.
    hero.calBaseStat(1);
    expect(hero, {{PLAYER_HP, 1839},
                  {PLAYER_MAXHP, 1839},
                  {PLAYER_MAXHP_BASE, 1839},
                  {PLAYER_DEF, 150},
                  {PLAYER_ATT, 496},
                  {PLAYER_MIN_ATT, 424},
                  {PLAYER_ATT_SPREAD, 72},
                  {PLAYER_COST, 68},
                  {PLAYER_RES_RANGE, 11000},
                  {PLAYER_RES_MELEE, 12000}});
    EXPECT_EQ(hero.text, "<c0ea1ff>Jin</c>");
    EXPECT_EQ(hero.resourceName, "jin_ani");
    // The last number is a fifth of the hit points: 1839 / 5 is 367.8, cut off.
    EXPECT_EQ(hero.getPower(), 496 + 150 + 367);

    // The factor raises hit points and attack but not a hero's defence. 1839 x 1.5 is 2758.5, cut
    // off, and the lowest attack is 85.5 % of the new 744.
    hero.calBaseStat(1.5f);
    expect(hero, {{PLAYER_MAXHP, 2758}, {PLAYER_DEF, 150}, {PLAYER_ATT, 744}, {PLAYER_MIN_ATT, 636}});
}

TEST_F(PlayerStats, AUnitGrowsWithEnchantsAndEvolutions) {
    writeTable("unit", {{{1, 1001},
                         {5, 2},
                         {8, 4},
                         {17, 3},
                         {18, 1000},
                         {19, 150},
                         {20, 90},
                         {21, 10000},
                         {25, 50},
                         {26, 2500}}});
    // Both rows fit the grade and the enchant. Column 0 has to match column 5 of the unit, or the
    // 99 % of the first row would be used.
    writeTable("unit_enchant", {{{0, 1}, {1, 1}, {2, 99}, {4, 2}}, {{0, 2}, {1, 1}, {2, 5}, {4, 2}}});
    writeTable("unit_evolution", {{{0, 4}, {1, 1001}, {2, 10}, {3, 1}, {4, 33}}});
    loadTables();
    PlayerInfo unit;
    set(unit, 1001, KIND_UNIT, 9);
    unit.set(PLAYER_GRADE, 1);
    unit.set(PLAYER_ENCHANT, 2);
    unit.set(PLAYER_EVOLUTION, 4);

    // Levels give 24 %, the enchant 5 % and the evolution 10 %, each rounded by itself:
    // of the defence 36 + 8 (7.5) + 15, of the attack 22 (21.6) + 5 (4.5) + 9.
    // The cost grows by 2.25; three evolutions add 75, shared by four.
    unit.calBaseStat(2);
    expect(unit, {{PLAYER_MAXHP, 2780},
                  {PLAYER_DEF, 418},
                  {PLAYER_ATT, 252},
                  {PLAYER_COST, 52 + 18},
                  {PLAYER_COSTUME, 1},
                  {PLAYER_FACE, 33}});

    std::string log;
    // The reader holds a reference to the local text, so it is taken out again before that goes.
    platform::setLogReader([&log](auto, auto, std::string_view text) { log = text; });
    // No row has enchant 3. Its share is left out and the rest still counts: 1000 + 240 + 100.
    unit.set(PLAYER_ENCHANT, 3);
    unit.calBaseStat(1);
    platform::setLogReader(nullptr);
    EXPECT_NE(log.find("getUnitEnchantData"), log.npos);
    expect(unit, {{PLAYER_MAXHP, 1340}});
}

TEST_F(PlayerStats, TheOtherKindsHaveTheirOwnColumns) {
    writeTable("armor_car", {{{1, 4001}, {7, 20000}, {12, 100}, {13, 200}, {14, 5000}, {15, 300}}});
    writeTable("zombie", {{{1, 10001}, {11, 0}, {12, 40}, {13, 50}, {15, 1500}, {24, -1}}});
    writeTable("base_unit", {{{1, 6001}, {5, 10}, {6, 1000}, {7, 70}, {16, 5}, {17, 20000}}});
    writeTable("upgrade_base", {{{1, 20001}, {5, 100}, {6, 20}}});
    writeTable("gold_storage", {{{1, 600201}, {7, 100}, {8, 20}}});
    loadTables();

    // Level 3 and a factor of 2 act differently by kind. Vehicles and zombies gain nothing from
    // levels. A base unit gains 10 % for each level above the first, 1000 x 1.2 x 2, while its
    // cost grows by 2 for all three levels. Production ignores the factor: 100 + 3 x 20 for the
    // building, but 100 + 2 x 20 for the storage.
    struct {
        int id;
        int kind;
        std::vector<Expected> expected;
    } cases[] = {
        {4001,
         KIND_VEHICLE,
         {{PLAYER_MAXHP, 200},
          {PLAYER_ATT, 400},
          {PLAYER_MIN_ATT, 200},
          {PLAYER_DEF, 300},
          {PLAYER_DRIVE_TIME, 20000}}},
        {10001,
         KIND_ZOMBIE,
         {{PLAYER_MAXHP, 2},
          {PLAYER_ATT, 100},
          {PLAYER_DEF, 40},
          {PLAYER_COOLDOWN, 1500},
          {PLAYER_COOLDOWN + 3, -1}}},
        {6001, KIND_BASE_UNIT, {{PLAYER_MAXHP, 2400}, {PLAYER_DEF, 168}, {PLAYER_COST, 5 + 6}}},
        {20001, KIND_BASE_BUILDING, {{PLAYER_PRODUCTION, 160}}},
        {600201, KIND_GOLD_STORAGE, {{PLAYER_PRODUCTION, 140}}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.id);
        PlayerInfo record;
        set(record, c.id, c.kind, 3);
        record.calBaseStat(2);
        expect(record, c.expected);
    }
}

class GearStats : public PlayerStats {
protected:
    struct Option {
        const char* keyword;
        int value;
    };

    // A melee hero with round numbers, who wears a piece for each option.
    void wear(const std::vector<Option>& options) {
        // The place in the list becomes the slot, so there can't be more options than slots.
        std::vector<Row> pieces;
        std::vector<std::vector<std::string>> keywords;
        for (const auto& [keyword, value] : options) {
            const int slot = static_cast<int>(pieces.size());
            pieces.push_back({{1, 700001 + slot}, {5, slot}, {10, value}});
            keywords.push_back({keyword, "NONE", "NONE", "NONE", "NONE"});
        }
        writeTable("hero_gear", pieces, keywords);
        writeTable("gear_enchant", {{}});
        writeTable(
            "hero",
            {{{1, 7}, {6, 300}, {12, 10000}, {14, 1000}, {15, 200}, {16, 500}, {17, 8000}, {18, 3000}}});
        loadTables();
        set(hero, 7, KIND_HERO, 1);
        // A piece needs its slot and option calculated before the hero takes it. With true the
        // hero works out his stats again, so no call for that follows.
        for (size_t i = 0; i < options.size(); ++i) {
            gear[i].set(GEAR_ID, 700001 + static_cast<int>(i));
            gear[i].calBaseStat();
            hero.addGear(&gear[i], true);
        }
    }

    std::array<ItemInfo, ItemInfo::slots> gear;
    PlayerInfo hero;
};

TEST_F(GearStats, OptionsOfOneTypeAddUp) {
    // 10000 means no change. The two ATT options add 1000 and 500 to it, hence 1.15, while PATT is
    // a type of its own and multiplies. RATT is for ranged attackers and leaves this hero's bonus
    // at 10000.
    wear({{"ATT", 11000},
          {"ATT", 10500},
          {"RATT", 15000},
          {"PATT", 12000},
          {"MAXHP", 12500},
          {"IDEF", 30},
          {"DMG_REF", 10700}});
    // 500 x 1.15 x 1.2; of it 80 % at least.
    expect(hero, {{PLAYER_ATT, 690},
                  {PLAYER_MIN_ATT, 552},
                  {PLAYER_ATT_SPREAD, 138},
                  {PLAYER_HP, 1250},
                  {PLAYER_MAXHP, 1250},
                  {PLAYER_DEF, 230},
                  {PLAYER_DAMAGE_REFLECT, 700}});
    EXPECT_EQ(hero.gearBonus[BUFF_ATT], 11500);
    EXPECT_EQ(hero.gearBonus[BUFF_RANGE_ATT], 10000);
    EXPECT_EQ(hero.gearBonus[BUFF_DAMAGE_REFLECT], 700);
    EXPECT_EQ(hero.gearBonus[BUFF_I_DEF], 0);

    // Takes away the 1000 of this piece alone: 500 x 1.05 x 1.2 is 630.
    hero.removeGear(&gear[0]);
    expect(hero, {{PLAYER_ATT, 630}});
    EXPECT_EQ(gear[0].wearer, nullptr);
}

TEST_F(GearStats, RatiosHaveTheirLimits) {
    // The critical ratio stops at 17000, though 3000 and 17000 make more, and the melee resistance
    // at 18000 instead of 19500. The flat 25 goes on both ends of the attack: 500 + 25, and 80 %
    // of 500 plus 25.
    wear({{"CRI", 27000}, {"RES_P", 19500}, {"MV_SPEED", 12000}, {"IATT", 25}});
    expect(hero, {{PLAYER_CRI, 17000},
                  {PLAYER_RES_MELEE, 18000},
                  {PLAYER_MOVE_SPEED, 360},
                  {PLAYER_ATT, 525},
                  {PLAYER_MIN_ATT, 425},
                  {PLAYER_ATT_SPREAD, 125}});
}

TEST_F(PlayerStats, APassiveSkillOfTheHeroItselfCountsOnce) {
    writeTable("hero", {{{1, 7}, {12, 11000}, {15, 200}, {25, 3001}, {26, 3002}, {27, 3003}}});
    // Columns 4: the level that opens it; 11 and 12: whom it helps and how much.
    writeTable("passive_skill",
               {{{1, 3001}, {4, 5}, {11, BUFF_TARGET_SELF}, {12, 12000}, {17, BUFF_TARGET_SELF}, {18, 10500}},
                {{1, 3002}, {4, 9}, {11, BUFF_TARGET_SELF}, {12, 30000}},
                {{1, 3003}, {4, 1}, {11, BUFF_TARGET_OWN_SIDE}, {12, 30000}}},
               {{"DEF", "RES_P"}, {"DEF", "NONE"}, {"DEF", "NONE"}});
    loadTables();
    PlayerInfo hero;
    set(hero, 7, KIND_HERO, 4);
    hero.initSkill();
    hero.calBaseStat(1);
    // The first two skills are still closed at level 4. The third is open but meant for the hero's
    // side; counted here, its 30000 would triple the defence.
    expect(hero, {{PLAYER_DEF, 200}});

    // The skills aren't set up again, so the calculation itself must compare the level. The first
    // skill now gives 200 x 1.2 and 500 more resistance.
    hero.set(PLAYER_LEVEL, 5);
    for (int times = 0; times < 2; ++times) {
        hero.calBaseStat(1);
        expect(hero, {{PLAYER_DEF, 240}, {PLAYER_RES_MELEE, 11500}});
    }
}

TEST(PassiveSkillStat, ChangesAShareOfTheBase) {
    // A ratio works on the base and replaces an earlier one: 1000 x 1.2, not 1100 x 1.2. The 2400
    // fit two whole bases, as many as 2500 holds. A base of 0 leaves the value alone, and
    // 4,000,000,000 is cut to the highest int. For BUFF_CRIPOW the 1000 is the gain itself, 15000
    // x 1.1. Stun resistance adds to the value before, 300 + 500, and stops at 0.
    struct {
        int type;
        int value;
        int slot;
        int before;
        int base;
        int after;
    } cases[] = {
        {BUFF_MAXHP, 11000, PLAYER_MAXHP, 1000, 1000, 1100},
        {BUFF_DEF, 12000, PLAYER_DEF, 1100, 1000, 1200},  // the last one decides
        {BUFF_DEF, 12000, PLAYER_DEF, 2500, 1000, 2400},
        {BUFF_DEF, 9000, PLAYER_DEF, 800, 1000, 900},  // lowered before
        {BUFF_DEF, 12000, PLAYER_DEF, 50, 0, 50},
        {BUFF_DEF, 20000, PLAYER_DEF, 2'000'000'000, 2'000'000'000, 2'147'483'647},
        {BUFF_RANGE_ATT, 12000, PLAYER_ATT, 500, 500, 600},
        {BUFF_MELEE_ATT, 12000, PLAYER_ATT, 500, 500, 500},
        {BUFF_CRIPOW, 1000, PLAYER_CRIPOW, 15000, 15000, 16500},
        {BUFF_RES_STUN, 10500, PLAYER_RES_STUN, 300, 100, 800},
        {BUFF_RES_STUN, 9000, PLAYER_RES_STUN, 300, 100, 0},
        {BUFF_ATT_STUN, 12000, PLAYER_ATT, 500, 500, 500},
    };
    for (const auto& c : cases) {
        Stat unit;
        unit.setStat(PLAYER_STATS);
        // Type 1 attacks from a distance, so BUFF_RANGE_ATT works on it and BUFF_MELEE_ATT
        // doesn't.
        unit.set(PLAYER_ATT_TYPE, 1);
        unit.set(c.slot, c.before);
        // The base stands in the slot right behind the value it belongs to.
        unit.set(c.slot + 1, c.base);
        BuffInfo buff;
        buff.set(BUFF_STAT_TYPE, c.type);
        buff.set(BUFF_STAT_VALUE, c.value);
        PlayerManager::calPassiveSkillStat(buff, unit);
        EXPECT_EQ(unit.get(c.slot), c.after) << c.type << " with " << c.value << " on " << c.before;
        if (c.slot == PLAYER_MAXHP) {
            // The current hit points have to follow the new maximum.
            EXPECT_EQ(unit.get(PLAYER_HP), c.after);
        }
    }
}

}  // namespace
