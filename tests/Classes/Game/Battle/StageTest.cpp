/*
 * Checks how rows of the game tables become the stage that a battle runs on, with its enemies,
 * missions, map marker and rewards. A test writes table files, has GameManager read them through
 * load, and looks at the resulting battle->stage, the account's chapters or the lobby's reward
 * queue. SetUp supplies the enemy group and the texts that stage rows refer to by number, and
 * writes them before DesignTables loads. GameManager is one shared instance, so a reference to its
 * stage shows the latest load.
 */
#include "Classes/Game/Battle/GameManager.h"
#include "Classes/Game/Battle/Hud/InGameUI.h"
#include "Classes/Game/Data/DesignTables.h"
#include "tests/fixtures/AccountTest.h"
#include "tests/fixtures/TableFile.h"

// Stages from tables of one row, written by each test.
class StageTest : public AccountTest {
protected:
    using Cells = std::vector<std::pair<int, int>>;  // column and value

    void SetUp() override {
        AccountTest::SetUp();
        platform::Files::setFolders(package, writable);
        battle = GameManager::Instance();
        account->normalChapters[0].name = "Harbour";
        // Column 0 is the group's number, 7, by which the stage rows below refer to it. Pairs of
        // zombie and count follow, so columns 1 and 2 mean three of 10001.
        writeRow("enemy_group", {{0, 7}, {1, 10001}, {2, 3}, {3, 10002}, {5, 10003}, {6, 4}, {8, 9}});
        // A mission's number picks its text by position from zero, so the empty entries keep "%d
        // zombies" at 3 and "save %s" at 8.
        writeTexts("string_sub_mission_kr",
                   {"in %d s", "hold the base", "", "%d zombies", "", "", "", "", "save %s"});
        writeTexts("string_stage_desc_kr", {"", "Clear the pier"});
        DesignTables::loadExcelData();
    }

    // Cells that are not listed stay 0. The row has 89 cells, so a column must be at most 88; the
    // index is not checked.
    void writeRow(const std::string& name, const Cells& cells) {
        std::vector<int> row(89);
        for (const auto& [column, value] : cells) row[column] = value;
        writePackage("res/Data/" + name + ".dat", TableFile::grid({row}));
    }
    void writeTexts(const std::string& name, const std::vector<std::string>& texts) {
        writePackage("res/Data/" + name + ".dat", TableFile::texts(texts));
    }

    // The chapter is loaded before its stage, from the row just written. With full set, the
    // rewards are drawn and the deploy resource is set up as well. The returned reference is the
    // shared stage, so a second call changes what the first one returned.
    const StageInfo& load(const Cells& cells, bool full = false) {
        writeRow("chapter0", cells);
        battle->loadChapterData(0);
        battle->loadStageData(0, 0, full);
        return battle->stage;
    }

    GameManager* battle = nullptr;
};

TEST_F(StageTest, AStageComesFromItsRow) {
    // Leftovers of another battle, which loading has to replace.
    battle->stage.type = BATTLE_CAMP;
    battle->stage.rescued = 3;
    // Times are in milliseconds and ratios in ten-thousandths: 90500 becomes 90.5 seconds and
    // 12500 becomes 1.25. From column 11 on, the missions are pairs of text number and value. The
    // first is 0 with 45999, which gives "in 45 s" since the rest of the second is cut off.
    const StageInfo& stage = load({{2, STAGE_MODE_PLAIN},
                                   {4, 3},
                                   {5, 11},
                                   {6, 12},
                                   {7, 90500},
                                   {8, 6},
                                   {9, 10},
                                   {10, 255},
                                   {12, 45999},
                                   {13, 3},
                                   {14, 40},
                                   {15, 8},
                                   {16, 1501},
                                   {17, 12500},
                                   {18, 9},
                                   {19, 2500},
                                   {20, 700},
                                   {88, 1}});

    EXPECT_EQ(stage.type, BATTLE_STAGE);
    EXPECT_EQ(stage.modeParameter, 2);
    EXPECT_EQ(stage.rescued, 0);
    // Stage 0 is shown as 1, after the chapter's name.
    EXPECT_EQ(stage.title, "Harbour 1");
    EXPECT_EQ(stage.description, "Clear the pier");
    EXPECT_EQ(stage.timeLeft, 90.5f);
    EXPECT_EQ(stage.timeLimit, 90.5f);
    EXPECT_EQ(stage.map, -1);
    EXPECT_EQ(stage.enemyScale, 1.25f);
    EXPECT_EQ(stage.get(STAGE_INFO_ENEMY_LEVEL), 9);
    EXPECT_EQ(stage.mapWidth, 2500 * graphics->aniScale);
    EXPECT_EQ(stage.gates[0], 700);
    EXPECT_EQ(stage.subMissions[0].text, "in 45 s");
    EXPECT_EQ(stage.subMissions[1].text, "40 zombies");
    EXPECT_EQ(stage.subMissions[2].text, "save %s") << "nobody is guarded here";
    EXPECT_EQ(account->normalChapters[0].get(CHAPTER_MAX_STARS), 3);
}

