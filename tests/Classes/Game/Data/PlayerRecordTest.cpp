/*
 * Checks the records of heroes and units: experience, tiredness, worn gear, upgrades, and what
 * they and opponents take from messages or a log file. The tables come first, then the records,
 * since a record looks its values up when it calculates. The account owns the gear, while a hero's
 * slot and a piece's wearer point at each other, so both ends have to change together. Where a
 * message is read in full, the tests also check that nothing remains, as a field read at the wrong
 * size would shift those behind it.
 */
#include "Classes/Game/Data/ClientUserInfo.h"
#include "Classes/Game/Data/DesignTables.h"
#include "Classes/Game/Data/PlayerInfo.h"
#include "engine/files/KSFile.h"
#include "platform/services/Clock.h"
#include "tests/fixtures/RecordTest.h"
#include "tests/fixtures/ServerMessage.h"

namespace {

constexpr int anyMessage = 1;

class PlayerRecord : public RecordTest {};

TEST_F(PlayerRecord, ExperienceRaisesTheLevelUpToTheAccounts) {
    // This is what a single level takes, not a sum over levels. The values used here fit 7 x
    // (level - 1) squared + 6: 34 for level 3, 69 for level 4, 118 for level 5. Level 0 stands
    // apart, as it would give 13.
    EXPECT_EQ(PlayerInfo::getTotalExp(0), 0);
    EXPECT_EQ(PlayerInfo::getTotalExp(1), 6);
    EXPECT_EQ(PlayerInfo::getTotalExp(10), 573);

    writeTable("hero", {{{1, 7}}});
    loadTables();
    account->set(ACCOUNT_LEVEL, 5);
    // 102 points are 34 for level 3 and 68 of the 69 for level 4, one short of the next level. At
    // the account's level the surplus is dropped: a hero who arrives there has 0, one who was
    // there keeps his 40.
    struct {
        int level;
        int exp;
        int amount;
        int newLevel;
        int newExp;
    } cases[] = {
        {3, 10, 20, 3, 30},    // it takes 34
        {3, 10, 30, 4, 6},     // and then 69
        {3, 0, 102, 4, 68},    //
        {3, 0, 100000, 5, 0},  // no further than the account
        {5, 40, 100, 5, 40},  {3, 10, 0, 3, 10},
    };
    for (const auto& c : cases) {
        PlayerInfo hero;
        set(hero, 7, KIND_HERO, c.level);
        hero.set(PLAYER_EXP, c.exp);
        EXPECT_EQ(hero.doAddLevelUpExp(c.amount), c.newLevel - c.level) << c.amount;
        EXPECT_EQ(hero.get(PLAYER_LEVEL), c.newLevel) << c.amount;
        EXPECT_EQ(hero.get(PLAYER_EXP), c.newExp) << c.amount;
    }
}

TEST_F(PlayerRecord, TheGaugeFillsALevelASecond) {
    writeTable("hero", {{{1, 7}}});
    loadTables();
    account->set(ACCOUNT_LEVEL, 50);
    PlayerInfo hero;
    set(hero, 7, KIND_HERO, 3);
    // Brings the record to level 5 with 20 points at once, while the gauge still starts from level
    // 3.
    hero.doAddLevelUpExp(34 + 69 + 20);

    KSGraphics::Instance()->frameTime = 0.75f;
    hero.procExpGauge();
    EXPECT_FLOAT_EQ(hero.gaugeValue / hero.gaugeSpan, 0.75f);
    hero.procExpGauge();
    EXPECT_TRUE(hero.gaugeLevelUp);
    EXPECT_EQ(hero.gaugeLevel, 4);
    // Four frames make three seconds, longer than two levels and 20 of 118 take, so the gauge must
    // have stopped at the hero's points.
    for (int i = 0; i < 2; ++i) hero.procExpGauge();
    EXPECT_EQ(hero.gaugeLevel, 5);
    EXPECT_FLOAT_EQ(hero.gaugeSpan, 118);
    EXPECT_FLOAT_EQ(hero.gaugeValue, 20);
}

TEST_F(PlayerRecord, AnObjectOfNoKindIsStoredButNotCalculated) {
    BInPacket packet = ServerMessage(anyMessage).u8(4).u8(WORK_IDLE).u64(0).received();
    packet.Get<uint16_t>();
    PlayerInfo object;
    object.set(PLAYER_ATT, 5);
    object.text = "as it was";
    object.setPlayerInfoForNet(packet, 77, 6001, -1);
    EXPECT_EQ(object.get(PLAYER_LEVEL), 4);
    EXPECT_EQ(object.get(PLAYER_ATT), 5);
    EXPECT_EQ(object.text, "as it was");
}

TEST_F(PlayerRecord, BattlesTireForADayOrAPeriod) {
    // This is 15:00 UTC, so the game's day starts nine hours before that of UTC.
    constexpr int64_t dayStart = 1'772'377'200;  // in the game's time zone
    constexpr int hour = 3600;
    // A hero has five battles. In the camp they return with the new day, in infinity battles after
    // more than six hours: 16:00 is too early after 10:00, a second later isn't. A unit is tired
    // after one battle, with the same six hours in infinity battles and a longer wait in the camp.
    struct {
        int now;  // seconds since the day started
        int lastUse;
        int uses;
        bool heroInCamp;
        bool unitInCamp;
        bool heroInInfinity;
        bool unitInInfinity;
    } cases[] = {
        {12 * hour, -1, 5, true, true, true, true},
        {12 * hour, 0, 5, false, true, true, true},
        {15 * hour, 10 * hour, 4, true, false, true, false},
        {16 * hour, 10 * hour, 5, false, false, false, false},
        {16 * hour + 1, 10 * hour, 5, false, false, true, true},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::Message() << c.now << " after " << c.lastUse);
        // The clock takes microseconds. It has to stand before the last use is worked out, which
        // counts from the start of its current day.
        platform::Clock::stopAt((dayStart + c.now) * 1'000'000);
        PlayerInfo hero, unit;
        hero.set(PLAYER_KIND, KIND_HERO);
        unit.set(PLAYER_KIND, KIND_UNIT);
        for (PlayerInfo* record : {&hero, &unit}) {
            // A record that isn't owned may not fight, whatever its times say.
            EXPECT_FALSE(record->checkUseInfinityBattle());
            record->set(PLAYER_OWNED, 1);
            record->campLastUse = record->infinityLastUse =
                app::FTAddSec(app::FTDefaultDayTime(app::FTGetNow()), c.lastUse);
        }
        hero.campUses = hero.infinityUses = c.uses;
        EXPECT_EQ(hero.checkUseCampBattle(), c.heroInCamp);
        EXPECT_EQ(unit.checkUseCampBattle(), c.unitInCamp);
        EXPECT_EQ(hero.checkUseInfinityBattle(), c.heroInInfinity);
        EXPECT_EQ(unit.checkUseInfinityBattle(), c.unitInInfinity);
    }
}

