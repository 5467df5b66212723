/*
 * Covers what opens, blocks and falls on the field: the bases, the sub gates and event gates that
 * let units in, and the walls. Gates are tested for whom they release and when, with
 * units->subGate as the one that is active. Walls are tested for the load or time that brings them
 * down. A fall can also change the battle, as by letting the boss in or marking a mission as
 * failed.
 */
#include "Classes/Game/Battle/Units/Kinds/PlayerEventZombieGate.h"
#include "Classes/Game/Battle/Units/Kinds/PlayerSubZombieGate.h"
#include "tests/fixtures/KindTest.h"

class GatesAndWallsTest : public KindTest {
protected:
    // Builds a wave from entries of id, buffs and number, in the order given. With 1.5 s between
    // spawns, five zombies come at 0, 1.5, 3, 4.5 and 6 s.
    static StageInfo::Generator waveOf(std::initializer_list<EnemyGroup::Entry> entries) {
        StageInfo::Generator wave;
        for (const EnemyGroup::Entry& entry : entries) wave.group.entries[wave.group.count++] = entry;
        wave.spawnInterval = 1.5f;
        return wave;
    }
};

TEST_F(GatesAndWallsTest, TheZombieGateKeepsItsDamageStageAndItsRuinStays) {
    Player* const gate = addObject(OBJECT_ZOMBIE_BASE, 1000);
    gate->aniIndex = 2;
    play(5);
    EXPECT_EQ(gate->aniIndex, 2);

    gate->setMotion(MOTION_DIE);
    // Outside a target stage its ruin stays on the field.
    EXPECT_FALSE(leaves(OBJECT_ZOMBIE_BASE, 8));
}

TEST_F(GatesAndWallsTest, InATargetStageItFadesAndLetsTheBossIn) {
    battle->stage.mode = STAGE_MODE_TARGET;
    addObject(OBJECT_ZOMBIE_BASE, 1000)->setMotion(MOTION_DIE);
    play(1);
    // The fall must leave the length of a frame as it was.
    EXPECT_EQ(graphics->frameTime, 1.0f / framesPerSecond);

    EXPECT_TRUE(leaves(OBJECT_ZOMBIE_BASE));
    EXPECT_EQ(units->enemyBase, nullptr);
    EXPECT_EQ(battle->state, BATTLE_BOSS_ENTERS);
    // The fading lowers the alpha of shared settings, which has to be back at 1 for whatever is
    // drawn next.
    EXPECT_EQ(graphics->draw.colorF.a, 1);
}

TEST_F(GatesAndWallsTest, OnlyTheFallOfTheOwnBaseFailsItsMission) {
    Player* const base = addObject(OBJECT_OWN_BASE, 100);
    addObject(OBJECT_OWN_BASE, 2000, true)->setMotion(MOTION_DIE);
    EXPECT_FALSE(battle->stage.failureMarks[FAILURE_BASE_DESTROYED]);
    base->setMotion(MOTION_DIE);
    EXPECT_TRUE(battle->stage.failureMarks[FAILURE_BASE_DESTROYED]);
}

TEST_F(GatesAndWallsTest, SubGatesOpenInViewWhileNoneIsActive) {
    Player* const first = addEnemy(OBJECT_ZOMBIE_GATE, 600);
    Player* const second = addEnemy(OBJECT_ZOMBIE_GATE, 900);
    Player* const third = addEnemy(OBJECT_ZOMBIE_GATE, 2000);
    ASSERT_TRUE(playUntil([&] { return units->subGate; }));
    // Brought into view, it stays shut while another gate is active.
    third->pos.x = 1200;
    playSeconds(2);
    EXPECT_FALSE(first->invisible || second->invisible);
    EXPECT_TRUE(third->invisible);

    // Both opened, and either may have become the active one. When that falls, the other takes
    // over at once, without waiting for the wreck to go.
    Player* const other = units->subGate == first ? second : first;
    units->subGate->setMotion(MOTION_DIE);
    EXPECT_EQ(units->subGate, other);
    other->setMotion(MOTION_DIE);  // the first still lies there
    EXPECT_EQ(units->subGate, nullptr);
    EXPECT_TRUE(playUntil([&] { return units->subGate == third && countOf(OBJECT_ZOMBIE_GATE) == 1; }));
}

