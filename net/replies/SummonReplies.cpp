/*
 * Turns five server replies about summons into changes to the shop screen, the account and the
 * lobby's reward queue. The two info replies share one template that fills in prices, and the two
 * buy replies share takePulls, which is told which timer and which queueing function to use. Each
 * handler reads its fields in wire order, so even a field without use has to be read to keep the
 * later ones in place.
 */
#include <utility>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "Classes/Game/Shop/LobbyNewShopManager.h"
#include "net/replies/GameReply.h"
#include "net/replies/RewardBlocks.h"
#include "net/transport/BInPacket.h"

namespace {

using Summons = LobbyNewShopManager::Summons;

// The member pointer picks the list to fill at compile time, so unit and gear summons use the same
// reading code.
template <Summons LobbyNewShopManager::* summons>
void OnSummonInfoResult(BInPacket& packet) {
    LobbyNewShopManager* const shop = LobbyManager::Instance()->screen<LobbyNewShopManager>();
    const size_t count = packet.Get<uint8_t>();
    for (size_t i = 0; i < count; ++i) {
        const int currency = packet.Get<int>();
        const int price = packet.Get<int>();
        // The entry is read in full before this test, so a closed shop screen or more entries than
        // the list holds only drops the values and the packet stays aligned.
        if (shop && i < (shop->*summons).size()) (shop->*summons)[i] = {currency, price};

        // The shop shows no sales.
        packet.Get<uint16_t>();
        // A true flag means that an int and a 16-bit value follow. They have to be consumed here,
        // or the next entry's currency would be read from them.
        if (packet.Get<bool>()) {
            packet.Get<int>();
            packet.Get<uint16_t>();
        }
    }
}

void queueRewards(BInPacket& packet) {
    for (int left = packet.Get<uint8_t>(); left > 0; --left) {
        const int code = packet.Get<int>();
        const int amount = packet.Get<int>();
        LobbyManager::Instance()->addReward(code, amount, 0);
    }
}

void queueGear(BInPacket& packet) { UserDataManager::Instance()->setGearRewardForNet(packet, true); }

void takePulls(BInPacket& packet, eTimer freePull, void (*queuePulls)(BInPacket&)) {
    UserDataManager& account = *UserDataManager::Instance();
    account.set(ACCOUNT_GOLD, packet.Get<int>());
    account.set(ACCOUNT_JEWEL, packet.Get<int>());
    const _FILETIME lastFreePull = app::ULL2FT(packet.Get<uint64_t>());

    LobbyManager& lobby = *LobbyManager::Instance();
    lobby.resetReward();
    // The tests below take the queue's length for the number of pulls, so the reset has to come
    // before this call.
    queuePulls(packet);
    // The time is read from each buy reply but stored only after a single pull; with 11 rewards
    // queued the timer stays as it was.
    if (lobby.rewardQueue.size() == 1) account.timers[freePull] = lastFreePull;
    // Ten pulls bring an eleventh, which is shown first.
    if (lobby.rewardQueue.size() == 11) {
        // Only the two ends trade places: rewards A, B to J, K become K, B to J, A.
        std::swap(lobby.rewardQueue.front(), lobby.rewardQueue.back());
        lobby.elevenPull = true;
    }
}

void OnCellShopBuyResult(BInPacket& packet) {
    takePulls(packet, TIMER_UNIT_CHEST, queueRewards);
    // What was pulled, as it goes into the inventory.
    for (int left = packet.Get<uint8_t>(); left > 0; --left)
        UserDataManager::Instance()->addItemForNet(packet);
}

void OnGearShopBuyResult(BInPacket& packet) { takePulls(packet, TIMER_GEAR_CHEST, queueGear); }

void OnUseSummonTicketResult(BInPacket& packet) {
    LobbyManager& lobby = *LobbyManager::Instance();
    lobby.resetReward();
    queueGear(packet);
    queueRewards(packet);
    for (int left = packet.Get<uint8_t>(); left > 0; --left) {
        const int code = packet.Get<int>();
        const auto uid = packet.Get<uint64_t>();
        // Code and uid are read in statements of their own because C++ doesn't fix the order in
        // which arguments are evaluated. Only one read may stay inside the call.
        lobby.doGiveReward(code, uid, packet.Get<int>());
    }
    RewardBlocks::newTotal(ITEM_STAMINA, packet.Get<int>());
    UserDataManager::Instance()->checkUpgrade();
}

}  // namespace

GameReplies summonReplies() {
    static constexpr GameReply replies[] = {
        {Message::CellShopInfoResult, GameReply::UNCODED,
         OnSummonInfoResult<&LobbyNewShopManager::unitSummons>},
        {Message::CellShopBuyResult, GameReply::CODED, OnCellShopBuyResult},
        {Message::GearShopInfoResult, GameReply::UNCODED,
         OnSummonInfoResult<&LobbyNewShopManager::gearSummons>},
        {Message::GearShopBuyResult, GameReply::CODED, OnGearShopBuyResult},
        {Message::UseSummonTicketResult, GameReply::CODED, OnUseSummonTicketResult},
    };
    return replies;
}
