/*
 * Sends the answers of the shops through reply() and checks where their numbers end up: totals,
 * items and timers in the account, things to show in the lobby's reward queue, prices and offers
 * in their screens, products in the store. The messages are written field by field in the order
 * the readers expect, so a changed reader needs the same change here. Several tests send more
 * entries than there is room for, or none, to pin down the limits.
 */
#include "Classes/Game/Shop/IAPManager.h"
#include "Classes/Game/Shop/LobbyNewShopManager.h"
#include "tests/fixtures/ReplyTest.h"

class ShopReplies : public ReplyTest {
protected:
    static constexpr int cell = 60013;  // ten of them open a unit
    static constexpr int otherCell = 60014;
    static constexpr int gear = 701101;
    static constexpr uint64_t time = 133'000'000'000'000'000;

    static uint64_t ticks(int timer) { return app::FT2ULL(UserDataManager::Instance()->timers[timer]); }

    // Returns nothing, so a message that goes on after its gear is continued in a statement of its
    // own.
    static void putGear(ServerMessage& message, uint64_t uid) {
        message.u64(uid).u32(gear).u8(1).u32(0).u8(0);
    }

    // A list that started now, with one thing on sale.
    static void putShopList(ServerMessage& message) {
        message.u64(app::FT2ULL(app::FTGetNow())).u8(1).u32(cell).u16(5).u8(3).u32(100).u8(0);
    }
};

TEST_F(ShopReplies, SummonPricesFillTheirThreePlaces) {
    ServerMessage prices(Message::GearShopInfoResult);
    prices.u8(4);
    // Four prices meet three places, so the last has to be read and dropped. The sale in the
    // second adds six bytes, and 102 in the third place shows that these were read too.
    for (int i = 0; i < 4; ++i) {
        prices.u32(ITEM_JEWEL).u32(100 + i).u16(0).u8(i == 1);
        if (i == 1) prices.u32(50).u16(0);  // on sale
    }
    reply(prices);  // without a lobby

    lobby->makeScreen<LobbyNewShopManager>();
    reply(prices);
    EXPECT_EQ(lobby->screen<LobbyNewShopManager>()->gearSummons[2].price, 102);
    EXPECT_EQ(lobby->screen<LobbyNewShopManager>()->gearSummons[2].currency, ITEM_JEWEL);
    EXPECT_EQ(lobby->screen<LobbyNewShopManager>()->unitSummons[0].price, 0);
    lobby->release();
}

TEST_F(ShopReplies, PulledUnitsAreShownFromOneListAndKeptFromAnother) {
    // After gold, jewels and the time come two lists: the units to show, then the items to keep.
    // The shown amounts count up from 1, so that a change of order can be seen.
    const auto pull = [](int count) {
        ServerMessage message = success(Message::CellShopBuyResult).u32(10).u32(20).u64(time).u8(count);
        for (int i = 0; i < count; ++i) message.u32(i == 10 ? otherCell : cell).u32(i + 1);
        return message.u8(1).u32(cell).u64(9).u32(30);
    };

    reply(pull(10));
    EXPECT_EQ(account->get(ACCOUNT_GOLD), 10);
    EXPECT_EQ(account->get(ACCOUNT_JEWEL), 20);
    // The ten shown amounts add up to 55. None of them reaches the account, which takes the 30 of
    // the second list.
    EXPECT_EQ(account->getItemAmount(cell), 30);
    EXPECT_EQ(account->findItem(cell)->uid, 9);
    EXPECT_EQ(queue().size(), 10);
    EXPECT_FALSE(lobby->elevenPull);
    // Ten at once leave the timer alone. Further down a single pull sets it to the time in the
    // reply.
    EXPECT_EQ(ticks(TIMER_UNIT_CHEST), 0);

    // The last of eleven comes first.
    reply(pull(11));
    EXPECT_TRUE(lobby->elevenPull);
    // The first and the eleventh change places and the nine between them stay, which gives 11, 2
    // to 10, 1. The ten units of the pull before are gone from the queue.
    EXPECT_EQ(queue()[0], (Reward{otherCell, 11}));
    EXPECT_EQ(queue()[1], (Reward{cell, 2}));
    EXPECT_EQ(queue()[10], (Reward{cell, 1}));

    reply(pull(1));
    EXPECT_FALSE(lobby->elevenPull);
    EXPECT_EQ(ticks(TIMER_UNIT_CHEST), time);
}

