/*
 * Checks how a blow turns into lost HP and what follows from it: knockback, death, rebirth,
 * rewards for the killer and damage thrown back. A soldier strikes an enemy who has 1000 HP and
 * stands at 200, mostly with the plain blow of 100, while some tests call addDamage directly,
 * where a negative value hurts and a positive one heals. Bosses and bases have their own rules for
 * losing HP, which depend on the battle's type and state.
 */
#include <limits>

#include "Classes/Game/Account/UserDataManager.h"
#include "tests/fixtures/CombatTest.h"
#include "tests/fixtures/GuildTest.h"

class DamageTest : public CombatTest {
protected:
    static constexpr int most = std::numeric_limits<int>::max();

    void SetUp() override {
        CombatTest::SetUp();
        letHit(ATTACK_NORMAL).props[FRAME_KNOCKBACK] = 10;
        soldier = &addSoldier();
        enemy = &addEnemy();
    }

    Player* soldier = nullptr;
    Player* enemy = nullptr;
};

TEST_F(DamageTest, DefenceResistanceAndChanceDecideTheAmount) {
    const struct {
        tagDAMAGEINFO attack;
        int defence;
        int amount;
    } cases[] = {
        {plainBlow, 100, 50},
        {plainBlow, -100, 0},
        {{.damage = 100, .frameRatio = 0.7f}, 0, 70},
        {{.damage = 100}, 0, 0},  // a frame without a ratio
        {{.damage = 100, .frameRatio = 1, .criticalChance = 10000, .criticalPower = 15000}, 0, 150},
        {{.damage = 100, .frameRatio = 1, .attackClass = 2}, 0, 25},
        {{.damage = most, .frameRatio = 3}, 0, most},
    };
    enemy->classDamageFactor[2] = 0.25f;
    for (const auto& c : cases) {
        enemy->set(PLAYER_DEF, c.defence);
        const Player::Damage taken = enemy->getTotalDamage(c.attack);
        EXPECT_EQ(taken.amount, c.amount);
        EXPECT_EQ(taken.miss, c.amount == 0);
    }

    soldier->set(PLAYER_ATT_TYPE, 7);
    soldier->addBuff(BUFF_ATT, 20000, 1000, false);
    strike(*soldier);
    // The buff doubles 100 to 200, and the soldier's type 7 falls under class 2, of which the
    // enemy takes a quarter. The defence is still 0 from the last case.
    EXPECT_EQ(lossOf(*enemy), 50);
}

TEST_F(DamageTest, ADodgedBlowDoesNothing) {
    SkillInfo skill = skillOf({buffOf(BUFF_DEF, 5000)});
    enemy->addBuff(BUFF_DODGE, 20000, 1000, false);
    strike(*soldier, &skill);
    EXPECT_EQ(lossOf(*enemy), 0);
    // A dodge also stops what comes with the blow, both the knockback and the skill's buff.
    EXPECT_FALSE(enemy->knockActive || enemy->hasBuff(BUFF_DEF));
}

TEST_F(DamageTest, ResistanceShortensAKnockbackOnceAndDeathLengthensIt) {
    enemy->set(PLAYER_RES_KNOCKBACK, 2000);
    strike(*soldier);
    // Resistance of 20% makes 8 of the 10. The later targets are also counted from 200, as no time
    // is played: three times 8 for one lying down, ten times 8 for a death.
    EXPECT_EQ(enemy->knockTargetX, 208);
    enemy->motion = MOTION_DOWN;
    strike(*soldier);
    EXPECT_EQ(enemy->knockTargetX, 224);

    const BuffInfo reward = buffOf(BUFF_DEAD_ATT, 12000, 1000, BUFF_TARGET_SELF);
    soldier->killBuffs[1] = &reward;
    enemy->set(PLAYER_HP, 1);
    strike(*soldier);
    EXPECT_TRUE(enemy->isDying());
    EXPECT_EQ(enemy->knockTargetX, 280);
    EXPECT_TRUE(soldier->hasBuff(BUFF_DEAD_ATT));
}

TEST_F(DamageTest, AKillPaysOnceThoughTheVictimIsStruckOnWhereItLies) {
    const BuffInfo reward = buffOf(BUFF_DEAD_HEAL, 5000, 0, BUFF_TARGET_SELF);
    soldier->killBuffs.back() = &reward;
    soldier->set(PLAYER_HP, 100);
    enemy->set(PLAYER_HP, 1);
    enemy->setMotion(MOTION_DOWN);
    // The first strike kills and heals 50. The two after it hit a dead enemy, and if they paid
    // too, the soldier would have 250.
    for (int i = 0; i < 3; ++i) strike(*soldier);
    EXPECT_EQ(soldier->get(PLAYER_HP), 150);
}

TEST_F(DamageTest, RebirthSavesOnceAndAFailedOneIsADeath) {
    BuffInfo rebirth = buffOf(BUFF_REBIRTH, 5000);
    BuffInfo failing = rebirth;
    failing.set(BUFF_STAT_CHANCE, 0);
    Player& unlucky = addEnemy(220);
    enemy->rebirthBuff = &rebirth;
    unlucky.rebirthBuff = &failing;
    soldier->set(PLAYER_ATT, most);

    strike(*soldier);
    // Rebirth gives back half of the full HP.
    EXPECT_EQ(enemy->get(PLAYER_HP), 500);
    EXPECT_TRUE(unlucky.isDying());
    strike(*soldier);
    // The buff is still set but has been used, so it does not save a second time.
    EXPECT_TRUE(enemy->isDying());
}

