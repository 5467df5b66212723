/*
 * Fixes the layout of the account's two save files, the progress file and the record of the whole
 * account. Record writes the expected bytes number by number and enciphers them, so a test can
 * hand loadForNet() or load() exactly the file it wants. For the progress file saveForNet() must
 * also give the same bytes back. Further tests feed older, shortened and damaged files, and switch
 * from one account to another.
 */
#include "Classes/Game/Dialogue/DialogueManager.h"
#include "engine/files/KSFile.h"
#include "net/transport/CCipher.h"
#include "tests/fixtures/AccountTest.h"

namespace {

// A file as the game enciphers it, written number by number.
class Record {
public:
    // Four bytes for each number, the lowest first, so -1 becomes four times 0xFF. Returning the
    // record lets calls be chained in the order of the file.
    Record& s32(const std::vector<int>& values) {
        for (const int value : values) {
            for (int shift = 0; shift < 32; shift += 8) bytes.push_back(static_cast<uint8_t>(value >> shift));
        }
        return *this;
    }
    Record& u8(const std::vector<int>& values) {
        for (const int value : values) bytes.push_back(static_cast<uint8_t>(value));
        return *this;
    }

    // Enciphers a copy in place. The plain bytes stay as they are, so they can be cut or extended
    // afterwards.
    ByteBuffer enciphered() const {
        ByteBuffer file = bytes;
        CCipher::Encrypt(file.data(), file.data(), static_cast<int>(file.size()), nullptr);
        return file;
    }

    ByteBuffer bytes;
};

}  // namespace

class ProgressFileTest : public AccountTest {
protected:
    static constexpr auto name = "harrowline2_net.dat";

    void SetUp() override {
        AccountTest::SetUp();
        // Stored stages are checked against the chapter's size, so without 20 stages a value such
        // as 19 would not be taken over.
        for (ChapterInfo& chapter : account->normalChapters) chapter.set(CHAPTER_STAGES, 20);
        for (ChapterInfo& chapter : account->eliteChapters) chapter.set(CHAPTER_STAGES, 20);
        account->vehicleCount = 2;
        // Gives the id 4002 in the file an owned vehicle to refer to.
        account->vehicles[1].set(PLAYER_ID, 4002);
        account->vehicles[1].set(PLAYER_OWNED, 1);
    }

    // Replaces the whole progress file, including anything that the account itself has saved
    // before.
    bool load(const Record& record) {
        writeDownload(name, record.enciphered());
        return account->loadForNet();
    }

    // Of the first chapter, the others stand at their first stages.
    static std::vector<int> stages(int normal, int elite) {
        // Normal and elite take turns, so the first two of the twenty numbers belong to the first
        // chapter.
        std::vector<int> all(20);
        all[0] = normal;
        all[1] = elite;
        return all;
    }
};

