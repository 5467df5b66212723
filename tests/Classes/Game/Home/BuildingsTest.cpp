/*
 * Drives the popup of a home base building against a test server, and checks the account's gold,
 * jewels and materials, the scheduled notifications and the requests the server received. The
 * fixture answers the two Java notification calls itself and keeps what is pending in a map. Tests
 * act through LobbyMain's doButton methods, or tap a numbered button at an offset from the screen
 * centre, then wait for the server with settles() or hears(). Where a value changes with the level
 * or the time left, it is read before the action that changes it.
 */
#include <map>

#include "Classes/Game/Home/BaseWork.h"
#include "Classes/Game/Home/LobbyMain.h"
#include "engine/bridge/KS.h"
#include "platform/services/Java.h"
#include "tests/fixtures/ScreenTest.h"

// The work in the buildings of the server's new account.
class Buildings : public ScreenTest {
protected:
    static constexpr int headquarters = 6001;
    static constexpr int tower = 6004;
    static constexpr int idleFarm = 600001;
    static constexpr int readyFarm = 600002;
    static constexpr int busyIronworks = 600101;
    static constexpr int idleIronworks = 600103;
    static constexpr int foodStore = 600201;

    void SetUp() override {
        // The base fixture comes first. The Java answers are in place before logIn(), so a
        // notification scheduled during the login lands in the map too.
        ScreenTest::SetUp();
        platform::Java& java = platform::Java::Instance();
        java.answer(KS::activityClass, "showLocalNotification", "(Ljava/lang/String;II)V",
                    [this](const auto& arguments) {
                        // The third argument is the id and the first the text. A second
                        // notification with the same id replaces the first, and cancelling takes
                        // the same id, so the map holds what is still pending.
                        notifications[std::get<int>(arguments[2])] = std::get<std::string>(arguments[0]);
                        return platform::JavaValue();
                    });
        java.answer(KS::activityClass, "cancelLocalNotification", "(I)V", [this](const auto& arguments) {
            notifications.erase(std::get<int>(arguments[0]));
            return platform::JavaValue();
        });
        logIn();
    }

    LobbyMain& home() const { return *lobby->screen<LobbyMain>(); }
    // Looks the record up at each call, because a login replaces the records and a kept reference
    // would then be stale. The code must exist in the account: a missing one would dereference
    // null.
    PlayerInfo& record(int code) const { return *account->findPlayer(code); }
    void open(int code) {
        home().doButtonBuilding(code);
        frames(2);
    }
    // Moves the end of the work on the client alone; the server isn't told. Zero or a negative
    // number makes work that is already over.
    void setSecondsLeft(int code, int seconds) {
        record(code).workEnd = app::FTAddSec(app::FTGetNow(), seconds);
    }

    // As a tutorial lets the player press it: by its number alone.
    void pressInTutorial(int button, Vec2 fromCentre) {
        // The fired flag is cleared before the tap, so an earlier press can't satisfy the check.
        // The mode is switched off again at the end, or later taps would still be held to this one
        // button.
        graphics->tutorialMode = true;
        graphics->tutorialButton = button;
        graphics->tutorialButtonFired = false;
        tap(graphics->screenCentre + fromCentre);
        EXPECT_TRUE(graphics->tutorialButtonFired) << button;
        graphics->tutorialMode = false;
    }
    // Offsets of the popup's keys from the screen centre, for pressInTutorial(). A place isn't
    // tied to one number: the right key is button 2 beside an upgrade key, but button 1 without
    // one.
    static constexpr Vec2 closeKey{440, -232};
    static constexpr Vec2 leftKey{150, 242};
    static constexpr Vec2 rightKey{327, 242};

    std::map<int, std::string> notifications;
};

