/*
 * Follows an attack from the choice of a target to what its hit does. Most tests put units at
 * fixed places, describe one hit with letHit and carry it out with strike, then compare lost HP,
 * motions or places. Where a hit works through an effect or over time, the test also has to play
 * some time before the result shows. The plain blow takes 100 HP, to which the expected losses
 * relate.
 */
#include "tests/fixtures/CombatTest.h"

// Whom a unit attacks, when its hits fall, and what each type of them does.
class AttackTest : public CombatTest {
protected:
    static void makeReady(Player& unit, eUnitTimer timer) { unit.setDelay(timer, 0, true); }

    // Without the wait between two searches.
    static int choose(Player& unit) {
        // Setting the motion again, even to the same one, ends the wait. A bare canAttack within
        // that wait returns MOTION_NONE even if an attack is ready.
        unit.setMotion(unit.motion);
        return unit.canAttack();
    }
};

TEST_F(AttackTest, TheStrongestReadyAttackIsChosenTwiceASecond) {
    Player& soldier = addSoldier();
    // Nearer than the other enemy, but dying, so it must not become the target.
    addEnemy(150).setMotion(MOTION_DIE);
    Player& enemy = addEnemy(180);
    EXPECT_EQ(choose(soldier), MOTION_NONE);

    makeReady(soldier, UNIT_TIMER_ATTACK1);
    EXPECT_EQ(soldier.canAttack(), MOTION_NONE);
    EXPECT_EQ(choose(soldier), MOTION_ATTACK_1);
    EXPECT_EQ(soldier.target, &enemy);
    makeReady(soldier, UNIT_TIMER_ATTACK2);
    // Both attacks are ready now, and the second wins over the first.
    EXPECT_EQ(choose(soldier), MOTION_ATTACK_2);
    EXPECT_FALSE(soldier.canMoveForAttack());

    enemy.pos.x = 500;
    EXPECT_EQ(choose(soldier), MOTION_NONE);
    EXPECT_TRUE(soldier.canMoveForAttack());
}

TEST_F(AttackTest, NothingIsChosenInAPauseOrAgainstItself) {
    Player& enemy = addEnemy();
    makeReady(enemy, UNIT_TIMER_ATTACK1);
    // Confusion puts the enemy on the other side, where the only unit it could find to attack is
    // itself.
    enemy.addBuff(BUFF_CONFUSE, 0, 1000, false);
    EXPECT_EQ(choose(enemy), MOTION_NONE);

    addEnemy(250);
    enemy.setMotion(MOTION_IDLE);
    // canAttack is called directly from here on: the call during the pause must not start a new
    // wait, or the one after it would find nothing.
    graphics->setAniPause(true);
    EXPECT_EQ(enemy.canAttack(), MOTION_NONE);
    graphics->setAniPause(false);
    EXPECT_EQ(enemy.canAttack(), MOTION_ATTACK_1);
}

TEST_F(AttackTest, AHeroWaitsForHisCooldownAndFillsHisCombo) {
    Player& hero = addSoldier();
    hero.set(PLAYER_KIND, KIND_HERO);
    EXPECT_EQ(choose(hero), MOTION_WALK);
    addEnemy();
    hero.motion = MOTION_WALK;
    // With an opponent in reach but no attack ready he stands and waits, where he walked on
    // before.
    EXPECT_EQ(choose(hero), MOTION_IDLE);

    letHit(ATTACK_NORMAL);
    hero.motion = MOTION_ATTACK_1;
    for (int i = 0; i < 4; ++i) {
        // Each strike that lands fills the gauge by one, so the fourth attack finds it at three
        // and turns into a combo.
        EXPECT_EQ(hero.canEtcAttack(MOTION_ATTACK_1), i < 3 ? MOTION_ATTACK_1 : MOTION_COMBO);
        strike(hero);
    }
    EXPECT_EQ(hero.comboGauge, 3);
    // A skill keeps its own motion and takes one from the gauge.
    EXPECT_EQ(hero.canEtcAttack(MOTION_SKILL_1), MOTION_SKILL_1);
    EXPECT_EQ(hero.comboGauge, 2);
}

TEST_F(AttackTest, TheHealerFollowsItsSideAndHealsTheInjured) {
    Player& healer = addEnemy(500);
    healer.set(PLAYER_ID, ZOMBIE_HEALER);
    makeReady(healer, UNIT_TIMER_ATTACK2);
    Player& ally = addEnemy(300);
    addSoldier(450);
    // The soldier is only 50 away, but a healer goes by its own side: the ally at 300 is too far
    // off, so it walks, and at 420 it stops.
    EXPECT_EQ(choose(healer), MOTION_NONE);
    EXPECT_EQ(healer.motion, MOTION_WALK);
    ally.pos.x = 420;
    choose(healer);
    EXPECT_EQ(healer.motion, MOTION_IDLE);

    ally.addDamage(-300);
    EXPECT_EQ(choose(healer), MOTION_ATTACK_2);
    letHit(ATTACK_HEAL).props[FRAME_DAMAGE_RATIO] = 5000;
    strike(healer);
    // The heal is half of 100, so 300 lost become 250.
    EXPECT_EQ(lossOf(ally), 250);
}

