/*
 * Gives buffs to one enemy and checks what they change while they run, what refuses them and that
 * nothing of them stays behind. Values are in ten-thousandths, so 20000 doubles, and durations are
 * in milliseconds. Since effects end or repeat with time, the tests play up to just before or
 * after a moment of interest. Buffs that hurt or heal by the attacker's strength take it from the
 * plain blow of 100 that give passes along.
 */
#include "tests/fixtures/CombatTest.h"

class UnitBuffTest : public CombatTest {
protected:
    void SetUp() override {
        CombatTest::SetUp();
        enemy = &addEnemy();
    }

    void give(int type, int value, int ms = 1000) { enemy->addBuff(buffOf(type, value, ms), &plainBlow); }

    Player* enemy = nullptr;
};

TEST_F(UnitBuffTest, EveryTimedBuffEndsWithoutATrace) {
    const auto neutral = enemy->buffFactor;
    for (int type = 0; type < BUFF_TYPES; ++type) {
        // This one would kill the unit and leave nothing to compare for the types after it.
        if (type == BUFF_DEATH) continue;
        give(type, 100, 100);
        playSeconds(1);

        EXPECT_FALSE(enemy->hasBuff(type)) << type;
        // The whole set of factors is compared, so a buff that changes another type's factor shows
        // as well.
        EXPECT_EQ(enemy->buffFactor, neutral) << type;
        EXPECT_EQ(enemy->ticker.main.speed, enemy->aniSpeed) << type;
        EXPECT_TRUE(enemy->enemySide && enemy->facingFlipped && !enemy->invisible) << type;
    }
}

TEST_F(UnitBuffTest, FiveRunAtOnceAndTheSameOneIsRefreshed) {
    // A duration of -1 never runs out. This buff takes one of the five places, so the sixth,
    // BUFF_DAMAGE, is refused.
    give(BUFF_DEF, 15000, -1);
    for (const int type : {BUFF_ATT, BUFF_CRI, BUFF_CRIPOW, BUFF_SPEED, BUFF_DAMAGE}) give(type, 20000);
    EXPECT_EQ(enemy->buffFactor[BUFF_DAMAGE], 1);
    EXPECT_EQ(enemy->ticker.main.speed, 2 * enemy->aniSpeed);

    playSeconds(0.9f);
    give(BUFF_ATT, 30000);
    // At 1.8 seconds the others are over after their one second, while the attack buff, given
    // again at 0.9, runs until 1.9 with its new value.
    playSeconds(0.9f);
    EXPECT_EQ(enemy->buffFactor[BUFF_ATT], 3);
    EXPECT_EQ(enemy->buffFactor[BUFF_CRI], 1);
    EXPECT_EQ(enemy->buffFactor[BUFF_DEF], 1.5f);
}

TEST_F(UnitBuffTest, ImmunityAndShieldsRefuseTheHardOnes) {
    for (const bool byShield : {false, true}) {
        // Clears what the round before left, as immunity and the shield are to be tested apart.
        enemy->initBuff();
        enemy->set(PLAYER_IMMUNITY, byShield ? 0 : 10000);
        if (byShield) give(BUFF_P_SHIELD, 5000);

        for (const int type : {BUFF_STUN, BUFF_DEATH, BUFF_POISON, BUFF_ICE, BUFF_CONFUSE, BUFF_MV_SPEED}) {
            give(type, 10000);
            EXPECT_FALSE(enemy->hasBuff(type)) << type;
        }
        give(BUFF_DEF, 5000);
        give(BUFF_BOMB, 5000);
        EXPECT_EQ(enemy->motion, MOTION_IDLE);
        EXPECT_TRUE(enemy->hasBuff(BUFF_DEF));
        // The bomb is the one that tells them apart: a shield keeps it off, immunity does not.
        EXPECT_EQ(enemy->hasBuff(BUFF_BOMB), !byShield);
    }
}