// The group has three zombies, a gap, four zombies and a number without a zombie.
TEST_F(StageTest, EnemiesComeFromTheirGroup) {
    // Boss trucks are pairs of place and time, here the second one in 24 and 25. Base waves are
    // pairs of HP ratio and group from 26, placed groups are place, spacing and group from 32.
    // Generators take five columns each from 38: delay, group, pause between rounds, spawn
    // interval and rounds.
    const StageInfo& stage = load({{2, STAGE_MODE_PLAIN},
                                   {24, 900},
                                   {25, 60000},
                                   {26, 7000},
                                   {27, 7},
                                   {28, 800},
                                   {32, 100},
                                   {33, 50},
                                   {34, 7},
                                   {36, 50},
                                   {37, 7},
                                   {38, 2000},
                                   {39, 7},
                                   {40, 12000},
                                   {41, 1500},
                                   {42, 3},
                                   {43, 1},
                                   {44, 99},
                                   {49, 7}});

    const StageInfo::Generator& generator = stage.generators[0];
    EXPECT_TRUE(generator.active);
    EXPECT_EQ(generator.countdown, 2);
    EXPECT_EQ(generator.roundPause, 12);
    EXPECT_EQ(generator.spawnInterval, 1.5f);
    EXPECT_EQ(generator.roundsLeft, 3);
    // The gap is skipped and the entries move up, so the zombie from the third pair is entry 1.
    ASSERT_EQ(generator.group.count, 2);
    EXPECT_EQ(generator.group.entries[1].id, 10003);
    EXPECT_EQ(generator.group.entries[1].count, 4);
    EXPECT_EQ(generator.group.entries[2].count, 0);
    EXPECT_EQ(stage.generators[1].group.count, 0) << "no such group";
    EXPECT_FALSE(stage.generators[2].active) << "no delay";

    EXPECT_TRUE(stage.baseWaves[0].active);
    // 7000 ten-thousandths, a share of the base's HP and not a time.
    EXPECT_FLOAT_EQ(stage.baseWaves[0].countdown, 0.7f);
    EXPECT_FALSE(stage.baseWaves[1].active);
    EXPECT_FALSE(stage.bossTrucks[0].active);
    EXPECT_EQ(stage.bossTrucks[1].x, 900);
    EXPECT_EQ(stage.bossTrucks[1].countdown, 60);
    EXPECT_EQ(stage.placedGroups[0].spacing, 50);
    EXPECT_EQ(stage.placedGroups[1].group.count, 0) << "without a place";
    // The group counts seven, 3 + 4. Three places in the row have all they need to use it: the
    // first generator, the first base wave and the first placed group.
    EXPECT_EQ(stage.get(STAGE_INFO_ENEMIES), 3 * 7);
}

TEST_F(StageTest, SomeModesKeepGeneratorsOff) {
    // First columns of generators 0, 1 and 9: with five columns each, 38 + 9 * 5 is 83.
    constexpr int first = 38, second = 43, last = 83;
    struct {
        int mode;
        bool firstOn, lastOn;
        int enemies;
    } cases[] = {
        {STAGE_MODE_PLAIN, true, true, 14},
        {STAGE_MODE_TARGET, true, false, 14},
        {STAGE_MODE_ESCAPE, false, false, 21},  // also the one without a delay is filled
        {STAGE_MODE_CHASE, false, false, 21},
    };
    // The enemy count includes generators that are filled but kept off. The target mode turns the
    // last one off and still counts 2 * 7, while escape and chase count 3 * 7 with none of these
    // three running.
    for (const auto& c : cases) {
        const StageInfo& stage =
            load({{2, c.mode}, {first, 1}, {first + 1, 7}, {second + 1, 7}, {last, 1}, {last + 1, 7}});
        EXPECT_EQ(stage.generators[0].active, c.firstOn) << c.mode;
        EXPECT_FALSE(stage.generators[1].active) << c.mode;
        EXPECT_EQ(stage.generators[9].active, c.lastOn) << c.mode;
        EXPECT_EQ(stage.get(STAGE_INFO_ENEMIES), c.enemies) << c.mode;
    }
}

