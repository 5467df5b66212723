/*
 * Runs the tabbed shop through the lobby, the popup and the sample server, and compares the
 * account with what a purchase should cost and bring. A test opens a tab, calls a button's handler
 * or taps its text, answers the popup and lets the game run until it settles. open() has to come
 * first, since it logs in and fills the shop pointer that the other helpers use. server.order()
 * prepares the server's behaviour and, with "received", returns the requests that have come, which
 * hears() is there to compare.
 */
#include "Classes/Game/Shop/IAPManager.h"
#include "Classes/Game/Shop/LobbyNewShopManager.h"
#include "desktop/SampleStore.h"
#include "tests/fixtures/ScreenTest.h"

// The main shop, open over the home base.
class TabbedShop : public ScreenTest {
protected:
    void open(int tab) {
        SampleStore::open();
        // A fatal failure inside logIn() would only leave logIn() itself. The macro also ends
        // open(), before the shop is taken from a lobby without an account.
        ASSERT_NO_FATAL_FAILURE(logIn());
        shop = lobby->screen<LobbyNewShopManager>();
        lobby->doShowShop();
        goTo(tab);
    }
    // The tab is compared only after settles(), because a change to another tab goes through the
    // server. The frame draws the new tab's labels for label() and tapText(), and the requests of
    // the change are read and dropped, so that a later look at the list starts behind them.
    void goTo(int tab) {
        shop->doButtonTapChange(tab);
        ASSERT_TRUE(settles());
        ASSERT_EQ(shop->tab, tab);
        frames(1);
        server.order("received");
    }

    // Plays on in steps of 0.2 until the text with the number 7 is drawn, for at most 40 steps, 8
    // in sum. Running out of steps is no failure here; it shows in what the caller checks next.
    void waitForCards() {
        for (int step = 0; step < 40 && !label(graphics->getStrData(7)); ++step) play(0.2f);
    }
    // Two presses are enough for a chest without a unit to unlock: the first turns the cards, the
    // second closes it. An unlock takes a press of its own, and the state would not be idle yet.
    void closeChest() {
        waitForCards();
        for (int press = 0; press < 2; ++press) lobby->doButtonChestReward();
        ASSERT_EQ(shop->subState, SHOP_IDLE);
    }
    int jewels() const { return account->get(ACCOUNT_JEWEL); }

    LobbyNewShopManager* shop = nullptr;
};

TEST_F(TabbedShop, ButtonsHaveTheNumbersThatTutorialsKnow) {
    open(SHOP_TAB_UNIT);
    const Vec2 centre = graphics->screenCentre;
    // In tutorial mode no other button fires.
    const auto fires = [this](int number, Vec2 place) {
        graphics->tutorialMode = true;
        graphics->tutorialButton = number;
        // Cleared for each attempt, or the hit of the button before would count again.
        graphics->tutorialButtonFired = false;
        graphics->tapPosition = place;
        graphics->setTouchInfo(TouchPhase::Release, place.x, place.y);
        graphics->getToucButtonIdx();
        // Switched off before the caller goes on, because popups and frames that follow need the
        // other buttons too.
        graphics->tutorialMode = false;
        return graphics->tutorialButtonFired;
    };
    // The places are offsets from the screen's centre, which is added below.
    const struct {
        int number;
        Vec2 place;
    } buttons[] = {
        {1, {-303, -214}}, {6, {-350, 0}},   {7, {0, 0}},       {9, {466, 273}},
        {11, {-293, 272}}, {14, {310, 272}}, {0, {-475, -214}}, {5, {385, -214}},
    };
    for (const auto& button : buttons) {
        EXPECT_TRUE(fires(button.number, centre + button.place)) << button.number;
        // Whatever the button has opened is closed before the next one is tried: a popup is
        // declined, the web view shut and the unit tab set again, since the places hold for that
        // tab.
        if (popup->isVisible()) answerPopup(false);
        ASSERT_TRUE(settles());
        lobby->WebViewClose();
        shop->setTap(SHOP_TAB_UNIT);
        frames(1);
    }

    // Number 8 comes last because it leads to the chest, where the number 0 belongs to another
    // button: here it lies at {0, 242}, on the tab at {-475, -214}.
    ASSERT_TRUE(fires(8, centre + Vec2{350, 0}));
    ASSERT_TRUE(settles());
    waitForCards();
    for (int press = 0; press < 2; ++press) {
        frames(1);
        EXPECT_TRUE(fires(0, centre + Vec2{0, 242})) << "the chest's";
    }
}

