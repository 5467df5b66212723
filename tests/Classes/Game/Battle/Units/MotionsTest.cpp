/*
 * Follows units from one motion to the next and checks which rows they play, which changes are
 * refused and what an interrupted motion leaves behind. Motions, phases and timers are mostly set
 * by hand; rowsOf then lists the rows played over a span of time, while playUntil stops as soon as
 * a condition holds. The animation set in the fixture is shared, and the tests that alter it do so
 * before they add the unit concerned.
 */
#include "tests/fixtures/FigureTest.h"

using MotionsTest = FigureTest;
using Rows = std::vector<int>;

TEST_F(MotionsTest, ItStrikesWhileATargetIsInReachAndThenWalksOn) {
    Player* const soldier = addSoldier(500);
    Player* const zombie = addZombie(600);
    letHit(*soldier, SLOT_ATTACK_1, UnitRow::ATTACK_1);

    // More than four row lengths give just three entries, because a row that repeats is listed
    // once: row 5 goes on for as long as the target is near.
    EXPECT_EQ(rowsOf(*soldier, 4.2f * rowSeconds), (Rows{0, 4, 5}));
    EXPECT_EQ(zombie->get(PLAYER_HP), fullHp - 3 * zombie->lastDamage);
    // Without this, a fight in which nothing was hurt would pass the line above, since fullHp - 3
    // * 0 is fullHp.
    EXPECT_GT(zombie->lastDamage, 0);

    // Out of reach, the attack isn't cut off: the list starts with row 5 still running, row 6
    // closes the attack, and row 1 follows.
    zombie->pos.x = 2000;
    EXPECT_EQ(rowsOf(*soldier, 3 * rowSeconds), (Rows{5, 6, 1}));
}

TEST_F(MotionsTest, AnAttackerKilledByItsOwnHitPlaysItsWholeDeath) {
    Player* const soldier = addSoldier(500);
    addZombie(600)->reflectRatio = 1;
    letHit(*soldier, SLOT_ATTACK_1, UnitRow::ATTACK_1);
    // The zombie throws the damage back, so with one hit point left the soldier dies in the middle
    // of its own attack.
    soldier->set(PLAYER_HP, 1);

    ASSERT_TRUE(playUntil([&] { return soldier->isDying(); }));
    // The attack in progress must not replace the death. Only the death row shows for its whole
    // length and 0.9 s more, and the unit leaves within the next 0.3 s.
    EXPECT_EQ(rowsOf(*soldier, rowSeconds + 0.9f), Rows{UnitRow::SOLDIER_DIE});
    EXPECT_TRUE(playUntil([&] { return !isOnField(soldier); }, 0.3f));
}

TEST_F(MotionsTest, RefusedChanges) {
    Player* const unit = addSoldier(500);
    // A pause refuses the change outright and doesn't postpone it: the unit is still idle after
    // the pause has ended.
    graphics->setAniPause(true);
    unit->setMotion(MOTION_WALK);
    graphics->setAniPause(false);
    EXPECT_EQ(unit->motion, MOTION_IDLE);

    // MOTION_REMOVE is final; no later motion may bring the unit back.
    unit->setMotion(MOTION_REMOVE);
    unit->setMotion(MOTION_DOWN);
    EXPECT_EQ(unit->motion, MOTION_REMOVE);

    // The boss must not walk on from a place left of the centre of the screen, even by 1. It has
    // to be entered as units->boss first, since the refusal depends on that.
    units->boss = addZombie(graphics->screenCentre.x - 1);
    units->boss->setMotion(MOTION_WALK);
    EXPECT_EQ(units->boss->motion, MOTION_IDLE);
}

TEST_F(MotionsTest, OneKilledWhileItIsDownDiesInsteadOfGettingUp) {
    Player* const zombie = addZombie(500);
    zombie->setMotion(MOTION_DOWN);
    // Death waits for the fall to finish: the row DOWN is still played, and the death row takes
    // the place of getting up.
    zombie->setMotion(MOTION_DIE);
    EXPECT_EQ(rowsOf(*zombie, 2 * rowSeconds), (Rows{UnitRow::DOWN, UnitRow::ZOMBIE_DIE}));
}

