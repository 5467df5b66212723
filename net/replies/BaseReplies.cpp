/*
 * Brings the server's answers about the base into the account and onto the shown screen: upgrades,
 * production, harvests, attacks on the camp and tutorials. baseReplies ties each message to its
 * kind and, where there is one, its handler and label. Handlers read the fields strictly in packet
 * order, so a read whose value is dropped still moves on to the next field. The server sends new
 * totals; what was gained is worked out against the account, and hence before the total is stored.
 */
#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Heroes/LobbyCommanderManager.h"
#include "Classes/Game/Heroes/LobbyHeroManager.h"
#include "Classes/Game/Home/LobbyMain.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "Classes/Game/Sdk/AdbrixAnalytics.h"
#include "net/NetworkManager.h"
#include "net/replies/GameReply.h"
#include "net/replies/RewardBlocks.h"
#include "net/transport/BInPacket.h"

namespace {

void setMaterials(int material1, int material2) {
    UserDataManager::Instance()->set(ACCOUNT_MATERIAL1, material1);
    UserDataManager::Instance()->set(ACCOUNT_MATERIAL2, material2);
}

void takeMaterials(BInPacket& packet) {
    // Read into a variable first: as two arguments of one call, the reads would have no fixed
    // order and the materials could be swapped.
    const int material1 = packet.Get<int>();
    setMaterials(material1, packet.Get<int>());
}

// ---- Buildings, base units and gold storages ----

// What the shown screen works on.
PlayerInfo* selectedObject() {
    const LobbyManager& lobby = *LobbyManager::Instance();
    const auto* const commander = lobby.screen<LobbyCommanderManager>();
    const auto* const home = lobby.screen<LobbyMain>();
    // State and screen must both fit. Otherwise the result is nullptr, and the caller drops the
    // time it has read.
    if (lobby.screenState() == LOBBY_COMMANDER && commander) return commander->selectedObject;
    if (lobby.screenState() == LOBBY_HOME && home) return home->selectedRecord();
    return nullptr;
}

void OnObjectUpgradeResult(BInPacket& packet) {
    takeMaterials(packet);
    const auto end = packet.Get<uint64_t>();
    // With nothing selected only the end time is lost; the materials are stored already.
    if (PlayerInfo* const object = selectedObject()) object->workEnd = app::ULL2FT(end);
}

void takeUpgradeGold(BInPacket& packet) {
    const int gold = packet.Get<int>();
    LobbyMain* const home = LobbyManager::Instance()->screen<LobbyMain>();
    // The gain comes before the new total is stored. With 500 gold in the account and a total of
    // 650 it is 150; after the set it would be 0.
    if (home) home->upgradeGold = RewardBlocks::gainBy(ITEM_GOLD, gold);
    UserDataManager::Instance()->set(ACCOUNT_GOLD, gold);
}

void OnObjectUpgradeFinishResult(BInPacket& packet) {
    // Eight bytes that aren't used here but stand before the gold.
    packet.Get<uint64_t>();
    takeUpgradeGold(packet);
}

void OnObjectUpgradeFinishDirectlyResult(BInPacket& packet) {
    UserDataManager::Instance()->set(ACCOUNT_JEWEL, packet.Get<int>());
    takeUpgradeGold(packet);
    // The last field of this message, behind the jewels and the gold.
    UserDataManager::Instance()->set(ACCOUNT_FINISH_USED, packet.Get<uint8_t>());
}

void OnObjectProduceResult(BInPacket& packet) {
    const auto end = packet.Get<uint64_t>();
    const LobbyMain* const home = LobbyManager::Instance()->screen<LobbyMain>();
    // Production is shown on the home screen only, so the commander screen isn't asked as in
    // selectedObject.
    if (PlayerInfo* const building = home ? home->selectedRecord() : nullptr)
        building->workEnd = app::ULL2FT(end);
}

// ---- Harvests ----

// One gain is shown, the second material's only when there is none of the first.
void showHarvest(int material1, int material2) {
    LobbyMain* const home = LobbyManager::Instance()->screen<LobbyMain>();
    if (!home) return;

    for (const auto& [material, total] :
         {std::pair{ITEM_MATERIAL1, material1}, {ITEM_MATERIAL2, material2}}) {
        // If the account holds 100 and 50 and the totals are 120 and 80, 20 of the first is shown
        // and the loop ends. The 30 of the second are stored by takeHarvest all the same.
        const int gain = RewardBlocks::gainBy(material, total);
        if (gain > 0) return home->doShowHarvestInfo(material, gain);
    }
}

void takeHarvest(BInPacket& packet) {
    const int material1 = packet.Get<int>();
    const int material2 = packet.Get<int>();
    // Must precede setMaterials, or the gains would be measured against the new totals.
    showHarvest(material1, material2);
    setMaterials(material1, material2);
    // A set flag starts the supply shop's timer and opens the shop; without it both stay as they
    // are.
    if (!packet.Get<bool>()) return;

    UserDataManager::Instance()->setRemainTime(TIMER_SUPPLY_SHOP);
    UserDataManager::Instance()->setEventShopOpen(SHOP_SUPPLY, true);
}

// Harvests are reported before the continuation, unlike all else.
void OnObjectHarvestResult(BInPacket& packet) {
    packet.Get<uint64_t>();
    takeHarvest(packet);
    // Reported by hand, so the harvest rows in baseReplies have no label.
    AdbrixAnalytics::Instance()->retention("HARVEST");
}

void OnObjectHarvestDirectlyResult(BInPacket& packet) {
    // Here this field comes before the jewels, the other way round than in
    // OnObjectUpgradeFinishDirectlyResult. Each handler has to keep to the layout of its own
    // message.
    UserDataManager::Instance()->set(ACCOUNT_FINISH_USED, packet.Get<uint8_t>());
    UserDataManager::Instance()->set(ACCOUNT_JEWEL, packet.Get<int>());
    takeHarvest(packet);
    AdbrixAnalytics::Instance()->retention("HARVEST DIRECT");
}

// ---- The camp and the tutorials ----

// Somebody has attacked the camp.
void OnStorageStateChangedNotify(BInPacket& packet) {
    constexpr int plundered = 1;
    // In this case just one more number follows, and neither materials nor history change.
    if (packet.Get<bool>()) {
        packet.Get<uint64_t>();
        return;
    }
    // The two totals are there only in this state. They have to be read before the history, which
    // starts right behind them.
    if (packet.Get<uint8_t>() == plundered) takeMaterials(packet);
    UserDataManager::Instance()->campBattle.setHistoryForNet(packet);
}

// The screen has made the tutorial's gear by itself; the server knows it by this uid.
void takeTutorialGear(BInPacket& packet) {
    const ItemInfo gear(packet);
    const LobbyHeroManager* const screen = LobbyManager::Instance()->screen<LobbyHeroManager>();
    // Only the uid is taken over. Without a screen or a selected gear the reply has no effect.
    if (screen && screen->selectedGear) screen->selectedGear->uid = gear.uid;
}

// The player isn't told of a refusal.
void OnUpdateTutorialFlagResult(BInPacket& packet) {
    constexpr int firstGuideQuest = 0;
    NetworkManager* const network = NetworkManager::Instance();
    // Cleared for a refusal too, which ends here without running the continuation.
    network->busy = false;
    if (packet.Get<uint16_t>() != NetworkManager::success) return;

    // What follows this byte depends on it: materials and a number for the base, an item for the
    // two gear tutorials, nothing that is read for others.
    const int tutorial = packet.Get<uint8_t>();
    if (tutorial == TUTORIAL_BASE) {
        takeMaterials(packet);
        packet.Get<uint64_t>();
    } else if (tutorial == TUTORIAL_GEAR || tutorial == TUTORIAL_GEAR_GRADE) {
        takeTutorialGear(packet);
    }
    network->doNextAction();
    // Comes after the continuation, and only for the evolution tutorial.
    if (tutorial == TUTORIAL_EVOLUTION) UserDataManager::Instance()->doGuideQuestComplete(firstGuideQuest);
}

void OnLobbyEventCompleteResult(BInPacket& packet) {
    UserDataManager::Instance()->set(ACCOUNT_JEWEL, packet.Get<int>());
    UserDataManager::Instance()->set(ACCOUNT_INVASIONS_LEFT, packet.Get<uint8_t>());
    packet.Get<uint64_t>();
}

}  // namespace

