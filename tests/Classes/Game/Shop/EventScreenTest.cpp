/*
 * Checks the event pages: the offers that open after a login, the free rewards and the packages
 * for real money. EventScreen opens a page by its type of event and steps through the rewards
 * shown. EventPurchase adds a sample store and a table of offers; a purchase sends a check, then
 * 160, and after the store a grant. The tests refuse, cancel or interrupt it at these steps and
 * compare the sales at the store with what the player owns, on the client and after a new login.
 */
#include <vector>

#include "Classes/Game/Home/LobbyMain.h"
#include "Classes/Game/Shop/IAPManager.h"
#include "Classes/Game/Shop/LobbyEventManager.h"
#include "Classes/Game/Shop/LobbyWeekAttendance.h"
#include "desktop/SampleStore.h"
#include "platform/sdk/Community.h"
#include "tests/fixtures/ScreenTest.h"

// The sample's account is of level 12, with three days of the present open.
class EventScreen : public ScreenTest {
protected:
    static constexpr int present = 101;
    static constexpr int levelEvent = 1;

    LobbyEventManager& events() const { return *lobby->screen<LobbyEventManager>(); }
    RewardEventInfo& levels() const { return *account->findRewardEvent(levelEvent); }
    int jewels() const { return account->get(ACCOUNT_JEWEL); }

    // The lobby wants a place in the list of popups, not a type, so the first event of the type is
    // looked up. The type has to be in the list.
    void open(eEventTrigger type) {
        const auto& list = account->eventPopups;
        const auto event = std::ranges::find(list, int{type}, &EventInfo::type);
        lobby->doShowEvent(static_cast<int>(event - list.begin()), false);
        frames(2);
    }
    void close() {
        pressKey(platform::Key::Back);
        ASSERT_TRUE(reaches(LOBBY_HOME));
    }
    // Waits for the rewards first, as they come with a reply. Then each check also presses the key
    // for the next reward, until the page is back.
    void closeRewards() {
        ASSERT_TRUE(until([this] { return events().subState == LobbyEventManager::EVENT_REWARDS; }));
        ASSERT_TRUE(until([this] {
            lobby->doButtonNextProcReward();
            return events().subState == LobbyEventManager::EVENT_PAGE;
        }));
        frames(1);
    }
    void tapPage(Vec2 fromCentre) { tap(graphics->screenCentre + fromCentre); }
};

TEST_F(EventScreen, AfterALoginEachOfferOpensOnceAndThenTheCommunity) {
    skipsEventPopups = false;
    startTitle();
    ASSERT_TRUE(entersGame());
    // Changed in the client only: with the ticket owned and all three open presents claimed, their
    // pages have nothing to offer and are passed over. The next login loads the server's account,
    // and so the page left out here opens again at the end.
    account->monthlyTicket.owned = true;
    account->findUserEvent(present)->claimed = 3;

    bool keepsArt = true;
    const std::vector<std::string> pages{"챕터를 정복할", "레벨이 오를", "패키지 구성", "한정 상품"};
    for (const std::string& page : pages) {
        ASSERT_TRUE(until([&] {
            // Looked at in each step, so the picture must not vanish between two pages either. The
            // first page is exempt, as nothing is loaded before it opens.
            keepsArt &= page == pages[0] || graphics->findAnimation("event");
            return label(page) && !network->isWaiting();
        })) << page;
        EXPECT_FALSE(platform::Community::Instance().homeShown);
        pressKey(platform::Key::Back);
    }
    ASSERT_TRUE(until([] { return platform::Community::Instance().homeShown; }));
    EXPECT_TRUE(keepsArt) << "from the first page to the last";
    EXPECT_FALSE(graphics->findAnimation("event"));
    EXPECT_EQ(lobby->state, LOBBY_HOME);
    EXPECT_EQ(lobby->currentScreen->subState, MAIN_NORMAL);

    // A second visit to the home screen in the same login must open neither an offer nor the
    // community.
    platform::Community::Instance().homeShown = false;
    lobby->currentScreen->init();
    frames(2);
    EXPECT_EQ(lobby->state, LOBBY_HOME);
    EXPECT_FALSE(platform::Community::Instance().homeShown);

    network->doActionDisconnect();
    startTitle();
    ASSERT_TRUE(entersGame());
    EXPECT_TRUE(until([this] { return label("보급 내용"); })) << "the next login starts anew";
}

