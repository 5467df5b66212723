/*
 * Checks how the unit manager sorts its units into lists and what it clears up when one goes.
 * Tests spawn units through the manager, change their flags or motion, and then call calDrawOrder,
 * which rebuilds the lists and takes away units marked as removed. The lists must not be read
 * before that call, as spawning alone isn't relied on to fill them. The battle, hud, map and
 * account are shared with the manager and hold their own pointers to units, so removal is checked
 * there as well.
 */
#include <algorithm>

#include "tests/fixtures/BattleTest.h"

// The unit manager's lists, and what becomes of a removed unit. The first place, which has a
// rule of its own, is taken by an item far away.
class UnitListsTest : public BattleTest {
protected:
    void SetUp() override {
        BattleTest::SetUp();
        // The depth of 9999 sorts it behind the other units, so an expected list can name it last.
        first = units->addItem(ITEM_GOLD, {0, 9999}, 0);
    }

    Player* addSoldier(Vec2 position = {100, 500}) { return units->addArmy(soldier, 1, position, false, 0); }
    Player* addZombie(Vec2 position = {900, 500}) { return units->addStageEnemy(ZOMBIE_WALKER, position); }
    void reap(Player* unit) {
        // The flag does nothing by itself; calDrawOrder acts on it. Afterwards the object may be
        // handed out again for another unit, so an old pointer can come to mean a different one.
        unit->removed = true;
        units->calDrawOrder();
    }

    static constexpr int soldier = 1013;
    Player* first = nullptr;
};

TEST_F(UnitListsTest, UnitsAreListedBySideAndDepth) {
    Player* const left = addSoldier({100, 520});
    Player* const right = addSoldier({300, 480});
    // Its depth differs from left's 520 by only half a unit, and it still has to come after left.
    Player* const far = addZombie({2000, 520.5f});
    Player* const near = addZombie({900, 500});
    Player* const hidden = units->addStageEnemy(OBJECT_ZOMBIE_GATE, Vec2{50, 600});
    units->calDrawOrder();

    EXPECT_TRUE(std::ranges::equal(units->heroes(), std::array{right, left}));
    EXPECT_TRUE(std::ranges::equal(units->enemies(), std::array{near, far}));
    // The order follows y alone: 480, 500, 520, 520.5, 600, 9999. The gate is listed here but
    // belongs to neither side's list.
    EXPECT_TRUE(std::ranges::equal(units->all(), std::array{right, near, left, far, hidden, first}));
    EXPECT_EQ(units->otherCount(), 1);

    battle->stage.type = BATTLE_WARIGARI;
    // In this type of battle a flipped leading hero changes which enemy comes first: far instead
    // of near.
    units->addHero(1, 1, {}, false)->facingFlipped = true;
    units->calDrawOrder();
    EXPECT_EQ(units->getEnemy(0), far);
}

TEST_F(UnitListsTest, TheNearestUnitIsOneAheadThatCanBeHit) {
    const Player& self = *addSoldier({1000, 500});
    // The flag picks the side to search, true for enemies. With none on the field both searches
    // give null, not self or the item.
    EXPECT_FALSE(units->findNearbyPlayer(self, true));
    EXPECT_FALSE(units->findRndPlayer(true));

    // The zombie at 950 is closest but behind the soldier, and the one at 1100 is dying. So the
    // search has to pass over both and take 1200 before 1300.
    const Player* const behind = addZombie({950, 500});
    addZombie({1100, 500})->setMotion(MOTION_DIE);
    const Player* const ahead = addZombie({1200, 500});
    addZombie({1300, 500});
    units->calDrawOrder();
    EXPECT_EQ(units->findNearbyPlayer(self, true), ahead);
    EXPECT_EQ(units->findNearbyPlayer(*ahead, false), &self);
    // A zombie looks toward smaller x, and this one at 950 has already passed the soldier at 1000.
    EXPECT_FALSE(units->findNearbyPlayer(*behind, false));
}

TEST_F(UnitListsTest, NothingPointsAtAReapedUnit) {
    // This kind of wall stands in both wall lists, so one unit is enough to check that both are
    // emptied.
    Player* const unit = units->addBarricade(OBJECT_ZOMBIE_WALL, 1, false);
    // These hold a unit without owning it. A new field that keeps such a pointer must be cleared
    // on removal too and belongs in this list, or it would later point at whatever unit reuses the
    // object.
    const std::array pointers = {
        &units->mainHero,
        &units->vehicle,
        &units->enemyBase,
        &units->myBase,
        &units->boss,
        &units->cannon,
        &units->guardedUnit,
        &units->chaseTarget,
        &units->subGate,
        &map->target,
        &hud->mainHero,
        &hud->heroPanel[2].hero,
        &addZombie()->target,
        &account->campBattle.opponentHero,
        &account->heroBattle.opponentUnits[3],
    };
    for (Player** pointer : pointers) *pointer = unit;
    units->escortList.push_back(unit);

    reap(unit);
    EXPECT_FALSE(isOnField(unit));
    for (size_t i = 0; i < pointers.size(); ++i) EXPECT_FALSE(*pointers[i]) << i;
    EXPECT_TRUE(units->myWalls.empty() && units->enemyWalls.empty() && units->escortList.empty());
}

TEST_F(UnitListsTest, APooledUnitComesBackAsNew) {
    Player* const zombie = addZombie();
    zombie->bossGauge = zombie->guardMode = true;
    zombie->target = first;
    zombie->skills[5].set(3001, KIND_PASSIVE_SKILL, nullptr);
    reap(zombie);

    const Player* const next = addSoldier();
    // Only the same address proves that the object was reused. On a fresh one the checks below
    // would tell nothing about the reset.
    ASSERT_EQ(next, zombie);
    EXPECT_FALSE(next->bossGauge || next->guardMode || next->captionOff || next->target);
    EXPECT_TRUE(next->skills[5].isEmpty());
}