class HeroGear : public PlayerRecord {
protected:
    // Pieces for each slot: normal ones of grade 4 in the first four, special ones after.
    void SetUp() override {
        std::vector<Row> pieces;
        for (int slot = 0; slot < ItemInfo::slots; ++slot) {
            pieces.push_back({{1, 700001 + slot}, {3, 7}, {4, slot >= 4}, {5, slot}, {9, 4}});
        }
        writeTable("hero_gear", pieces,
                   std::vector<std::vector<std::string>>(8, std::vector<std::string>(5)));
        writeTable("gear_enchant", {{{0, 4}}});
        writeTable("hero", {{{1, 7}, {36, 70}}});
        // A row belongs to a hero and a set: 4 is the grade of the normal pieces, 104 stands for
        // special ones of that grade. Then come the costume and its face.
        writeTable("hero_costume", {{{0, 7}, {1, 4}, {2, 1}, {3, 71}}, {{0, 7}, {1, 104}, {2, 2}, {3, 72}}});
        loadTables();
        for (int slot = 0; slot < ItemInfo::slots; ++slot) {
            gear[slot].uid = 100 + slot;
            gear[slot].set(GEAR_ID, 700001 + slot);
            gear[slot].calBaseStat();
        }
        set(hero, 7, KIND_HERO, 1);
    }

    std::array<ItemInfo, ItemInfo::slots> gear;
    PlayerInfo hero;
};