TEST_F(ProgressFileTest, KeepsItsLayout) {
    Record record;
    // The current stages, the boss dungeon's stage and the current chapter, then in single bytes
    // the hero's index and ten elite choices, of which the second is on.
    record.s32(stages(7, 19)).s32({4, 1}).u8({2}).u8({0, 1, 0, 0, 0, 0, 0, 0, 0, 0});
    // Two lists with their length in front: the zombies already introduced, then the battle tips
    // already shown.
    record.s32({2, 10001, 10003}).s32({3, 1, 9, 200});
    // One byte for each of the 19 main quests, set where it has been announced.
    record.u8({1, 0, 1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0});
    record.s32({4002});
    ASSERT_TRUE(load(record));

    EXPECT_EQ(account->normalChapters[0].currentStage, 7);
    EXPECT_EQ(account->eliteChapters[0].currentStage, 19);
    EXPECT_EQ(account->bossDungeon.stageValue, 4);
    EXPECT_EQ(account->get(ACCOUNT_CHAPTER), 1);
    EXPECT_EQ(account->warigari.heroIndex, 2);
    EXPECT_TRUE(account->eliteChoice[1]);
    EXPECT_TRUE(account->mainQuests[2].announced);
    EXPECT_EQ(account->stageDeck.getVehicle(), &account->vehicles[1]);
    const KSExcel introductions("new_zombie_info_kr");
    EXPECT_FALSE(account->checkNewZombie(introductions, 10003));
    EXPECT_TRUE(account->checkNewZombie(introductions, 10002));
    // Not in the file's list either, but also not new, so being absent from the list isn't enough
    // for an introduction.
    EXPECT_FALSE(account->checkNewZombie(introductions, 1));
    EXPECT_FALSE(account->checkBattleTip(200));
    EXPECT_TRUE(account->checkBattleTip(2));

    account->saveForNet();
    // Compares the bytes, because a load and a save that both changed in the same way would still
    // agree with each other while existing files became unreadable.
    EXPECT_EQ(KSFile::Instance()->readApplicationData(name), record.enciphered());

    account->saveNewZombie(10002);
    account->saveBattleTip(2);
    // No saveForNet() comes between here and the load, so what the two calls above noted has to be
    // in the file already.
    account->resetSaveDataForNet();
    EXPECT_FALSE(account->eliteChoice[1]);
    account->loadForNet();
    EXPECT_FALSE(account->checkNewZombie(introductions, 10002));
    EXPECT_FALSE(account->checkBattleTip(2));
    EXPECT_EQ(account->normalChapters[0].currentStage, 7);
}

TEST_F(ProgressFileTest, AnOlderFileLeavesTheRestAlone) {
    account->eliteChoice[3] = true;
    account->warigari.heroIndex = 1;
    account->saveBattleTip(5);
    // The file ends after the chapter. What would follow keeps the values that the account had
    // before the load.
    ASSERT_TRUE(load(Record().s32(stages(3, 0)).s32({2, 1})));
    EXPECT_EQ(account->normalChapters[0].currentStage, 3);
    EXPECT_EQ(account->get(ACCOUNT_CHAPTER), 1);
    EXPECT_EQ(account->warigari.heroIndex, 1);
    EXPECT_TRUE(account->eliteChoice[3]);
    EXPECT_FALSE(account->checkBattleTip(5));
}

TEST_F(ProgressFileTest, DamagedValuesReadAsTheFirst) {
    Record record;
    // Stage 25 lies past the 20 that exist and -1 before them; chapter 10 and hero 250 are too
    // high as well. Each reads as 0. The list claims 0x7FFFFFFF entries but holds one, so reading
    // has to stop at the end of the file and still keep 10001.
    record.s32(stages(25, -1)).s32({0, 10}).u8({250}).u8(std::vector<int>(10)).s32({0x7FFFFFFF, 10001});
    ASSERT_TRUE(load(record));
    EXPECT_EQ(account->normalChapters[0].currentStage, 0);
    EXPECT_EQ(account->eliteChapters[0].currentStage, 0);
    EXPECT_EQ(account->get(ACCOUNT_CHAPTER), 0);
    EXPECT_EQ(account->warigari.heroIndex, 0);
    EXPECT_FALSE(account->checkNewZombie(KSExcel("new_zombie_info_kr"), 10001));

    platform::Files::removeFile(writable + "asset/" + name);
    account->normalChapters[0].currentStage = 4;
    // Without a file the load reports failure and leaves the account as it is.
    EXPECT_FALSE(account->loadForNet());
    EXPECT_EQ(account->normalChapters[0].currentStage, 4);
}

