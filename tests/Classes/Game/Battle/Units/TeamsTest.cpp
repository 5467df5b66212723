/*
 * Lets each team mode place its members and checks their position, facing, visibility and first
 * cooldowns. A test sets the type of the stage, fills a deck from the account's records or the
 * opponent's list of members, calls the matching function of units, and reads the result from the
 * hero panels, the opponent's units or the list of heroes.
 */
#include "tests/fixtures/BattleTest.h"
#include "tests/fixtures/GuildTest.h"

// The modes that put whole teams on the field.
class TeamsTest : public BattleTest {
protected:
    void SetUp() override {
        BattleTest::SetUp();
        graphics->aniScale = 1;
        hero = account->findHero(1);
        soldier = account->findUnit(1013);
        tamed = account->findUnit(UNIT_PIERROT);
        for (PlayerInfo* record : {hero, soldier, tamed}) record->set(PLAYER_OWNED, 1);
    }

    // From the first member's slot on.
    static void fill(NormalBattleInfo& deck, std::initializer_list<PlayerInfo*> records) {
        deck.clearSlots();
        // A null record still uses up its slot, so {hero, nullptr, soldier} fills the slots 1 and
        // 3 and leaves 2 empty.
        int slot = 1;
        for (PlayerInfo* record : records) {
            if (record) deck.addSlotIdx(record, slot);
            ++slot;
        }
    }

    // Figures are drawn facing either way, so flipping alone says nothing. One with shotDirection
    // set shoots left unflipped, one without it shoots left when flipped, and with both it shoots
    // right.
    static bool shootsLeft(const Player& unit) { return unit.facingFlipped != unit.shotDirection; }

    PlayerInfo* hero = nullptr;
    PlayerInfo* soldier = nullptr;
    PlayerInfo* tamed = nullptr;
};

TEST_F(TeamsTest, AColumnSpreadsOverTheGround) {
    // Columns are centred on 500 with 30 between neighbours. Four members get only 20, so that
    // they take up no more ground than three.
    const std::vector<float> columns[] = {{500}, {485, 515}, {470, 500, 530}, {470, 490, 510, 530}};
    for (const std::vector<float>& column : columns) {
        const int count = static_cast<int>(column.size());
        for (int i = 0; i < count; ++i)
            EXPECT_EQ(units->getGenPosYInHeroBattle(i, count), column[i]) << count;
    }
}

TEST_F(TeamsTest, OnlyTheFirstOfThePlayersLeagueTeamFights) {
    battle->stage.type = BATTLE_HERO;
    soldier->set(PLAYER_RES_KNOCKBACK, 15000);
    fill(account->heroBattle.deck, {hero, nullptr, soldier});
    units->addMyTeamForHeroBattle();

    const Player* const fighter = hud->heroPanel[0].hero;
    const Player* const waiting = hud->heroPanel[2].hero;
    ASSERT_TRUE(fighter && waiting);
    EXPECT_FALSE(hud->heroPanel[1].hero);
    EXPECT_EQ(units->mainHero, fighter);
    EXPECT_EQ(fighter->pos, (Vec2{1350, 500}));
    // The gap in the deck keeps its panel but takes up no ground: the soldier stands 100 behind
    // the first, not 200.
    EXPECT_EQ(waiting->pos, (Vec2{1250, 500}));
    EXPECT_TRUE(!fighter->invisible && waiting->invisible);
    // The 15000 of the record is capped at 10000 on the field.
    EXPECT_EQ(waiting->get(PLAYER_RES_KNOCKBACK), 10000);

    // The record keeps its full cooldown; the unit on the field starts with half of it, in the
    // skill as well as in the timer.
    const float halved = hero->skills[0].cooldownStart / 2;
    EXPECT_EQ(fighter->skills[0].cooldownStart, halved);
    EXPECT_EQ(fighter->getDelay(UNIT_TIMER_SKILL1), halved);
}

