/*
 * Reads the reward blocks that replies share, changes the account by them and queues them in the
 * LobbyManager for the popup. A reply calls start first, then the blocks in the order of its
 * message, and finish last; takeAll does this for a message that has them all. A currency arrives
 * either as gain and total or as a total alone, whose gain is worked out from the balance still
 * held.
 */
#include "net/replies/RewardBlocks.h"

#include <algorithm>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "net/transport/BInPacket.h"

namespace {

// Currencies have no uid, so 0 stands where item() passes one.
void queue(eItemId item, int gain) { LobbyManager::Instance()->addReward(item, gain, 0); }

}  // namespace

namespace RewardBlocks {

void start() {
    // Anything queued before this is lost, so it must precede the first block.
    LobbyManager::Instance()->resetReward();
    UserDataManager::Instance()->resetOpenContentsIdx();
}

void finish() {
    UserDataManager::Instance()->checkRewardOpen();
    UserDataManager::Instance()->checkUpgrade();
}

void takeAll(BInPacket& packet) {
    start();
    allCurrencies(packet);
    experience(packet);
    items(packet);
    UserDataManager::Instance()->setGearRewardForNet(packet, true);
    UserDataManager::Instance()->setObjcetDataForNet(packet);
    finish();
}

void currencies(BInPacket& packet, std::initializer_list<eItemId> items) {
    for (const eItemId item : items) {
        // Stamina has 16 bits in the message and the other currencies 32, for the gain as well as
        // the total.
        const auto number = [&] { return item == ITEM_STAMINA ? packet.Get<uint16_t>() : packet.Get<int>(); };
        const int gain = number();
        // No total follows a gain of 0. For gold and jewels the numbers 0, 5, 105 mean no change
        // of gold, and 5 jewels more, making 105. Reading a total after the 0 would take the 5 for
        // it.
        if (gain == 0) continue;

        UserDataManager::Instance()->set(balanceOf(item).value(), number());
        queue(item, gain);
    }
}

void allCurrencies(BInPacket& packet) {
    currencies(packet, {ITEM_GOLD, ITEM_JEWEL, ITEM_BATTLE_COIN, ITEM_WORLD_BOSS_COIN, ITEM_GUILD_COIN,
                        ITEM_MATERIAL1, ITEM_MATERIAL2, ITEM_STAMINA});
}

bool experience(BInPacket& packet) {
    const int gain = packet.Get<int>();
    // The level and the rest are in the message only after a gain, so nothing more may be read
    // here.
    if (gain == 0) return false;

    // The account counts level and rest by itself.
    packet.Get<uint8_t>();
    packet.Get<int>();
    UserDataManager::Instance()->addAccountExp(gain);
    queue(ITEM_ACCOUNT_EXP, gain);
    return true;
}

void item(BInPacket& packet) {
    const int code = packet.Get<int>();
    const auto uid = packet.Get<uint64_t>();
    const int amount = packet.Get<int>();
    // Queued for the popup first, then given to the account.
    LobbyManager::Instance()->addReward(code, amount, uid);
    LobbyManager::Instance()->doGiveReward(code, uid, amount);
}

void items(BInPacket& packet) {
    for (int left = packet.Get<uint8_t>(); left > 0; --left) item(packet);
}

void newTotal(eItemId item, int total) {
    // Must come before the balance is set, or the gain would be 0. A fall from 100 to 80 queues
    // nothing, but 80 is still stored.
    const int gain = gainBy(item, total);
    if (gain > 0) queue(item, gain);
    UserDataManager::Instance()->set(balanceOf(item).value(), total);
}

int gainBy(eItemId item, int total) {
    return total - UserDataManager::Instance()->get(balanceOf(item).value());
}

}  // namespace RewardBlocks
