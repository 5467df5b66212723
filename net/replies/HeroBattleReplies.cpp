/*
 * Follows a run of hero battles through its messages: entering, starting, the end of each battle,
 * continuing and stopping. Everything lands in the account's heroBattle, which holds the league,
 * the rankings, the opponent and the current run, and in a few of the account's counters. After a
 * battle the first byte chooses between two layouts, one for a finished run and one for a victory
 * that lets it go on. Values that nobody stores are still read, since the next field starts where
 * the last one ended.
 */
#include "Classes/Game/Account/UserDataManager.h"
#include "net/NetworkManager.h"
#include "net/replies/GameReply.h"
#include "net/replies/RewardBlocks.h"
#include "net/transport/BInPacket.h"

namespace {

void OnGetMuhanWarLeagueTopRankersResult(BInPacket& packet) {
    account().heroBattle.deck.setTopRankerInfoForNet(packet);
}

// What comes unasked is the ranking of the player's own league.
void readOwnRanking(BInPacket& packet) {
    // Without the flag no ranking follows, and the earlier one stays.
    if (!packet.Get<bool>()) return;

    HeroBattleInfo& battle = account().heroBattle;
    battle.deck.setTopRankerInfoForNet(packet);
    // Remembers which league the list belongs to. The league number comes from the account, not
    // from the ranking block, so the account's league must be up to date before this.
    battle.rankersLeague = battle.deck.league.league;
}

void OnEnterMuhanWarResult(BInPacket& packet) {
    // Fills the league that readOwnRanking then refers to, so it has to come first.
    NormalBattleInfo::setUserInfoForNet(account().heroBattle.deck.league, packet);
    readOwnRanking(packet);
    account().set(ACCOUNT_HERO_BATTLE_LEFT, packet.Get<uint8_t>());
}

void OnMuhanWarBattleStartResult(BInPacket& packet) {
    account().heroBattle.opponent.init(packet);
    account().set(ACCOUNT_HERO_BATTLE_LEFT, packet.Get<uint8_t>());
    // Counts started battles; a continuation brings a new opponent without counting here.
    account().addHistories(HISTORY_HERO_BATTLES_STARTED, 1);
}

void readRunOver(BInPacket& packet) {
    HeroBattleInfo& battle = account().heroBattle;
    battle.deck.league.rank = packet.Get<uint32_t>();
    battle.deck.league.score = packet.Get<uint32_t>();
    const int coins = packet.Get<int>();
    // The message has the new balance, so the gain must be worked out before the balance is
    // overwritten. With 120 coins held and 150 in the message the run earned 30; after the set it
    // would come out as 0.
    battle.run.coins = RewardBlocks::gainBy(ITEM_BATTLE_COIN, coins);
    account().set(ACCOUNT_BATTLE_COIN, coins);
}

void readVictory(BInPacket& packet) {
    HeroBattleInfo::Run& run = account().heroBattle.run;
    packet.Get<bool>();
    run.streak = packet.Get<uint16_t>();
    run.continueValue = packet.Get<int>();
    packet.Get<int>();
    packet.Get<int>();
    // These coins belong to the run. The account's balance stays as it is until the run is over or
    // stopped.
    run.coins = packet.Get<int>();
    run.runValue = packet.Get<int>();
    account().addHistories(HISTORY_HERO_BATTLES, 1);
}

// The continuation comes before the end of the message.
void OnMuhanWarBattleEndResult(BInPacket& packet) {
    NetworkManager& network = *NetworkManager::Instance();
    // This entry is marked OWN: the handler checks the error and continues by itself. After an
    // error nothing more is read and doNextAction isn't called from here.
    if (network.CHECK_ERROR(packet)) return;

    // 1 means that the run is over; any other value is read as a victory.
    const bool runOver = packet.Get<uint8_t>() == 1;
    runOver ? readRunOver(packet) : readVictory(packet);
    // The continuation finds rank, score and coins already stored, but not yet the new ranking,
    // which is read after it.
    network.doNextAction();
    if (runOver) readOwnRanking(packet);
}

void OnMuhanWarBattleContinueResult(BInPacket& packet) { account().heroBattle.opponent.init(packet); }

void OnMuhanWarBattleStopResult(BInPacket& packet) {
    MuhanWarUserInfo& league = account().heroBattle.deck.league;
    // Read past, so that the score starts at the right byte.
    packet.Get<uint16_t>();
    league.score = packet.Get<uint32_t>();  // the other way round than at the end of a battle
    league.rank = packet.Get<uint32_t>();
    account().set(ACCOUNT_BATTLE_COIN, packet.Get<int>());
}

}  // namespace

GameReplies heroBattleReplies() {
    static constexpr GameReply replies[] = {
        {Message::GetMuhanWarLeagueTopRankersResult, GameReply::CODED, OnGetMuhanWarLeagueTopRankersResult},
        {Message::EnterMuhanWarResult, GameReply::ENTRY, OnEnterMuhanWarResult},
        {Message::MuhanWarBattleStartResult, GameReply::CODED, OnMuhanWarBattleStartResult,
         "HERO BATTLE START"},
        {Message::MuhanWarBattleEndResult, GameReply::OWN, OnMuhanWarBattleEndResult},
        {Message::MuhanWarBattleContinueResult, GameReply::CODED, OnMuhanWarBattleContinueResult},
        {Message::MuhanWarBattleStopResult, GameReply::CODED, OnMuhanWarBattleStopResult},
    };
    return replies;
}
