/*
 * Checks where a battle puts bases, gates, towers, enemies and the objects of each stage mode
 * before anybody moves. A test first prepares the account and the stage's data, then calls setUp()
 * or initNormarlBattleEnemy(), and looks at the units by their ids. The stage's data is in virtual
 * pixels and the units' places in real ones, so with the scale of 2 a value of 700 shows up as
 * 1400.
 */
#include <algorithm>

#include "Classes/Game/Battle/Units/Kinds/PlayerPhoneBooth.h"
#include "Classes/Game/Battle/Units/Kinds/PlayerSubZombieGate.h"
#include "tests/fixtures/BattleTest.h"

// What the campaign's stages put on the field, on a screen where a virtual pixel is two.
class StageObjectsTest : public BattleTest {
protected:
    void SetUp() override {
        BattleTest::SetUp();
        graphics->aniScale = 2;
        battle->stage.type = BATTLE_STAGE;
        battle->stage.mode = STAGE_MODE_PLAIN;
    }

    // The mode and its row must be set before the two calls that build the field from them.
    // Calling this again adds to the same battle, since the units are not cleared here.
    void setUp(int mode, int parameter) {
        battle->stage.mode = mode;
        battle->stage.modeParameter = parameter;
        battle->setModeData();
        battle->setBarricade();
    }

    // Follows the order of the slots and skips empty ones, so index 0 is the unit in the earliest
    // slot.
    std::vector<Player*> withId(int id) const {
        std::vector<Player*> found;
        for (const auto& unit : units->units) {
            if (unit && unit->get(PLAYER_ID) == id) found.push_back(unit.get());
        }
        return found;
    }

    void own(int id) const { account->findUnit(id)->set(PLAYER_OWNED, 1); }
};

TEST_F(StageObjectsTest, APlainStageHasTwoBases) {
    for (const int id : {6001, 6002, 6006}) own(id);
    // Of the towers named here this one is not owned, so it must not appear below.
    account->findUnit(6003)->set(PLAYER_OWNED, 0);
    account->stageDeck.towers[2] = account->findUnit(6004);
    account->findBase(BUILDING_COOLDOWN)->set(PLAYER_OWNED, 1);
    account->findBase(BUILDING_COOLDOWN)->set(PLAYER_PRODUCTION, 5000);
    battle->stage.gates = {700, 0};
    setUp(STAGE_MODE_PLAIN, -1);

    ASSERT_TRUE(units->myBase && units->enemyBase && units->cannon);
    EXPECT_EQ(units->myBase->pos, (Vec2{40, 260}));
    EXPECT_EQ(units->enemyBase->pos, (Vec2{3000, 300}));
    EXPECT_TRUE(units->enemyBase->enemySide);
    EXPECT_EQ(withId(6002).at(0)->pos, (Vec2{1900, 620}));
    EXPECT_TRUE(withId(6003).empty());
    EXPECT_EQ(withId(6004).at(0)->pos, (Vec2{2400, 500}));
    // The gate's 700 from above, times 2.
    EXPECT_EQ(withId(15002).at(0)->pos, (Vec2{1400, 500}));

    const auto& special = InGameUI::Instance()->specialButton;
    EXPECT_EQ(special.id, OBJECT_ARTILLERY);
    // With the production set above, a summon cooldown of 4000 comes out as 4000 / 2000 = 2.0.
    EXPECT_FLOAT_EQ(special.cooldown,
                    account->findUnit(OBJECT_ARTILLERY)->get(PLAYER_SUMMON_COOLDOWN) / 2000.0f);
}

