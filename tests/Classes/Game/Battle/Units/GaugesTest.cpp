/*
 * Checks the HP gauges of units: when the trailing bar starts to follow, where a world boss gets
 * its numbers from, and that drawing a gauge leaves the shared draw settings as they were.
 */
#include "tests/fixtures/FigureTest.h"

using GaugesTest = FigureTest;

TEST_F(GaugesTest, TheHerosTrailingBarWaitsTwoSecondsAndASmallBarDoesNot) {
    Player* const hero = units->mainHero = add(1, KIND_HERO, 300);
    Player* const zombie = addZombie(900);
    hero->initHPGauge();
    hero->hpBarShown = true;
    zombie->addDamage(-fullHp / 2);

    playSeconds(1.9f);
    // At 1.9 s the hero's value still rests while the zombie's is within 1 % of its goal; at 2.1 s
    // the hero's has started too.
    EXPECT_EQ(hero->hpLag, 0);
    EXPECT_NEAR(zombie->hpLag, fullHp / 2, fullHp / 100);
    playSeconds(0.2f);
    EXPECT_GT(hero->hpLag, 0);
}

TEST_F(GaugesTest, TheWorldBossShowsItsRecordsHp) {
    battle->stage.type = BATTLE_WORLD_BOSS;
    account->worldBoss.bossHp = 8'000'000'000;
    account->worldBoss.hpLeft = 5'000'000'000;
    Player* const boss = addZombie(900);
    boss->bossGauge = true;
    boss->initHPGauge();

    EXPECT_FLOAT_EQ(boss->hpMax, 8e9f);
    EXPECT_FLOAT_EQ(boss->hpLag, 5e9f);
    // The unit's own HP stays apart from the billions of the record, which exceed a 32-bit int.
    EXPECT_EQ(boss->get(PLAYER_HP), 99999);

    boss->hpBarShown = account->worldBoss.enraged = true;
    EXPECT_TRUE(playUntil([&] { return !account->worldBoss.enraged; })) << "its flash ends";
}

TEST_F(GaugesTest, EveryRoleDrawsWithoutHpAndLeavesTheSettingsAsTheyWere) {
    hud->loadRes();
    Player* const unit = addZombie(5000);
    // A maximum of 0 gives a fill ratio no valid divisor; a NaN in hpLag would fail the comparison
    // with 0 below.
    unit->set(PLAYER_MAXHP, 0);
    unit->setScreenPos();

    for (eBattleType type : {BATTLE_STAGE, BATTLE_WORLD_BOSS, BATTLE_CAMP, BATTLE_GUILD_BOSS}) {
        battle->stage.type = type;
        battle->stage.mode = STAGE_MODE_ARMY_ONLY;
        for (Player** role : {&units->mainHero, &units->myBase, &units->enemyBase, &units->boss}) {
            *role = unit;
            unit->initHPGauge();
            const KSDrawSettings before = graphics->draw;
            unit->drawHP();
            unit->drawMapPos();
            EXPECT_EQ(graphics->draw.size, before.size);
            EXPECT_EQ(graphics->draw.alphaByte, before.alphaByte);
            EXPECT_EQ(unit->hpLag, 0);
            *role = nullptr;
        }
    }
}