TEST_F(DamageTest, LowHpBuffsFireOnceEachTimeThatHpGetLow) {
    const BuffInfo lastStand = buffOf(BUFF_HP_CRI, 20000, 1000, BUFF_TARGET_SELF);
    enemy->lowHpBuffs[2] = &lastStand;
    // Each strike takes 100. From 400 the enemy keeps 300, which is not yet low, and from 350 he
    // falls to 250, which is. The next strike starts from low HP and fires nothing. 900 lets him
    // leave the low range, so 200 fires again.
    const std::pair<int, bool> hpAndFires[] = {
        {400, false}, {350, true}, {250, false}, {900, false}, {200, true}};
    for (const auto& [hp, fires] : hpAndFires) {
        enemy->initBuff();
        enemy->set(PLAYER_HP, hp);
        strike(*soldier);
        EXPECT_EQ(enemy->hasBuff(BUFF_HP_CRI), fires) << hp;
    }
    EXPECT_FALSE(soldier->hasBuff(BUFF_HP_CRI));
}

TEST_F(DamageTest, ABlowComesBackOnTheAttacker) {
    enemy->reflectRatio = 0.5f;
    enemy->addBuff(BUFF_DAMAGE_REFLECT, 2000, 1000, false);
    soldier->absorbRatio = 0.1f;
    soldier->selfStunChance = 1;
    soldier->motion = MOTION_ATTACK_1;
    strike(*soldier);
    // The unit's own half and the buff's fifth add up to 70, of which the soldier gains back a
    // tenth of his blow.
    EXPECT_EQ(lossOf(*soldier), 50 + 20 - 10);
    EXPECT_EQ(soldier->motion, MOTION_STUN);

    soldier->set(PLAYER_HP, 50);
    strike(*soldier);
    EXPECT_TRUE(soldier->isDying());
    // The 70 exceed what he has, even with the 10 absorbed, and HP stop at 0.
    EXPECT_EQ(soldier->get(PLAYER_HP), 0);
}

TEST_F(DamageTest, AProtectedUnitIsHealedButNotHurt) {
    enemy->set(PLAYER_HP, 500);
    enemy->removing = true;
    EXPECT_FALSE(enemy->addDamage(-9000));
    // Healing ends at the full 1000, and adding the largest int must not overflow on the way.
    enemy->addDamage(most);
    EXPECT_EQ(enemy->get(PLAYER_HP), 1000);
}

TEST_F(DamageTest, NoHitTakesTheBasePastAWave) {
    units->enemyBase = enemy;
    battle->stage.baseWaves[1].active = true;
    battle->stage.baseWaves[1].countdown = 0.5f;
    EXPECT_FALSE(enemy->addDamage(-5000));
    // The second wave is due at half of 1000 HP. A hit that would go further stops one below that,
    // so the wave cannot be skipped; once it is no longer active, the same hit destroys the base.
    EXPECT_EQ(enemy->get(PLAYER_HP), 499);

    battle->stage.baseWaves[1].active = false;
    EXPECT_TRUE(enemy->addDamage(-5000));
}

TEST_F(DamageTest, TheWorldBossCountsDamageInPlaceOfLosingHp) {
    const WorldBossBattleInfo& record = UserDataManager::Instance()->worldBoss;
    battle->stage.type = BATTLE_WORLD_BOSS;
    units->boss = enemy;
    enemy->addDamage(most);
    EXPECT_EQ(record.battleDamage, 0);

    EXPECT_FALSE(enemy->addDamage(-most));
    EXPECT_FALSE(enemy->addDamage(-most));
    // The total before the latest hit is kept beside the new one. Two hits of the largest int need
    // the 64-bit sum.
    EXPECT_EQ(record.previousDamage, most);
    EXPECT_EQ(record.battleDamage, int64_t{most} * 2);
    EXPECT_EQ(lossOf(*enemy), 0);
}

TEST_F(DamageTest, TheGuildsBossIsNotHurtOnceTheBattleIsDecided) {
    // Fills in the guild's boss, whose record is referred to in the next line.
    GuildMessage().load();
    const int64_t& reported = UserDataManager::Instance()->guild.boss->battle.pendingDamage;
    battle->stage.type = BATTLE_GUILD_BOSS;
    units->boss = enemy;
    enemy->addDamage(-30);
    EXPECT_EQ(reported, 30);

    battle->setState(BATTLE_LOST);
    enemy->addDamage(-30);
    // Neither the report nor the boss's HP change after the battle is lost.
    EXPECT_EQ(reported, 30);
    EXPECT_EQ(lossOf(*enemy), 30);
}

TEST_F(DamageTest, AGuildsBossHasMoreHpThanAStatHolds) {
    battle->stage.type = BATTLE_GUILD_BOSS;
    units->boss = enemy;
    enemy->set(PLAYER_MAXHP, most);
    // The full HP are kept in 64 bits beside the int stat. After a hit of the largest int the 500
    // above it remain, and only the next hit kills.
    enemy->setFullHp(int64_t{most} + 500);
    EXPECT_FALSE(enemy->addDamage(-most));
    EXPECT_EQ(enemy->get(PLAYER_HP), 500);
    EXPECT_TRUE(enemy->addDamage(-500));
}
