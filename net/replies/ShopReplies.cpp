/*
 * Handles selling, the shops with lists of goods, and the offers for gold, stamina and jewels.
 * Lists of goods go to the account, offers to tables of the LobbyManager, and balances arrive as
 * new totals that replace the old ones. Templates carry what a message doesn't say: which shop it
 * concerns, or which table its rows fill and how a row is read.
 */
#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "Classes/Game/Sdk/ToastAnalytics.h"
#include "net/NetworkManager.h"
#include "net/replies/GameReply.h"
#include "net/replies/RewardBlocks.h"
#include "net/transport/BInPacket.h"

namespace {

// The kinds as the purchase reply numbers them; they decide how the rest of it is read.
enum eGoods { GOODS_MATERIAL1 = 1, GOODS_MATERIAL2 = 2, GOODS_ITEM = 3 };

void OnSellItemResult(BInPacket& packet) {
    UserDataManager::Instance()->set(ACCOUNT_GOLD, packet.Get<int>());
}

// ---- Shops with a list of goods ----

template <eShopKind kind>
void OnShopInfoResult(BInPacket& packet) {
    UserDataManager& account = *UserDataManager::Instance();
    // The flag tells whether a full list follows. Without one the stored goods stay, and the
    // supply shop alone has one more byte to read.
    if (packet.Get<bool>()) {
        account.setShopInfo(packet, kind, false);
    } else if (kind == SHOP_SUPPLY) {
        account.shops[kind].extra = packet.Get<uint8_t>();
    }
}

void OnShopBuyResult(BInPacket& packet) {
    // The message first says what was paid with and passes a number on for it, then what was
    // bought.
    const auto paidWith = static_cast<eAssetType>(packet.Get<uint8_t>());
    NetworkManager::Instance()->UpdateAsset(paidWith, packet.Get<int>());

    UserDataManager& account = *UserDataManager::Instance();
    // A material comes as its new total, an item as a block of its own. For any other kind nothing
    // more is read, while the payment above has been applied.
    switch (packet.Get<uint8_t>()) {
        case GOODS_MATERIAL1: account.set(ACCOUNT_MATERIAL1, packet.Get<int>()); break;
        case GOODS_MATERIAL2: account.set(ACCOUNT_MATERIAL2, packet.Get<int>()); break;
        case GOODS_ITEM: account.addItemForNet(packet); break;
    }
}

template <eShopKind kind>
void OnShopResetResult(BInPacket& packet) {
    UserDataManager::Instance()->set(ACCOUNT_JEWEL, packet.Get<int>());
    // The new list follows the jewels directly, without the flag that OnShopInfoResult reads
    // first.
    UserDataManager::Instance()->setShopInfo(packet, kind, false);
}

// ---- Jewels, gold and stamina ----

using ChargeOffer = LobbyManager::ChargeOffer;
using ChargeOffers = LobbyManager::ChargeOffers;

ChargeOffer readOffer(BInPacket& packet) {
    ChargeOffer offer;
    // The two numbers look alike in the packet, so their order is what tells amount from price.
    offer.amount = packet.Get<int>();
    offer.price = packet.Get<int>();
    return offer;
}

ChargeOffer readJewelOffer(BInPacket& packet) {
    ChargeOffer offer;
    offer.amount = packet.Get<int>();
    offer.bonus = packet.Get<int>();
    // These three have no place in the offer, but belong to the row: left unread, they would be
    // taken for the start of the next one.
    packet.Get<bool>();
    packet.Get<bool>();
    packet.Get<int>();
    return offer;
}

template <ChargeOffers LobbyManager::* offers, ChargeOffer (*read)(BInPacket&)>
void OnChargeInfoResult(BInPacket& packet) {
    // Rows are written into the lobby's own table, whose size doesn't change here.
    ChargeOffers& rows = LobbyManager::Instance()->*offers;
    const size_t count = packet.Get<uint8_t>();
    for (size_t i = 0; i < count; ++i) {
        const ChargeOffer offer = read(packet);
        // Each row is read even when the table has no room for it, which keeps the packet in step.
        // With 6 places, 8 rows fill them and drop two, and 4 rows leave the last two places as
        // they were.
        if (i < rows.size()) rows[i] = offer;
    }
}

void OnChargeGoldResult(BInPacket& packet) {
    UserDataManager& account = *UserDataManager::Instance();
    const int gold = packet.Get<int>();
    const int jewels = packet.Get<int>();

    // Both differences need the old balances, so they are taken before the sets at the end.
    // Falling from 100 jewels to 80 gives a gain of -20, hence 20 spent.
    const int spent = -RewardBlocks::gainBy(ITEM_JEWEL, jewels);
    const int gained = RewardBlocks::gainBy(ITEM_GOLD, gold);
    const int level = account.get(ACCOUNT_LEVEL);
    ToastAnalytics::Instance()->traceMoneyConsumption("CODE_USE_JEWEL", "0", spent, level);
    ToastAnalytics::Instance()->traceMoneyAcquisition("CODE_BUY_GOLD", "1", gained, level);

    account.set(ACCOUNT_GOLD, gold);
    account.set(ACCOUNT_JEWEL, jewels);
}

void OnChargeStaminaResult(BInPacket& packet) {
    // Both numbers are new totals. Stamina has 32 bits here, unlike in the reward blocks.
    UserDataManager::Instance()->set(ACCOUNT_STAMINA, packet.Get<int>());
    UserDataManager::Instance()->set(ACCOUNT_JEWEL, packet.Get<int>());
}

void OnChargeJewelResult(BInPacket& packet) {
    UserDataManager& account = *UserDataManager::Instance();
    account.set(ACCOUNT_JEWEL, packet.Get<int>());
    // Two fields without use stand between the jewels and the mileage.
    packet.Get<uint8_t>();
    packet.Get<int>();
    account.set(ACCOUNT_MILEAGE, packet.Get<int>());

    const bool opensShop = packet.Get<bool>();
    // Without the flag, a shop that is already open keeps its timer and its state.
    if (!opensShop) return;

    // A list lasts half an hour from its start: with this one the shop stays open for an hour.
    account.timers[TIMER_JEWEL_EVENT_SHOP] = app::FTAddMin(app::FTGetNow(), 30);
    account.setEventShopOpen(SHOP_JEWEL_EVENT, true);
}

void OnUseJewelMileageResult(BInPacket& packet) {
    UserDataManager::Instance()->set(ACCOUNT_MILEAGE, packet.Get<int>());
    // The popup shows this item alone, so what was queued before is dropped.
    LobbyManager::Instance()->resetReward();
    RewardBlocks::item(packet);
}

}  // namespace

