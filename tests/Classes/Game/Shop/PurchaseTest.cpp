/*
 * Checks that goods paid for in the store reach the account once, whatever the store, the server
 * or the connection does in between. A purchase sends 160 and hands over to the store; the store's
 * notice comes back through a native Java function and sets off the request for the goods, such as
 * 74 for jewels. SampleStore plays the store by itself, while after holdStore() the test gives the
 * notices through notify(). The payload ties a notice to its purchase, and requests left without
 * an answer go out again after a new connection or login.
 */
#include "Classes/Game/Shop/IAPManager.h"
#include "desktop/SampleStore.h"
#include "tests/fixtures/ServerTest.h"

// A player at home who buys in the app's store.
class Purchase : public ServerTest {
protected:
    // The numbers are handed to the native function as they stand, so they have to agree with the
    // ones it knows.
    enum StoreEvent { SUCCESS = 2, FAILURE = 3, CANCEL = 4, SIGNATURE = 7 };

    void SetUp() override {
        ServerTest::SetUp();
        enterHome();
    }

    // Fetches the billing information on the way, so that a test can begin with a purchase at
    // once.
    void enterHome() {
        ServerTest::enterHome();
        network->SendBillingInfoRequest();
        network->setPostAction(nullptr);
        ASSERT_TRUE(settles());
        frames(1);  // the store's products come
        server.order("received");
    }

    // The network also counts as busy while the store is open, so this can't succeed before a sale
    // or a failure has ended that wait.
    bool settles() {
        return until([this] { return !network->busy; });
    }

    // The store's screen stays open until the test ends it.
    static void holdStore() {
        // The Java call returns and no notice follows it. This answer stays in place for later
        // purchases too.
        platform::Java::Instance().answer("com/gg/iap/InAppManager", "buyProductIdentifier",
                                          "(Ljava/lang/String;Ljava/lang/String;)V",
                                          [](const auto&) { return platform::JavaValue(); });
    }
    void notify(StoreEvent event, const std::string& text) {
        Java_com_gg_iap_InAppManager_notifyInAppEventType(nullptr, nullptr, event, &text);
        frames(1);
    }
    // The signature comes first because the success completes the sale. The payload is read at the
    // time of the call, so this sells what was asked for last.
    void sell() {
        notify(SIGNATURE, "signed");
        notify(SUCCESS, R"({"productId": "jewel.3", "developerPayload": ")" + store->payload + "\"}");
    }

    // As the shop does.
    void buyJewels() {
        store->SendChargeJewel(store->getIapItem(2));
        // Runs when the store has sold the jewels. The post action belongs to the request just
        // sent, so "shown" counts answers that reached a waiting shop, not goods that were fetched
        // without one.
        store->setOkAction([this] {
            network->SendChargeJewelRequest(2, store->receipt);
            network->setPostAction([this] { ++shown; });
        });
    }
    int jewels() const { return account->get(ACCOUNT_JEWEL); }

    // It holds a ticket, and the shop has just one.
    static constexpr int package = 104;
    // The account has to hold a ticket already, since the item found is read straight away.
    int tickets() const { return account->findItem(69050)->get(ETC_ITEM_AMOUNT); }

    IAPManager* const store = IAPManager::Instance();
    int shown = 0;  // purchases that the shop has seen through
};

TEST_F(Purchase, TheShopGetsWhatTheStoreHasSold) {
    SampleStore::open();
    store->init();
    frames(1);
    platform::Java::Instance().calls.clear();
    const int before = jewels();
    buyJewels();
    ASSERT_TRUE(hears("160 74"));
    ASSERT_TRUE(settles());
    EXPECT_EQ(shown, 1);
    EXPECT_GT(jewels(), before);
    EXPECT_EQ(store->receipt.payload, store->payload);
    EXPECT_NE(store->receipt.receipt.find("jewel.3"), std::string::npos);
    EXPECT_EQ(store->receipt.signature, "sample");

    // The tracking ends in a Java call, so right after it the last call recorded is the report.
    const auto report = [this] {
        store->sendTracking();
        return platform::Java::Instance().calls.back().arguments;
    };
    const int level = account->get(ACCOUNT_LEVEL);
    EXPECT_EQ(report(), (platform::JavaArguments{"jewel3", 1100.0f, "KRW", level}));
    notify(SUCCESS, R"({"productId": "unknown"})");
    EXPECT_EQ(report(), (platform::JavaArguments{"", 0.0f, "", level})) << "not the sale before once more";
}

