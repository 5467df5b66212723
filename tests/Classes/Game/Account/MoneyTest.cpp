/*
 * Checks what the account does around its money: paying, the stamina countdown, local
 * notifications and the links from events to store items. Notifications leave through Java calls,
 * which SetUp() answers by keeping a map of ids and seconds, so a test can read what is scheduled
 * at the moment. The last test stands on the plainer GameFolders and covers the start of the
 * tracker.
 */
#include <functional>
#include <map>

#include "Classes/Game/Sdk/ToastAnalytics.h"
#include "Classes/Game/Shop/IAPManager.h"
#include "engine/bridge/KS.h"
#include "engine/ui/PopupManager.h"
#include "platform/services/Settings.h"
#include "tests/fixtures/AccountTest.h"

class Money : public AccountTest {
protected:
    void SetUp() override {
        AccountTest::SetUp();
        platform::Java& java = platform::Java::Instance();
        java.answer(KS::activityClass, "showLocalNotification", "(Ljava/lang/String;II)V",
                    [this](const auto& arguments) {
                        const int seconds = std::get<int>(arguments[1]) - 10;  // the phone waits longer
                        // Scheduling an id again replaces its former time.
                        notifications[std::get<int>(arguments[2])] = seconds;
                        return platform::JavaValue();
                    });
        java.answer(KS::activityClass, "cancelLocalNotification", "(I)V", [this](const auto& arguments) {
            notifications.erase(std::get<int>(arguments[0]));
            return platform::JavaValue();
        });
    }

    std::map<int, int> notifications;  // id and seconds from now
};

TEST_F(Money, IsCheckedButNotTaken) {
    // The member pointer lets one loop run all six methods, which share their signature. text is
    // the number of the message shown when the money is short.
    struct {
        const char* what;
        bool (UserDataManagerBase::*pay)(int, bool);
        int slot;
        int text;
    } cases[] = {
        {"gold", &UserDataManagerBase::addGold, ACCOUNT_GOLD, 46},
        {"jewels", &UserDataManagerBase::addJewel, ACCOUNT_JEWEL, 47},
        {"stamina", &UserDataManagerBase::addStamina, ACCOUNT_STAMINA, 181},
        {"battle coins", &UserDataManagerBase::addBattleCoin, ACCOUNT_BATTLE_COIN, 288},
        {"world-boss coins", &UserDataManagerBase::addWorldBossCoin, ACCOUNT_WORLD_BOSS_COIN, 289},
        {"guild coins", &UserDataManagerBase::addGuildCoin, ACCOUNT_GUILD_COIN, 855},
    };
    PopupManager* const popup = PopupManager::Instance();
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        account->set(c.slot, 500);
        EXPECT_TRUE(std::invoke(c.pay, account, -500, true));
        EXPECT_TRUE(std::invoke(c.pay, account, 100, true));
        // The balance is still 500 here. Had the 100 above been added, 501 could be paid. The last
        // argument decides whether a refusal opens the popup.
        EXPECT_FALSE(std::invoke(c.pay, account, -501, false));
        EXPECT_FALSE(popup->isVisible());
        EXPECT_FALSE(std::invoke(c.pay, account, -501, true));
        EXPECT_TRUE(popup->isVisible());
        EXPECT_EQ(popup->text(), graphics->getStrData(c.text));
        EXPECT_EQ(account->get(c.slot), 500);
        popup->setHide();
        // Gives the popup time to go, since the next case begins by expecting none.
        frames(60);
    }
}

TEST_F(Money, SpentStaminaRestartsItsCountdown) {
    account->set(ACCOUNT_MAX_STAMINA, 60);
    const auto secondsLeft = [this](int stamina) {
        account->set(ACCOUNT_STAMINA, stamina);
        // The countdown began 100 seconds ago. One that is left alone reads 300 - 100 = 200, and
        // one that restarts reads 300.
        account->timers[TIMER_STAMINA] = app::FTAddSec(app::FTGetNow(), -100);
        account->addStamina(-6, false);
        return account->getRemainTime(TIMER_STAMINA);
    };
    // Below the maximum the payment restarts the countdown; from the full 60 it runs on.
    EXPECT_EQ(secondsLeft(10), 300);
    EXPECT_EQ(secondsLeft(60), 200);
}

TEST_F(Money, AChestGrantsCoinsButOnlyChecksGoldAndStamina) {
    account->set(ACCOUNT_STAMINA, 10);
    account->timers[TIMER_STAMINA] = app::FTAddSec(app::FTGetNow(), -100);
    for (const int code : {ITEM_BATTLE_COIN, ITEM_GOLD, ITEM_STAMINA}) account->addItem(Reward{code, 50});
    EXPECT_EQ(account->get(ACCOUNT_BATTLE_COIN), 50);
    EXPECT_EQ(account->get(ACCOUNT_GOLD), 0);
    EXPECT_EQ(account->get(ACCOUNT_STAMINA), 10);
    // The stamina stays at 10, yet its countdown has restarted, or it would read 200.
    EXPECT_EQ(account->getRemainTime(TIMER_STAMINA), 300);
}

