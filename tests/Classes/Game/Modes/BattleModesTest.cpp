/*
 * Runs the battle modes on small tables that the tests write themselves, so the expected numbers
 * can be worked out from the cells. A test writes its tables, lets the mode load them, sets a
 * fixed frame time and then steps the mode by hand. Units that were added or marked as removed
 * count after units->calDrawOrder, which therefore follows such steps before enemies are counted.
 */
#include "tests/fixtures/BattleTest.h"
#include "tests/fixtures/TableFile.h"

namespace {

// With the small tables that a test writes in place of the sample's. Those that stay in
// memory remain; there, group 101 is of three zombies 10001.
class BattleModesTest : public BattleTest {
protected:
    using Row = std::vector<int>;

    void writeTable(const std::string& name, const std::vector<Row>& numbers,
                    const std::vector<std::vector<std::string>>& texts = {}) {
        writePackage("res/Data/" + name + ".dat", TableFile::grid(numbers, texts));
        platform::Files::setFolders(package, writable);
    }

    // Sets the cells of a row that is 0 elsewhere.
    static Row row(int length, const std::vector<std::pair<int, int>>& cells) {
        Row result(length);
        for (const auto& [column, value] : cells) result[column] = value;
        return result;
    }

    // Marking leaves the list as it is, so the indices stay valid during the loop; calDrawOrder
    // then drops the marked ones. No enemy dies in the usual way.
    void removeEnemies() {
        for (int i = 0; i < units->enemyCount(); i++) units->getEnemy(i)->removed = true;
        units->calDrawOrder();
    }
};

using BossDungeonTest = BattleModesTest;

TEST_F(BossDungeonTest, PreparesAStageOfTheDay) {
    // Column 5 names a group in the plain stage and a single monster in the escape stage. Column 6
    // is in thousandths of a second, so 90000 gives 90 seconds.
    const auto stageRow = [](int value, int mode, int enemies) {
        return row(80,
                   {{1, value}, {3, mode}, {5, enemies}, {6, 90000}, {8, 4}, {10, 7}, {30, 2000}, {31, 101}});
    };
    writeTable("boss_dungeon", {stageRow(11, STAGE_MODE_PLAIN, 101), stageRow(12, STAGE_MODE_ESCAPE, 11002)});
    BossDungeonBattleInfo& mode = account->bossDungeon;
    // The third entry is in the list but has no row in the table, so index 2 fails for another
    // reason than -1 and 3.
    mode.stages = {{true, 11}, {true, 12}, {true, 13}};

    ASSERT_TRUE(mode.loadStageData(0));
    EXPECT_EQ(mode.bossId, 10001);  // the first of the group
    EXPECT_EQ(mode.enemies.total(), 3);
    // One less than the boss's id, here and again for 11002 below.
    EXPECT_EQ(battle->stage.modeParameter, 10000);
    EXPECT_FLOAT_EQ(battle->stage.timeLeft, 90);
    EXPECT_TRUE(battle->stage.generators[0].active);

    ASSERT_TRUE(mode.loadStageData(1));
    EXPECT_EQ(mode.bossId, 11002);  // alone
    EXPECT_FALSE(battle->stage.generators[0].active);
    // The generator's group is loaded in the escape stage too, but the generator stays off.
    EXPECT_EQ(battle->stage.generators[0].group.total(), 3);

    // Neither the list nor the table has these: the battle stays as it was.
    for (const int index : {-1, 2, 3}) EXPECT_FALSE(mode.loadStageData(index)) << index;
    EXPECT_EQ(mode.currentStage, 1);
    EXPECT_EQ(battle->stage.modeParameter, 11001);
}

using WorldBossTest = BattleModesTest;

TEST_F(WorldBossTest, GrowsWilderWithTime) {
    writeTable("share_boss", {row(14, {{2, 5000},
                                       {6, 11002},
                                       {8, 60000},
                                       {9, 11000},
                                       {10, 30000},
                                       {11, 10000},
                                       {12, 5000},
                                       {13, 1000}})});
    WorldBossBattleInfo& mode = account->worldBoss;
    // The table has a single row, so row 1 must be refused.
    mode.bossRow = 1;
    EXPECT_FALSE(mode.loadStageData());
    mode.bossRow = 0;
    ASSERT_TRUE(mode.loadStageData());
    // The table holds 5000 for five billion, which doesn't fit into 32 bits.
    EXPECT_EQ(mode.bossHp, 5'000'000'000);

    // An ordinary zombie plays the boss, since the rage changes just the attack of whatever
    // units->boss points to.
    Player* const boss = units->boss = units->addEnemy(10001, 1, 1, {});
    boss->set(PLAYER_ATT, 1000);
    graphics->frameTime = 1;
    const struct {
        int seconds;
        int attack;
    } rages[] = {{60, 1200}, {25, 1560}, {20, 2184}, {15, 3276}, {10, 5241}, {10, 8909}};
    // The first wait is 60 seconds. Later ones are 30 less 5 for each rage so far, but at least
    // 10: 25, 20, 15, 10, 10. The attack is multiplied by 1.1 plus 0.1 for each rage, counting the
    // new one, and loses its fraction: 1000 * 1.2 = 1200, 1200 * 1.3 = 1560, and later 3276 * 1.6
    // = 5241.6 becomes 5241.
    for (const auto& rage : rages) {
        const int count = mode.enrageCount;
        int seconds = 0;
        for (; mode.enrageCount == count && seconds < 100; seconds++) mode.procBattle();
        EXPECT_EQ(seconds, rage.seconds + 1);  // it must fall below 0
        EXPECT_EQ(boss->get(PLAYER_ATT), rage.attack);
    }

    // The seventh rage multiplies by 1.8, which would give 3.6 billion, so the attack has to stop
    // at the largest int. Eleven steps are the wait of 10 seconds and the one that falls below 0.
    boss->set(PLAYER_ATT, 2'000'000'000);
    for (int i = 0; i < 11; i++) mode.procBattle();
    EXPECT_EQ(boss->get(PLAYER_ATT), 2'147'483'647);
}

class WarigariTest : public BattleModesTest {
protected:
    void SetUp() override {
        BattleModesTest::SetUp();
        // The first cell of a level is the number in the name of its wave table: 7 leads to
        // human_guard_7 and 8 to human_guard_8.
        writeTable("human_guard", {row(13, {{0, 7}}), row(13, {{0, 8}})});
        // The second wave is empty. Three zombies from behind, then three from the front.
        const Row behind = row(30, {{1, 5}, {2, 101}, {3, 1000}, {4, 2000}, {5, 10000}});
        const Row front = row(30, {{1, 5}, {2, 101}});
        const Row none = row(30, {});
        writeTable("human_guard_7", {behind, none, front, none, none});
        writeTable("human_guard_8", {none, none, none, none, none});
        mode.loadLevelData();
        battle->setState(BATTLE_RUNNING);
        // Two frames make a second, which the counts of frames in the tests are based on.
        graphics->frameTime = 0.5f;
    }

    void play(int frames) {
        for (int i = 0; i < frames; i++) {
            mode.procWaveData();
            units->calDrawOrder();
        }
    }

    WarigariBattleInfo& mode = UserDataManager::Instance()->warigari;
};

TEST_F(WarigariTest, EachWaveWaitsForTheEndOfTheLast) {
    ASSERT_TRUE(mode.loadWaveData(0));
    // Two frames reach exactly the 1000 thousandths that the first wave waits, and the enemy comes
    // in the frame after.
    play(2);
    EXPECT_EQ(units->enemyCount(), 0);
    play(1);  // past the first second
    ASSERT_EQ(units->enemyCount(), 1);
    EXPECT_FLOAT_EQ(units->getEnemy(0)->pos.x, 0);
    EXPECT_TRUE(units->getEnemy(0)->facingFlipped) << "toward the booth";
    play(20);
    EXPECT_EQ(units->enemyCount(), 3);
    EXPECT_EQ(mode.waveIndex, 0);

    removeEnemies();
    play(10);
    // Wave 1 has no enemies and is passed over, so the index goes from 0 to 2.
    EXPECT_EQ(mode.waveIndex, 2);
    ASSERT_EQ(units->enemyCount(), 3);
    EXPECT_FLOAT_EQ(units->getEnemy(0)->pos.x, 3000);

    removeEnemies();
    play(4);  // three waves and the end of all
    // 3.5 seconds after the last wave, still short of the four that pass before the victory.
    play(7);
    EXPECT_EQ(battle->state, BATTLE_RUNNING);
    play(1);  // four seconds later
    EXPECT_EQ(battle->state, BATTLE_WON);
}

TEST_F(WarigariTest, ALevelWithoutEnemiesIsNoVictory) {
    // The level table has two rows, so 2 and -1 lie just outside it. Level 1 exists and loads, but
    // since it never brings an enemy it ends as a defeat.
    EXPECT_FALSE(mode.loadWaveData(2));
    EXPECT_FALSE(mode.loadWaveData(-1));
    ASSERT_TRUE(mode.loadWaveData(1));
    play(20);
    EXPECT_EQ(battle->state, BATTLE_LOST);
}

class InfinityTest : public BattleModesTest {
protected:
    void SetUp() override {
        BattleModesTest::SetUp();
        // Three floors: a single monster 10001 with effects on the units, the group 101 without
        // effects, and a group that doesn't exist. The effects are in ten-thousandths, so 5000
        // halves MAXHP and 9000 leaves nine tenths of CRIPOW.
        writeTable("subway",
                   {row(8, {{1, 1}, {3, 1}, {4, 10001}, {5, 5000}, {6, 9000}}), row(8, {{1, 1}, {2, 101}}),
                    row(8, {{2, 9999}})},
                   {{"", "300001|300002|300001|300002|300001", "1|2|3|4|5", "MAXHP", "CRIPOW", "NONE"},
                    {"", "", "", "", "", ""},
                    {"", "", "", "", "", ""}});
        mode.loadLevelData();
        mode.levelIndex = 0;
        mode.hpShare = 100;
        battle->stage.type = BATTLE_INFINITY;
        battle->setState(BATTLE_RUNNING);

        PlayerInfo* const hero = account->heroes[0].get();
        hero->set(PLAYER_OWNED, 1);
        // The deck and the field hold this one hero, so his death alone is the death of all.
        mode.deck.clearSlots();
        mode.deck.addSlotIdx(hero, 0);
        units->addHero(*hero, {}, false);
        mode.setStage();
    }

    InfinityBattleInfo& mode = UserDataManager::Instance()->infinity;
};

TEST_F(InfinityTest, MonstersStartWithTheirShareOfHp) {
    // The row lists five rewards, of which four are kept.
    EXPECT_EQ(mode.levels[0].rewards.size(), 4u);

    mode.hpShare = 33;
    mode.addPlayer(true);
    units->calDrawOrder();
    ASSERT_EQ(units->enemyCount(), 1);
    const Player& monster = *units->getEnemy(0);
    // The share must survive the division without a fraction. With a maximum of 250, for example,
    // 82 would read back as 32 and 83 as 33.
    EXPECT_EQ(monster.get(PLAYER_HP) * 100 / monster.get(PLAYER_MAXHP), 33) << "as a defeat reports it";
    EXPECT_EQ(mode.enemyHp, monster.get(PLAYER_MAXHP));

    // There are three floors, so index 3 adds nothing and the count stays at one.
    mode.levelIndex = 3;
    mode.addPlayer(true);
    units->calDrawOrder();
    EXPECT_EQ(units->enemyCount(), 1);
}

TEST_F(InfinityTest, UnitsFightOnAsTheyAre) {
    Player& hero = *units->mainHero;
    const int maxHp = hero.get(PLAYER_MAXHP);
    const int criticalPower = hero.get(PLAYER_CRIPOW);
    mode.addPlayer(true);
    EXPECT_EQ(hero.get(PLAYER_MAXHP), maxHp / 2);
    EXPECT_EQ(hero.get(PLAYER_CRIPOW), criticalPower * 9 / 10);

    // Wounds and waiting skills are carried to the next floor. This one has no effects, so the
    // maximum goes back to its full value while the 100 HP stay.
    hero.set(PLAYER_HP, 100);
    hero.setDelay(UNIT_TIMER_SKILL1, 7, true);
    units->calDrawOrder();
    mode.levelIndex = 1;
    mode.addPlayer(false);
    EXPECT_EQ(hero.get(PLAYER_MAXHP), maxHp);
    EXPECT_EQ(hero.get(PLAYER_HP), 100);
    EXPECT_FLOAT_EQ(hero.getDelay(UNIT_TIMER_SKILL1), 7);

    // Going back to the floor that halves the maximum, HP above the new limit are cut down to it.
    hero.set(PLAYER_HP, maxHp);
    mode.levelIndex = 0;
    mode.addPlayer(false);
    EXPECT_EQ(hero.get(PLAYER_HP), maxHp / 2);
}

TEST_F(InfinityTest, AFloorEndsByTimeDeathOrVictory) {
    const struct {
        const char* name;
        int level;
        float seconds;
        bool dying;
        bool monstersLeft;
        int state;
    } cases[] = {
        {"in the middle", 1, 59, false, true, BATTLE_RUNNING},
        {"out of time", 1, 61, false, true, BATTLE_LOST},
        {"all dead", 1, 1, true, true, BATTLE_LOST},
        {"cleared", 1, 1, false, false, BATTLE_WON},
        {"nothing to fight", 2, 1, false, false, BATTLE_LOST},
    };
    for (const auto& c : cases) {
        battle->setState(BATTLE_RUNNING);
        mode.levelIndex = c.level;
        mode.setStage();
        mode.addPlayer(false);
        units->calDrawOrder();
        // The enemies are removed after the floor has added them. That makes a victory, whereas
        // the floor that never had any ends as a defeat.
        if (!c.monstersLeft) removeEnemies();
        units->mainHero->motion = c.dying ? MOTION_DIE : MOTION_WALK;

        // At half the pace.
        graphics->rawFrameTime = c.seconds * 2;
        // The raw time is doubled and then halved by the scale. In the first case 118 raw seconds
        // count as 59, so a clock that ignored the scale would end the floor too early.
        graphics->timeScale = 0.5f;
        mode.procWaveData();
        EXPECT_EQ(battle->state, c.state) << c.name;
        removeEnemies();
    }
}

using HeroBattleTest = BattleModesTest;

TEST_F(HeroBattleTest, EachCardHasItsOwnIncrement) {
    // Card i has its increment in column i + 1 and zeros in the other increment columns, so
    // reading a wrong column would give 0. Both increment and cap are in ten-thousandths: 1000
    // becomes 0.1 and 30000 becomes 3.
    writeTable("infinity_mode_buff", {{0, 1000, 0, 0, 0, 20000},
                                      {0, 0, 2000, 0, 0, 20000},
                                      {0, 0, 0, 3000, 0, 30000},
                                      {0, 0, 0, 0, 4000, 0}});
    HeroBattleInfo& mode = account->heroBattle;
    // Set beforehand so that the last check can see resetInfo put it back to 0.
    mode.cards[3].level = 1;
    mode.resetInfo();
    for (int i = 0; i < 4; i++) EXPECT_FLOAT_EQ(mode.cards[i].increment, 0.1f * (i + 1));
    EXPECT_FLOAT_EQ(mode.cards[2].cap, 3);
    EXPECT_FLOAT_EQ(mode.cards[3].level, 0);
}

}  // namespace