TEST_F(ProgressFileTest, AnotherAccountStartsAtTheFirstStageWithoutTheFormerOnesFiles) {
    constexpr const char* files[] = {"hwl2_net_camp.dat", "hwl2_guild_mission.dat"};
    account->loginId = "first";
    // Makes "first" the account on record. The second call below sees the same login and must
    // leave everything alone.
    account->checkPreviousAccount();
    account->set(ACCOUNT_CHAPTER, 1);
    account->normalChapters[1].currentStage = 5;
    account->eliteChoice[0] = true;
    account->stageDeck.addVehicleSlot(&account->vehicles[1]);
    account->heroBattle.league = 3;
    account->mainQuests[0].announced = true;
    account->normalChapters[2].newChapterShown = false;
    account->saveBattleTip(5);
    // One byte is enough, as only the presence of these files is checked.
    for (const char* file : files) writeDownload(file, {1});
    account->checkPreviousAccount();
    EXPECT_EQ(account->getNowChapter()->currentStage, 5);
    EXPECT_TRUE(account->eliteChoice[0]);
    EXPECT_EQ(account->heroBattle.league, 3);
    for (const char* file : files) EXPECT_TRUE(KSFile::Instance()->findApplicationData(file)) << file;

    // Writes the first account's progress, so that the second one would load it if the change of
    // account didn't deal with the file.
    account->saveForNet();
    account->loginId = "second";
    account->checkPreviousAccount();
    // The load succeeds, so a file is there, but it has to hold starting values.
    ASSERT_TRUE(account->loadForNet());  // as at his next login
    EXPECT_EQ(account->get(ACCOUNT_CHAPTER), 0);
    EXPECT_EQ(account->normalChapters[1].currentStage, 0);
    EXPECT_FALSE(account->eliteChoice[0]);
    EXPECT_EQ(account->stageDeck.getVehicle(), nullptr);
    EXPECT_EQ(account->heroBattle.league, 0);
    EXPECT_FALSE(account->mainQuests[0].announced);
    // The starting value is true: only a chapter that has just opened still has to be shown.
    EXPECT_TRUE(account->normalChapters[2].newChapterShown);
    EXPECT_TRUE(account->checkBattleTip(5));
    for (const char* file : files) EXPECT_FALSE(KSFile::Instance()->findApplicationData(file)) << file;
}

TEST_F(ProgressFileTest, AutomaticPlayIsOnUntilItIsSwitchedOff) {
    EXPECT_TRUE(account->getAutoGenArmy());
    EXPECT_TRUE(account->getAutoHero());
    account->setAutoGenArmy(false);
    EXPECT_FALSE(account->getAutoGenArmy());
    EXPECT_TRUE(account->getAutoHero());

    DialogueManager::Instance()->init(1, true);
    // The switch itself wasn't touched; the dialogue begun above makes the answer false.
    EXPECT_FALSE(account->getAutoHero());
}

// ---- The whole account ----

class OfflineRecordTest : public AccountTest {
protected:
    static constexpr auto name = "harrowline2.dat";

    // Two heroes in the other order, an army unit and the headquarters, a building that
    // is upgraded, a vehicle.
    static Record record() {
        Record record;
        // One number for each of the account's stats, zero where nothing is set below.
        std::vector<int> values(ACCOUNT_STATS);
        values[ACCOUNT_GOLD] = 1234;
        values[ACCOUNT_CHAPTER] = 1;
        values[ACCOUNT_LEVEL] = 8;
        record.s32(values);
        for (int slot = 0; slot < DECK_STATS; slot++) {
            const bool isFirst = slot <= 1;
            // Only the first of six numbers in a row is used, and -1 stands for empty. Rows 0 and
            // 1 hold index 0, which makes the first hero in the file the leader and the first unit
            // the one in slot 1. The row at DECK_KIND + 1 says that slot 1 holds a unit.
            record.s32({isFirst ? 0 : slot == DECK_KIND + 1 ? KIND_UNIT : -1, -1, -1, -1, -1, -1});
        }
        record.s32({2, 2, 1, 1, 1});
        // Each hero begins with id and level, and the seventh number is the level of the first
        // skill: 3 for hero 2. Hero 2 comes first, so loading has to reorder the account's heroes.
        record.s32({2, 9, 1, 0, 1, 0, 3, 1, 1, 1, 1, 1}).s32({1, 4, 1, 0, 1, 0, 1, 1, 1, 1, 1, 1});
        // The unit's fourth number is its enchantment. The headquarters has a shorter entry, with
        // level 5 as its second number.
        record.s32({1014, 6, 1, 2, 1, 1}).s32({6001, 5, 1, 0});
        record.s32({1, 3, 1, 0, 0});
        // The vehicle has no id here and goes by its place, so level 7 reaches vehicle 4001.
        record.s32({7, 1, 0});
        for (int set = 0; set < 20; set++) {
            const bool isFirst = set == 0;
            // The second number is the current stage. The first stage is written out by itself,
            // with state 2, cleared, in the first set; the other nineteen follow as zeros.
            record.s32({isFirst, isFirst ? 1 : 0}).s32({isFirst ? 2 : 0, isFirst, 0, 0, 0, 0});
            record.s32(std::vector<int>(19 * STAGE_STATS));
        }
        record.s32({60013, 30});
        record.s32({1, 0, 0, 0, 0, 0, 0, 0, 0, 0}).s32(std::vector<int>(48));
        // One shop with a single item, 60013, at a price of 100; the rest are empty.
        record.s32({1, 60013, 5, 100, 300001, 1}).s32({0, 0, 0, 0});
        return record;
    }
};

