/*
 * Applies the server's answers about gear to the account: currency totals, the number of
 * expansions and the history counts. The outcome of an enchantment goes to the hero screen. Values
 * not needed are read and dropped, to reach those behind them.
 */
#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Heroes/LobbyHeroManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "net/replies/GameReply.h"
#include "net/transport/BInPacket.h"

namespace {

void OnGearInvenExpandResult(BInPacket& packet) {
    UserDataManager::Instance()->set(ACCOUNT_JEWEL, packet.Get<int>());
    // The packet brings no number of expansions, so one is added to the local count.
    UserDataManager::Instance()->add(ACCOUNT_GEAR_EXPANSIONS, 1);
}

void OnSellGearResult(BInPacket& packet) {
    // Without this read, the gold would get the value of the int in front of it.
    packet.Get<int>();
    UserDataManager::Instance()->set(ACCOUNT_GOLD, packet.Get<int>());
}

void OnGearLevelUpResult(BInPacket& packet) {
    UserDataManager::Instance()->set(ACCOUNT_GOLD, packet.Get<int>());
    packet.Get<uint8_t>();
    packet.Get<int>();
}

void OnGearEnchantRequest(BInPacket& packet) {
    packet.Get<int>();
    packet.Get<int>();
    const int result = packet.Get<uint8_t>();
    packet.Get<uint8_t>();
    LobbyHeroManager* const screen = LobbyManager::Instance()->screen<LobbyHeroManager>();
    // Kept only while the hero screen is open; the history below counts the attempt in either case
    // and whatever the result.
    if (screen) screen->enchantResult = result;
    UserDataManager::Instance()->addHistories(HISTORY_GEAR_ENCHANTS, 1);
}

void OnGearGradeUpResult(BInPacket& packet) {
    UserDataManager::Instance()->set(ACCOUNT_GOLD, packet.Get<int>());
    UserDataManager::Instance()->addHistories(HISTORY_GEAR_EVOLUTIONS, 1);
}

}  // namespace

GameReplies gearReplies() {
    static constexpr GameReply replies[] = {
        {Message::GearInvenExpandResult, GameReply::CODED, OnGearInvenExpandResult},
        {Message::SellGearResult, GameReply::CODED, OnSellGearResult},
        {Message::GearLevelUpResult, GameReply::CODED, OnGearLevelUpResult},
        {Message::GearEnchantRequest, GameReply::CODED, OnGearEnchantRequest},
        {Message::GearGradeUpResult, GameReply::CODED, OnGearGradeUpResult},
    };
    return replies;
}