TEST_F(MotionsTest, AStunEndsWithItsTimer) {
    Player* const zombie = addZombie(500);
    // The class decides the rows, not the kind: as a PlayerHero this one uses HeroRow although it
    // is added as KIND_UNIT.
    Player* const heroLike = add<PlayerHero>(1001, KIND_UNIT, 1000);
    for (Player* unit : {zombie, heroLike}) {
        unit->setDelay(UNIT_TIMER_STUN, 1, true);
        unit->setMotion(MOTION_STUN);
    }

    playSeconds(0.9f);
    EXPECT_EQ(zombie->aniIndex, UnitRow::STUN);
    EXPECT_EQ(heroLike->aniIndex, HeroRow::STUN);
    playSeconds(0.2f);
    EXPECT_EQ(zombie->motion, MOTION_WALK);
    EXPECT_EQ(heroLike->motion, MOTION_WALK);
}

TEST_F(MotionsTest, AStunDoesNotComeBackWithALaterFall) {
    Player* const renewed = addZombie(500);
    renewed->setMotion(MOTION_STUN);
    renewed->addBuff(BUFF_STUN, 500, 0, false);
    ASSERT_TRUE(playUntil([&] { return renewed->motion == MOTION_WALK; }));

    Player* const entering = addZombie(500);
    entering->setMotion(MOTION_GEN);  // nothing can stun it yet
    entering->addBuff(BUFF_STUN, 500, 0, false);
    entering->setMotion(MOTION_WALK);

    // Each of the two got a stun that started no motion of its own, one being stunned already and
    // the other still entering. A stun left over from that would show up as a row between DOWN and
    // WALK.
    for (Player* const zombie : {renewed, entering}) {
        zombie->setMotion(MOTION_DOWN);
        EXPECT_EQ(rowsOf(*zombie, 2 * rowSeconds), (Rows{UnitRow::DOWN, UnitRow::WALK}));
    }
}

TEST_F(MotionsTest, ASummonedUnitLeavesUncountedEvenWhenItsTimeEndsWhileItIsDown) {
    set.subs.resize(UnitRow::REMOVE);  // so it has to die
    Player* const zombie = addZombie(500);
    // The time runs out during the fall. The zombie then goes by way of its death, yet this is no
    // kill, so the count of zombies below stays at 0.
    zombie->lifeTime = 0.1f;
    zombie->setMotion(MOTION_DOWN);

    EXPECT_TRUE(playUntil([&] { return !isOnField(zombie); }));
    EXPECT_EQ(account->histories[HISTORY_STAGE_ZOMBIES], 0);
}

TEST_F(MotionsTest, AMutatingZombieIsReplaced) {
    Player* const zombie = addZombie(700, ZOMBIE_MUTATING);
    zombie->setMotion(MOTION_DIE);
    ASSERT_TRUE(playUntil([&] { return !isOnField(zombie); }));

    // The old zombie has left by now, so the one enemy counted is its successor, which has the
    // next id and stands about where the old one died.
    ASSERT_EQ(units->enemyCount(), 1);
    EXPECT_EQ(units->getEnemy(0)->id(), ZOMBIE_MUTATING + 1);
    EXPECT_NEAR(units->getEnemy(0)->pos.x, 700, 10);
}

TEST_F(MotionsTest, AnEntranceThatIsCutShortLeavesAUnitThatCanBeFought) {
    Player* const diver = addZombie(500, ZOMBIE_DIVER);
    Player* const climber = addZombie(600, ZOMBIE_ON_SCREEN);
    diver->setMotion(MOTION_GEN_AIRBORNE);
    climber->setMotion(MOTION_GEN_ON_SCREEN);
    climber->pos.y = -10000;
    play(2);
    EXPECT_TRUE(diver->invisible);

    // No frame is played before the checks, so the change of motion itself has to undo the
    // entrance: the diver becomes visible, and the climber returns from y = -10000 to the ground.
    diver->setMotion(MOTION_IDLE);
    climber->setMotion(MOTION_IDLE);
    EXPECT_FALSE(diver->invisible);
    EXPECT_NEAR(climber->pos.y, map->groundCentre, 30);

    climber->setMotion(MOTION_GEN_ON_SCREEN);
    // Setting the phase by hand skips the climb, so the interruption meets a zombie that has
    // landed but still has the facing of its entrance.
    climber->motionPhase = GEN_ON_SCREEN_LANDED;
    climber->facingFlipped = true;  // as it came over the glass
    climber->setMotion(MOTION_DOWN);
    EXPECT_FALSE(climber->facingFlipped) << "or it would walk off to the map's end";
}

