/*
 * Marks the fighters used when a subway run starts and pays out its rewards when it ends. The end
 * message gives gold and jewels as new totals, from which RewardBlocks works out the gains for the
 * popup.
 */
#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "net/replies/GameReply.h"
#include "net/replies/RewardBlocks.h"
#include "net/transport/BInPacket.h"

namespace {

void OnSubwayStartResult(BInPacket& packet) {
    packet.Get<uint8_t>();
    const _FILETIME time = app::ULL2FT(packet.Get<uint64_t>());
    const auto uses = packet.Get<uint8_t>();
    // Later floors leave the marks of the first start alone.
    if (account().infinity.started) return;  // the same run, a floor higher

    for (PlayerInfo* const fighter : account().infinity.deck.fighters()) {
        fighter->infinityLastUse = time;
        // The time goes to every fighter of the deck, the number of uses to heroes alone.
        if (fighter->get(PLAYER_KIND) == KIND_HERO) fighter->infinityUses = uses;
    }
}

void OnSubwayEndResult(BInPacket& packet) {
    constexpr int lost = 1;
    // After a loss no rewards are read, and the reward queue keeps its contents.
    if (packet.Get<uint8_t>() == lost) return;

    LobbyManager::Instance()->resetReward();
    // With 500 gold held and a total of 650, 150 is queued and 650 stored.
    RewardBlocks::newTotal(ITEM_GOLD, packet.Get<int>());
    RewardBlocks::newTotal(ITEM_JEWEL, packet.Get<int>());
    RewardBlocks::items(packet);
    RewardBlocks::finish();
}

}  // namespace

GameReplies infinityReplies() {
    static constexpr GameReply replies[] = {
        {Message::SubwayStartResult, GameReply::CODED, OnSubwayStartResult, "SUBWAY START"},
        {Message::SubwayEndResult, GameReply::CODED, OnSubwayEndResult},
    };
    return replies;
}