TEST_F(UnitListsTest, SomeUnitsKeepTheirPlace) {
    reap(first);
    // The unit in the first place stays on the field in spite of its flag, but the count leaves it
    // out.
    EXPECT_TRUE(isOnField(first));
    EXPECT_EQ(units->unitCount(), 0);

    units->ridingHero = units->addHero(1, 1, {}, true);
    reap(units->ridingHero);
    // The pointer outlives his removal, and clearing the flag doesn't bring him back: the next
    // rebuild still counts nobody.
    units->ridingHero->removed = false;
    units->calDrawOrder();
    EXPECT_EQ(units->unitCount(), 0);

    battle->stage.type = BATTLE_WORLD_BOSS;
    Player* const member = addSoldier();
    // A unit shown in a panel in this mode is kept, its flag is cleared and the panel goes on
    // pointing at it.
    hud->setWorldBossModeHeroInfo(4, member);
    reap(member);
    ASSERT_TRUE(isOnField(member));
    EXPECT_FALSE(member->removed);
    EXPECT_EQ(hud->heroPanel[4].hero, member);
}

TEST_F(UnitListsTest, ASuccessorIsListedAtOnce) {
    Player* const gap = addSoldier();
    Player* const mother = units->addEnemy(10134, 7, 1, Vec2{2000, 510});
    mother->unitScale = 2;
    gap->removed = true;  // so that it takes a place before hers
    // One pass removes both units and adds the successor. If the lists were filled during that
    // pass, a successor in the gap's earlier place could be missed.
    reap(mother);

    ASSERT_EQ(units->enemyCount(), 1);
    const Player& successor = *units->getEnemy(0);
    EXPECT_EQ(successor.id(), 10135);
    EXPECT_EQ(successor.get(PLAYER_LEVEL), 7);
    // She appears 760 to the left of the mother's 2000, at the same depth, and takes over level
    // and scale.
    EXPECT_EQ(successor.pos, (Vec2{1240, 510}));
    EXPECT_EQ(successor.unitScale, 2);
}

TEST_F(UnitListsTest, TheSuccessorOfAConfusedZombieWalksTowardThePlayer) {
    Player* const confused = units->addStageEnemy(10023, Vec2{900, 500});
    const bool towardThePlayer = confused->facingFlipped;
    // Confusion turns the zombie round, so a successor that copied the facing of the moment would
    // walk away from the player.
    confused->addBuff(BUFF_CONFUSE, 10000, 5000, false);
    ASSERT_NE(confused->facingFlipped, towardThePlayer);
    reap(confused);

    ASSERT_EQ(units->enemyCount(), 1);
    EXPECT_EQ(units->getEnemy(0)->facingFlipped, towardThePlayer);
}

TEST_F(UnitListsTest, AUnitLeavesForTheSideThatItCameFor) {
    hud->deployButton[1].id = soldier;
    // The count goes down as units of this button leave, so a wrong decrease shows at once.
    hud->deployButton[1].count = 2;
    reap(units->addArmy(soldier, 1, {}, true, 0));
    EXPECT_EQ(hud->deployButton[1].count, 2) << "the opponent's";

    Player* const confused = addSoldier();
    // Confusion changes his side, yet he still comes off the player's count, from 2 to 1.
    confused->addBuff(BUFF_CONFUSE, 10000, 5000, false);
    ASSERT_TRUE(confused->enemySide);
    reap(confused);
    EXPECT_EQ(hud->deployButton[1].count, 1);

    Player* const summoned = addSoldier();
    // A short life that has run below zero tells a summoned unit from a deployed one, so time has
    // to pass before he is reaped.
    summoned->lifeTime = 0.01f;
    play(1);
    ASSERT_LT(summoned->lifeTime, 0);
    reap(summoned);
    EXPECT_EQ(hud->deployButton[1].count, 1) << "no button has brought it";
    reap(units->addGuardModePlayer(KIND_UNIT, soldier, 300));
    EXPECT_EQ(hud->deployButton[1].count, 1) << "nor this one";
}

TEST_F(UnitListsTest, LosingAProtectedUnitMayLoseTheBattle) {
    // The case that loses the battle comes second, since nothing here sets the state back to
    // running.
    for (const bool guardLoss : {false, true}) {
        battle->guardLoss = guardLoss;
        Player* const civilian = units->addGuardModePlayer(KIND_UNIT, UNIT_CIVILIAN1, 300);
        civilian->minimapMarked = true;
        hud->bossGaugeCount = 0;
        play(1);
        EXPECT_EQ(hud->bossGaugeCount, 1);

        reap(civilian);
        EXPECT_TRUE(battle->stage.failureMarks[FAILURE_GUARDED_LOST]);
        EXPECT_EQ(battle->state, guardLoss ? BATTLE_LOST : BATTLE_RUNNING);
    }
}

TEST_F(UnitListsTest, ANewWaveKeepsOnlyTheSetsInUse) {
    Player* const waiting = units->addBarricade(OBJECT_BASE_WALL1, 1, false);
    waiting->invisible = true;
    // Asking for the set by name loads it, but no unit uses it, so it is the one to be dropped
    // below.
    ASSERT_TRUE(waiting->ani && units->getPlayerAni("phone_box"));
    EXPECT_FALSE(units->getPlayerAni("no such set"));

    units->freeUnusedAnimations();
    EXPECT_FALSE(graphics->findAnimation("phone_box"));
    EXPECT_TRUE(waiting->ani->loaded);
    // Asking again must give the set that the waiting wall already holds, not a second copy.
    EXPECT_EQ(units->preload(OBJECT_BASE_WALL1), waiting->ani);
}