TEST_F(HeroGear, ThreePiecesOfASetMakeACostume) {
    // Six pieces are four normal and two special ones, still the first costume. The seventh is the
    // third special piece and brings the second costume.
    struct {
        int pieces;
        int costume;
        int face;
    } cases[] = {{2, 0, 70}, {3, 1, 71}, {6, 1, 71}, {7, 2, 72}};
    int worn = 0;
    for (const auto& c : cases) {
        while (worn < c.pieces) hero.addGear(&gear[worn++], true);
        hero.calBaseStat(1);
        EXPECT_EQ(hero.get(PLAYER_COSTUME), c.costume) << c.pieces;
        EXPECT_EQ(hero.get(PLAYER_FACE), c.face) << c.pieces;
    }
    // No calBaseStat follows, so removeGear itself has to bring the costume and face up to date.
    for (int i = 0; i < worn; ++i) hero.removeGear(&gear[i]);
    EXPECT_EQ(hero.get(PLAYER_COSTUME), 0);
    EXPECT_EQ(hero.get(PLAYER_FACE), 70);
}

TEST_F(HeroGear, AnotherPlayersHeroMayHaveACostumeWithoutGear) {
    // The 0 in column 1 stands for no set. The zeros after the level in the message leave the
    // rival without gear, so this row is the one that fits.
    writeTable("hero_costume", {{{0, 7}, {1, 0}, {2, 3}, {3, 73}}});
    DesignTables::loadExcelData();
    BInPacket packet = ServerMessage(anyMessage).u64(77).u32(7).u8(1).zeros(7 * 4 + 6 + 8).received();
    packet.Get<uint16_t>();
    PlayerInfoForNet rival;
    rival.clientHeroInfo(packet);
    EXPECT_EQ(rival.get(PLAYER_COSTUME), 3);
    EXPECT_EQ(rival.get(PLAYER_FACE), 73);
}

TEST_F(HeroGear, APieceWithoutASlotStaysUnworn) {
    ItemInfo unknown;
    unknown.set(GEAR_ID, 799999);
    unknown.calBaseStat();
    // An id without a row gives no valid slot, and addGear has to turn the piece down before it
    // uses the slot as an index.
    hero.addGear(&unknown, true);
    EXPECT_EQ(unknown.wearer, nullptr);
}

TEST_F(HeroGear, TheServersWordOnAHeroReplacesWhatItWore) {
    for (const int slot : {0, 1}) {
        auto item = std::make_unique<ItemInfo>();
        // The copy keeps the uid, by which the message names a piece.
        item->paste(gear[slot]);
        account->gear.push_back(std::move(item));
    }
    hero.addGear(account->gear[0].get(), true);

    ServerMessage message(anyMessage);
    message.u8(9).u32(50);
    for (int skill = 0; skill < 6; ++skill) message.u8(1);
    // A uid for each slot, with 0 for none: slot 0 is emptied, 101 is found in the account and 999
    // isn't. Behind the slots stand the uses and the last time, first of the camp and then of
    // infinity battles.
    message.u64(0).u64(101).u64(999);
    for (int slot = 3; slot < ItemInfo::slots; ++slot) message.u64(0);
    message.u8(5).u64(11).u8(2).u64(12);
    BInPacket packet = message.received();
    packet.Get<uint16_t>();
    hero.setHeroInfoForNet(packet, 77, 7);

    EXPECT_EQ(packet.remaining(), 0);
    EXPECT_EQ(hero.uid, 77u);
    EXPECT_EQ(hero.get(PLAYER_OWNED), 1);
    EXPECT_EQ(hero.get(PLAYER_LEVEL), 9);
    EXPECT_EQ(hero.get(PLAYER_EXP), 50);
    EXPECT_EQ(hero.gear[0], nullptr);
    EXPECT_EQ(account->gear[0]->wearer, nullptr);
    EXPECT_EQ(hero.gear[1], account->gear[1].get());
    EXPECT_EQ(hero.gear[2], nullptr);  // the account doesn't have it
    EXPECT_EQ(hero.campUses, 5);
    EXPECT_EQ(hero.infinityUses, 2);
    EXPECT_EQ(app::FT2ULL(hero.infinityLastUse), 12u);
    // The pieces point at the hero as their wearer, so they go before he does.
    account->gear.clear();
}

