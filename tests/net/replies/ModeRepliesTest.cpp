/*
 * Checks the replies of the game modes: hero battle, world boss, boss dungeon, warigari and
 * infinity. Most tests follow a mode from entry through start to end, so attempts, coins and
 * damage left by one reply are the base for the next. Rewards reach the queue in two ways: some
 * replies send the gain itself, others only a new total, from which the client subtracts what the
 * account had. The first byte of an end reply often gives the outcome and decides which fields
 * follow.
 */
#include "Classes/Game/Dialogue/DialogueManager.h"
#include "tests/fixtures/ReplyTest.h"

namespace {

class ModeReplies : public ReplyTest {
protected:
    int value(eAccountStat slot) const { return account->get(slot); }
    // Times set by the client are compared with this exactly, which needs a clock that doesn't
    // move on between the reply and the check.
    uint64_t now() const { return app::FT2ULL(app::FTGetNow()); }
};

TEST_F(ModeReplies, ARefusedEntryEndsItsTutorial) {
    DialogueManager* const dialogue = DialogueManager::Instance();
    for (const Message::Id id :
         {Message::EnterMuhanWarResult, Message::EnterWorldBossResult, Message::EnterShareBossResult,
          Message::EnterBossDungeonResult, Message::EnterCampBattleResult, Message::EnterWariGariResult}) {
        // The tutorial is started anew for each message, as the refusal before has just ended it.
        dialogue->init(TUTORIAL_HERO_BATTLE, true);
        // Built without success, because the result code 7 is the refusal. Nothing follows it.
        ServerMessage(id).u16(7).arrive();
        EXPECT_FALSE(dialogue->isDialogueRunning()) << id;
    }
}

// ---- Hero battle ----

TEST_F(ModeReplies, TheLeagueHasRanksAndScores) {
    const MuhanWarUserInfo& league = account->heroBattle.deck.league;
    const auto& rankers = account->heroBattle.deck.rankers;
    ServerMessage enter = success(Message::EnterMuhanWarResult);
    enter.u8(2).u32(4).u32(900).u8(1).u8(1).u8(2).u32(3).u32(4);
    // One ranker. The part from the u64 on describes a user, and has the same form as the opponent
    // in the battle replies further down.
    enter.u8(1).u8(1).u32(7000).u64(5).u8(0).text("Ann").u8(9).zeros(3);
    // The attempts left come last, so 3 also shows that the ranking before them was read to its
    // exact end.
    reply(enter.u8(3));
    EXPECT_EQ(league.league, 2);
    EXPECT_EQ(league.rank, 4u);
    EXPECT_EQ(league.score, 900u);
    ASSERT_EQ(rankers.size(), 1u);
    EXPECT_EQ(rankers[0].user->name, "Ann");
    EXPECT_EQ(value(ACCOUNT_HERO_BATTLE_LEFT), 3);

    // The same two numbers, but in turn.
    reply(success(Message::MuhanWarBattleStopResult).u16(1).u32(950).u32(3).u32(50));
    EXPECT_EQ(league.rank, 3u);
    EXPECT_EQ(league.score, 950u);
    EXPECT_EQ(value(ACCOUNT_BATTLE_COIN), 50);

    // A lost battle ends the run. The new ranking comes after the continuation.
    size_t rankersBefore = 0;
    // The action runs in the middle of the reply. By then the run's coins must be known, 75 - 50 =
    // 25 from the total of the stop reply, but the old ranking must still stand.
    network->setPostAction([&] {
        rankersBefore = rankers.size();
        EXPECT_EQ(account->heroBattle.run.coins, 25);
    });
    EXPECT_EQ(success(Message::MuhanWarBattleEndResult).u8(1).u32(6).u32(800).u32(75).u8(1).u8(0).arrive(),
              0);
    // It started at 0, so 1 also proves that the action was run.
    EXPECT_EQ(rankersBefore, 1u);
    EXPECT_TRUE(rankers.empty());
    EXPECT_EQ(league.rank, 6u);
    EXPECT_EQ(league.score, 800u);
    EXPECT_EQ(value(ACCOUNT_BATTLE_COIN), 75);
}

TEST_F(ModeReplies, AHeroBattleGoesOnWithTheNextOpponent) {
    HeroBattleInfo& battle = account->heroBattle;
    reply(success(Message::MuhanWarBattleStartResult).u64(5).u8(0).text("Ann").u8(9).zeros(3).u8(2));
    EXPECT_EQ(battle.opponent.name, "Ann");
    EXPECT_EQ(value(ACCOUNT_HERO_BATTLE_LEFT), 2);
    EXPECT_EQ(account->histories[HISTORY_HERO_BATTLES_STARTED], 1);

    // A first byte of 0 means the battle was won, and other fields follow than after a defeat: no
    // rank or score, but the streak and the run's values. continueValue comes first of the five
    // long numbers and runValue last; 15, just before it, becomes the run's coins.
    reply(
        success(Message::MuhanWarBattleEndResult).u8(0).u8(1).u16(3).u32(11).u32(13).u32(14).u32(15).u32(12));
    EXPECT_EQ(battle.run.streak, 3);
    EXPECT_EQ(battle.run.continueValue, 11);
    EXPECT_EQ(battle.run.runValue, 12);
    EXPECT_EQ(battle.run.coins, 15);
    EXPECT_EQ(account->histories[HISTORY_HERO_BATTLES], 1);

    // Continuing sends just the new opponent, without a number of attempts.
    reply(success(Message::MuhanWarBattleContinueResult).u64(6).u8(0).text("Bob").u8(9).zeros(3));
    EXPECT_EQ(battle.opponent.name, "Bob");
}

// ---- World boss ----

TEST_F(ModeReplies, AllPlayersHurtTheWorldBoss) {
    WorldBossBattleInfo& boss = account->worldBoss;
    // More than 32 bits hold, so a cut anywhere on the way would show in hpLeft.
    constexpr uint64_t hp = 5'000'000'000;
    // Rank 8, the 1000 damage done so far, the boss's row and its health, then the flags and the
    // attempts left.
    reply(success(Message::EnterShareBossResult).u32(8).u32(1000).u8(2).u64(hp).u8(0).u8(1).u8(0).u8(3));
    EXPECT_EQ(boss.rank, 8);
    EXPECT_EQ(boss.bossRow, 2);
    EXPECT_EQ(boss.hpLeft, 5'000'000'000);
    EXPECT_FALSE(boss.bossCleared);
    EXPECT_TRUE(boss.rewardTaken);
    // The reply has no time in it; the client notes its own.
    EXPECT_EQ(app::FT2ULL(boss.entryTime), now());
    EXPECT_EQ(value(ACCOUNT_WORLD_BOSS_LEFT), 3);

    notice(ServerMessage(Message::ShareBossHPNotify).u64(hp - 1));
    EXPECT_EQ(boss.hpLeft, 4'999'999'999);
    reply(success(Message::ShareBossBattleStartResult).u64(hp - 2).u8(2));
    EXPECT_EQ(boss.hpLeft, 4'999'999'998);
    EXPECT_EQ(value(ACCOUNT_WORLD_BOSS_LEFT), 2);
    EXPECT_EQ(account->histories[HISTORY_WORLD_BOSSES], 1);

    // More damage than 31 bits hold.
    reply(success(Message::ShareBossBattleEndResult).u32(3'000'000'000).u32(7).u32(20).u32(120));
    reply(success(Message::ShareBossBattleEndResult).u32(0));  // and nothing else
    // 1000 from the entry plus 3'000'000'000 plus 0. The reply of zero damage ends right there, so
    // rank and coins must keep the values of the one before.
    EXPECT_EQ(boss.totalDamage, 3'000'001'000);
    EXPECT_EQ(boss.rank, 7);
    EXPECT_EQ(boss.coinsGained, 20);
    EXPECT_EQ(value(ACCOUNT_WORLD_BOSS_COIN), 120);

    // The older battle sends only the coins' new total.
    reply(success(Message::WorldBossBattleEndResult).u32(500).u32(6).u32(150));
    EXPECT_EQ(boss.totalDamage, 3'000'001'500);
    // 150 - 120 = 30, whereas the newer reply named its gain of 20 itself.
    EXPECT_EQ(boss.coinsGained, 30);

    // The entry reply set this to true, so it has to be reset for the change to be seen.
    boss.rewardTaken = false;
    ServerMessage reward = success(Message::ShareBossRecvClearRewardRequest);
    // Jewels and stamina come as pairs of gain and new total. The queue gets the gains, the
    // account the totals.
    reward.u32(10).u32(110);
    reward.u32(5).u32(70'000);  // stamina, as wide as the others here
    reward.u8(1).u32(69001).u64(9).u32(4);
    reply(reward);
    EXPECT_TRUE(boss.rewardTaken);
    // Too large for 16 bits, so reading a narrower field would cut it and shift everything behind.
    EXPECT_EQ(value(ACCOUNT_STAMINA), 70'000);
    EXPECT_EQ(queue(), (std::vector<Reward>{{ITEM_JEWEL, 10}, {ITEM_STAMINA, 5}, {69001, 4}}));
    EXPECT_EQ(account->getItemAmount(69001), 4);
}

// ---- Boss dungeon ----

TEST_F(ModeReplies, ABossDungeonOpensStageByStage) {
    BossDungeonBattleInfo& dungeon = account->bossDungeon;
    const auto openStages = [&] {
        return std::ranges::count_if(dungeon.stages, &BossDungeonBattleInfo::Stage::open);
    };
    ServerMessage enter = success(Message::EnterBossDungeonResult);
    // The 2 is the index of the last open stage, so stages 0 to 2 are open, three of the five
    // listed.
    enter.u8(0).u8(2).u8(5);
    for (uint32_t i = 0; i < 5; i++) enter.u32(10 + i).u32(ITEM_GOLD).u32(100 * i);
    reply(enter);
    ASSERT_EQ(dungeon.stages.size(), 5u);
    EXPECT_EQ(openStages(), 3);
    EXPECT_EQ(dungeon.stages[3].value, 13);

    // Known amounts, from which the rewards below are worked out.
    account->set(ACCOUNT_BOSS_DUNGEON_LEFT, 5);
    account->set(ACCOUNT_GOLD, 100);
    account->set(ACCOUNT_JEWEL, 10);
    // The last open stage: winning it is what opens the next.
    dungeon.currentStage = 2;
    // A defeat ends after its outcome byte. It costs an attempt, but opens nothing.
    reply(success(Message::BossDungeonBattleEndResult).u8(1));  // lost
    EXPECT_EQ(value(ACCOUNT_BOSS_DUNGEON_LEFT), 4);
    EXPECT_EQ(openStages(), 3);
    EXPECT_FALSE(dungeon.canEditDeck);

    // Won: 400 - 100 = 300 gold. The jewels stay at 10, so they add no entry to the queue.
    reply(success(Message::BossDungeonBattleEndResult).u8(0).u32(400).u32(10).u8(1).u32(69001).u64(9).u32(2));
    EXPECT_EQ(value(ACCOUNT_BOSS_DUNGEON_LEFT), 3);
    EXPECT_EQ(openStages(), 4);
    EXPECT_TRUE(dungeon.canEditDeck);
    EXPECT_EQ(queue(), (std::vector<Reward>{{ITEM_GOLD, 300}, {69001, 2}}));
    EXPECT_EQ(account->histories[HISTORY_BOSS_DUNGEONS], 1);
    EXPECT_EQ(app::FT2ULL(account->timers[TIMER_BOSS_DUNGEON]), now());

    // Neither won nor lost: it pays, but doesn't count. No stage follows the last one.
    for (const int stage : {4, 200, -5}) {
        // Index 4 is the last of five stages, and 200 and -5 are outside the list. None may lead
        // to a write past its ends.
        dungeon.currentStage = stage;
        reply(success(Message::BossDungeonBattleEndResult).u8(2).u32(400).u32(20).u8(0));
    }
    EXPECT_EQ(openStages(), 4);
    // The jewels have been credited even so, and the history still counts one battle.
    EXPECT_EQ(value(ACCOUNT_JEWEL), 20);
    EXPECT_EQ(account->histories[HISTORY_BOSS_DUNGEONS], 1);
}

// ---- Warigari and infinity ----

TEST_F(ModeReplies, WarigariSendsStageEntriesAndGold) {
    reply(success(Message::EnterWariGariResult).u8(4).u8(3).u64(1000));
    EXPECT_EQ(value(ACCOUNT_WARIGARI_STAGE), 4);
    EXPECT_EQ(value(ACCOUNT_WARIGARI_LEFT), 3);
    // The start sends the attempts left and the time for the timer, not the stage.
    reply(success(Message::WariGariBattleStartResult).u8(2).u64(2000));
    EXPECT_EQ(value(ACCOUNT_WARIGARI_LEFT), 2);
    EXPECT_EQ(app::FT2ULL(account->timers[TIMER_WARIGARI]), 2000u);
    // 777 is the new total of gold, and the byte behind it the stage to go on with.
    reply(success(Message::WariGariBattleEndResult).u8(0).u32(777).u8(5));
    EXPECT_EQ(value(ACCOUNT_GOLD), 777);
    EXPECT_EQ(value(ACCOUNT_WARIGARI_STAGE), 5);
}

TEST_F(ModeReplies, AnInfinityRunTiresItsDeckOnce) {
    InfinityBattleInfo& mode = account->infinity;
    PlayerInfo* const hero = account->heroes[0].get();
    PlayerInfo* const unit = account->units[0].get();
    for (PlayerInfo* const record : {hero, unit}) record->set(PLAYER_OWNED, 1);
    // Leaves the deck with just the leader and one unit, so that both kinds of member can be told
    // apart below.
    mode.deck.clearSlots();
    mode.deck.setLeader(hero);
    ASSERT_TRUE(mode.deck.addSlotIdx(unit, 1));

    // Not started yet, so this reply tires the deck: the leader takes over the number of uses, 2,
    // while the unit keeps 0 and gets the time of use.
    mode.started = false;
    reply(success(Message::SubwayStartResult).u8(0).u64(1000).u8(2));
    EXPECT_EQ(hero->infinityUses, 2);
    EXPECT_EQ(unit->infinityUses, 0);
    EXPECT_EQ(app::FT2ULL(unit->infinityLastUse), 1000u);

    // The run is already under way. The reply brings a later time and a higher count, and both
    // must be ignored, or going on with a run would tire the deck again.
    mode.started = true;
    reply(success(Message::SubwayStartResult).u8(0).u64(2000).u8(3));
    EXPECT_EQ(hero->infinityUses, 2);
    EXPECT_EQ(app::FT2ULL(unit->infinityLastUse), 1000u);

    account->set(ACCOUNT_GOLD, 100);
    account->set(ACCOUNT_JEWEL, 10);
    // Gold falls from 100 to 90, which is no reward; jewels rise from 10 to 15, which queues 5.
    reply(success(Message::SubwayEndResult).u8(0).u32(90).u32(15).u8(1).u32(69001).u64(9).u32(2));
    EXPECT_EQ(value(ACCOUNT_GOLD), 90);
    EXPECT_EQ(queue(), (std::vector<Reward>{{ITEM_JEWEL, 5}, {69001, 2}}));
    // A defeat has nothing but its outcome, and leaves the queue as it was, with the two rewards
    // from before.
    reply(success(Message::SubwayEndResult).u8(1));
    EXPECT_EQ(queue().size(), 2u);
}

TEST_F(ModeReplies, StartsAreReported) {
    reply(success(Message::WorldBossBattleStartResult).u8(1));
    reply(success(Message::BossDungeonBattleStartResult));
    // Starts have a counter of their own, apart from the one the end of a battle raises.
    EXPECT_EQ(account->histories[HISTORY_BOSS_DUNGEONS_STARTED], 1);
    EXPECT_EQ(reports(),
              (std::vector<std::string>{"retention WORLD BOSS START", "retention BOSS DUNGEON START"}));
}

}  // namespace
