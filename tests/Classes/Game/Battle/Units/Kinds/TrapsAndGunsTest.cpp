/*
 * Sets traps, mines, turrets and the cannon against dummies and checks when they go off, whom they
 * hurt and what remains of them. The tests set a motion or a delay, let the battle run until the
 * motion or effect appears, and then read hit points, the shared lists in units or the effect
 * slots.
 */
#include <set>

#include "tests/fixtures/KindTest.h"

class TrapsAndGunsTest : public KindTest {
protected:
    // A slot can still carry the row of an effect that has ended, so the row alone is not enough
    // to count it.
    int countEffects(int row) const {
        return std::ranges::count_if(battle->effects->slots,
                                     [row](const FX& effect) { return effect.alive && effect.row == row; });
    }
};

TEST_F(TrapsAndGunsTest, AStoneHurtsWhatItFallsOnAndBlocksUntilItBreaks) {
    const Player* const victim = addSoldierDummy(800);
    Player* const stone = addEnemy(ZOMBIE_DROP_STONE, 800);
    EXPECT_TRUE(stone->invisible);
    EXPECT_TRUE(isHurt(victim, 3));
    ASSERT_TRUE(reaches(stone, MOTION_IDLE));
    EXPECT_FALSE(stone->invisible);
    EXPECT_EQ(units->enemyWalls, std::vector{stone});

    // No frame is played before the list is read, so dying itself has to take the stone out of the
    // walls, while the unit is still on the field.
    stone->setMotion(MOTION_DIE);
    EXPECT_TRUE(units->enemyWalls.empty());
    EXPECT_TRUE(leaves(ZOMBIE_DROP_STONE));
}

TEST_F(TrapsAndGunsTest, ZonesChargeForTheirWholeTimeAndHitWithEachDischarge) {
    for (const auto& [id, x, discharges] :
         {std::tuple{OBJECT_ELECTRIC_ZONE, 400, 5}, {OBJECT_GAS_ZONE, 1200, 1}}) {
        Player* const zone = addObject(id, x);
        zone->setDelay(UNIT_TIMER_ATTACK1, 2, true);
        for (SkillInfo& skill : zone->skills) skill.set(-1, 0, nullptr);  // no damage over time
        const Player* const victim = addZombieDummy(x);

        // The second round begins as the first attack ends, so the 2 s have to pass again from
        // there: nothing by 1.9 s, an attack by 2.1 s.
        for (int round = 0; round < 2; ++round) {
            EXPECT_FALSE(reaches(zone, MOTION_ATTACK_1, 1.9f)) << id;
            ASSERT_TRUE(reaches(zone, MOTION_ATTACK_1, 0.2f)) << id;

            // isHurt also advances the battle by 0.01 s, so it both drives the loop below and
            // counts the hits.
            int hits = 0;
            while (zone->motion == MOTION_ATTACK_1) hits += isHurt(victim, 0.01f);
            // The expected number comes from the animation: with 3 attacking frames in the row,
            // the electric zone would have to hit 5 * 3 = 15 times and the gas zone 3 times.
            int hitsOfRow = 0;
            for (const FRAMEINFO& frame : zone->ani->subs[2].frames)
                hitsOfRow += frame.props[FRAME_ATTACK_TYPE] > 0;
            EXPECT_EQ(hits, discharges * hitsOfRow) << id;
        }
    }
}

TEST_F(TrapsAndGunsTest, AMineExplodesUnderTheFirstLivingOpponent) {
    Player* const mine = units->addMine(100, nullptr, Battle::findOrLoad("hero2_FX"), 1, {600, 500});
    mine->damageInfo = {.damage = 100, .frameRatio = 1};
    addSoldierDummy(600);
    addZombieDummy(600)->setMotion(MOTION_DIE);
    play(5);
    ASSERT_FALSE(mine->removed);

    const Player* const victim = addZombieDummy(600);
    // One frame is enough to remove the mine, but the damage may arrive up to a second later, so
    // it must not depend on the mine still being there.
    play(1);
    EXPECT_TRUE(mine->removed);
    EXPECT_EQ(countEffects(FXManager::ROW_MINE_BLAST), 1);
    EXPECT_TRUE(isHurt(victim, 1));
}

TEST_F(TrapsAndGunsTest, ATurretShootsTowardTheOtherSide) {
    const Player* const own = addObject(OBJECT_TURRET, 200);
    // This one belongs to the enemy and has to shoot left, from 2500 to 2200, while the other
    // shoots right, from 200 to 500.
    addObject(OBJECT_TURRET, 2500, true);
    EXPECT_TRUE(isHurt(addZombieDummy(500), 8));
    EXPECT_TRUE(isHurt(addSoldierDummy(2200), 8));
    EXPECT_FALSE(own->facingFlipped);
}

TEST_F(TrapsAndGunsTest, APausedCannonDropsNothing) {
    addObject(OBJECT_ARTILLERY, 150)->setMotion(MOTION_ATTACK_1);
    ASSERT_TRUE(playUntil([&] { return countEffects(FXManager::ROW_SHELL) == 1; }));
    graphics->setAniPause(true);
    // The animation stands still on the frame that dropped the shell, so without a check for the
    // pause each of these five frames could drop another.
    play(5);
    graphics->setAniPause(false);
    play(1);
    EXPECT_EQ(countEffects(FXManager::ROW_SHELL), 1);
}

TEST_F(TrapsAndGunsTest, TheCannonDropsAShellForEachFrameButTheFirstAndOnlyWhenTold) {
    Player* const cannon = units->cannon = addObject(OBJECT_ARTILLERY, 150);
    const Player* const victim = addZombieDummy(map->cameraPos.x + 200);
    EXPECT_FALSE(isHurt(victim, 4));

    cannon->setMotion(MOTION_ATTACK_1);
    // A shell is seen again in many frames, but a set keeps each x once. The count of places is
    // the count of shells as long as each falls straight down at a place of its own.
    std::set<float> places;
    ASSERT_TRUE(playUntil([&] {
        for (const FX& shell : battle->effects->slots) {
            if (shell.alive && shell.row == FXManager::ROW_SHELL) places.insert(shell.pos.x);
        }
        return cannon->motion == MOTION_IDLE;
    }));
    const auto& frames = cannon->ani->subs[6].frames;
    // Frames without a duration are left out, and the first of the others drops nothing: 7 timed
    // frames make 6 places.
    EXPECT_EQ(std::ssize(places),
              std::ranges::count_if(frames, [](auto& frame) { return frame.durationMs > 0; }) - 1);
    EXPECT_EQ(*places.begin(), map->cameraPos.x - 400);
    playSeconds(1);
    EXPECT_LT(victim->get(PLAYER_HP), victim->get(PLAYER_MAXHP));

    // Unlike the stone, the dead cannon stays on the field. What goes is the shared pointer, so
    // whoever reads units->cannon has to expect null.
    cannon->setMotion(MOTION_DOWN);
    cannon->setMotion(MOTION_DIE);
    EXPECT_FALSE(leaves(OBJECT_ARTILLERY, 4));
    EXPECT_EQ(units->cannon, nullptr);
}