TEST_F(Buildings, AnUpgradeTakesMaterialsAtItsStartAndGoldOnceAtItsEnd) {
    const int gold = account->get(ACCOUNT_GOLD);
    const int jewels = account->get(ACCOUNT_JEWEL);
    // What must remain after the start. The costs are read now because they belong to the present
    // level; once the upgrade is done the same calls would answer for the next one.
    const int iron = account->get(ACCOUNT_MATERIAL1) - BaseWork::costOf(record(tower), ITEM_MATERIAL1);
    const int cost = record(tower).getLevelupCost();
    open(tower);
    pressInTutorial(1, leftKey);
    ASSERT_TRUE(settles());
    EXPECT_EQ(account->get(ACCOUNT_MATERIAL1), iron);
    EXPECT_EQ(account->get(ACCOUNT_GOLD), gold);
    EXPECT_TRUE(notifications.contains(tower));

    // The price depends on the seconds left, so it is taken while the work still runs, just before
    // the purchase.
    const int price = BaseWork::finishNowPrice(record(tower));
    frames(1);
    tapText(graphics->getStrData(226));
    answerPopup(true);
    ASSERT_TRUE(settles());
    EXPECT_EQ(record(tower).get(PLAYER_LEVEL), 4);
    // The cost leaves the account here and not at the start. Taken at both moments, it would leave
    // gold - 2 * cost + 2000.
    EXPECT_EQ(account->get(ACCOUNT_GOLD), gold - cost + 2000) << "which the new level pays";
    EXPECT_EQ(account->get(ACCOUNT_JEWEL), jewels - price);
    // Work finished early must cancel its notification, or the player would be told later of an
    // end that is long past.
    EXPECT_FALSE(notifications.contains(tower));
    play(0.3f);
    EXPECT_TRUE(label(BuildingTexts(record(tower)).summary));
    expectSameAfterNewLogin();  // with its coins still to come
}

TEST_F(Buildings, AnUpgradeThatEndedWhileAwayIsFinishedWithItsGold) {
    open(idleIronworks);
    home().doButtonUpgradeStart();
    ASSERT_TRUE(hears("45"));
    ASSERT_TRUE(settles());
    // The work still runs, so asking to finish it must send no request.
    home().doButtonFinishUpgrade();
    EXPECT_FALSE(network->isWaiting());

    // Puts the server's clock an hour past the end of the work, in whole seconds. The disconnect
    // and new login then bring back an upgrade that ended while the player was away.
    timeval later{};
    app::FileTimeToTimeVal(app::FTAddHour(record(idleIronworks).workEnd, 1), later);
    server.order("time " + std::to_string(later.tv_sec));
    network->doActionDisconnect();
    logIn();
    open(idleIronworks);
    savePicture("building_finished");
    pressInTutorial(1, leftKey);
    ASSERT_TRUE(settles());
    EXPECT_EQ(record(idleIronworks).get(PLAYER_LEVEL), 2);
    EXPECT_EQ(home().upgradeGold, 1000);
    expectSameAfterNewLogin();
}

TEST_F(Buildings, RefusalsSendNothingAndShowTheWay) {
    open(BUILDING_INCOME);  // as high as the headquarters
    home().doButtonUpgradeStart();
    // Accepting this message leads to the building that stands in the way: the headquarters
    // becomes the selected one.
    EXPECT_TRUE(popupShows(711));
    answerPopup(true);
    frames(3);
    EXPECT_EQ(home().selectedRecord(), &record(headquarters));

    // One less than the cost is the largest stock that must still be refused.
    account->set(ACCOUNT_MATERIAL1, BaseWork::costOf(record(headquarters), ITEM_MATERIAL1) - 1);
    home().doButtonUpgradeStart();
    EXPECT_EQ(lobby->messages.size(), 1);
    pressKey(platform::Key::Back);
    frames(1);
    EXPECT_FALSE(home().isBuildingPopupOpen());

    // The store's production value serves as its capacity. If it were 1000 and the farm gave 160,
    // room would be 840: a stock of 841 is refused because 841 + 160 is 1001, while 840 fills the
    // store exactly and is accepted at the end of the test.
    const int room = record(foodStore).get(PLAYER_PRODUCTION) - record(readyFarm).get(PLAYER_PRODUCTION);
    account->set(ACCOUNT_MATERIAL2, room + 1);
    home().doButtonHarvestType(readyFarm);
    play(0.4f);
    savePicture("store_full");
    answerPopup(true);
    frames(3);
    EXPECT_EQ(home().selectedRecord(), &record(foodStore));

    // With the day's count used up, an overlay opens in place of the question about the price.
    account->set(ACCOUNT_FINISH_USED, account->get(ACCOUNT_FINISH_MAX));
    open(BUILDING_ATTACK);
    home().doShowFinishUpgradeNow();
    EXPECT_EQ(lobby->state, LOBBY_FINISH_COUNT);
    // One check serves for the refusals so far, as a request sent by any of them would be listed
    // here.
    EXPECT_EQ(server.order("received"), "");

    lobby->closeOverlay();
    // With the timer a day in the past, the used-up count no longer bars the player, so the same
    // call asks its question and the lobby stays at home.
    account->timers[TIMER_DAILY_CHARGES] = app::FTAddDay(app::FTGetNow(), -1);
    frames(1);
    home().doShowFinishUpgradeNow();
    EXPECT_EQ(lobby->state, LOBBY_HOME) << "a new day has begun";
    answerPopup(false);
    account->set(ACCOUNT_MATERIAL2, room);
    home().doButtonHarvestType(readyFarm);
    EXPECT_TRUE(hears("49"));
}