// As a shop does whose reply was out when the page opened.
TEST_F(EventScreen, TheOffersGoOnWhenAnotherScreenTookTheirPlace) {
    skipsEventPopups = false;
    startTitle();
    ASSERT_TRUE(entersGame());
    ASSERT_TRUE(until([this] { return label("보급 내용"); }));
    // The page is replaced, not closed by the player. Back at home the next offer in the row is
    // due all the same.
    lobby->setState(LOBBY_WORLD_MAP, false);
    frames(1);
    lobby->resumeScreen(LOBBY_HOME);
    EXPECT_TRUE(until([this] { return label("챕터를 정복할"); }));
}

TEST_F(EventScreen, FreeRewardsAreTakenInTheirOrderAndShown) {
    logIn();
    open(EVENT_DAILY_PRESENT);
    // The second day, which can't be taken before the first. It is told by text 817 and sends
    // nothing, as the single 119 below shows.
    tapPage({-318, 260});
    EXPECT_TRUE(popupShows(817));
    answerPopup(true);
    tapPage({-477, 260});
    closeRewards();
    EXPECT_EQ(server.order("received"), "119");
    EXPECT_EQ(account->findUserEvent(present)->claimed, 1);

    tapPage({-225, -272});  // the levels' tab
    // Rows lie 100 apart: row 0 at -68, row 1 at 32 and row 2 at 132 from the centre.
    const auto tapRow = [this](int row) { tapPage({200, -68 + 100.0f * static_cast<float>(row)}); };
    tapRow(1);
    EXPECT_FALSE(network->isWaiting()) << "reached, but not the next";
    for (const int row : {0, 1}) {
        tapRow(row);
        closeRewards();
    }
    tapRow(2);
    EXPECT_FALSE(network->isWaiting()) << "the next, but not reached";
    // Rows 0 and 1 are taken, and the level for row 2 isn't reached, so nothing more may be marked
    // as claimable.
    EXPECT_EQ(levels().normalClaimed, 2);
    EXPECT_FALSE(levels().claimable);
    close();

    account->claimedBits.clear();  // as before a first claim
    lobby->doShowEvent(LobbyManager::hyperQuestTab, false);
    frames(2);
    tapPage({468, 232});
    EXPECT_FALSE(network->isWaiting()) << "its goal isn't met";
    tapPage({468, -88});
    closeRewards();
    // The list was empty, so the claim has to make the entry itself. Only the lowest bit is set,
    // for the one quest taken.
    EXPECT_EQ(account->findClaimedBits(201)->bits, 1u);
    expectSameAfterNewLogin();
}

TEST_F(EventScreen, ATabOutsideTheListShowsNoPageAndGivesTheDragAreaBack) {
    logIn();
    // An unusual width, by which the area is known again: the page has its own drag area and must
    // give this one back when closed, even after a tab that doesn't exist.
    graphics->setScrollRect(1, 2, 3, 4);
    open(EVENT_LEVEL_UP);
    events().doButtonTap(99);
    frames(1);
    EXPECT_FALSE(label("진행 중인 이벤트"));
    close();
    EXPECT_EQ(graphics->getDragArea().rect.width, 3);
}

TEST_F(EventScreen, TheWeeksPresentsNeedSuchAnEvent) {
    logIn();
    EventInfo& event = *account->findEventInfo(EVENT_DAILY_PRESENT, present);
    // One more than a week has days, and the screen must still show only 7.
    event.triggers.front().rewards.resize(8);
    lobby->doShowWeekAttendance();
    play(0.5f);
    EXPECT_EQ(lobby->screen<LobbyWeekAttendance>()->scroll.itemCount, 7);
    savePicture("week_attendance");
    close();

    // With its type changed there is no present event to be found, so the screen must not open at
    // all.
    event.type = EVENT_NAMED;
    lobby->doShowWeekAttendance();
    frames(1);
    EXPECT_EQ(lobby->state, LOBBY_HOME);
}