TEST_F(Purchase, WithoutAScreenTheGoodsAreAskedForAllTheSame) {
    SampleStore::open();
    EventInfo& package = *account->findEventInfo(EVENT_SHOP, 102);
    package.storeItem = store->getIapItem(8);

    const IAP_ITEM* const item = store->getIapItem(6);
    // No ok action is set in these cases, so the store manager has to ask for the goods itself.
    // The numbers show the path: the package is announced with 120, goes through the store with
    // 160 and is fetched with 121, while jewels need no announcement.
    struct {
        const char* what;
        std::function<void()> start;
        const char* heard;
    } cases[] = {
        {"jewels", [&] { store->SendChargeJewel(item); }, "160 74"},
        {"package", [&] { store->SendEventBuyShopRequest(EVENT_SHOP, 102); }, "120 160 121"},
        {"ticket", [&] { store->SendBuyMonthlyTicketRequest(item); }, "122 160 123"},
        {"rewards", [&] { store->SendBuyRewardEventRequest(1, item); }, "124 160 125"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        c.start();
        ASSERT_TRUE(hears(c.heard));
        EXPECT_FALSE(network->busy);
    }

    package.storeItem = nullptr;
    // No item, an event without a store item and an event that doesn't exist: none may start a
    // wait, as no notice would come to end it.
    store->SendChargeJewel(nullptr);
    store->SendEventBuyShopRequest(EVENT_SHOP, 102);
    store->SendEventBuyShopRequest(EVENT_SHOP, 999);
    EXPECT_FALSE(network->busy);
}

TEST_F(Purchase, TheWaitForTheStoreEnds) {
    const std::string noAnswer = graphics->getStrData(71);
    struct {
        const char* what;
        // What ends the wait. In the first case the popup is up before this runs, as there is no
        // store to go to, and holdStore() prepares the cases after it. That one therefore has to
        // stay first.
        std::function<void()> end;
        std::string text;
    } cases[] = {
        {"no store", [] { holdStore(); }, noAnswer},  // there is one from now on
        {"cancel", [&] { notify(CANCEL, "Cancelled"); }, "Cancelled"},
        {"failure", [&] { notify(FAILURE, "Failed"); }, "Failed"},
        {"damaged", [&] { notify(SUCCESS, "{\"productId\""); }, noAnswer},
        {"no object", [&] { notify(SUCCESS, "[1]"); }, noAnswer},
        {"silence", [&] { director.turn(60); }, noAnswer},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        buyJewels();
        ASSERT_TRUE(hears("160"));
        ASSERT_TRUE(until([&] { return store->isAtStore() || popup->isVisible(); }));
        // With the store open the player has to wait; if it never opened, the wait must be over by
        // the time the popup shows.
        EXPECT_EQ(network->busy, store->isAtStore());
        c.end();
        frames(1);
        EXPECT_FALSE(network->busy);
        ASSERT_TRUE(popup->isVisible());
        EXPECT_EQ(popup->text(), c.text);
        pressPopup();
    }

    // The store has sold it after all, and tells it in its own time.
    const std::string late = store->payload;
    buyJewels();
    ASSERT_TRUE(hears("160"));
    ASSERT_TRUE(until([&] { return store->isAtStore(); }));
    notify(SUCCESS, R"({"productId": 3, "developerPayload": ")" + late + "\"}");
    ASSERT_TRUE(hears("74"));
    // The late sale is fetched with a 74 of its own and must not end the wait for the newer
    // purchase, whose payload differs.
    EXPECT_TRUE(store->isAtStore());
    EXPECT_TRUE(network->busy);
    sell();
    ASSERT_TRUE(hears("74"));
    ASSERT_TRUE(settles());
    // Two requests for jewels went out, but the late one had no shop waiting for it.
    EXPECT_EQ(shown, 1);
}