GameReplies shopReplies() {
    // Purchases in all five shops share one handler, since the message itself says what was paid
    // and bought. Lists and resets need the kind of shop as a template argument.
    static constexpr GameReply replies[] = {
        {Message::SellItemResult, GameReply::CODED, OnSellItemResult},

        {Message::SupplyShopInfoResult, GameReply::UNCODED, OnShopInfoResult<SHOP_SUPPLY>},
        {Message::JewelEventShopInfoResult, GameReply::UNCODED, OnShopInfoResult<SHOP_JEWEL_EVENT>},
        {Message::BattleCoinShopInfoResult, GameReply::UNCODED, OnShopInfoResult<SHOP_BATTLE_COIN>},
        {Message::WorldBossShopInfoResult, GameReply::UNCODED, OnShopInfoResult<SHOP_WORLD_BOSS>},
        {Message::GuildShopInfoResult, GameReply::UNCODED, OnShopInfoResult<SHOP_GUILD>},

        {Message::SupplyShopBuyResult, GameReply::CODED, OnShopBuyResult},
        {Message::JewelEventShopBuyResult, GameReply::CODED, OnShopBuyResult},
        {Message::BattleCoinShopBuyResult, GameReply::CODED, OnShopBuyResult},
        {Message::WorldBossShopBuyResult, GameReply::CODED, OnShopBuyResult},
        {Message::GuildShopBuyResult, GameReply::CODED, OnShopBuyResult},

        {Message::BattleCoinShopResetResult, GameReply::CODED, OnShopResetResult<SHOP_BATTLE_COIN>},
        {Message::WorldBossShopResetResult, GameReply::CODED, OnShopResetResult<SHOP_WORLD_BOSS>},
        {Message::GuildShopResetResult, GameReply::CODED, OnShopResetResult<SHOP_GUILD>},

        {Message::ChargeGoldShopInfoResult, GameReply::UNCODED,
         OnChargeInfoResult<&LobbyManager::goldOffers, readOffer>},
        {Message::ChargeStaminaShopInfoResult, GameReply::UNCODED,
         OnChargeInfoResult<&LobbyManager::staminaOffers, readOffer>},
        {Message::JewelShopInfoResult, GameReply::UNCODED,
         OnChargeInfoResult<&LobbyManager::jewelOffers, readJewelOffer>},
        {Message::ChargeGoldResult, GameReply::CODED, OnChargeGoldResult},
        {Message::ChargeStaminaResult, GameReply::CODED, OnChargeStaminaResult},
        {Message::ChargeJewelResult, GameReply::CODED, OnChargeJewelResult},
        {Message::UseJewelMileageResult, GameReply::CODED, OnUseJewelMileageResult},
    };
    return replies;
}