// ---- Real money ----

class EventPurchase : public EventScreen {
protected:
    struct Offer {
        eEventTrigger page;
        const char* price;
        std::string check;  // the ids of its requests
        std::string grant;
        int jewels;  // at once
        std::function<bool()> isOwned;
    };

    void SetUp() override {
        EventScreen::SetUp();
        // The store and the record of Java calls have to be ready before the login, so that no
        // purchase is missed by sales().
        SampleStore::open();
        platform::Java::Instance().keepsCalls = true;
        logIn();
    }
    // Counts the purchases handed to the store since the test began, so a test with several offers
    // has to compare the count before and after.
    static int sales() {
        return static_cast<int>(std::ranges::count(platform::Java::Instance().calls, "buyProductIdentifier",
                                                   &platform::JavaCall::method));
    }

    // The ownership checks read the account when they are called, not when the table is built, so
    // they tell the state before and after a purchase alike.
    const std::vector<Offer> offers{
        {EVENT_SHOP, "1,100", "120", "121", 300, [this] { return account->findUserEvent(102) != nullptr; }},
        {EVENT_SPECIAL_SHOP, "33,000", "120", "121", 1000,
         [this] { return account->findUserEvent(104) != nullptr; }},
        {EVENT_MONTHLY_TICKET, "7,700", "122", "123", 0, [this] { return account->monthlyTicket.owned; }},
        {EVENT_LEVEL_UP, "9,900", "124", "125", 200, [this] { return levels().specialBought; }},
    };
};

TEST_F(EventPurchase, EachOfferIsBoughtAndShown) {
    for (const Offer& offer : offers) {
        SCOPED_TRACE(offer.price);
        const int before = jewels();
        open(offer.page);
        tapText(offer.price);
        // The order matters: the shop package gives "120 160 121", so the goods are granted only
        // after the check and 160.
        ASSERT_TRUE(hears(offer.check + " 160 " + offer.grant));
        ASSERT_TRUE(settles());
        // For these two the rewards wait behind a message, which has to be answered first; the
        // packages show theirs at once.
        if (offer.page == EVENT_MONTHLY_TICKET || offer.page == EVENT_LEVEL_UP) {
            EXPECT_EQ(events().subState, LobbyEventManager::EVENT_PAGE) << "a message comes first";
            answerPopup(true);
        }
        // The ticket gives no jewels at once and so opens no rewards that could be closed.
        if (offer.jewels > 0) closeRewards();
        frames(1);
        EXPECT_TRUE(offer.isOwned());
        EXPECT_EQ(jewels(), before + offer.jewels);
        // The special package can be bought again, so its price stays; the others lose theirs.
        EXPECT_EQ(label(offer.price) != nullptr, offer.page == EVENT_SPECIAL_SHOP);
        EXPECT_EQ(label("시작 패키지") != nullptr, offer.page == EVENT_SHOP) << "its tab goes with its page";
        close();
    }
    // The purchase belongs to one level event and must not mark the other, 0, as bought.
    EXPECT_FALSE(account->findRewardEvent(0)->specialBought);
    expectSameAfterNewLogin();
}

TEST_F(EventPurchase, WhatIsRefusedOrCancelledIsNotCharged) {
    for (const Offer& offer : offers) {
        open(offer.page);
        // Both requests come before the store. The first round stops at the check; the second
        // passes it and stops at 160, so the count of sales stays at 0.
        for (const std::string& request : {offer.check, std::string("160")}) {
            server.order("result " + request + " 1");
            tapText(offer.price);
            ASSERT_TRUE(until([this] { return popup->isVisible(); }));
            answerPopup(true);
            frames(1);
        }
        EXPECT_FALSE(offer.isOwned()) << offer.price;
        close();
    }
    EXPECT_EQ(sales(), 0);

    // From here on the store takes the call and reports nothing, so the purchase stays open until
    // the test itself sends the event.
    platform::Java::Instance().answer("com/gg/iap/InAppManager", "buyProductIdentifier",
                                      "(Ljava/lang/String;Ljava/lang/String;)V",
                                      [](const auto&) { return platform::JavaValue(); });
    server.order("received");
    open(EVENT_MONTHLY_TICKET);
    tapText("7,700");
    ASSERT_TRUE(until([] { return IAPManager::Instance()->isAtStore(); }));
    constexpr int cancelled = 4;
    const std::string text = "Cancelled";
    Java_com_gg_iap_InAppManager_notifyInAppEventType(nullptr, nullptr, cancelled, &text);
    frames(1);
    answerPopup(true);
    // No 123 follows: a cancelled purchase asks for no grant.
    EXPECT_EQ(server.order("received"), "122 160");
    EXPECT_FALSE(account->monthlyTicket.owned);
    frames(1);
    close();
}