// The second one is bought before the store has told of the first.
TEST_F(Purchase, EachSaleBringsItsGoodsOnce) {
    holdStore();
    // Starts a purchase and returns the notice that the store would give for it, to be delivered
    // whenever the test likes.
    const auto buy = [this] {
        store->SendEventBuyShopRequest(EVENT_SPECIAL_SHOP, package);
        EXPECT_TRUE(until([this] { return store->isAtStore(); }));
        return R"({"productId": "package.special", "developerPayload": ")" + store->payload + "\"}";
    };
    const int before = tickets();

    const std::string late = buy();
    // A minute of silence ends the first wait with a popup, which has to be closed before the
    // second purchase.
    director.turn(60);
    frames(1);
    pressPopup();
    const std::string next = buy();
    // Four notices for two sales, out of order and each told twice. Two requests with 121 may
    // follow, one for each payload.
    for (const std::string& sale : {next, late, next, late}) notify(SUCCESS, sale);
    ASSERT_TRUE(hears("120 160 120 160 121 121"));
    ASSERT_TRUE(until([&] { return tickets() >= before + 2; }));
    // Gives a third ticket time to turn up, if one were on its way.
    frames(10);
    EXPECT_EQ(tickets(), before + 2);
}

TEST_F(Purchase, ASaleOfAnEarlierRunDoesNotSwallowTheNext) {
    holdStore();
    ASSERT_EQ(store->payload, "");
    // Nothing has been bought in this run, so this payload fits no purchase.
    notify(SUCCESS, R"({"productId": "jewel.3", "developerPayload": "earlier"})");

    buyJewels();
    ASSERT_TRUE(until([&] { return store->isAtStore(); }));
    // A notice that names no payload still counts for the purchase that is waiting.
    notify(SUCCESS, R"({"productId": "jewel.3"})");
    ASSERT_TRUE(hears("160 74"));
    ASSERT_TRUE(settles());
    EXPECT_EQ(shown, 1);
}

TEST_F(Purchase, PaidGoodsOutliveASilentServer) {
    holdStore();
    const int before = jewels();
    buyJewels();
    ASSERT_TRUE(until([&] { return store->isAtStore(); }));
    // The server takes the request for the jewels but leaves it without an answer.
    server.order("ignore 74");
    sell();
    while (!server.order("received").ends_with("74")) director.turn(0);
    // Time passes second by second up to the longest silence the client bears. It then connects
    // anew with 106 and sends 74 once more.
    for (int second = 0; second < NetworkManager::longestSilence; ++second) director.turn(1);

    ASSERT_TRUE(hears("106 74"));
    // The repeated 74 doesn't hold the client up, so there is nothing to wait for. Once this later
    // request is answered, the one sent before it has been dealt with too.
    network->SendChargeGoldShopInfoRequest();
    ASSERT_TRUE(settles());
    EXPECT_GT(jewels(), before);
}

TEST_F(Purchase, PaidGoodsOutliveTheConnection) {
    holdStore();
    const int before = jewels();
    buyJewels();
    ASSERT_TRUE(until([&] { return store->isAtStore(); }));
    server.order("close");
    ASSERT_TRUE(hears("160 106"));
    // The server's message gets its 17 back, so the new connection works, while the purchase is
    // still waiting for the store.
    server.order("send 0x1001");
    ASSERT_TRUE(hears("17"));
    EXPECT_TRUE(network->busy);
    store->SendChargeJewel(store->getIapItem(1));  // one at a time

    // The answer is lost, and the player goes on with something else.
    server.order("close-after 74");
    sell();
    ASSERT_TRUE(hears("74 106 74"));
    // The answer to the repeated 74 must not pass for the answer to this request. So its action
    // runs once, and the shop's own no longer runs although the jewels arrive.
    int answers = 0;
    network->SendChargeGoldShopInfoRequest();
    network->setPostAction([&] { ++answers; });
    ASSERT_TRUE(settles());
    EXPECT_EQ(answers, 1);
    EXPECT_EQ(shown, 0);
    EXPECT_GT(jewels(), before);
    EXPECT_FALSE(popup->isVisible());

    // What has been answered is over.
    server.order("close");
    // No 74 follows the 106 this time, since an answered request is no longer kept.
    EXPECT_TRUE(hears("69 106"));
    server.order("send 0x1001");
    EXPECT_TRUE(hears("17"));
}

TEST_F(Purchase, PaidGoodsOutliveTheSession) {
    holdStore();
    const int before = jewels();
    buyJewels();
    ASSERT_TRUE(until([&] { return store->isAtStore(); }));
    // Refuses the attempt to come back, so the session is lost while the store is still open. The
    // sale is then told with the popup up, and its goods have to wait for the next login.
    server.order("result 106 0");
    server.order("close");
    ASSERT_TRUE(until([&] { return popup->isVisible(); }));
    sell();
    pressPopup();
    ASSERT_EQ(lobby->state, LOBBY_TITLE);
    ASSERT_TRUE(entersGame());
    network->SendChargeGoldShopInfoRequest();
    ASSERT_TRUE(settles());
    EXPECT_GT(jewels(), before);
}