TEST_F(Money, NotificationsKeepTheNightFree) {
    // The hour at which the notification would arrive decides, not the present one. 20:30 and 6:30
    // with an hour's delay arrive at 21:30 and 7:30 and are held back, while 8:30 and 20:59 pass.
    // Without a delay it goes out even at 23:00, and so does any with the night switch on. The
    // master switch off stops it even at noon.
    struct {
        int hour, minute, delay;
        bool night, master, on;
    } cases[] = {
        {20, 30, 3600, false, true, false}, {6, 30, 3600, false, true, false},
        {7, 30, 3600, false, true, true},   {19, 59, 3600, false, true, true},
        {23, 0, 0, false, true, true},      {23, 0, 3600, true, true, true},
        {12, 0, 3600, true, false, false},
    };
    for (const auto& c : cases) {
        setTime(c.hour, c.minute);
        // The other switches are on, so only the two below can hold a notification back.
        account->pushSwitches.fill(true);
        account->pushSwitches[PUSH_NIGHT] = c.night;
        account->pushSwitches[PUSH_MASTER] = c.master;
        EXPECT_EQ(account->getPushOn(PUSH_TIMED, c.delay), c.on) << c.hour << ':' << c.minute;
    }
}

TEST_F(Money, SuppliesAreAnnounced) {
    // The first supply comes at 10 and the second at 14. At 9 the first is an hour away, or 25
    // hours if today's is already taken; at 12 it is 22 hours away, at 10 tomorrow.
    struct {
        int hour, supply;
        bool taken;
        int seconds;
    } cases[] = {
        {9, 1, false, 3600},
        {9, 1, true, 25 * 3600},
        {12, 1, false, 22 * 3600},  // today's time has gone by
        {12, 2, false, 2 * 3600},
    };
    for (const auto& c : cases) {
        setTime(c.hour, 0);
        // Supply 1 has bit 0, supply 2 has bit 1.
        account->dailyRewardsTaken = c.taken ? 1 << (c.supply - 1) : 0;
        account->setPushSupply(c.supply);
        EXPECT_EQ(notifications[40001 + c.supply], c.seconds) << c.hour << ' ' << c.supply;
    }
    account->pushSwitches[PUSH_SUPPLY] = false;
    // The loop left notification 40002 scheduled. With the switch off the call has to cancel it,
    // not just schedule nothing.
    account->setPushSupply(1);
    EXPECT_FALSE(notifications.contains(40002));
}

TEST_F(Money, FullStaminaIsAnnounced) {
    account->set(ACCOUNT_MAX_STAMINA, 60);
    account->set(ACCOUNT_STAMINA, 57);
    account->timers[TIMER_STAMINA] = app::FTAddSec(app::FTGetNow(), -180);
    account->setPushStamina();
    // Three points are missing at 300 seconds each, 900 in all, of which 180 have gone by.
    EXPECT_EQ(notifications[300009], 720);

    account->set(ACCOUNT_STAMINA, 60);
    // Nothing is left to wait for, so the scheduled notification is cancelled.
    account->setPushStamina();
    EXPECT_FALSE(notifications.contains(300009));
}

TEST_F(Money, EventsKnowWhatTheStoreSells) {
    IAPManager* const store = IAPManager::Instance();
    // Comes before the events are linked, because they keep pointers into this list and a later
    // resize could leave them dangling.
    store->items.resize(8);
    for (const int type : {EVENT_SHOP, EVENT_CHAPTER_CLEAR, EVENT_LEVEL_UP, EVENT_NOTICE}) {
        account->events.push_back(std::make_unique<EventInfo>());
        account->events.back()->type = type;
        // All get the same code, to show that only the shop event goes by it. The chapter event
        // has its fixed place at index 7, and the level event would need index 8.
        account->events.back()->storeCode = 2;
    }
    account->initEventShopIapInfo();
    EXPECT_EQ(account->events[0]->storeItem, &store->items[2]);
    EXPECT_EQ(account->events[1]->storeItem, &store->items[7]);
    EXPECT_EQ(account->events[2]->storeItem, nullptr);  // the store has no ninth
    EXPECT_EQ(account->events[3]->storeItem, nullptr);
    EXPECT_EQ(account->monthlyTicketEvent.storeItem, &store->items[6]);
}

TEST_F(GameFolders, TheTrackerStartsWithItsKeys) {
    platform::Java::Instance().answer(
        "com/toast/sdk/Tracker", "initializeSdk",
        "(Ljava/lang/String;Ljava/lang/String;Ljava/lang/String;Z)I",
        [](const auto& arguments) { return arguments[2] == platform::JavaValue("20") ? 0 : 1; });
    platform::Settings::Instance().setString("ANALYTICS_APP_KEY", "key");
    platform::Settings::Instance().setString("ANALYTICS_COMPANY_ID", "company");
    // Called for what it sets off, not for its result: the tracker starts along with the account,
    // so the Java answer and both keys have to be there before.
    UserDataManager::Instance();
    EXPECT_TRUE(ToastAnalytics::Instance()->isReady());
}