TEST_F(HeroGear, APieceNamedForTwoHeroesStaysWithTheLast) {
    auto item = std::make_unique<ItemInfo>();
    item->paste(gear[0]);
    account->gear.push_back(std::move(item));

    PlayerInfo other;
    for (PlayerInfo* wearer : {&other, &hero}) {
        ServerMessage message(anyMessage);
        message.u8(1).u32(0);
        for (int skill = 0; skill < 6; ++skill) message.u8(1);
        // The message ends after the first slot, and the piece must still change hands. The second
        // hero takes it out of the first one's slot.
        message.u64(account->gear[0]->uid);
        BInPacket packet = message.received();
        packet.Get<uint16_t>();
        wearer->setHeroInfoForNet(packet, 77, 7);
    }
    EXPECT_EQ(hero.gear[0], account->gear[0].get());
    EXPECT_EQ(other.gear[0], nullptr);

    // The hero's slot has to be emptied with the removal, or it would keep pointing at a piece the
    // account has given up.
    account->removeGearItem(account->gear[0].get());
    EXPECT_EQ(hero.gear[0], nullptr);
}

class ArmyUnit : public PlayerRecord {
protected:
    void SetUp() override {
        // Unlocking costs 20 of item 60001. Columns 28 and 31 name the skills that the record
        // keeps at places 0 and 4.
        writeTable("unit", {{{1, 1001}, {5, 1}, {6, 2}, {28, 2001}, {31, 3001}}}, {{"", "", "60001", "20"}});
        writeTable("active_skill", {{{1, 2001}, {5, 1}}}, {{"", "", "", ""}});
        writeTable("passive_skill", {{{1, 3001}, {4, 3}}}, {{"", ""}});
        // Rows are found by column 5 of the unit, its grade and its enchant. The 1 in column 3
        // belongs to the step that ends grade 0.
        writeTable("unit_enchant",
                   {{{0, 1}, {1, 0}, {4, 0}}, {{0, 1}, {1, 0}, {3, 1}, {4, 1}}, {{0, 1}, {1, 1}, {4, 0}}},
                   {{"1|1", "300001|300002", "100|3"}, {"1", "300001", "50"}, {"", "", ""}});
        writeTable("unit_evolution", {{{0, 1}, {1, 1001}}, {{0, 2}, {1, 1001}}, {{0, 3}, {1, 1001}}},
                   {{"", "", ""}, {"1", "300001", "1000"}, {"", "", ""}});
        writeTable("extra_item", {{{1, 60001}}}, {{"", ""}});
        loadTables();
        account->reset();
        set(unit, 1001, KIND_UNIT, 1);
        unit.initSkill();
        unit.calBaseStat(1);
    }

    PlayerInfo unit;
};

TEST_F(ArmyUnit, IsUnlockedEnchantedAndEvolvedForItsMaterials) {
    EXPECT_FALSE(unit.checkCanUpgrade());
    account->addItem(60001, 25, 1);
    EXPECT_TRUE(unit.checkCanUpgrade());
    unit.doOpen(true);
    EXPECT_EQ(account->getItemAmount(60001), 5);
    EXPECT_EQ(unit.get(PLAYER_EVOLUTION), 2);
    EXPECT_TRUE(unit.skills[0].canUse());
    EXPECT_FALSE(unit.skills[4].canUse());

    EXPECT_FALSE(unit.checkCanUpgrade());
    account->set(ACCOUNT_GOLD, 1500);
    account->set(ACCOUNT_JEWEL, 3);
    EXPECT_TRUE(unit.checkCanUpgrade());
    EXPECT_TRUE(unit.enchantBadge);
    unit.doEnchant(true);
    EXPECT_EQ(unit.getEnchantCount(), 1);
    unit.doEnchant(true);
    EXPECT_EQ(unit.get(PLAYER_GRADE), 1);
    EXPECT_EQ(unit.get(PLAYER_ENCHANT), 0);
    EXPECT_TRUE(unit.isMaxGrade());
    // At the highest grade this changes nothing and costs nothing. A grade counts as four
    // enchants, although grade 0 has just two steps in this table.
    unit.doEnchant(true);
    EXPECT_EQ(unit.getEnchantCount(), 4);

    unit.doEvolution(true);
    EXPECT_TRUE(unit.isMaxEvolution());
    // The passive skill asks for evolution 3 in its column 4, so it opens here and not with the
    // unlocking.
    EXPECT_TRUE(unit.skills[4].canUse());
    // Of 1500 gold the enchants took 100 and 50 and the evolution 1000. The 3 jewels went with the
    // first enchant.
    EXPECT_EQ(account->get(ACCOUNT_GOLD), 350);
    EXPECT_EQ(account->get(ACCOUNT_JEWEL), 0);
}