TEST_F(UnitBuffTest, ConfusionTurnsAUnitUntilTheLastOfItEnds) {
    give(BUFF_CONFUSE, 10000, 500);
    give(BUFF_CONFUSE, 10000, 500);
    give(BUFF_ATT_CONFUSE, 10000, 1000);
    // Both short confusions are over but the third still runs, so the side must not be turned back
    // yet.
    playSeconds(0.8f);
    EXPECT_FALSE(enemy->enemySide);
    EXPECT_TRUE(enemy->spawnedOnEnemySide());
    enemy->initBuff();
    EXPECT_TRUE(enemy->enemySide && enemy->knockDirection);

    Player& hero = addSoldier();
    units->mainHero = &hero;
    hero.addBuff(BUFF_CONFUSE, 2000, 9000, false);
    EXPECT_FALSE(hero.enemySide);
    // The main hero never changes sides but is stunned instead, for the buff's value of 2000 ms
    // and not for its duration of 9000.
    EXPECT_EQ(hero.motion, MOTION_STUN);
    EXPECT_EQ(hero.getDelay(UNIT_TIMER_STUN), 2);
}

TEST_F(UnitBuffTest, AFrozenUnitStandsStillAndLeavesThePauseAsItWas) {
    give(BUFF_ICE, 0);
    play(10);
    enemy->setKnockBack(100, -1);
    EXPECT_EQ(enemy->ticker.main.totalMs, 0);
    EXPECT_FALSE(enemy->knockActive);
    // The pause is shared by the whole battle, so freezing one unit must not leave it on, nor may
    // the thaw end one that was set elsewhere.
    EXPECT_FALSE(graphics->getAniPause());

    graphics->setAniPause(true);
    playSeconds(2);
    EXPECT_TRUE(graphics->getAniPause());
}

TEST_F(UnitBuffTest, PoisonAndHealsWorkEverySecond) {
    give(BUFF_POISON, 20000, 2500);
    playSeconds(4);
    // In 2.5 seconds the poison works twice, 200 each time.
    EXPECT_EQ(lossOf(*enemy), 400);

    give(BUFF_HEAL, 5000);
    give(BUFF_HEAL2, 1000);
    give(BUFF_D_HEAL, 1000, 2500);
    playSeconds(4);
    // In the order given: half of the blow's 100, a tenth of the 1000 full HP, and three times a
    // tenth of the blow.
    EXPECT_EQ(lossOf(*enemy), 400 - 50 - 100 - 30);

    give(BUFF_FLAME, 100000, 9000);
    playSeconds(1.1f);
    // The first second of the flame costs 1000, more than the 780 HP that are left, and death ends
    // the buff long before its nine seconds.
    EXPECT_TRUE(enemy->isDying());
    EXPECT_FALSE(enemy->hasBuff(BUFF_FLAME));
}

TEST_F(UnitBuffTest, ABombGoesOffAtItsTimeAndHurts) {
    const Player& soldier = addSoldier(180);
    give(BUFF_BOMB, 30000);
    playSeconds(0.9f);
    EXPECT_EQ(lossOf(soldier), 0);
    playSeconds(1);
    // Three times the blow, and only once the bomb's second is over.
    EXPECT_EQ(lossOf(soldier), 300);
}

TEST_F(UnitBuffTest, EachBuffOfASkillFindsItsReceivers) {
    // The first goes to the caster alone, the second to those of his side who are near, the third
    // to opponents.
    SkillInfo skill = skillOf({buffOf(BUFF_ATT, 20000, 1000, BUFF_TARGET_SELF),
                               buffOf(BUFF_DEF, 20000, 1000, BUFF_TARGET_OWN_SIDE), buffOf(BUFF_CRI, 5000)});
    Player& caster = addSoldier(100);
    const Player& near = addSoldier(150);
    const Player& far = addSoldier(900);
    const auto buffsOn = [](const Player& unit) {
        return std::array{unit.hasBuff(BUFF_ATT), unit.hasBuff(BUFF_DEF), unit.hasBuff(BUFF_CRI)};
    };
    letHit(ATTACK_TEAM_BUFF);
    strike(caster, &skill);
    EXPECT_EQ(buffsOn(caster), (std::array{true, true, false}));
    EXPECT_EQ(buffsOn(near), (std::array{false, true, false}));
    EXPECT_EQ(buffsOn(far), (std::array{false, false, false}));
    EXPECT_EQ(buffsOn(*enemy), (std::array{false, false, true}));

    enemy->applyBuff(skill, nullptr, nullptr);  // of an attacker who is gone
    // The attack buff is meant for the attacker himself, so without one it is dropped and must not
    // fall to the unit struck.
    EXPECT_FALSE(enemy->hasBuff(BUFF_ATT));
}
