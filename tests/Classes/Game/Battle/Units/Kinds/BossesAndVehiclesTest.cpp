/*
 * Spawns the train, the trucks, the buses and the guild boss, then sets motions or timers and
 * steps game time until a motion, a hit or a departure shows. Trucks are judged by the cargo they
 * leave on the field, buses by how they decide the battle. Several tests interrupt a motion
 * halfway, since a stun, a blow or a pause must not lose what it was about to do.
 */
#include <set>

#include "Classes/Game/Battle/Units/Kinds/PlayerTruck.h"
#include "tests/fixtures/KindTest.h"

class BossesAndVehiclesTest : public KindTest {
protected:
    static constexpr int bossTruck = 11002;

    // The cargo may be a mix of three ids, so tests count their sum.
    int cargoCount() const { return countOf(10030) + countOf(10031) + countOf(10056); }

    Player* addBus(float x) {
        Player* const bus = units->addGuardModePlayer(KIND_UNIT, UNIT_BUS1, 0);
        bus->pos.x = x;
        return bus;
    }
    Player* addFiringBossTruck() {
        Player* const truck = addEnemy(bossTruck, 0);
        truck->pos.x = 600;  // where it drives no further
        return toughen(truck);
    }
};

TEST_F(BossesAndVehiclesTest, TheTrainRollsInIdleTooUpToAScreenBeforeTheEnd) {
    Player* const train = units->boss = addEnemy(ZOMBIE_TRAIN, -110);
    train->facingFlipped = true;
    train->setMotion(MOTION_IDLE);
    playSeconds(2);
    // In one second it covers 75 times its moveSpeed, even in idle.
    EXPECT_NEAR(train->pos.x, -110 + train->moveSpeed * 75 * 2, 2);

    train->pos.x = 1700;
    playSeconds(2);
    // The map ends at 3000 and a screen is 1280 wide, so it halts at 1720, just 20 further on.
    EXPECT_NEAR(train->pos.x, 3000 - 1280, 2);
}

TEST_F(BossesAndVehiclesTest, ATruckUnloadsOneMoreThanItsCountAndDrivesOff) {
    addHeroDummy(1500);
    auto* const truck = static_cast<PlayerTruck*>(addEnemy(ZOMBIE_TRUCK, 0));
    truck->unloadCount = 2;
    const auto links = truck->ani->linkSlots;
    ASSERT_TRUE(reaches(truck, MOTION_REMOVE, 20));
    EXPECT_EQ(cargoCount(), 3);
    EXPECT_EQ(units->enemyCount(), 3);  // itself is no target
    EXPECT_EQ(truck->ani->linkSlots, links);

    const float x = truck->pos.x = 1000;
    // A paused truck must not drive on, not even on its way out.
    graphics->setAniPause(true);
    play(3);
    graphics->setAniPause(false);
    EXPECT_EQ(truck->pos.x, x);
    EXPECT_TRUE(leaves(ZOMBIE_TRUCK));
}

TEST_F(BossesAndVehiclesTest, NoZombieComesOnceTheBattleIsDecided) {
    const Player* const truck = addEnemy(ZOMBIE_TRUCK, 0);
    battle->setState(BATTLE_LOST);
    // The bus would call a truck on its way; the count of 1 below shows that it no longer does.
    addBus(2800)->moveSpeed = 3;
    ASSERT_TRUE(reaches(truck, MOTION_REMOVE, 30));
    EXPECT_EQ(cargoCount(), 0);
    EXPECT_EQ(countOf(ZOMBIE_TRUCK), 1);
}

TEST_F(BossesAndVehiclesTest, TheBossTruckFiresOnWhileItUnloadsAndThenResumes) {
    Player* const truck = addFiringBossTruck();
    const Player* const victim = addSoldierDummy(200);
    // With attack 2 off and skill 1 due in 2 s, the unloading comes first. Its timer is switched
    // off afterwards so that it doesn't start a second time.
    truck->setDelay(UNIT_TIMER_ATTACK2, 0, false);
    truck->setDelay(UNIT_TIMER_SKILL1, 2, true);
    ASSERT_TRUE(reaches(truck, MOTION_SKILL_1));
    EXPECT_EQ(truck->pos.x, 600);
    truck->setDelay(UNIT_TIMER_SKILL1, 0, false);

    // Neither breaks off the unloading: the truck is still in MOTION_SKILL_1 a second later and
    // hurts the soldier meanwhile.
    truck->setMotion(MOTION_STUN);
    truck->setMotion(MOTION_DOWN);
    playSeconds(1);
    EXPECT_TRUE(isHurt(victim, 1.5f));
    EXPECT_EQ(truck->motion, MOTION_SKILL_1);
    ASSERT_TRUE(reaches(truck, MOTION_ATTACK_1, 20));
    EXPECT_TRUE(cargoCount() >= 6 && cargoCount() <= 8) << cargoCount();

    for (const int attack : {MOTION_ATTACK_2, MOTION_SKILL_2}) {
        truck->setMotion(attack);
        ASSERT_TRUE(reaches(truck, MOTION_ATTACK_1));
        // It resumes attack 1 in the strike phase instead of starting it over.
        EXPECT_EQ(truck->motionPhase, PHASE_STRIKE);
    }
    // Every burn that goes on in the wreck fells it once more.
    EXPECT_TRUE(playUntil([&] {
        if (Player* const wreck = find(bossTruck)) wreck->setMotion(MOTION_DIE);
        return countOf(bossTruck) == 0;
    }));
}