TEST_F(TeamsTest, TheOpponentsTeamFacesThePlayers) {
    battle->stage.type = BATTLE_HERO;
    HeroBattleInfo& league = account->heroBattle;
    league.opponent.level = 12;
    // Five members are one more than can take part. The soldier may appear three times because
    // each member gets a copy of its own.
    for (const PlayerInfo* record : {hero, tamed, soldier, soldier, soldier}) {
        league.opponent.members.emplace_back(std::make_unique<PlayerInfoForNet>())->copyFrom(*record);
    }
    league.opponent.members[0]->initSkill();
    units->addEnemyForHeroBattle();

    EXPECT_EQ(battle->stage.get(STAGE_INFO_ENEMY_LEVEL), 12);
    EXPECT_FALSE(units->units[4]) << "the fifth stays at home";
    for (int place = 0; place < 4; ++place) {
        const Player& member = *league.opponentUnits[place];
        // The leader at 1650 mirrors the player's at 1350 around 1500, and the others line up
        // behind him, away from the player.
        EXPECT_EQ(member.pos.x, 1650 + 100 * place);
        EXPECT_EQ(member.invisible, place > 0);
        EXPECT_TRUE(member.enemySide && shootsLeft(member)) << place;
    }
    const Player& leader = *league.opponentUnits[0];
    // The tolerance lets the leader wait between 0 and 2 longer than the halved cooldown.
    EXPECT_NEAR(leader.getDelay(UNIT_TIMER_SKILL1) - hero->skills[0].cooldownStart / 2, 1, 1.001);
}

TEST_F(TeamsTest, TheWorldBossesChallengersStandInTwoRanks) {
    battle->stage.type = BATTLE_WORLD_BOSS;
    fill(account->worldBoss.deck, {soldier, tamed});
    units->addPlayerForWorldBossBattle();

    // Here the panel has the number of the slot, 1 and 2, whereas the league puts slot 1 into
    // panel 0.
    ASSERT_TRUE(hud->heroPanel[1].hero && hud->heroPanel[2].hero);
    EXPECT_EQ(hud->heroPanel[1].hero->pos, (Vec2{1520, 485}));
    EXPECT_EQ(hud->heroPanel[2].hero->pos, (Vec2{1720, 515}));
    EXPECT_FALSE(units->mainHero);
}

TEST_F(TeamsTest, TheGuildsBossIsAttackedFromBothSides) {
    battle->stage.type = BATTLE_GUILD_BOSS;
    units->addPlayerForGuildBossBattle();
    EXPECT_FALSE(units->units[0]) << "there is no guild";

    // The guild has to be loaded first, since the next line dereferences its boss.
    GuildMessage().load();
    GuildBossInfo& record = *account->guild.boss;
    record.value = 5'000'000'000;
    record.maxHp = 8'000'000'000;
    fill(record.decks[0], {soldier});
    fill(record.decks[1], {tamed, soldier});
    units->addPlayerForGuildBossBattle();

    ASSERT_TRUE(units->boss);
    EXPECT_EQ(units->boss->pos, (Vec2{1500, 530}));
    // The record's 5,000,000,000 doesn't fit into 32 bits, so PLAYER_HP holds the largest int,
    // while hpShown and hpMax carry the real values as floats.
    EXPECT_EQ(units->boss->get(PLAYER_HP), 2'147'483'647);
    EXPECT_EQ(units->boss->hpShown, 5e9f);
    EXPECT_EQ(units->boss->hpMax, 8e9f);

    units->calDrawOrder();
    ASSERT_EQ(units->heroCount(), 3);
    for (const Player* member : units->heroes()) {
        // The two from the second deck come first in the list, which leaves index 2 for the one
        // from the first. Both sides stand 640 from the boss: 1500 + 640 = 2140 and 1500 - 640 =
        // 860.
        const bool supports = member != units->getHero(2);
        EXPECT_EQ(member->pos.x, supports ? 2140 : 860);
        EXPECT_EQ(shootsLeft(*member), supports);
        EXPECT_EQ(member->knockDirection, supports);
    }
}