TEST_F(ShopReplies, PulledGearIsShownAndKept) {
    ServerMessage message = success(Message::GearShopBuyResult).u32(10).u32(20).u64(time).u8(11);
    // Gear comes in one list that is both shown and kept, unlike the units. With uids from 100 to
    // 110 the same exchange puts 110 first and 100 last.
    for (int i = 0; i < 11; ++i) putGear(message, 100 + i);
    reply(message);
    EXPECT_EQ(account->gear.size(), 11);
    EXPECT_EQ(lobby->rewardQueue[0]->uid, 110);
    EXPECT_EQ(lobby->rewardQueue[10]->uid, 100);
    EXPECT_EQ(ticks(TIMER_GEAR_CHEST), 0);
}

TEST_F(ShopReplies, ATicketBringsGearThingsToShowAndThingsToKeep) {
    // The reply ends with a total of 45, which becomes a reward of 45 - 40 = 5.
    account->set(ACCOUNT_STAMINA, 40);
    ServerMessage message = success(Message::UseSummonTicketResult).u8(1);
    putGear(message, 100);
    // Of the two lists after the gear the first is only shown and the second only kept.
    reply(message.u8(1).u32(otherCell).u32(2).u8(1).u32(cell).u64(9).u32(3).u32(45));
    EXPECT_EQ(queue(), (std::vector<Reward>{{gear, 1}, {otherCell, 2}, {ITEM_STAMINA, 5}}));
    EXPECT_EQ(account->gear.size(), 1);
    EXPECT_EQ(account->getItemAmount(otherCell), 0);
    EXPECT_EQ(account->getItemAmount(cell), 3);
    EXPECT_EQ(account->get(ACCOUNT_STAMINA), 45);
}

TEST_F(ShopReplies, EachShopTakesItsOwnList) {
    const struct {
        eShopKind kind;
        Message::Id info;
        Message::Id reset;  // None: it can't be
    } shops[] = {
        {SHOP_SUPPLY, Message::SupplyShopInfoResult, Message::None},
        {SHOP_BATTLE_COIN, Message::BattleCoinShopInfoResult, Message::BattleCoinShopResetResult},
        {SHOP_WORLD_BOSS, Message::WorldBossShopInfoResult, Message::WorldBossShopResetResult},
        {SHOP_JEWEL_EVENT, Message::JewelEventShopInfoResult, Message::None},
        {SHOP_GUILD, Message::GuildShopInfoResult, Message::GuildShopResetResult},
    };
    for (const auto& [kind, info, reset] : shops) {
        SCOPED_TRACE(kind);
        UserDataManager::Shop& shop = account->shops[kind];
        ServerMessage list(info);
        // 1 announces a list. The answer to a reset has no such byte: there the list follows the
        // jewel total directly.
        list.u8(1);
        putShopList(list);
        reply(list);
        ASSERT_EQ(shop.items.size(), 1);
        EXPECT_EQ(shop.items[0].currency, ITEM_BATTLE_COIN);
        EXPECT_TRUE(shop.open);

        // Without a list the old one stays. Only one shop still has something to say then.
        ServerMessage none(info);
        none.u8(0);
        if (kind == SHOP_SUPPLY) none.u8(7);
        reply(none);
        EXPECT_EQ(shop.items.size(), 1);
        EXPECT_EQ(shop.extra, kind == SHOP_SUPPLY ? 7 : 0);

        if (reset == Message::None) continue;
        // Emptied first, so that the one item found afterwards must come from the reset.
        shop.items.clear();
        ServerMessage fresh = success(reset).u32(50 + kind);
        putShopList(fresh);
        reply(fresh);
        EXPECT_EQ(shop.items.size(), 1);
        EXPECT_EQ(account->get(ACCOUNT_JEWEL), 50 + kind);
    }
}

TEST_F(ShopReplies, GoodsComeWithTheNewTotalOfWhatWasPaid) {
    // The last byte decides what follows: after 1 and 2 an amount of the first or second material,
    // after 3 an item with id, uid and amount, after 4 nothing.
    const auto buy = [](eAssetType paidWith, int total, int goods) {
        return success(Message::GuildShopBuyResult).u8(paidWith).u32(total).u8(goods);
    };
    reply(buy(ASSET_GUILD_COIN, 70, 1).u32(400));
    reply(buy(ASSET_BATTLE_COIN, 30, 2).u32(500));
    reply(buy(ASSET_GOLD, 10, 3).u32(cell).u64(9).u32(5));
    reply(buy(ASSET_JEWEL, 20, 4));
    const struct {
        eAccountStat slot;
        int total;
    } totals[] = {{ACCOUNT_GUILD_COIN, 70}, {ACCOUNT_BATTLE_COIN, 30}, {ACCOUNT_GOLD, 10},
                  {ACCOUNT_JEWEL, 20},      {ACCOUNT_MATERIAL1, 400},  {ACCOUNT_MATERIAL2, 500}};
    for (const auto& [slot, total] : totals) EXPECT_EQ(account->get(slot), total) << slot;
    EXPECT_EQ(account->getItemAmount(cell), 5);
}

