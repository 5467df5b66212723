/*
 * Takes the server's answers about camp battles and camp missions and writes them into the
 * account, the lobby's rewards and the open mission screen. Fields are read in the order in which
 * they were sent, so a value nobody wants is still read to reach the next one. The opponent, the
 * spoils and the credited number stay in the account's campBattle, where the handlers for
 * searching, starting and ending a battle share them. campReplies() gives the table of handlers to
 * findReply().
 */
#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "Classes/Game/Modes/Screens/LobbyCampMissionManager.h"
#include "net/replies/GameReply.h"
#include "net/replies/RewardBlocks.h"
#include "net/transport/BInPacket.h"

namespace {

// ---- Camp battle ----

void OnEnterCampBattleResult(BInPacket& packet) {
    packet.Get<int>();
    packet.Get<int>();
    account().set(ACCOUNT_CAMP_TICKETS, packet.Get<uint8_t>());
    account().campBattle.credited = packet.Get<uint8_t>();
    account().campBattle.loadBattleLog();  // the tickets tell it whether a new day has begun
    account().setAutoCampBattleDeck();
}

void readOpponent(BInPacket& packet) {
    // The constructor takes the opponent's fields out of the packet, so callers read what follows
    // them after this call. The previous opponent is let go here.
    account().campBattle.opponent = std::make_unique<ClientUserInfoEx>(packet);
}

void OnCampBattleSearchResult(BInPacket& packet) {
    readOpponent(packet);
    account().campBattle.searchPrice = packet.Get<int>();
}

void OnCampBattleReSearchResult(BInPacket& packet) {
    readOpponent(packet);
    // The gold total stands before the price; with the two reads swapped, each number would land
    // in the other's place.
    account().set(ACCOUNT_GOLD, packet.Get<int>());
    account().campBattle.searchPrice = packet.Get<int>();
}

void startBattle(BInPacket& packet) {
    CampBattleInfo& camp = account().campBattle;
    readOpponent(packet);
    // campBattle holds no spoils from here until readPlunder() fills them in.
    camp.material1 = camp.material2 = camp.gold = 0;
    account().set(ACCOUNT_CAMP_TICKETS, packet.Get<uint8_t>());
}

void OnCampBattleStartResult(BInPacket& packet) {
    startBattle(packet);
    // Stays false until OnCampBattleEndResult() sets it again.
    account().campBattle.advance = false;
    account().addHistories(HISTORY_CAMP_BATTLES_STARTED, 1);
}

void OnCampBattleRevengeResult(BInPacket& packet) { startBattle(packet); }

// Of what is plundered both the gain and the new total come.
void readPlunder(BInPacket& packet) {
    CampBattleInfo& camp = account().campBattle;
    // The gain goes to campBattle and the total to the account; nothing is added up here. With 200
    // gold won and 5200 owned afterwards, camp.gold becomes 200 and ACCOUNT_GOLD 5200.
    camp.gold = packet.Get<int>();
    account().set(ACCOUNT_GOLD, packet.Get<int>());
    const int jewels = packet.Get<int>();
    account().set(ACCOUNT_JEWEL, packet.Get<int>());
    camp.material1 = packet.Get<int>();
    account().set(ACCOUNT_MATERIAL1, packet.Get<int>());
    camp.material2 = packet.Get<int>();
    account().set(ACCOUNT_MATERIAL2, packet.Get<int>());

    // Emptied first, so that rewards from before don't mix with those of this battle. Jewels go
    // straight into this list because they are not kept in campBattle, and a gain of 0 adds no
    // entry.
    LobbyManager::Instance()->resetReward();
    if (jewels != 0) LobbyManager::Instance()->addReward(ITEM_JEWEL, jewels, 0);
    RewardBlocks::items(packet);
}

void readVictory(BInPacket& packet) {
    // Read here because it comes first in the packet, but stored after checkUpgrade(), so that
    // what a new day changes there can't overwrite it.
    const int camps = packet.Get<uint8_t>();
    readPlunder(packet);
    account().checkUpgrade();  // after midnight this starts the day that the victory counts for
    account().campBattle.credited = camps;
    // The flag tells whether a mail follows.
    if (packet.Get<bool>()) account().addMail(packet);
}

// After a defeat the spoils copied here are the zeros set by OnCampBattleEndResult(). The state
// follows the server's answer, while the history count follows the won mark that the entry already
// has.
void setResult(CampBattleInfo::BATTLESTAGELOG& log, bool credited) {
    CampBattleInfo& camp = account().campBattle;
    if (credited) log.state = CampBattleInfo::LOG_WON;
    log.material1 = camp.material1;
    log.material2 = camp.material2;
    log.gold = camp.gold;
    log.ownDeck.totalPower = camp.deck.getTotalPower();
    if (camp.opponent) log.opponent.totalPower = camp.opponent->getTotalPower();
    if (log.won) account().addHistories(HISTORY_CAMP_BATTLES, 1);
}

// Heroes may fight a few times a day, all others once.
void removeTired(NormalBattleInfo& deck) {
    for (const PlayerInfo* record : deck.fighters()) {
        // With heroUses at 3, a hero with campUses 2 stays in the deck and one with 3 leaves it.
        const bool canGoOn = record->get(PLAYER_KIND) == KIND_HERO && record->campUses < PlayerInfo::heroUses;
        if (!canGoOn) deck.removeSlot(record);
    }
}

void OnCampBattleEndResult(BInPacket& packet) {
    CampBattleInfo& camp = account().campBattle;
    camp.material1 = camp.material2 = camp.gold = 0;
    // 0 stands for a victory, and only then do the spoils follow in the packet.
    const bool won = packet.Get<uint8_t>() == 0;
    if (won) readVictory(packet);
    if (CampBattleInfo::BATTLESTAGELOG* const log = camp.currentBattle()) setResult(*log, won);

    // Has to come after setResult(), which logs the power of the deck as it fought.
    removeTired(camp.deck);
    camp.saveBattleLog();
    camp.advance = true;
    account().setAutoCampBattleDeck();
}

void OnCampBattleRankerResult(BInPacket& packet) {
    auto& rankers = account().campBattle.rankers;
    rankers.clear();
    // Having been cleared, the list gets fresh elements here; without that, Decode() would run on
    // the rankers of the last answer.
    rankers.resize(packet.Get<uint8_t>());
    for (CampBattleRankerInfo& ranker : rankers) ranker.Decode(packet);
}

// ---- Camp missions ----

LobbyCampMissionManager* missionScreen() {
    return LobbyManager::Instance()->screen<LobbyCampMissionManager>();
}

void OnCampMissionStartResult(BInPacket& packet) {
    const _FILETIME endTime = app::ULL2FT(packet.Get<uint64_t>());
    // The answer may find another screen open or no mission selected; the end time is then
    // dropped.
    CampMissionInfo* const mission = missionScreen() ? missionScreen()->selectedMission : nullptr;
    if (mission) mission->endTime = endTime;
}

void OnCampMissionEndResult(BInPacket& packet) {
    const bool success = packet.Get<bool>();
    if (missionScreen()) missionScreen()->result.success = success;
    if (!success) return;

    // Braces evaluate their values from left to right, so the three reads follow the packet. As
    // arguments in parentheses their order would not be guaranteed.
    const LobbyCampMissionManager::Result result{success, packet.Get<uint16_t>(), packet.Get<uint8_t>(),
                                                 packet.Get<uint8_t>()};
    if (missionScreen()) missionScreen()->result = result;

    RewardBlocks::start();
    RewardBlocks::currencies(packet, {ITEM_GOLD, ITEM_JEWEL});
    RewardBlocks::experience(packet);
    // A call of its own, because the stamina comes after the experience in the packet.
    RewardBlocks::currencies(packet, {ITEM_STAMINA});
    RewardBlocks::items(packet);
    account().setObjcetDataForNet(packet);
    RewardBlocks::finish();
}

}  // namespace

GameReplies campReplies() {
    // Static, since the returned span and the pointers that findReply() keeps refer to these rows
    // for as long as the program runs.
    static constexpr GameReply replies[] = {
        {Message::EnterCampBattleResult, GameReply::ENTRY, OnEnterCampBattleResult},
        {Message::CampBattleDeckChangedResult},
        {Message::CampBattlBaseUnitDeckChangedResult},
        {Message::CampBattleSearchResult, GameReply::CODED, OnCampBattleSearchResult},
        {Message::CampBattleReSearchResult, GameReply::CODED, OnCampBattleReSearchResult},
        {Message::CampBattleStartResult, GameReply::CODED, OnCampBattleStartResult, "CAMP BATTLE START"},
        {Message::CampBattleRevengeResult, GameReply::CODED, OnCampBattleRevengeResult},
        {Message::CampBattleEndResult, GameReply::CODED, OnCampBattleEndResult},
        {Message::CampBattleRankerResult, GameReply::UNCODED, OnCampBattleRankerResult},
        {Message::CampMissionStartResult, GameReply::CODED, OnCampMissionStartResult},
        {Message::CampMissionEndResult, GameReply::CODED, OnCampMissionEndResult},
    };
    return replies;
}
