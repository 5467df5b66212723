/*
 * Brings the server's answers on the world boss and the boss dungeon into the account's two battle
 * records. An entry fills the record, a start updates the tries left or the histories, and an end
 * adds the result and the winnings. The two families of world boss messages write to the same
 * record but differ in their fields, so their handlers can't be exchanged. Rewards to be shown go
 * through LobbyManager, whose list is reset before a new one is filled.
 */
#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "net/replies/GameReply.h"
#include "net/replies/RewardBlocks.h"
#include "net/transport/BInPacket.h"

namespace {

// ---- World boss: the messages about its HP call it the share boss ----

void readRankersAndEntries(BInPacket& packet) {
    // Without the flag the packet has no rankers, and those from before stay.
    if (packet.Get<bool>()) account().worldBoss.deck.setTopRankerInfoForNet(packet);
    account().set(ACCOUNT_WORLD_BOSS_LEFT, packet.Get<uint8_t>());
}

void OnEnterWorldBossResult(BInPacket& packet) {
    WorldBossBattleInfo& boss = account().worldBoss;
    boss.rank = packet.Get<int>();
    boss.totalDamage = packet.Get<uint32_t>();
    readRankersAndEntries(packet);
}

void OnWorldBossBattleStartResult(BInPacket& packet) {
    account().set(ACCOUNT_WORLD_BOSS_LEFT, packet.Get<uint8_t>());
}

void OnWorldBossBattleEndResult(BInPacket& packet) {
    WorldBossBattleInfo& boss = account().worldBoss;
    // The damage is that of this battle and is added, while rank and coins are new values that
    // replace the old.
    boss.totalDamage += packet.Get<uint32_t>();
    boss.rank = packet.Get<int>();
    const int coins = packet.Get<int>();
    // Worked out before the set below, which would make the gain 0.
    boss.coinsGained = RewardBlocks::gainBy(ITEM_WORLD_BOSS_COIN, coins);
    account().set(ACCOUNT_WORLD_BOSS_COIN, coins);
}

void OnEnterShareBossResult(BInPacket& packet) {
    WorldBossBattleInfo& boss = account().worldBoss;
    boss.rank = packet.Get<int>();
    boss.totalDamage = packet.Get<uint32_t>();
    boss.bossRow = packet.Get<uint8_t>();
    boss.hpLeft = packet.Get<int64_t>();
    boss.bossCleared = packet.Get<bool>();
    boss.rewardTaken = packet.Get<bool>();
    boss.startDay();
    boss.entryTime = app::FTGetNow();
    readRankersAndEntries(packet);
}

// The HP sent are what is left, so they replace the old value and nothing is subtracted.
void OnShareBossHPNotify(BInPacket& packet) { account().worldBoss.hpLeft = packet.Get<int64_t>(); }

void OnShareBossBattleStartResult(BInPacket& packet) {
    account().worldBoss.hpLeft = packet.Get<int64_t>();
    account().set(ACCOUNT_WORLD_BOSS_LEFT, packet.Get<uint8_t>());
    account().addHistories(HISTORY_WORLD_BOSSES, 1);
}

void OnShareBossBattleEndResult(BInPacket& packet) {
    const auto damage = packet.Get<uint32_t>();
    // Without damage nothing more is read, and rank, total and coins stay as they are.
    if (damage == 0) return;

    WorldBossBattleInfo& boss = account().worldBoss;
    boss.totalDamage += damage;
    boss.rank = packet.Get<int>();
    // Here the server sends the gain itself and then the new total, so gainBy isn't needed as in
    // OnWorldBossBattleEndResult.
    boss.coinsGained = packet.Get<int>();
    account().set(ACCOUNT_WORLD_BOSS_COIN, packet.Get<int>());
    // The others come only with the next entry.
    boss.deck.rankPlayer(boss.rank, static_cast<uint32_t>(boss.totalDamage));
}

// Of all messages with stamina only this one counts it in 32 bits.
void readStamina(BInPacket& packet) {
    const int gain = packet.Get<int>();
    // The total is read only after a gain other than 0. With none, the next bytes already belong
    // to the items, and reading on would shift them all.
    if (gain == 0) return;
    account().set(ACCOUNT_STAMINA, packet.Get<int>());
    LobbyManager::Instance()->addReward(ITEM_STAMINA, gain, 0);
}

void OnShareBossRecvClearRewardRequest(BInPacket& packet) {
    // Comes first, so that the list holds this reward alone. The reads below follow the packet:
    // jewels, stamina, items.
    LobbyManager::Instance()->resetReward();
    RewardBlocks::currencies(packet, {ITEM_JEWEL});
    readStamina(packet);
    RewardBlocks::items(packet);
    account().worldBoss.rewardTaken = true;
    account().worldBoss.startDay();
}

// ---- Boss dungeon ----

void OnEnterBossDungeonResult(BInPacket& packet) {
    BossDungeonBattleInfo& dungeon = account().bossDungeon;
    dungeon.canEditDeck = packet.Get<bool>();
    const int lastOpen = packet.Get<uint8_t>();
    dungeon.stages.resize(packet.Get<uint8_t>());
    for (int i = 0; BossDungeonBattleInfo::Stage & stage : dungeon.stages) {
        // lastOpen counts from 0: with 2 and five stages, the stages 0, 1 and 2 are open, 3 and 4
        // are shut.
        stage.open = i++ <= lastOpen;
        stage.value = packet.Get<int>();
        packet.Get<int>();  // what it gives, and how many: the tables know
        packet.Get<int>();
    }
}

void OnBossDungeonBattleStartResult(BInPacket&) { account().addHistories(HISTORY_BOSS_DUNGEONS_STARTED, 1); }

void openNextStage(BossDungeonBattleInfo& dungeon) {
    const size_t next = dungeon.currentStage + 1;
    // Behind the last stage there is nothing to open: with five stages and currentStage 4, next is
    // 5 and fails the test.
    if (next < dungeon.stages.size()) dungeon.stages[next].open = true;
}

void OnBossDungeonBattleEndResult(BInPacket& packet) {
    enum Result { WON = 0, LOST = 1 };
    const int result = packet.Get<uint8_t>();
    // A lost battle uses up a try as well, so this comes before the return.
    account().add(ACCOUNT_BOSS_DUNGEON_LEFT, -1);
    if (result == LOST) return;

    openNextStage(account().bossDungeon);
    account().bossDungeon.canEditDeck = true;

    auto& rewards = LobbyManager::Instance()->rewardQueue;
    LobbyManager::Instance()->resetReward();
    // Both totals are in the packet whichever of them the stage pays in, so both have to be read.
    RewardBlocks::newTotal(ITEM_GOLD, packet.Get<int>());
    RewardBlocks::newTotal(ITEM_JEWEL, packet.Get<int>());
    // Has to happen before the item is read, as that may add an entry of its own, which pop_back
    // would then remove instead.
    if (rewards.size() > 1) rewards.pop_back();  // a stage pays in one of them
    if (packet.Get<bool>()) RewardBlocks::item(packet);

    account().saveForNet();
    account().setRemainTime(TIMER_BOSS_DUNGEON);
    // Rewards are taken for any result but LOST, yet only WON counts in the histories.
    if (result == WON) account().addHistories(HISTORY_BOSS_DUNGEONS, 1);
}

}  // namespace