TEST_F(ArmyUnit, HasAByteForEachSkillOfItsTable) {
    // The 4 and the 2 are the levels of the unit's two skills. With a fixed number of bytes
    // instead, the times behind them would be read from the wrong place.
    BInPacket packet =
        ServerMessage(anyMessage).u8(3).u32(7).u8(1).u8(0).u8(3).u8(4).u8(2).u64(11).u64(12).received();
    packet.Get<uint16_t>();
    unit.setUnitInfoForNet(packet, 5, 1001);
    EXPECT_EQ(packet.remaining(), 0);
    EXPECT_EQ(unit.skills[0].get(SKILL_LEVEL), 4);
    EXPECT_EQ(unit.skills[4].get(SKILL_LEVEL), 2);
    EXPECT_EQ(app::FT2ULL(unit.campLastUse), 11u);
}

// An opponent with this unit, which has more skills than any should.
ServerMessage opponent(int count) {
    ServerMessage message(anyMessage);
    message.u64(42).u8(0).text("Rival").u8(2).u8(0).u8(0).u8(static_cast<uint8_t>(count));
    for (int i = 0; i < count; ++i) {
        message.u8(0).u64(5).u32(1001).u8(3);
        for (int unused = 0; unused < 7; ++unused) message.u32(1);
        message.u8(1).u8(0).u8(3);
        // Two groups of three levels, each led by a 3. The unit takes 6 for skill 0 and 9 for
        // skill 4; the others must still be read to reach what follows.
        message.u8(3).u8(6).u8(7).u8(8);
        message.u8(3).u8(1).u8(9).u8(8);
    }
    return message;
}

TEST_F(ArmyUnit, AnOpponentsBaseStandsInHisMessage) {
    // The opponent's level of 2 picks the second row and so grade 5.
    writeTable("account_level", {{{3, 1}}, {{3, 5}}});
    DesignTables::loadExcelData();
    // After the units come two objects with id and level, another byte and four tower ids. Tower 0
    // points at the object with its id; 6003 is not among the objects, so its tower is null and
    // its level 0.
    BInPacket packet = opponent(1)
                           .u8(2)
                           .u32(6001)
                           .u8(7)
                           .u32(6002)
                           .u8(3)  //
                           .u8(4)
                           .u32(6002)
                           .u32(6003)
                           .u32(6001)
                           .u32(6001)
                           .received();
    packet.Get<uint16_t>();
    const ClientUserInfoEx user(packet);
    EXPECT_EQ(packet.remaining(), 0);
    EXPECT_EQ(user.name, "Rival");
    EXPECT_EQ(user.grade, 5);
    ASSERT_NE(user.member(0), nullptr);
    EXPECT_EQ(user.member(0)->skills[0].get(SKILL_LEVEL), 6);
    EXPECT_EQ(user.member(0)->skills[4].get(SKILL_LEVEL), 9);
    EXPECT_EQ(user.objectLevel(6001), 7);
    EXPECT_EQ(user.objectLevel(6003), 0);
    EXPECT_EQ(user.towers[0], &user.objects[1]);
    EXPECT_EQ(user.towers[1], nullptr);
}

TEST_F(ArmyUnit, TheLogFileKeepsAnOpponent) {
    BInPacket packet = opponent(2).received();
    packet.Get<uint16_t>();
    const ClientUserInfo user(packet);
    KSFile& file = *KSFile::Instance();
    ByteBuffer log;
    // The cursors belong to the shared KSFile and not to the buffer, so they are set back before a
    // save or a load.
    file.writeCursor = 0;
    user.saveFile(log);
    // The name, two numbers, and seven for each unit.
    EXPECT_EQ(log.size(), 9 + 4 * (2 + 2 * 7));

    ClientUserInfo loaded;
    file.readCursor = 0;
    EXPECT_TRUE(loaded.loadFile(log));
    EXPECT_EQ(loaded.name, "Rival");
    EXPECT_EQ(loaded.level, 2);
    ASSERT_EQ(loaded.members.size(), 2u);
    EXPECT_EQ(loaded.members[1]->getEnchantCount(), 4);
    EXPECT_EQ(loaded.members[1]->get(PLAYER_EVOLUTION), 3);

    // The log has 73 bytes, too few for a name of 100 bytes or for 100 units of 28 bytes. loadFile
    // has to notice this before it reads past the end.
    for (const size_t place : {0, 13}) {  // of the name's length and the members' count
        ByteBuffer damaged = log;
        damaged[place] = 100;
        file.readCursor = 0;
        EXPECT_FALSE(loaded.loadFile(damaged)) << place;
    }
}

}  // namespace
