/*
 * Buys from the shops that open one at a time over another screen. open() fetches the goods from
 * the server, enters the shop and selects its kind; purchases and resets then go through
 * confirming popups. Two things have to survive the way back: the screen the shop was opened from
 * and the drag area that screen had set.
 */
#include "Classes/Game/Shop/LobbyNewShopManager.h"
#include "Classes/Game/Shop/LobbyShopManager.h"
#include "tests/fixtures/ScreenTest.h"

// The shops whose goods the server chooses.
class ItemShop : public ScreenTest {
protected:
    // The goods have to be in the account before the shop is shown, so the request settles first.
    void open(eItemShop kind, void (NetworkManagerBase::*request)()) {
        if (request) {
            std::invoke(request, network);
            network->setPostAction(nullptr);
            ASSERT_TRUE(settles());
        }
        lobby->setState(LOBBY_ONE_SHOP, true);
        shop = lobby->screen<LobbyShopManager>();
        shop->doButtonOnlyOneShop(kind);
        lobby->questMessages.clear();  // they would cover the title
        play(0.3f);
        // The reply is dropped on purpose: what hears() checks later is meant to begin after this
        // point.
        server.order("received");
    }
    // Finds the goods by the name drawn for them, so the purchase starts from a tap on the screen
    // and not from a call.
    void tapGoods(eShopKind kind, int index) {
        const UserDataManager::CHEST_INFO& goods = account->shops[kind].items[index];
        tapText(LobbyManager::getItemName(goods.code) + " X");
    }
    void goBack() {
        pressKey(platform::Key::Back);
        frames(3);
    }

    LobbyShopManager* shop = nullptr;
};

TEST_F(ItemShop, GoodsAreSoldOnceAndOnlyWhileTheListLasts) {
    logIn();
    open(ITEM_SHOP_HARVEST, &NetworkManagerBase::SendSupplyShopInfoRequest);
    tapGoods(SHOP_SUPPLY, 0);
    answerPopup(true);
    ASSERT_TRUE(hears("57"));
    ASSERT_TRUE(settles());
    // The goods have just been sold, so this tap must not bring up the question again.
    tapGoods(SHOP_SUPPLY, 0);
    EXPECT_FALSE(popup->isVisible());

    // Makes the server refuse the next purchase. The first popup asks whether to buy, the second
    // tells of the refusal, and the goods stay on sale.
    server.order("result 57 1");
    tapGoods(SHOP_SUPPLY, 1);
    answerPopup(true);
    ASSERT_TRUE(opensPopup());
    answerPopup(true);
    EXPECT_TRUE(account->shops[SHOP_SUPPLY].items[1].onSale) << "after a refusal";

    // With the end 31 minutes in the past the list is over: goods still on sale can't be tapped,
    // and the time shown stops at zero instead of going below it.
    account->timers[TIMER_SUPPLY_SHOP] = app::FTAddMin(app::FTGetNow(), -31);
    frames(1);
    tapGoods(SHOP_SUPPLY, 1);
    EXPECT_FALSE(popup->isVisible());
    EXPECT_TRUE(label("00:00:00"));

    goBack();
    EXPECT_EQ(lobby->state, LOBBY_HOME);
    expectSameAfterNewLogin();
}

TEST_F(ItemShop, TheCoinShopsLieOverTheirScreens) {
    logIn();
    network->SendJoinGuildRequest(1);  // its screen would send anybody else home
    ASSERT_TRUE(settles());
    const struct {
        const char* name;
        eItemShop kind;
        void (NetworkManagerBase::*request)();
        eLobbyState origin;
    } shops[] = {
        {"battle", ITEM_SHOP_BATTLE_COIN, &NetworkManagerBase::SendBattleCoinShopInfoRequest,
         LOBBY_HERO_BATTLE},
        {"world-boss", ITEM_SHOP_WORLD_BOSS, &NetworkManagerBase::SendWorldBossShopInfoRequest,
         LOBBY_WORLD_BOSS},
        {"guild", ITEM_SHOP_GUILD, &NetworkManagerBase::SendGuildShopInfoRequest, LOBBY_GUILD_MAIN},
    };
    for (const auto& each : shops) {
        SCOPED_TRACE(each.name);
        lobby->setState(each.origin, true);
        // Kept to prove that the way back leads to the very same screen object, whose own way back
        // must still be home and not the shop.
        KSUICanvas* const origin = lobby->currentScreen;
        open(each.kind, each.request);
        savePicture(std::string("coin-shop-") + each.name);
        goBack();
        EXPECT_EQ(lobby->state, each.origin);
        EXPECT_EQ(lobby->currentScreen, origin);
        EXPECT_EQ(origin->returnState, LOBBY_HOME);
    }
}

TEST_F(ItemShop, AResetBringsNewGoodsOrLeadsToTheJewels) {
    server.order("item 300002 30");
    logIn();
    // An area unlike a real list's, so that finding it again at the end proves it was restored. It
    // has to be set before open(), which puts the shop's own area in its place.
    const Rect beneath{1, 2, 3, 4};
    graphics->setDragArea({.rect = beneath});
    open(ITEM_SHOP_BATTLE_COIN, &NetworkManagerBase::SendBattleCoinShopInfoRequest);
    const Rect own = graphics->getDragArea().rect;

    // The goods at 1 cost more than the player has, so the yes brings text 288 and no purchase.
    // Those at 0 he can pay for.
    shop->doButtonItemBuyPopupShow(1);
    popup->doButton0();
    ASSERT_TRUE(until([this] { return popupShows(288); })) << "too few coins";
    answerPopup(true);
    shop->doButtonItemBuyPopupShow(0);
    answerPopup(true);
    ASSERT_TRUE(hears("61"));
    ASSERT_TRUE(settles());

    shop->doButtonOneShopResetPopup();
    play(0.4f);
    savePicture("coin-shop-reset");
    answerPopup(true);
    ASSERT_TRUE(hears("64"));
    ASSERT_TRUE(settles());
    // These goods were bought above; being on sale again shows that the list is new.
    EXPECT_TRUE(account->shops[SHOP_BATTLE_COIN].items[0].onSale);

    // The same question and the same yes, but this time they lead to the jewel tab instead of a
    // reset.
    shop->doButtonOneShopResetPopup();
    answerPopup(true);
    ASSERT_TRUE(reaches(LOBBY_SHOP));
    EXPECT_EQ(lobby->screen<LobbyNewShopManager>()->tab, SHOP_TAB_JEWEL);

    // Each gives the drags back to the list that lay beneath it.
    frames(1);
    goBack();
    EXPECT_EQ(lobby->state, LOBBY_ONE_SHOP);
    EXPECT_EQ(graphics->getDragArea().rect, own);
    pressKey(platform::Key::Back);
    frames(1);  // no more: the league's next frame sets an area of its own
    EXPECT_EQ(lobby->state, LOBBY_HERO_BATTLE);
    EXPECT_EQ(graphics->getDragArea().rect, beneath);
    expectSameAfterNewLogin();
}