TEST_F(AttackTest, AWreckerOnlyStrikesStructures) {
    Player& wrecker = addEnemy();
    wrecker.set(PLAYER_ID, ZOMBIE_WRECKER);
    makeReady(wrecker, UNIT_TIMER_ATTACK1);
    const Player& soldier = addSoldier(150);
    Player& wall = addSoldier(120);
    EXPECT_EQ(choose(wrecker), MOTION_NONE);

    // Being listed in myWalls makes a structure of this unit; until then it is passed over like
    // the other soldier.
    units->myWalls.push_back(&wall);
    EXPECT_EQ(choose(wrecker), MOTION_ATTACK_1);
    letHit(ATTACK_NORMAL);
    strike(wrecker);
    EXPECT_EQ(lossOf(soldier), 0);
    EXPECT_EQ(lossOf(wall), 100);
}

TEST_F(AttackTest, HitsFallWithTheirFramesAtTheTickersSpeed) {
    for (const int frame : {1, 2, 3}) letHit(ATTACK_NORMAL, frame);
    Player& soldier = addSoldier();
    addEnemy();
    soldier.aniIndex = strikeRow;
    graphics->frameTime = 0.01f;

    // A frame lasts 100 ms at normal speed, so the hits fall near 100, 200 and 300 ms, and at
    // double speed near 50, 100 and 150.
    for (const int speed : {1, 2}) {
        KSTicker clock;
        clock.setSpeed(speed);
        // Sets up the hits of the row anew; they were used up in the round before.
        soldier.setAttackInfo(SLOT_ATTACK_1, strikeRow);
        int hits = 0;
        for (int ms = 10; ms < 1000; ms += 10) {
            graphics->drawAni(&set, {}, strikeRow, &clock);
            if (soldier.checkHit(SLOT_ATTACK_1, nullptr, clock)) {
                EXPECT_NEAR(ms, ++hits * 100 / speed, 10);
            }
        }
        EXPECT_EQ(hits, 3);
    }

    // No hit was put into row 99, so even a whole second brings none.
    soldier.setAttackInfo(SLOT_ATTACK_1, 99);
    graphics->frameTime = 1;
    EXPECT_FALSE(soldier.checkHit(SLOT_ATTACK_1, nullptr));
}

TEST_F(AttackTest, ABlowHitsSoManyAndKnocksDownThoseWhoAreNotImmune) {
    FRAMEINFO& hit = letHit(ATTACK_NORMAL, 1, HIT_KNOCK_BACK);
    // Two targets are allowed, and the nearest two of the three take them.
    hit.props[FRAME_TARGETS] = 2;
    hit.props[FRAME_KNOCKBACK] = 50;
    Player& immune = addEnemy(200);
    Player& heavy = addEnemy(220);
    const Player& third = addEnemy(240);
    immune.set(PLAYER_IMMUNITY, 10000);
    heavy.knockable = false;
    strike(addSoldier());

    EXPECT_EQ(lossOf(immune), 100);
    EXPECT_EQ(immune.motion, MOTION_IDLE);
    // This kind of hit throws down even a unit that is not knockable, 50 from 220 to 270. Full
    // immunity, 10000, prevents the fall but not the loss of HP.
    EXPECT_EQ(heavy.motion, MOTION_DOWN);
    EXPECT_EQ(heavy.knockTargetX, 270);
    EXPECT_FALSE(heavy.knockable);
    EXPECT_EQ(lossOf(third), 0);
}

TEST_F(AttackTest, OneThatExplodesDiesOnContactAndItsBlastHurts) {
    letHit(ATTACK_EXPLODE).props[FRAME_EFFECT_ROW] = FXManager::ROW_EXPLOSION;
    Player& bomber = addEnemy(900);
    const Player& soldier = addSoldier();
    strike(bomber);
    EXPECT_FALSE(bomber.isDying());

    bomber.pos.x = 400;
    strike(bomber);
    EXPECT_TRUE(bomber.isDying());
    // The contact itself does not hurt. The damage comes with the blast, an effect that needs time
    // to reach its hit.
    EXPECT_EQ(lossOf(soldier), 0);
    playSeconds(1);
    EXPECT_EQ(lossOf(soldier), 100);
}