TEST_F(StageTest, TheMapMarksWhatAStageIsAbout) {
    struct {
        Cells cells;
        int marker;
    } cases[] = {
        {{{2, STAGE_MODE_RESCUE}, {4, 1}}, STAGE_MODE_RESCUE},
        {{{2, STAGE_MODE_TARGET}, {4, 10034}}, 10034},
        {{{2, STAGE_MODE_GUARD}, {14, 1600}}, STAGE_MODE_GUARD},
        {{{2, STAGE_MODE_GUARD}, {16, 1599}}, 99},
    };
    // Loading sets the marker on the account's sub-chapter and not on the stage, so it is read
    // there after each load.
    for (const auto& c : cases) {
        load(c.cells);
        EXPECT_EQ(account->normalChapters[0].getSubChapter(0)->markerKind, c.marker);
    }
}

TEST_F(StageTest, RewardsAreDrawnFromTheirRow) {
    constexpr int firstClear = 44;
    // From column 4 on, a reward takes five columns: a state, the code, the upper amount, the
    // lower amount and the mark. Without a lower amount the upper one is exact, otherwise it is
    // itself excluded, so 5 and 2 give two to four. The first-clear reward has the same layout
    // from 44, and columns 2 and 49 hold the two plain amounts.
    writeRow("chapter0_reward", {{2, 500},
                                 {5, 60001},
                                 {6, 5},
                                 {8, 1},  // exactly five
                                 {10, 60002},
                                 {11, 5},
                                 {12, 2},
                                 {13, 1},  // two to four
                                 {15, 60003},
                                 {16, 1},  // without a mark
                                 {19, 22},
                                 {20, 60004},
                                 {21, 1},
                                 {23, 1},  // out of use
                                 {firstClear + 1, 60005},
                                 {firstClear + 2, 1},
                                 {firstClear + 4, 1},
                                 {49, 30}});
    const auto codes = [] {
        std::vector<int> list;
        for (const auto& reward : LobbyManager::Instance()->rewardQueue) list.push_back(reward->code);
        return list;
    };

    load({}, true);
    EXPECT_EQ(codes(), (std::vector{60001, 60002, 60005}));
    EXPECT_EQ(battle->stage.rewards[0].amount, 500);
    EXPECT_EQ(battle->stage.rewards[1].amount, 30);
    // The amount is random, so one draw would prove little. The queue must also be refilled and
    // not extended, or index 0 and 1 would keep showing the first draw.
    for (int i = 0; i < 50; ++i) {
        battle->loadRewardData(0, 0);
        EXPECT_EQ(LobbyManager::Instance()->rewardQueue[0]->amount, 5);
        EXPECT_GE(LobbyManager::Instance()->rewardQueue[1]->amount, 2);
        EXPECT_LE(LobbyManager::Instance()->rewardQueue[1]->amount, 4);
    }

    // Once the stage counts as cleared, 60005 is no longer drawn, though its row is unchanged.
    account->normalChapters[0].getSubChapter(0)->set(STAGE_STATE, STAGE_CLEARED);
    battle->loadRewardData(0, 0);
    EXPECT_EQ(codes(), (std::vector{60001, 60002}));
}

TEST_F(StageTest, TheBaseGivesTheDeployResource) {
    account->findBase(BUILDING_INCOME)->set(PLAYER_PRODUCTION, 800);
    account->findBase(BUILDING_STORAGE)->set(PLAYER_PRODUCTION, 250);
    // A rest from an earlier battle, which must not be carried over.
    InGameUI::Instance()->storage = 40;
    load({}, true);
    EXPECT_EQ(InGameUI::Instance()->storage, 0);
    EXPECT_EQ(InGameUI::Instance()->storageMax, 250);
    // The income building's 800 is a delay in milliseconds, while the storage building's 250 is
    // taken as the maximum as it stands.
    EXPECT_FLOAT_EQ(battle->getDelay(0), 0.8f);
}