TEST_F(StageObjectsTest, AnEscapeLeadsPastGatesToTheOwnBase) {
    own(OBJECT_OWN_BASE);
    // The hero must be there before setUp(), which moves him to the start of the escape.
    units->addHero(*account->findHero(1), {}, false);
    setUp(STAGE_MODE_ESCAPE, 0);

    const StageInfo::Escape& escape = battle->stage.escape;
    const auto gates = withId(15002);
    ASSERT_EQ(gates.size(), 2u);
    EXPECT_EQ(gates[1]->pos.x, escape.checkpoints[1].x);
    EXPECT_EQ(dynamic_cast<PlayerSubZombieGate&>(*gates[1]).checkpoint, 1);
    // Each of the two gates gets half of the base's HP, as both its current and its highest value.
    EXPECT_EQ(gates[0]->get(PLAYER_HP), escape.baseHp / 2);
    EXPECT_EQ(gates[0]->hpMax, escape.baseHp / 2);
    EXPECT_GT(escape.checkpoints[0].captured.count, 0);

    // The goal is the player's own base at the far end, turned round; there is no enemy base whose
    // fall could win the stage.
    EXPECT_FALSE(units->enemyBase);
    EXPECT_EQ(units->myBase->pos.x, 2960);
    EXPECT_TRUE(units->myBase->facingFlipped);
    EXPECT_FALSE(units->myBase->enemySide);
    // The boss waits outside the field, behind the hero, and counts as being removed until he is
    // needed.
    EXPECT_TRUE(units->boss->removing);
    EXPECT_EQ(units->boss->pos.x, -200);
    EXPECT_EQ(units->mainHero->pos.x, 1000);
}

TEST_F(StageObjectsTest, OtherModesPutTheirOwnThingsOnTheField) {
    // The three modes follow each other in one battle; the checks use ids and roles that the modes
    // before have not set.
    setUp(STAGE_MODE_CHASE, 0);
    EXPECT_EQ(units->chaseTarget->pos.x, 2000);
    EXPECT_FALSE(units->enemyBase) << "it stands there, but to destroy it wins nothing";
    EXPECT_TRUE(withId(15001).at(0)->removing);
    EXPECT_EQ(battle->stage.chase.steps[1].delay, 20);
    EXPECT_EQ(battle->stage.chase.steps[1].generator, 2);

    setUp(STAGE_MODE_RESCUE, 1);
    const auto booths = withId(1601);
    ASSERT_EQ(booths.size(), 2u);
    EXPECT_EQ(booths[1]->pos.x, 4600);
    EXPECT_EQ(dynamic_cast<PlayerPhoneBooth&>(*booths[1]).waitTime, 6);
    // One for each of the two booths.
    EXPECT_EQ(battle->stage.rescueTotal, 2);

    setUp(STAGE_MODE_GUARD, 3);
    EXPECT_TRUE(battle->guardLoss);
    EXPECT_FALSE(battle->enemyBaseOn);
    EXPECT_TRUE(battle->stage.guards[0].active);
    EXPECT_EQ(battle->stage.guards[0].unitId, 1504);
    EXPECT_FALSE(battle->stage.guards[1].active);
}

TEST_F(StageObjectsTest, AModeWithoutItsRowAsksForNothing) {
    for (const int mode : {STAGE_MODE_RESCUE, STAGE_MODE_GUARD, STAGE_MODE_CHASE}) {
        // One row lies before the table and the other past its end. Both must be treated as no row
        // at all.
        for (const int row : {-1, 999}) {
            setUp(mode, row);
            EXPECT_TRUE(units->enemyBase) << "the stage can still be won";
            EXPECT_FALSE(battle->guardLoss);
        }
    }
    EXPECT_TRUE(withId(1601).empty());
    EXPECT_FALSE(std::ranges::any_of(battle->stage.guards, &StageInfo::Guard::active));
    // The first step counts as done, so the chase does not wait for something that never comes.
    EXPECT_EQ(battle->stage.chase.steps[0].state, StageInfo::CHASE_DONE);
}