TEST_F(AttackTest, EffectsStrikeInTheUnitsPlace) {
    // The blast reaches 30 to either side of its point, so it hurts the enemy at 250 only if it
    // falls close to him.
    frameOf(blastRow, 1).areas = {area(HIT_PLAIN, -30, 60)};
    Player& soldier = addSoldier();
    const Player& enemy = addEnemy(250);
    const struct {
        int type;
        int hitKind;
        int loss;
    } cases[] = {
        {ATTACK_EFFECT, HIT_PLAIN, 100},
        {ATTACK_EFFECT, HIT_ORIGIN, 0},
        {ATTACK_BULLET_SHELL, HIT_ANCHOR, 100},
        {ATTACK_RANDOM_STRIKES, HIT_PLAIN, 200},
    };
    for (const auto& c : cases) {
        // Losses add up over the cases, so each is measured from the state before it. The 200 of
        // the random strikes are two blasts, as the hit's target count is 2.
        const int before = lossOf(enemy);
        letHit(c.type, 1, c.hitKind).props[FRAME_TARGETS] = 2;
        strike(soldier);
        playSeconds(0.5f);
        EXPECT_EQ(lossOf(enemy) - before, c.loss) << c.type;
    }
}

TEST_F(AttackTest, WithoutATargetAnEffectFallsAtTheFarEndOfTheRange) {
    letHit(ATTACK_BULLET_SHELL, 1, HIT_ANCHOR);
    strike(addSoldier(100));
    strike(addEnemy(1200));
    ASSERT_EQ(effectCount(), 2);
    // The range is 300, counted in the direction the unit faces: 100 + 300 and 1200 - 300.
    EXPECT_EQ(battle->effects->slots[0].pos.x, 400);
    EXPECT_EQ(battle->effects->slots[1].pos.x, 900);
}

TEST_F(AttackTest, OpponentsArePushedAwayOrPulledNear) {
    Player& soldier = addSoldier();
    const Player& light = addEnemy(200);
    Player& heavy = addEnemy(250);
    heavy.set(PLAYER_RES_KNOCKBACK, 10000);

    letHit(ATTACK_PULL);
    strike(soldier);
    // A pull takes effect at once, while the push below needs about a second. Full resistance,
    // 10000, keeps the heavy one in place against both.
    EXPECT_EQ(light.pos.x, 100);
    letHit(ATTACK_PUSH);
    strike(soldier);
    playSeconds(1.1f);
    EXPECT_NEAR(light.pos.x, 420, 30);
    EXPECT_EQ(heavy.pos.x, 250);
}

TEST_F(AttackTest, SpawnsComeOneByOneAndNotInAPause) {
    FRAMEINFO& hit = letHit(ATTACK_SPAWN);
    hit.props[FRAME_SPAWN_ID] = ZOMBIE_WALKER;
    hit.props[FRAME_SPAWN_INTERVAL] = 500;
    hit.props[FRAME_TARGETS] = 3;
    strike(addEnemy(2000));
    play(1);
    // The bringer and the first spawn. The others follow 500 ms apart, and time in a pause does
    // not count, so the second comes only within the 0.6 seconds after it.
    EXPECT_EQ(units->enemyCount(), 2);

    graphics->setAniPause(true);
    playSeconds(1);
    graphics->setAniPause(false);
    EXPECT_EQ(units->enemyCount(), 2);
    playSeconds(0.6f);
    EXPECT_EQ(units->enemyCount(), 3);
    playSeconds(2);
    // Three spawns and the bringer; the target count limits how many come.
    EXPECT_EQ(units->enemyCount(), 4);
}

TEST_F(AttackTest, TwoHeroesBringACloneAndAWall) {
    Player& hero = addSoldier();
    hero.set(PLAYER_ID, 1);
    hero.set(PLAYER_KIND, KIND_HERO);
    hero.set(PLAYER_LEVEL, 1);
    SkillInfo skill = skillOf({buffOf(BUFF_DAMAGE_REFLECT, 2500)});
    skill.set(SKILL_ID, 2019);
    skill.set(SKILL_DURATION, 4000);
    // The set's name decides who is brought. calDrawOrder has to run before the search, since it
    // puts newcomers into the list of heroes. The newcomer must stand 150 ahead of the hero, as
    // the result of the search is used without a check.
    const auto bring = [&](const char* setName, int type) -> const Player& {
        set.name = setName;
        letHit(type);
        strike(hero, &skill);
        units->calDrawOrder();
        return **std::ranges::find(units->heroes(), hero.pos.x + 150,
                                   [](Player* unit) { return unit->pos.x; });
    };

    const Player& clone = bring("hero7", ATTACK_CLONE);
    EXPECT_EQ(clone.id(), 1);
    // The skill's 4000 ms become the clone's life time in seconds, and its reflect buff of 2500
    // becomes the wall's ratio of 0.25.
    EXPECT_EQ(clone.lifeTime, 4);
    // Moves the hero so that the wall's place differs from the clone's.
    hero.pos.x = 600;
    const Player& wall = bring("hero10", ATTACK_SPAWN);
    EXPECT_EQ(wall.id(), OBJECT_HERO_WALL);
    EXPECT_EQ(wall.reflectRatio, 0.25f);
}
