/*
 * Checks what the HUD draws for the modes with records of their own: world boss, warigari,
 * infinity and guild boss. The record in the account is filled before the battle is entered; once
 * the battle runs, tests change it and read the next frames through labels or the HUD's shown
 * values. Where a test ends by taking the record's data away or passing its end, the last draw
 * merely has to return.
 */
#include <string>

#include "tests/fixtures/GuildTest.h"
#include "tests/fixtures/ModeTest.h"

namespace {

class ModeHud : public ModeTest {
protected:
    void SetUp() override { logIn(); }

    void fight() {
        enterBattle();
        // A failed assertion leaves just this helper, so callers wrap it in
        // ASSERT_NO_FATAL_FAILURE to stop as well.
        ASSERT_TRUE(reaches(BATTLE_RUNNING));
        play(2 * framesPerSecond);
    }
    void fightInWarigari() {
        prepare(BATTLE_WARIGARI);
        copyStageDeck(account->warigari.deck);
        account->warigari.loadLevelData();
        ASSERT_TRUE(account->warigari.loadWaveData(0));
        fight();
    }
};

TEST_F(ModeHud, DamageToTheWorldBossCountsUpWithinASecond) {
    enter(&NetworkManagerBase::SendEnterShareBossRequest, LOBBY_WORLD_BOSS);
    WorldBossBattleInfo& record = account->worldBoss;
    ASSERT_TRUE(record.loadStageData());
    ASSERT_NO_FATAL_FAILURE(fight());
    // The list of rankers ends with the fifth, at index 4.
    EXPECT_TRUE(label(record.deck.rankers[4].user->name));
    EXPECT_FALSE(label(record.deck.rankers[5].user->name));

    record.previousDamage = 0;
    record.battleDamage = 8'000'000;
    hud->worldBossDamageShown = {};
    // Four frames of a quarter second make the second that the count takes. The first draw still
    // shows 0, the next ones add 2 million each, and the sixth shows that it stops at 8 million.
    // drawGameUI is called directly so that no battle step changes the damage meanwhile.
    graphics->frameTime = 0.25f;
    for (const float shown : {0.0f, 2e6f, 4e6f, 6e6f, 8e6f, 8e6f}) {
        hud->drawGameUI();
        EXPECT_EQ(hud->worldBossDamageShown.x, shown);
    }
    play(2);
    savePicture("hud-world-boss");
}

TEST_F(ModeHud, WarigarisMarksFollowItsWavesAlsoPastTheLast) {
    WarigariBattleInfo& record = account->warigari;
    ASSERT_NO_FATAL_FAILURE(fightInWarigari());

    // A good second later the gold has counted up to 120 and the current wave's mark has moved on,
    // while the mark of the wave after it has not.
    record.waveIndex = 2;
    record.addGold(120);
    play(framesPerSecond + 5);
    savePicture("hud-warigari");
    EXPECT_EQ(record.shownGold, 120);
    EXPECT_EQ(record.waves[2].markStep, 1);
    EXPECT_EQ(record.waves[3].markStep, 0);

    record.waveIndex = 6;
    play(2);
}

// There each lift stops him.
TEST_F(ModeHud, FiveTapsWakeAStunnedHeroInWarigariToo) {
    ASSERT_NO_FATAL_FAILURE(fightInWarigari());
    Player& hero = *battle->mainHero();
    hero.setMotion(MOTION_STUN);
    for (int taps = 0; taps < 5; ++taps) {
        EXPECT_EQ(hero.motion, MOTION_STUN) << taps;
        tap({900, 380});
    }
    EXPECT_EQ(hero.motion, MOTION_IDLE);
}

TEST_F(ModeHud, TheInfinityShowsTheFloorsPenalties) {
    InfinityBattleInfo& record = account->infinity;
    copyStageDeck(record.deck);
    record.loadLevelData();
    record.levelIndex = 4;
    prepare(BATTLE_INFINITY);
    ASSERT_NO_FATAL_FAILURE(fight());

    auto& penalties = record.levels[4].buffs;
    for (int index = 0; index < std::ssize(penalties); ++index) {
        // The values fall from 8950 in steps of 1000, and what is missing from 10000 is shown in
        // whole percent: 8950 lacks 1050 and gives 10%, 6950 gives 30%. The entry at index 1 would
        // give 20%, but it has no type and must leave no label.
        penalties[index].set(BUFF_STAT_TYPE, index == 1 ? BUFF_NONE : BUFF_DEF + index / 2);
        penalties[index].set(BUFF_STAT_VALUE, 8950 - 1000 * index);
    }
    play(1);
    savePicture("hud-infinity");
    ASSERT_TRUE(label("10%") && label("30%"));
    EXPECT_LT(label("10%")->position.x, label("30%")->position.x);
    EXPECT_FALSE(label("20%"));

    // The level index still says 4 while the list is empty, and the HUD has to cope with that.
    record.levels.clear();
    hud->drawGameUI();
}

TEST_F(ModeHud, TheGuildsRankingGoesOnAtTheRightEdge) {
    GuildMessage message;
    message.members.clear();
    // The damage falls by 50,000 a place, so each member has a number to be found by: the
    // sixteenth has 900,000 - 750,000 = 150,000. Its label is level with the first one's, so a
    // column holds fifteen.
    for (uint64_t place = 0; place < 17; ++place)
        message.members.push_back({.userId = 900 + place, .bossDamage = 900'000 - 50'000 * place});
    message.load();
    GuildBossInfo& record = *account->guild.boss;
    record.value = record.maxHp = 2'000'000;
    for (NormalBattleInfo& deck : record.decks) copyStageDeck(deck);
    prepare(BATTLE_GUILD_BOSS);
    ASSERT_NO_FATAL_FAILURE(fight());
    savePicture("hud-guild-boss");

    const platform::Label* const first = label("900000");
    const platform::Label* const sixteenth = label("150000");
    ASSERT_TRUE(first && sixteenth);
    EXPECT_EQ(sixteenth->position.y, first->position.y);
    EXPECT_GT(sixteenth->position.x, graphics->screenCentre.x);

    // The record above refers into this object and must not be used from here on.
    account->guild.boss.reset();
    hud->drawGameUI();
}

}  // namespace