// CODED handlers start behind the result code and don't look at it, while the OWN one reads the
// code and handles busy and the continuation by itself. The table is static, so it outlives the
// call even if GameReplies only points into it.
GameReplies baseReplies() {
    static constexpr GameReply replies[] = {
        {Message::ObjectUpgradeResult, GameReply::CODED, OnObjectUpgradeResult,
         "LOBBY OBJECT UPGRADE "},  // known with that blank
        {Message::ObjectUpgradeFinishResult, GameReply::CODED, OnObjectUpgradeFinishResult},
        {Message::ObjectUpgradeFinishDirectlyResult, GameReply::CODED, OnObjectUpgradeFinishDirectlyResult,
         "LOBBY OBJECT UPGRADE DIRECT"},
        {Message::ObjectProduceResult, GameReply::CODED, OnObjectProduceResult},
        {Message::ObjectHarvestResult, GameReply::CODED, OnObjectHarvestResult},
        {Message::ObjectHarvestDirectlyResult, GameReply::CODED, OnObjectHarvestDirectlyResult},
        {Message::StorageStateChangedNotify, GameReply::NOTICE, OnStorageStateChangedNotify},
        {Message::UpdateTutorialFlagResult, GameReply::OWN, OnUpdateTutorialFlagResult},
        {Message::LobbyEventCompleteResult, GameReply::CODED, OnLobbyEventCompleteResult, "LOBBY INVASION"},
        {Message::ChangeFaceResult, GameReply::CODED},
        {Message::ChangeGuestAccountResult, GameReply::CODED},
    };
    return replies;
}