TEST_F(TabbedShop, TheFreeSummonGivesWayToItsPrice) {
    open(SHOP_TAB_GEAR);
    shop->doButtonTapChange(SHOP_TAB_GEAR);
    EXPECT_FALSE(network->isWaiting()) << "the current tab asks for nothing";
    EXPECT_FALSE(label("20,000"));

    const int gold = account->get(ACCOUNT_GOLD);
    const size_t gear = account->gear.size();
    // The free summon sends its request, 55, without a popup to answer. The gold stays as it is,
    // one piece of gear is added, and only then does the price appear on the button.
    shop->doButtonBuyGearSummonPopup(SUMMON_FOR_GOLD);
    ASSERT_TRUE(hears("55"));
    ASSERT_TRUE(settles());
    closeChest();
    frames(1);
    EXPECT_EQ(account->get(ACCOUNT_GOLD), gold);
    EXPECT_EQ(account->gear.size(), gear + 1);
    EXPECT_TRUE(label("20,000"));

    // The second summon of the same kind has to be confirmed, and takes the 20,000 gold that the
    // label names.
    shop->doButtonBuyGearSummonPopup(SUMMON_FOR_GOLD);
    answerPopup(true);
    ASSERT_TRUE(settles());
    EXPECT_EQ(account->get(ACCOUNT_GOLD), gold - 20000);
    expectSameAfterNewLogin();
}