// LeaveShareBossResult has neither kind nor handler, so nothing here reads its content.
GameReplies bossReplies() {
    static constexpr GameReply replies[] = {
        {Message::EnterWorldBossResult, GameReply::ENTRY, OnEnterWorldBossResult},
        {Message::WorldBossBattleStartResult, GameReply::CODED, OnWorldBossBattleStartResult,
         "WORLD BOSS START"},
        {Message::WorldBossBattleEndResult, GameReply::CODED, OnWorldBossBattleEndResult},
        {Message::EnterShareBossResult, GameReply::ENTRY, OnEnterShareBossResult},
        {Message::ShareBossHPNotify, GameReply::NOTICE, OnShareBossHPNotify},
        {Message::ShareBossBattleStartResult, GameReply::CODED, OnShareBossBattleStartResult},
        {Message::ShareBossBattleEndResult, GameReply::CODED, OnShareBossBattleEndResult},
        {Message::ShareBossRecvClearRewardRequest, GameReply::CODED, OnShareBossRecvClearRewardRequest},
        {Message::LeaveShareBossResult},
        {Message::EnterBossDungeonResult, GameReply::ENTRY, OnEnterBossDungeonResult},
        {Message::BossDungeonBattleStartResult, GameReply::CODED, OnBossDungeonBattleStartResult,
         "BOSS DUNGEON START"},
        {Message::BossDungeonBattleEndResult, GameReply::CODED, OnBossDungeonBattleEndResult},
    };
    return replies;
}