TEST_F(ShopReplies, ChargeOffersFillTheirSixRows) {
    ServerMessage gold(Message::ChargeGoldShopInfoResult);
    ServerMessage jewels(Message::JewelShopInfoResult);
    gold.u8(7);
    jewels.u8(7);
    // The seventh offer has no row and must be read without being stored. Row 5 is the last one
    // and gets 1000 + 5 gold for 10 + 5.
    for (int i = 0; i < 7; ++i) {
        gold.u32(1000 + i).u32(10 + i);
        jewels.u32(300 + i).u32(30 + i).u8(1).u8(0).u32(5 + i);
    }
    reply(gold);
    reply(jewels);
    EXPECT_EQ(lobby->goldOffers[5].amount, 1005);
    EXPECT_EQ(lobby->goldOffers[5].price, 15);
    EXPECT_EQ(lobby->jewelOffers[5].amount, 305);
    EXPECT_EQ(lobby->jewelOffers[5].bonus, 35);
    EXPECT_EQ(lobby->staminaOffers[0].amount, 0);
}

TEST_F(ShopReplies, GoldForJewelsIsReportedByItsDifference) {
    account->set(ACCOUNT_GOLD, 100);
    account->set(ACCOUNT_JEWEL, 50);
    account->set(ACCOUNT_LEVEL, 8);
    // Drops earlier calls, so that the count below covers this reply alone.
    platform::Java::Instance().calls.clear();
    reply(success(Message::ChargeGoldResult).u32(1100).u32(20));

    const auto& calls = platform::Java::Instance().calls;
    ASSERT_EQ(calls.size(), 2);
    EXPECT_EQ(reports(), (std::vector<std::string>{"traceMoneyConsumption CODE_USE_JEWEL",
                                                   "traceMoneyAcquisition CODE_BUY_GOLD"}));
    // The reply brings only new totals. 50 - 20 = 30 jewels and 1100 - 100 = 1000 gold can be
    // reported only if the old totals are read before they are overwritten.
    EXPECT_EQ(std::get<int>(calls[0].arguments[2]), 30);
    EXPECT_EQ(std::get<int>(calls[1].arguments[2]), 1000);
    EXPECT_EQ(std::get<int>(calls[1].arguments[3]), 8);
    EXPECT_EQ(account->get(ACCOUNT_GOLD), 1100);
    EXPECT_EQ(account->get(ACCOUNT_JEWEL), 20);
}

TEST_F(ShopReplies, BoughtJewelsCanOpenAShop) {
    const auto bought = [](bool opensShop) {
        return success(Message::ChargeJewelResult).u32(900).u8(1).u32(1).u32(70).u8(opensShop);
    };
    reply(bought(false));
    EXPECT_EQ(account->get(ACCOUNT_JEWEL), 900);
    EXPECT_EQ(account->get(ACCOUNT_MILEAGE), 70);
    EXPECT_FALSE(account->shops[SHOP_JEWEL_EVENT].open);

    reply(bought(true));
    EXPECT_TRUE(account->shops[SHOP_JEWEL_EVENT].open);
    // The reply carries just a flag, so the hour is set by the client.
    EXPECT_EQ(account->getRemainTime(TIMER_JEWEL_EVENT_SHOP), 3600);

    reply(success(Message::UseJewelMileageResult).u32(10).u32(cell).u64(9).u32(5));
    EXPECT_EQ(account->get(ACCOUNT_MILEAGE), 10);
    EXPECT_EQ(queue(), (std::vector<Reward>{{cell, 5}}));
    EXPECT_EQ(account->getItemAmount(cell), 5);
}

TEST_F(ShopReplies, EventsPointToTheStoresNewItems) {
    IAPManager* const store = IAPManager::Instance();
    account->events.push_back(std::make_unique<EventInfo>());
    EventInfo& event = *account->events.back();
    event.type = EVENT_SHOP;
    // Counts from 0 and so means the second product of the list.
    event.storeCode = 1;

    ServerMessage items(Message::BillingInfoResult);
    reply(items.u8(1).text("key").u8(2).text("a.b.c").text("$1").text("a.b.d").text("$2"));
    ASSERT_EQ(event.storeItem, store->getIapItem(1));
    EXPECT_EQ(event.storeItem->name, "abd");
    EXPECT_EQ(event.storeItem->productId, "a.b.d");
    EXPECT_EQ(event.storeItem->priceText, "$2");
    EXPECT_EQ(event.storeItem->index, 1);

    reply(ServerMessage(Message::BillingInfoResult).u8(0).u8(0));
    // The empty list took the products away, and the event must not keep pointing to one. The
    // first 0 says that no key follows, which leaves the old key in place.
    EXPECT_EQ(event.storeItem, nullptr);
    EXPECT_EQ(store->storeKey, "key");
}