TEST_F(Buildings, TheNextPlayerHearsNothingOfTheFormerOnesVehicle) {
    PlayerInfo& vehicle = account->vehicles[0];
    vehicle.workState = WORK_UPGRADING;
    vehicle.workEnd = app::FTAddHour(app::FTGetNow(), 1);
    BaseWork::announceAgain();
    EXPECT_TRUE(notifications.contains(vehicle.get(PLAYER_ID)));

    // The map is emptied by hand, so whatever the second call puts into it must come from work
    // that survived init().
    notifications.clear();
    account->init();
    BaseWork::announceAgain();
    EXPECT_TRUE(notifications.empty());
}

TEST_F(Buildings, OneAtItsHighestLevelIsNeitherMarkedNorProposed) {
    constexpr int highest = 20;  // but not of a tower
    for (const auto* roster : {&account->bases, &account->goldStorages}) {
        for (const auto& building : *roster) building->set(PLAYER_LEVEL, highest);
    }
    // The order matters: the loop takes the units to 22, then the tower goes back to 21. That
    // leaves it a level to gain, which is why it must keep its badge and be the one proposed.
    for (const auto& unit : account->units) unit->set(PLAYER_LEVEL, highest + 2);
    record(tower).set(PLAYER_LEVEL, highest + 1);
    // Plenty of materials, so that a missing badge can't be explained by a cost the player is
    // unable to pay.
    account->set(ACCOUNT_MATERIAL1, 1'000'000);
    account->set(ACCOUNT_MATERIAL2, 1'000'000);
    home().init();
    EXPECT_FALSE(record(BUILDING_INCOME).upgradeBadge);
    EXPECT_FALSE(record(idleFarm).upgradeBadge);
    EXPECT_TRUE(record(tower).upgradeBadge);

    home().doButtonGuideBuilding();
    play(2);
    EXPECT_EQ(home().selectedRecord(), &record(tower));
}

TEST_F(Buildings, AProductionThatEndsUnderTheQuestionIsStillHarvested) {
    open(idleFarm);
    pressInTutorial(2, rightKey);
    ASSERT_TRUE(settles());
    // operator[] adds an empty text if nothing was scheduled, so a missing notification fails here
    // as well.
    EXPECT_EQ(notifications[idleFarm], "농장의 생산이 끝났습니다!");

    const int food = account->get(ACCOUNT_MATERIAL2);
    frames(1);
    // This key opens the question about finishing at once. The work then ends while the question
    // is still unanswered.
    pressInTutorial(1, leftKey);
    setSecondsLeft(idleFarm, 0);
    frames(3);
    // The popup closes by itself when the work ends, but the question stays. Saying yes must now
    // harvest, although there is nothing left to finish.
    ASSERT_FALSE(home().isBuildingPopupOpen());
    answerPopup(true);
    ASSERT_TRUE(settles());
    EXPECT_EQ(account->get(ACCOUNT_MATERIAL2), food + record(idleFarm).get(PLAYER_PRODUCTION));
    EXPECT_EQ(record(idleFarm).workState, WORK_IDLE);
    expectSameAfterNewLogin();
}

