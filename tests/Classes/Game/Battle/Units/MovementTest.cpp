/*
 * Checks how far units move and what stops, shoves or removes them. Several tests call setPos
 * directly: it moves the unit, holds it at walls and at the ends of the map, marks it as removed
 * where it leaves, and returns true when a wall has stopped it. The others play frames and look at
 * the distance covered.
 */
#include "tests/fixtures/FigureTest.h"

using MovementTest = FigureTest;

TEST_F(MovementTest, StepsGoTheWayItFacesOrBackwards) {
    // A second of walking covers 150. Either flag alone turns that around, from 500 + 150 = 650 to
    // 500 - 150 = 350.
    struct {
        bool flipped, retreating;
        float x;
    } cases[] = {{false, false, 650}, {true, false, 350}, {false, true, 350}};
    for (const auto& c : cases) {
        Player* const unit = addSoldier(500);
        unit->setMotion(MOTION_WALK);
        unit->facingFlipped = c.flipped;
        unit->retreating = c.retreating;
        playSeconds(1);
        EXPECT_NEAR(unit->pos.x, c.x, 0.1f);
    }
}

TEST_F(MovementTest, WallsStopTheOtherSideAndTheConfused) {
    units->myWalls = {add(OBJECT_BASE_WALL1, KIND_BASE_UNIT, 300)};
    Player* const zombie = addZombie(500);
    units->enemyWalls = {zombie, addZombie(700)};

    EXPECT_TRUE(zombie->setPos(0));
    // Units stop 20 in front of a wall: 300 + 20 = 320.
    EXPECT_EQ(zombie->pos.x, 320);
    EXPECT_FALSE(zombie->setPos(800));

    zombie->addBuff(BUFF_CONFUSE, 0, 5000, false);
    ASSERT_TRUE(playUntil([&] { return zombie->isConfused(); }));
    EXPECT_FALSE(zombie->setPos(790)) << "it is no wall to itself";
    // Unconfused, the zombie passed the wall of its own side at 700 freely. Confused, it is
    // stopped there on the way back, at 700 + 20 = 720.
    EXPECT_TRUE(zombie->setPos(600));
    EXPECT_EQ(zombie->pos.x, 720);
    // Writing the position directly gets it past the wall at 700, so that the next call tests the
    // player's wall.
    zombie->pos.x = 500;
    EXPECT_TRUE(zombie->setPos(0));
}

TEST_F(MovementTest, TheEndsOfTheMap) {
    // Soldiers leave at the right end and zombies at the left, there only beyond -100. A step from
    // -110 to -109 is outside too, but leads inward.
    struct {
        eBattleType type;
        eDataKind kind;
        float from, to, x;
        bool removed;
    } cases[] = {
        {BATTLE_STAGE, KIND_UNIT, 10, -5, 0, false},
        {BATTLE_STAGE, KIND_UNIT, 2999, 3001, 3001, true},
        {BATTLE_STAGE, KIND_HERO, 2999, 3001, 3000, false},
        {BATTLE_STAGE, KIND_ZOMBIE, 2999, 3001, 3000, false},
        {BATTLE_STAGE, KIND_ZOMBIE, -99, -101, -101, true},
        {BATTLE_STAGE, KIND_ZOMBIE, -110, -109, -109, false},  // it is on its way in
        {BATTLE_HERO, KIND_ZOMBIE, 10, -101, 0, false},
    };
    for (const auto& c : cases) {
        battle->stage.type = c.type;
        Player* const unit = add(1, c.kind, c.from);
        units->mainHero = c.kind == KIND_HERO ? unit : nullptr;
        unit->setPos(c.to);
        // The difference is the index of the case. It works because c is a reference into the
        // array; a copy would break it.
        EXPECT_EQ(unit->pos.x, c.x) << &c - cases;
        EXPECT_EQ(unit->removed, c.removed) << &c - cases;
    }
}

TEST_F(MovementTest, TheChasedUnitShovesTheHeroAside) {
    const Player* const hero = units->mainHero = add(1, KIND_HERO, 470);
    units->chaseTarget = addZombie(500);
    units->chaseTarget->setPos(480);
    EXPECT_EQ(hero->pos.x, 460);
}

TEST_F(MovementTest, AKnockbackGlidesButNotDuringAPause) {
    Player* const unit = addSoldier(500);
    unit->knockActive = true;
    unit->knockTargetX = 400;
    unit->knockSpeed = 10;
    unit->knockTime = 5;

    graphics->setAniPause(true);
    play(5);
    graphics->setAniPause(false);
    EXPECT_EQ(unit->pos.x, 500);
    EXPECT_TRUE(playUntil([&] { return !unit->knockActive; }, 1));
    EXPECT_NEAR(unit->pos.x, 400, 1);
}

TEST_F(MovementTest, InHeroBattlesOneWhoHasPassedTheFrontWalksBack) {
    battle->stage.type = BATTLE_HERO;
    addSoldier(500);
    // The dying soldier must not count as the front, or both zombies would be behind it and
    // retreat. Measured from 500, the limit lies between 47 and 49.
    addSoldier(900)->motion = MOTION_DIE;
    Player* const near = addZombie(547);
    Player* const far = addZombie(549);
    units->calDrawOrder();

    near->checkBackMove();
    far->checkBackMove();
    EXPECT_TRUE(near->retreating);
    EXPECT_FALSE(far->retreating);
}