TEST_F(BossesAndVehiclesTest, InAnEscapeTheBossTruckWaitsFiveSecondsBehindTheHero) {
    battle->stage.mode = STAGE_MODE_ESCAPE;
    Player* const truck = addFiringBossTruck();
    truck->facingFlipped = true;
    Player* const hero = addHeroDummy(650);
    playSeconds(3);
    hero->pos.x = 2500;
    // The 3 s with the hero close by don't count. The wait starts when he is gone: after 4.9 s the
    // truck still stands, after 5.9 s it has moved.
    playSeconds(4.9f);
    EXPECT_EQ(truck->pos.x, 600);
    playSeconds(1);
    EXPECT_GT(truck->pos.x, 600);
}

TEST_F(BossesAndVehiclesTest, ABusCallsATruckOnItsWayAndTheLastArrivalWins) {
    Player* const late = addBus(1300);
    // From 150 it is already past 300, where the truck is called, so the single truck belongs to
    // the late bus.
    const Player* const early = addBus(150);
    late->moveSpeed = 3;
    ASSERT_TRUE(playUntil([&] { return countOf(ZOMBIE_TRUCK) == 1; }, 30));
    EXPECT_NEAR(late->pos.x, 300, 10);
    EXPECT_LT(early->pos.x, 100);
    // The early bus has arrived, but the other is still on its way.
    EXPECT_EQ(battle->state, BATTLE_RUNNING);
    EXPECT_TRUE(playUntil([&] { return battle->state == BATTLE_WON; }));
    EXPECT_LT(late->pos.x, 100);
}

TEST_F(BossesAndVehiclesTest, ABusBreaksBelowHalfItsHpAndDiesOfWhatHitItMeanwhile) {
    battle->guardLoss = true;
    Player* const bus = toughen(addBus(2000));
    bus->set(PLAYER_HP, 500'000);
    bus->setMotion(MOTION_DOWN);
    play(2);
    EXPECT_EQ(bus->motion, MOTION_WALK);

    // Exactly half left it walking; one point less breaks it.
    bus->set(PLAYER_HP, 499'999);
    play(2);
    EXPECT_NE(bus->motion, MOTION_WALK);
    // This death falls into the breaking motion and must still lose the battle afterwards.
    bus->set(PLAYER_HP, 0);
    bus->setMotion(MOTION_DIE);
    EXPECT_TRUE(playUntil([&] { return battle->state == BATTLE_LOST; }));
    EXPECT_FALSE(leaves(UNIT_BUS1, 2));
}

TEST_F(BossesAndVehiclesTest, TheGuildBossStartsTheBattleAndHitsWithEachAttack) {
    Player* const boss = toughen(addEnemy(ZOMBIE_GUILD_BOSS, 800));
    for (SkillInfo& skill : boss->skills) skill.set(-1, 0, nullptr);
    const Player* const victim = addSoldierDummy(650);
    battle->state = BATTLE_BOSS_ENTERS;
    boss->setMotion(MOTION_GEN);
    ASSERT_TRUE(reaches(boss, MOTION_IDLE));
    EXPECT_EQ(battle->state, BATTLE_RUNNING);

    for (const int attack : {MOTION_ATTACK_2, MOTION_SKILL_1, MOTION_SKILL_2}) {
        boss->setMotion(attack);
        EXPECT_TRUE(isHurt(victim, 3)) << attack;
        ASSERT_TRUE(reaches(boss, MOTION_IDLE));
    }

    // Without any cooldown it still attacks, in both variants.
    dummy(boss);
    // Which variant comes next isn't fixed, so rows are gathered until two different ones have
    // hit; 30 s without a hit end the loop.
    std::set<int> rowsThatHit;
    while (rowsThatHit.size() < 2 && isHurt(victim, 30)) rowsThatHit.insert(boss->aniIndex);
    EXPECT_EQ(rowsThatHit, (std::set{20, 21}));
    EXPECT_EQ(graphics->draw.tint.g, 1);
}