TEST_F(StageObjectsTest, ACampHasTheOpponentsBase) {
    battle->stage.type = BATTLE_CAMP;
    auto& opponent = account->campBattle.opponent = std::make_unique<ClientUserInfoEx>();
    opponent->objects = {{6004, 3}, {6005, 2}};
    // Points into the list of objects, so that list has to be filled first and must not grow
    // afterwards. The second object is in no tower.
    opponent->towers = {&opponent->objects[0], nullptr, nullptr};
    // Level 0 means that the opponent does not have the part, so 6002 must be missing below.
    for (const auto& [id, level] : {std::pair{6001, 4}, {6002, 0}, {6003, 2}}) {
        auto& part = account->campBattle.opponentUnits.emplace_back(std::make_unique<PlayerInfo>());
        part->set(PLAYER_ID, id);
        part->set(PLAYER_LEVEL, level);
    }
    // The player owns neither part. That 6003 still appears shows that the opponent's list decides
    // here.
    account->findUnit(6002)->set(PLAYER_OWNED, 0);
    account->findUnit(6003)->set(PLAYER_OWNED, 0);
    setUp(0, 0);

    ASSERT_TRUE(units->enemyBase);
    EXPECT_EQ(units->enemyBase->pos.x, 2960);
    EXPECT_EQ(units->enemyBase->get(PLAYER_LEVEL), 4);
    EXPECT_TRUE(withId(6002).empty());
    EXPECT_EQ(withId(6003).at(0)->pos.x, 1300);
    EXPECT_EQ(withId(6004).at(0)->pos, (Vec2{1800, 380}));
    EXPECT_TRUE(withId(15001).empty());
    EXPECT_FALSE(units->cannon);
}

TEST_F(StageObjectsTest, PlacedEnemiesStartAgainAtTheFieldsEnd) {
    battle->map->mapWidth = 4000;
    // Nine units and then two, starting at 100 with a distance of 300. Seven fit up to 1900; the
    // eighth would stand at 2200 and is held at the field's end, 4000 / 2 = 2000. The other three
    // start again from 450.
    battle->stage.placedGroups[0] = {100, 300, {{{{10001, 0, 9}, {10002, 0, 2}}}, 2}};
    battle->initNormarlBattleEnemy();

    std::vector<float> places;
    for (const auto& unit : units->units) {
        // Back to virtual pixels, to compare with the group's own numbers.
        if (unit) places.push_back(unit->pos.x / 2);
    }
    EXPECT_EQ(places, (std::vector<float>{100, 400, 700, 1000, 1300, 1600, 1900, 2000, 450, 700, 1000}));
    EXPECT_EQ(units->getEnemy(0)->motion, MOTION_IDLE);
}

TEST_F(StageObjectsTest, AHugeGroupFillsTheFieldAndEnds) {
    // Far more units than there are slots. The placing has to stop when the field is full, or it
    // would go on for the whole count.
    battle->stage.placedGroups[1] = {100, 1, {{{{10001, 0, 100'000}}}, 1}};
    battle->initNormarlBattleEnemy();
    EXPECT_EQ(units->enemyCount(), PlayerManager::maxUnits);
}

TEST_F(StageObjectsTest, LaterChaptersMayHaveAWallOfZombies) {
    account->set(ACCOUNT_CHAPTER, 1);
    Player* const nest = units->addEnemy(10034, 1, 1, Vec2{2500, 500});
    ASSERT_TRUE(nest);
    // The wall comes by chance, so the placing is tried up to 60 times and ends with the first
    // wall.
    for (int i = 0; i < 60 && withId(10149).empty(); ++i) battle->initNormarlBattleEnemy();
    ASSERT_EQ(withId(10149).size(), 1u);
    // The wall stands 1000 before the nest: 2500 - 1000. The first of its two companions is 100
    // behind it.
    EXPECT_EQ(withId(10149)[0]->pos, (Vec2{1500, 200}));
    EXPECT_EQ(withId(10004).size(), 2u);
    EXPECT_EQ(withId(10004)[0]->pos.x, 1600);
}

TEST_F(StageObjectsTest, TheWallStandsBeforeAGate) {
    account->set(ACCOUNT_CHAPTER, 1);
    ASSERT_TRUE(units->addEnemy(10034, 1, 1, Vec2{3500, 500}));
    ASSERT_TRUE(units->addEnemy(OBJECT_ZOMBIE_GATE, 1, 1, Vec2{1800, 500}));
    for (int i = 0; i < 60 && withId(10149).empty(); ++i) battle->initNormarlBattleEnemy();
    ASSERT_EQ(withId(10149).size(), 1u);
    // The gate is nearer than the nest, so the distance counts from it: 1800 - 1000 = 800, where
    // the nest alone would give 2500.
    EXPECT_EQ(withId(10149)[0]->pos.x, 800);
}