TEST_F(Purchase, GoodsThatANewAccountBringsCountOnce) {
    SampleStore::open();
    const int before = tickets();
    // The server grants the ticket but its reply never arrives, so the request is still open when
    // the player logs in again. The account then loaded has the ticket already, and repeating the
    // request must not add another.
    server.order("lose-reply 121");
    server.order("result 106 0");
    store->SendEventBuyShopRequest(EVENT_SPECIAL_SHOP, package);
    ASSERT_TRUE(until([this] { return popup->isVisible(); }));
    pressPopup();
    ASSERT_EQ(lobby->state, LOBBY_TITLE);
    ASSERT_TRUE(entersGame());
    // Looks at the tickets only when nothing is outstanding, so a second grant would have shown.
    ASSERT_TRUE(until([this] { return lobby->state == LOBBY_HOME && !network->isWaiting(); }));
    EXPECT_EQ(tickets(), before + 1);
}

TEST_F(Purchase, AnswersFindTheirRequests) {
    server.order("silence");
    // The payer is captured here, once, so later requests keep the first player's id even after
    // the account's has changed.
    const auto ask = [this, payer = account->userId] {
        network->SendChargeJewelRequest(0, {"", "", "", payer});
    };
    constexpr int answer = Message::ChargeJewelResult;
    ask();
    store->sendGrantsAgain();
    ask();
    // Answers come in the order of the requests, so the next one belongs to the request that was
    // sent again. No request of the other kind was repeated, so that one finds nothing.
    EXPECT_TRUE(store->takeAnsweredGrant(answer));
    EXPECT_FALSE(store->takeAnsweredGrant(Message::BuyMonthlyTicketResult));

    // Another player's are kept for him.
    ask();
    account->userId++;
    store->sendGrantsAgain();
    ask();
    // Nothing was sent again for this player, so the answer is that of an ordinary request.
    EXPECT_FALSE(store->takeAnsweredGrant(answer));
    account->userId--;
    store->sendGrantsAgain();
    // With the payer back, several of his requests are out again, and each answer settles one.
    EXPECT_TRUE(store->takeAnsweredGrant(answer));
    EXPECT_TRUE(store->takeAnsweredGrant(answer));
}

TEST_F(Purchase, PaidGoodsWaitForWhoHasPaid) {
    holdStore();
    buyJewels();
    ASSERT_TRUE(until([&] { return store->isAtStore(); }));
    const std::string payer = account->loginId;
    const int before = jewels();

    // The store tells of it on the way in of the next player, and once more later.
    network->doActionDisconnect();
    account->loginId = "another";
    // Waits for the sign-in, so that the notice falls between the two players.
    ASSERT_TRUE(until([&] { return lobby->screen<LobbyTitle>()->subState == TITLE_SIGN_IN; }));
    sell();
    ASSERT_TRUE(entersGame());
    // Taken before the second notice, which must not change it: the one who is logged in hasn't
    // paid.
    const int others = jewels();
    sell();
    network->SendChargeGoldShopInfoRequest();
    ASSERT_TRUE(settles());
    EXPECT_EQ(jewels(), others);
    EXPECT_FALSE(popup->isVisible());

    network->doActionDisconnect();
    account->loginId = payer;
    ASSERT_TRUE(entersGame());
    network->SendChargeGoldShopInfoRequest();
    ASSERT_TRUE(settles());
    EXPECT_GT(jewels(), before);
}

TEST_F(Purchase, SomeMarketsAskFirst) {
    int started = 0;
    const auto start = [&] { ++started; };
    store->confirmPurchase(start);
    EXPECT_EQ(started, 1);

    // From here on the purchase starts after a yes in a popup: the back key leaves the count at 1,
    // the button brings it to 2.
    network->market = MARKET_OTHER;
    store->confirmPurchase(start);
    pressPopup();  // the back key means no
    EXPECT_EQ(started, 1);
    store->confirmPurchase(start);
    popup->doButton0();
    frames(30);
    EXPECT_EQ(started, 2);
}