TEST_F(OfflineRecordTest, FillsTheAccount) {
    // No file has been written yet.
    EXPECT_FALSE(account->load());
    writeDownload(name, record().enciphered());
    ASSERT_TRUE(account->load());

    EXPECT_EQ(account->get(ACCOUNT_GOLD), 1234);
    EXPECT_EQ(account->heroes[0]->get(PLAYER_ID), 2);
    EXPECT_EQ(account->heroes[0]->skills[0].get(SKILL_LEVEL), 3);
    EXPECT_EQ(account->heroes[1]->get(PLAYER_ID), 1);
    // The index follows the new order: hero 1 now stands second.
    EXPECT_EQ(account->heroes[1]->listIndex, 1);
    EXPECT_EQ(account->units[0]->get(PLAYER_ENCHANT), 2);
    EXPECT_EQ(account->stageDeck.getLeader(), account->heroes[0].get());
    EXPECT_EQ(account->stageDeck.getSlot(1), account->units[0].get());
    EXPECT_EQ(account->findUnit(OBJECT_OWN_BASE)->get(PLAYER_LEVEL), 5);
    EXPECT_EQ(account->bases[0]->get(PLAYER_LEVEL), 3);
    EXPECT_TRUE(account->bases[0]->upgrading);
    EXPECT_EQ(account->findVehicle(4001)->get(PLAYER_LEVEL), 7);
    EXPECT_TRUE(account->isChapterStageClear(170101));
    EXPECT_EQ(account->normalChapters[0].currentStage, 1);
    EXPECT_EQ(account->getItemAmount(60013), 30);
    EXPECT_TRUE(account->getBattleContentsOpen(CONTENT_HERO_BATTLE));
    EXPECT_EQ(account->shops[SHOP_SUPPLY].items.at(0).price, 100);
}

TEST_F(OfflineRecordTest, ADamagedOneCostsNothingButItself) {
    const ByteBuffer whole = record().bytes;
    // From an empty file, and one that ends within its first number, to one that lacks only its
    // last 30 bytes. Each counts as loaded, with the account usable as far as the file went.
    for (const size_t length :
         {size_t{0}, size_t{3}, size_t{210}, size_t{560}, size_t{700}, whole.size() - 30}) {
        Record cut;
        cut.bytes = {whole.begin(), whole.begin() + static_cast<ptrdiff_t>(length)};
        writeDownload(name, cut.enciphered());
        EXPECT_TRUE(account->load()) << length;
        // Holds even for the empty file, so the heroes that the account has by itself must not be
        // lost.
        EXPECT_GE(account->heroes.size(), 2u);
    }

    // Long enough to be read far into the record, but deciphered it gives arbitrary numbers, so
    // counts and indexes can have any value.
    writeDownload(name, ByteBuffer(5000, 0x5A));
    EXPECT_TRUE(account->load());
    // The chapter is used as an index, so it has to stay in range whatever the file says.
    EXPECT_LT(account->get(ACCOUNT_CHAPTER), account->chapters);
    // Has no expectation of its own: it only has to get through the loaded values without a crash.
    account->checkUpgrade();
}