TEST_F(Buildings, TutorialsWorkWithoutTheServer) {
    const auto teach = [this](eTutorial tutorial, int building) {
        dialogue()->init(tutorial, true);
        dialogue()->release();  // only its number is needed
        open(building);
    };
    const int food = account->get(ACCOUNT_MATERIAL2);
    teach(TUTORIAL_BASE, idleFarm);
    ASSERT_TRUE(settles());
    // Drops the requests sent so far, so that the check at the end sees just those of the
    // tutorial's own steps.
    server.order("received");
    pressInTutorial(2, rightKey);
    // Without the server the client sets the hour of work itself. A few seconds are allowed for
    // the frames in between.
    EXPECT_NEAR(BaseWork::secondsLeft(record(idleFarm)), 3600, 5);
    pressInTutorial(1, leftKey);
    EXPECT_EQ(account->get(ACCOUNT_MATERIAL2), food + record(idleFarm).get(PLAYER_PRODUCTION));
    graphics->tutorialMode = true;
    frames(1);
    // Back must do nothing during a tutorial. Had it closed the popup, button 0 would be gone and
    // the next press would fail to fire.
    pressKey(platform::Key::Back);
    pressInTutorial(0, closeKey);
    EXPECT_FALSE(home().isBuildingPopupOpen());
    EXPECT_EQ(server.order("received"), "");

    const int gold = account->get(ACCOUNT_GOLD);
    const int cost = record(headquarters).getLevelupCost();
    teach(TUTORIAL_HEADQUARTERS, headquarters);
    ASSERT_TRUE(settles());
    server.order("received");
    pressInTutorial(1, leftKey);
    // The first press starts the upgrade and takes no gold; the second finishes it and takes the
    // cost, as with the server.
    EXPECT_EQ(account->get(ACCOUNT_GOLD), gold);
    pressInTutorial(1, leftKey);
    EXPECT_EQ(account->get(ACCOUNT_GOLD), gold - cost);
    EXPECT_EQ(record(headquarters).get(PLAYER_LEVEL), 5);
    EXPECT_EQ(server.order("received"), "");
}

TEST_F(Buildings, TellTheirValuesAndPrices) {
    const struct {
        int code;
        const char* current;
        const char* next;
    } stats[] = {
        {BUILDING_INCOME, "2.24/초", "2.31/초"},
        {BUILDING_STORAGE, "140", "150"},
        {BUILDING_COST, "6%", "7%"},
        {BUILDING_ATTACK, "6%", "8%"},
        {idleFarm, "160", "180"},
        {tower, "96", "104"},
    };
    for (const auto& c : stats) {
        // Compares the last entry of each list, as text and with its unit, so rounding and format
        // are checked too.
        const BuildingTexts::Stat stat = BuildingTexts(record(c.code)).stats.back();
        EXPECT_EQ(stat.current, c.current) << c.code;
        EXPECT_EQ(stat.next, c.next) << c.code;
    }
    record(BUILDING_INCOME).set(PLAYER_LEVEL, 40);  // its next value would be below 0
    record(BUILDING_INCOME).set(PLAYER_PRODUCTION, 0);
    EXPECT_EQ(BuildingTexts(record(BUILDING_INCOME)).stats[0].current, "0.00/초");
    EXPECT_EQ(BuildingTexts(record(BUILDING_INCOME)).stats[0].next, "");

    // Five jewels for each 600 seconds begun: 1 and 600 both cost 5, 601 begins a second span and
    // costs 10, and work already over costs nothing.
    for (const auto& [seconds, price] : {std::pair{-5, 0}, {1, 5}, {600, 5}, {601, 10}}) {
        setSecondsLeft(busyIronworks, seconds);
        EXPECT_EQ(BaseWork::finishNowPrice(record(busyIronworks)), price) << seconds;
    }

    record(idleFarm).set(PLAYER_LEVEL, 20);
    open(idleFarm);
    savePicture("building_at_last_level");
    EXPECT_FALSE(label("Lv.21"));
    pressInTutorial(1, rightKey);  // no upgrade comes before it
    EXPECT_TRUE(hears("48"));
}

TEST_F(Buildings, EveryCoinArrives) {
    for (const auto kind :
         {MoneyEffect::GOLD, MoneyEffect::JEWEL, MoneyEffect::MATERIAL2, MoneyEffect::MATERIAL1}) {
        for (const Vec2 start : {Vec2{440, 360}, {80, 250}, {1060, 173}, {1200, 250}}) {
            MoneyEffect coin(kind, start);
            // At a thirtieth of a second for each draw, 300 draws are ten seconds. A coin that
            // overshoots or circles its goal would run into this bound instead of looping forever.
            graphics->frameTime = 1.0f / 30;
            int frame = 0;
            while (frame < 300 && !coin.draw()) ++frame;
            EXPECT_LT(frame, 300) << kind << " from " << start.x;
            frames(1);
        }
    }
}