TEST_F(GatesAndWallsTest, ACheckpointStartsItsGeneratorAndFreesItsCaptivesOnce) {
    battle->stage.mode = STAGE_MODE_ESCAPE;
    battle->stage.escape.checkpoints[1].captured = waveOf({{soldier, 0, 2}, {UNIT_COP, 0, 1}}).group;
    auto* const gate = static_cast<PlayerSubZombieGate*>(addEnemy(OBJECT_ZOMBIE_GATE, 600));
    gate->checkpoint = 1;
    Player* const plainGate = addEnemy(OBJECT_ZOMBIE_GATE, 900);
    play(2);
    // The generator started is that of the gate's checkpoint, 1; the gate without one starts none.
    EXPECT_FALSE(battle->stage.generators[0].active);
    EXPECT_TRUE(battle->stage.generators[1].active);

    plainGate->setMotion(MOTION_DIE);
    gate->setMotion(MOTION_DIE);
    // A second death must not free the captives again: it stays at two soldiers and one cop.
    gate->setMotion(MOTION_DIE);
    EXPECT_EQ(countOf(soldier), 2);
    ASSERT_EQ(countOf(UNIT_COP), 1);
    EXPECT_EQ(find(UNIT_COP)->pos.x, 600);

    hud->deployButton[1].id = UNIT_COP;
    hud->deployButton[1].count = 1;
    find(UNIT_COP)->removed = true;
    play(1);
    EXPECT_EQ(hud->deployButton[1].count, 1) << "it has come by no button";
}

TEST_F(GatesAndWallsTest, TheEventGateSpawnsItsWaveAndLeavesTwoSecondsLater) {
    Player* const gate = PlayerEventZombieGate::raise(2500, waveOf({{10001, 7, 3}, {10002, 0, 2}}));
    gate->setMotion(MOTION_DOWN);  // a blow doesn't break off its rising
    ASSERT_TRUE(reaches(gate, MOTION_IDLE));
    play(1);
    ASSERT_EQ(countOf(10001), 1);
    EXPECT_EQ(find(10001)->pos.x, 2500);
    EXPECT_TRUE(find(10001)->hasBuff(BUFF_SPEED) && find(10001)->hasBuff(BUFF_DEF));

    // At 5.8 s four of the five are out. The last comes at 6 s and the gate leaves at 8 s, so 2.1
    // s more, at 7.9 s, are still too early.
    playSeconds(5.8f);
    EXPECT_EQ(countOf(10001), 3);
    EXPECT_EQ(countOf(10002), 1);
    EXPECT_FALSE(reaches(gate, MOTION_REMOVE, 2.1f));
    EXPECT_TRUE(leaves(OBJECT_EVENT_GATE));
    EXPECT_EQ(countOf(10002), 2);
}

TEST_F(GatesAndWallsTest, TheEventGateAlsoLeavesWithoutAWaveAndAtAVictory) {
    PlayerEventZombieGate::raise(2500, waveOf({}));
    EXPECT_TRUE(leaves(OBJECT_EVENT_GATE));

    Player* const gate = PlayerEventZombieGate::raise(2500, waveOf({{10001, 0, 50}}));
    ASSERT_TRUE(playUntil([&] { return countOf(10001) == 1; }));
    // The gate falls with 49 of its 50 zombies still to come, and none of them may follow.
    gate->setMotion(MOTION_DIE);
    EXPECT_TRUE(leaves(OBJECT_EVENT_GATE));
    EXPECT_EQ(countOf(10001), 1);
}

TEST_F(GatesAndWallsTest, TheZombieWallHoldsTenZombiesButNotEleven) {
    const Player* const wall = addObject(OBJECT_ZOMBIE_WALL, 2000);
    const _HitRectF& body = *wall->getHitRect();
    // The wall counts the zombies within 100 behind its back edge. The one at 101 is left out, so
    // ten at 99 make exactly ten, and the next one inside is the eleventh.
    const float back = 2000 + body.x + body.width;
    addZombieDummy(back + 101);
    for (int i = 0; i < 10; ++i) addZombieDummy(back + 99);
    EXPECT_FALSE(reaches(wall, MOTION_DIE, 1));

    addZombieDummy(back + 50);
    EXPECT_TRUE(reaches(wall, MOTION_DIE, 0.05f));
    EXPECT_TRUE(leaves(OBJECT_ZOMBIE_WALL));
}

TEST_F(GatesAndWallsTest, TheZombieWallGivesWayAfterFiveSecondsInView) {
    const Player* const wall = addObject(OBJECT_ZOMBIE_WALL, 1000);
    EXPECT_FALSE(reaches(wall, MOTION_DIE, 4.9f));
    ASSERT_TRUE(reaches(wall, MOTION_DIE, 0.3f));
    play(1);
    // One frame into its fall it is off the lists and blocks nobody any more.
    EXPECT_TRUE(units->myWalls.empty() && units->enemyWalls.empty());
}

TEST_F(GatesAndWallsTest, TheHerosWallFallsAfterTenSecondsAlsoWhenKnockedDown) {
    Player* const wall = addObject(OBJECT_HERO_WALL, 600);
    playSeconds(2);
    wall->setMotion(MOTION_DOWN);
    // 2 s and 7.9 s make 9.9. The knock-down in between neither stops nor restarts the 10 s.
    EXPECT_FALSE(reaches(wall, MOTION_DIE, 7.9f));
    EXPECT_TRUE(leaves(OBJECT_HERO_WALL, 2));
}