TEST_F(EventPurchase, EachDayOpensAPresentAndPaysTheTicketUntilItEnds) {
    // The days count from the server's start, not from the last visit. The time has to be set
    // before the login, which brings the new state.
    const auto comeBackAfter = [this](int days) {
        server.order("time " + std::to_string(serverStart + days * 24 * 3600));
        network->doActionDisconnect();
        logIn();
    };
    events().doButtonBuyMonthlyTicket();
    ASSERT_TRUE(until([this] { return popupShows(818); }));
    answerPopup(true);
    const size_t mails = account->mails.size();

    comeBackAfter(1);
    // Three were open before, and the new day adds one. The ticket pays by mail, hence one mail
    // more.
    EXPECT_EQ(account->findUserEvent(present)->available, 4);
    EXPECT_EQ(account->mails.size(), mails + 1);
    EXPECT_TRUE(account->monthlyTicket.owned);
    // One day has passed already: 28 more make 29, when the ticket still holds, and the last makes
    // 30, when it ends without a new login.
    for (const int days : {28, 1}) {  // in an open game
        // Microseconds, counted in 64 bits from the first factor on: 28 days are
        // 2,419,200,000,000, far more than an int holds.
        platform::Clock::advance(int64_t{days} * 24 * 3600 * 1'000'000);
        frames(1);
        EXPECT_EQ(account->monthlyTicket.owned, days == 28);
    }
    comeBackAfter(30);
    EXPECT_FALSE(account->monthlyTicket.owned);
}

// The fault, and the step at which it strikes.
class InterruptedEventPurchase : public EventPurchase,
                                 public testing::WithParamInterface<std::tuple<std::string, int>> {};

TEST_P(InterruptedEventPurchase, EndsWithTheGoodsOrWithoutTheCharge) {
    const auto& [fault, step] = GetParam();
    for (const Offer& offer : offers) {
        SCOPED_TRACE(offer.price);
        const int before = jewels();
        const int salesBefore = sales();
        // The parameter picks the request to strike: step 1 with lose-reply orders "lose-reply
        // 160", whichever the offer.
        const std::string steps[] = {offer.check, "160", offer.grant};
        server.order(fault + " " + steps[step]);
        open(offer.page);
        tapText(offer.price);
        // Either end will do, the goods or a message. What counts is that charge and goods agree,
        // which is checked next.
        ASSERT_TRUE(until([&] { return offer.isOwned() || popup->isVisible(); }));
        ASSERT_TRUE(settles());

        // Holds both ways: no sale without the goods, and no goods or jewels without exactly one
        // sale, even if the grant had to be sent twice.
        EXPECT_EQ(sales() - salesBefore, offer.isOwned() ? 1 : 0);
        EXPECT_EQ(jewels() - before, offer.isOwned() ? offer.jewels : 0);
        // The message is answered before the rewards are looked for, since they may open only
        // after it.
        if (popup->isVisible()) answerPopup(true);
        if (events().subState == LobbyEventManager::EVENT_REWARDS) closeRewards();
        frames(1);
        close();
    }
    expectSameAfterNewLogin();
}

// The grant is struck in both ways, as the money is already paid by then: once the connection
// closes, once only the reply is lost.
INSTANTIATE_TEST_SUITE_P(AtEachStep, InterruptedEventPurchase,
                         testing::Values(std::tuple{"close-after", 0}, std::tuple{"lose-reply", 1},
                                         std::tuple{"close-after", 2}, std::tuple{"lose-reply", 2}));