TEST_F(TabbedShop, TenOfGearNeedElevenPlaces) {
    open(SHOP_TAB_GEAR);
    const int code = account->gear.front()->get(GEAR_ID);
    // Stops at the maximum less ten, so that ten places are free: of 100 places, for example, 90
    // would be taken. The uids count up from 900,000 to give each added item its own.
    for (uint64_t uid = 900'000; std::ssize(account->gear) < account->getMaxGearInven() - 10; ++uid)
        account->addGearItem(code, uid);

    shop->doButtonBuyGearSummonPopup(SUMMON_TEN);
    // Pressed directly, because this answer brings up the next popup, the refusal 848, instead of
    // a request.
    popup->doButton0();
    ASSERT_TRUE(until([this] { return popupShows(848); }));
    answerPopup(true);

    // One item less makes eleven free places, and the same summon now reaches the server.
    account->removeGearItem(account->gear.back().get());
    shop->doButtonBuyGearSummonPopup(SUMMON_TEN);
    answerPopup(true);
    EXPECT_TRUE(hears("55"));
}

TEST_F(TabbedShop, TheChestUnlocksAUnitWithEachPressAndOutlastsARefusal) {
    // Ordered before open(), whose login brings the account to the client.
    server.order("item 66033 30");
    server.order("item 66041 20");
    open(SHOP_TAB_UNIT);
    shop->doButtonBuyUnitSummonPopup(SUMMON_FOR_GOLD);
    ASSERT_TRUE(settles());
    // Beyond the popup's first page, and beyond the cards.
    lobby->resetReward();
    // Makes thirteen rewards, with the orders at places 11 to 13 behind ten cards of cells.
    for (int card = 0; card < 10; ++card) lobby->addReward(60013, 1, 0);
    for (const int orders : {66020, 66033, 66041}) lobby->addReward(orders, 1, 0);
    waitForCards();
    // Drops the summon's own requests, so that the first number read further down is that of an
    // unlock.
    server.order("received");
    const auto owns = [this](int unit) { return account->findUnit(unit)->get(PLAYER_OWNED) != 0; };

    lobby->doButtonChestReward();
    EXPECT_FALSE(network->isWaiting()) << "the first press only turns the cards";
    frames(1);
    EXPECT_TRUE(label(LobbyManager::getItemName(60013))) << "cells free no unit, but have a card";

    // The order 66020 frees unit 1020, and 66033 frees 1033. One press sends one unlock, and the
    // next press has to wait for the reply and the cards.
    for (const int unit : {1020, 1033}) {
        lobby->doButtonChestReward();
        ASSERT_TRUE(settles());
        EXPECT_TRUE(owns(unit));
        frames(1);
        waitForCards();
    }
    // Takes the first number of the list, "40" out of "40 40", and lets the server refuse that
    // request from now on. With a single number find() gives npos, and substr() then keeps the
    // whole text.
    const std::string unlock = server.order("received");
    server.order("result " + unlock.substr(0, unlock.find(' ')) + " 1");
    lobby->doButtonChestReward();
    ASSERT_TRUE(opensPopup());
    answerPopup(true);
    // The refused unlock is not sent again: this press closes the chest, and unit 1041 stays
    // locked.
    lobby->doButtonChestReward();
    EXPECT_EQ(shop->subState, SHOP_IDLE);
    EXPECT_FALSE(owns(1041));
    EXPECT_FALSE(graphics->findAnimation("msg_levelup"));
    expectSameAfterNewLogin();
}

TEST_F(TabbedShop, TheChestClosesAfterAnUnlockThatLacksGold) {
    open(SHOP_TAB_UNIT);
    shop->doButtonBuyUnitSummonPopup(SUMMON_FOR_GOLD);
    ASSERT_TRUE(settles());
    lobby->resetReward();
    lobby->addReward(66020, 1, 0);
    waitForCards();

    // Request 40 is the unlock. Of the two presses the first turns the card and the second sends
    // it, so the popup belongs to the result 93.
    server.order("result 40 93");
    for (int press = 0; press < 2; ++press) lobby->doButtonChestReward();
    ASSERT_TRUE(opensPopup());
    answerPopup(false);
    lobby->doButtonChestReward();
    EXPECT_EQ(shop->subState, SHOP_IDLE);
}

TEST_F(TabbedShop, TheTutorialsSummonAsksNoServer) {
    open(SHOP_TAB_UNIT);
    const int cells = account->getItemAmount(60013);
    // While this tutorial runs, the summon needs no reply: the chest is open as soon as the
    // handler returns, and ten of item 60013 are in the account.
    dialogue()->init(TUTORIAL_EVOLUTION, true);
    shop->doButtonBuyUnitSummonPopup(SUMMON_FOR_GOLD);
    EXPECT_FALSE(network->isWaiting());
    EXPECT_EQ(shop->subState, SHOP_UNIT_CHEST);
    EXPECT_EQ(account->getItemAmount(60013), cells + 10);
}

TEST_F(TabbedShop, GoldStaminaAndMileageArePaidOnce) {
    open(SHOP_TAB_GOLD);
    const int before = jewels();
    tapText("55,000");
    popup->doButton0();
    ASSERT_TRUE(until([this] { return popupShows(370); }));
    answerPopup(true);
    goTo(SHOP_TAB_STAMINA);
    shop->doButtonBuyStaminaPopup(0);
    popup->doButton0();
    ASSERT_TRUE(until([this] { return popupShows(369); }));
    answerPopup(true);
    // Both purchases together cost 50 + 20 = 70 jewels. A request that went out twice would show
    // here as a larger loss.
    EXPECT_EQ(jewels(), before - 50 - 20);

    shop->doShowMileagePopup(0, true);
    // The popup has to be drawn once before its text can be tapped.
    frames(1);
    tapText(LobbyManager::getItemName(69001));
    ASSERT_TRUE(settles());
    EXPECT_EQ(shop->subState, SHOP_REWARDS);
    EXPECT_EQ(account->get(ACCOUNT_MILEAGE), 1000);
    expectSameAfterNewLogin();
}

TEST_F(TabbedShop, AGuideQuestLeadsToItsTabOrGrade) {
    open(SHOP_TAB_UNIT);
    // The move 11 leads to the tab that is already open, so it is used up without a request.
    lobby->guideQuestMove = 11;
    frames(1);
    EXPECT_EQ(lobby->guideQuestMove, LobbyManager::noMove);
    EXPECT_FALSE(network->isWaiting());

    network->SendJewelShopInfoRequest();
    network->setPostAction(nullptr);
    lobby->guideQuestMove = 12;
    // Painted directly and not through frames(), so that the frame loop does not turn while the
    // request is out. The move has to be kept until the reply, and then leads to the gear tab.
    shop->paint();
    EXPECT_EQ(lobby->guideQuestMove, 12) << "while a request is out";
    ASSERT_TRUE(until([this] { return shop->tab == SHOP_TAB_GEAR; }));

    account->set(ACCOUNT_MAX_MILEAGE, 0);
    // The points stand on both sides of the step to B: 9,999 is still C, 10,000 is B.
    const std::pair<int, std::string> grades[] = {{0, "C"}, {9999, "C"}, {10000, "B"}, {70000, "S"}};
    for (const auto& [points, letter] : grades) {
        account->set(ACCOUNT_MILEAGE, points);
        lobby->guideQuestMove = 31;
        frames(2);
        EXPECT_TRUE(label(letter + "등급")) << points;
    }
}

// ---- Real money ----

TEST_F(TabbedShop, JewelsAreNotSoldBeyondTheLimitOrWithoutAStoreItem) {
    open(SHOP_TAB_JEWEL);
    // The first pack brings 100 jewels. 999,899 + 100 = 999,999 is already refused, while 999,898
    // + 100 = 999,998 may still be bought.
    account->set(ACCOUNT_JEWEL, 999'899);
    shop->doButtonBuyJewel(0);
    EXPECT_FALSE(network->isWaiting());

    account->set(ACCOUNT_JEWEL, 999'898);
    shop->doButtonBuyJewel(0);
    EXPECT_TRUE(hears("160 74"));
    ASSERT_TRUE(until([this] { return popupShows(372); }));
    answerPopup(true);

    // Back to 0, so that the limit cannot be what stops the next purchase.
    account->set(ACCOUNT_JEWEL, 0);
    // With two items left from the store, the pack labelled 500 has none, and a tap on it sends
    // nothing.
    IAPManager::Instance()->items.resize(2);
    frames(1);
    tapText("500");
    EXPECT_FALSE(network->isWaiting());
}

TEST_F(TabbedShop, APurchaseEndsWithTheGoodsOrWithoutTheCharge) {
    open(SHOP_TAB_JEWEL);
    // Counts the calls that start a payment at the Java side. The list is emptied before each
    // case, so the number is that of one purchase.
    const auto charges = [] {
        return std::ranges::count(platform::Java::Instance().calls, "buyProductIdentifier",
                                  &platform::JavaCall::method);
    };
    const auto buyPackage = [this] {
        shop->doButtonBuyPackage(account->findEventInfo(EVENT_SPECIAL_SHOP, 110));
    };
    const auto buyJewels = [this] { shop->doButtonBuyJewel(0); };
    // Requests 120 and 160 come before the payment: if one of them fails, nothing is charged and
    // nothing given. Requests 121 and 74 come after it: if their connection or reply is lost, the
    // one charge stands and the jewels still have to arrive, once.
    const struct {
        const char* fault;
        std::function<void()> buy;
        int charges;
        int jewels;
    } cases[] = {
        {"normal", buyPackage, 1, 500},         {"result 120 1", buyPackage, 0, 0},
        {"result 160 1", buyPackage, 0, 0},     {"close-after 120", buyPackage, 0, 0},
        {"close-after 160", buyPackage, 0, 0},  {"close-after 121", buyPackage, 1, 500},
        {"lose-reply 121", buyPackage, 1, 500}, {"lose-reply 160", buyJewels, 0, 0},
        {"lose-reply 74", buyJewels, 1, 100},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.fault);
        const int before = jewels();
        platform::Java::Instance().calls.clear();
        server.order(c.fault);
        c.buy();
        ASSERT_TRUE(settles());
        if (popup->isVisible()) answerPopup(true);
        // No screen waits for a grant that is repeated. It is answered before this.
        network->SendJewelShopInfoRequest();
        network->setPostAction(nullptr);
        ASSERT_TRUE(settles());
        EXPECT_EQ(charges(), c.charges);
        EXPECT_EQ(jewels() - before, c.jewels);
    }

    const int before = jewels();
    // From here on the store takes the call and does nothing, so the purchase stays open until the
    // test reports its end.
    platform::Java::Instance().answer("com/gg/iap/InAppManager", "buyProductIdentifier",
                                      "(Ljava/lang/String;Ljava/lang/String;)V",
                                      [](const auto&) { return platform::JavaValue(); });
    buyPackage();
    // The event must find a purchase that has reached the store, hence the wait before it is sent.
    ASSERT_TRUE(until([] { return IAPManager::Instance()->isAtStore(); }));
    constexpr int cancelled = 4;
    const std::string text = "Cancelled";
    Java_com_gg_iap_InAppManager_notifyInAppEventType(nullptr, nullptr, cancelled, &text);
    ASSERT_TRUE(opensPopup());
    EXPECT_EQ(jewels(), before);
    expectSameAfterNewLogin();
}