TEST_F(MotionsTest, OneWhoIsConfusedAsItLandsWalksTowardThePlayerAfterwards) {
    Player* const climber = addZombie(600, ZOMBIE_ON_SCREEN);
    climber->setMotion(MOTION_GEN_ON_SCREEN);
    climber->motionPhase = GEN_ON_SCREEN_LANDED;
    climber->addBuff(BUFF_CONFUSE, 10000, 9000, false);
    ASSERT_TRUE(playUntil([=] { return climber->motion == MOTION_WALK; }));
    // Landing and confusion both work on facingFlipped. The zombie walks flipped while it is
    // confused, and once initBuff has ended that it must face as usual, not as it did during its
    // entrance.
    EXPECT_TRUE(climber->facingFlipped);
    climber->initBuff();
    EXPECT_FALSE(climber->facingFlipped) << "as it is drawn";
}

TEST_F(MotionsTest, TheParasiteBitesOnItsHostAndJumpsOff) {
    const Player* const host = addSoldier(500);
    Player* const parasite = addZombie(590, ZOMBIE_PARASITE);
    parasite->pos.y = 480;
    for (int row : {8, 9, 5}) letHit(*parasite, SLOT_ATTACK_1, row);

    ASSERT_TRUE(playUntil([&] { return parasite->motionPhase == PHASE_STRIKE; }));
    // The bite takes place in lane 510, but the parasite has to remember its own lane, 480, for
    // the way back. It lands 100 beside the host, at 600, and not at 590 where it began.
    EXPECT_EQ(parasite->pos.y, 510);
    ASSERT_TRUE(playUntil([&] { return parasite->motionPhase == PHASE_RECOVERY; }));
    EXPECT_EQ(parasite->pos, (Vec2{600, 480}));
    // At least two bites are required, and more are allowed. The next line makes sure that they
    // did damage at all.
    EXPECT_LE(host->get(PLAYER_HP), fullHp - 2 * host->lastDamage);
    EXPECT_GT(host->lastDamage, 0);
}

TEST_F(MotionsTest, AFramesEffectComesOnceAndNotDuringAPause) {
    set.subs[UnitRow::IDLE].frames[0].props[FRAME_EFFECT_ROW] = -20;
    addZombie(500);
    const auto effects = [&] { return std::ranges::count(battle->effects->slots, true, &FX::alive); };

    graphics->setAniPause(true);
    play(3);
    EXPECT_EQ(effects(), 0);
    graphics->setAniPause(false);
    // The effect belongs to a frame of the animation, not of the battle, so five battle frames may
    // bring it only once. The pause must not use it up either.
    play(5);
    EXPECT_EQ(effects(), 1);
}

TEST_F(MotionsTest, AnEnemyTurnsAfterTheHeroWhoHasPassedIt) {
    set.name = "hero1";
    Player* const hero = units->mainHero = add(1, KIND_HERO, 640);
    Player* const zombie = addZombie(500);
    zombie->turnsToHero = true;
    play(2);
    EXPECT_TRUE(zombie->facingFlipped);

    // The limit lies between 140 and 160: a hero 140 behind the zombie makes it turn, while one
    // 160 behind lets it face forward again and gives it an attack buff.
    hero->pos.x = 660;
    play(1);
    EXPECT_FALSE(zombie->facingFlipped);
    EXPECT_TRUE(zombie->hasBuff(BUFF_ATT));

    hero->pos.x = 100;
    playSeconds(2.9f);
    EXPECT_FALSE(zombie->facingFlipped);
    playSeconds(0.2f);
    EXPECT_TRUE(zombie->facingFlipped);
}

TEST_F(MotionsTest, NoMotionNeedsASet) {
    // The loop needs the motions to be numbered without gaps. A motion added between these two is
    // covered by itself, one added after MOTION_OFF_SCREEN is not.
    for (int motion = MOTION_IDLE; motion <= MOTION_OFF_SCREEN; ++motion) {
        for (Player* unit : {addZombie(500), static_cast<Player*>(add<PlayerHero>(1, KIND_HERO, 500))}) {
            unit->setAnimation(nullptr);
            unit->hpBarShown = true;
            unit->setMotion(motion);
        }
    }
    playSeconds(2);
    // Running without a set must not leave a unit stuck in a motion that can't be changed; only
    // victory may last.
    for (const Player* unit : units->all())
        EXPECT_TRUE(unit->canChangeMotion || unit->motion == MOTION_VICTORY);
}
