/*
 * Presses the buttons of the base management screen and compares the account's records, the
 * lobby's state and the requests sent with what each press should cause. A test logs in, takes the
 * lobby to LOBBY_COMMANDER and chooses one of the screen's modes, after which entries are
 * addressed by their position in that mode's list. Where an action needs the server, the test
 * waits for the reply before it looks at the account. The server's behaviour is arranged with
 * order(), which also tells which requests have arrived.
 */
#include "Classes/Game/Heroes/LobbyCommanderManager.h"
#include "Classes/Game/Heroes/LobbyVehicleSelect.h"
#include "Classes/Game/Home/BaseWork.h"
#include "Classes/Game/Modes/Screens/LobbyModeSelect.h"
#include "tests/fixtures/ScreenTest.h"

class BaseManagement : public ScreenTest {
protected:
    using Screen = LobbyCommanderManager;

    // Orders that shape the account must be given before this call, because it logs in. The mode
    // is set once the screen is open, so it replaces the one the screen opened with.
    void enter(Screen::Mode mode) {
        logIn();
        lobby->setState(LOBBY_COMMANDER, true);
        screen().setMode(mode);
        play(0.8f);
    }
    Screen& screen() const { return *lobby->screen<Screen>(); }
};

TEST_F(BaseManagement, OpensWithTheVehicleOfALevel) {
    server.order("level 5 449");
    server.order("tutorials 0xffffffdf");  // the buildings' own tutorial never runs
    logIn(LOBBY_MODE_SELECT);
    auto* const preBattle = lobby->screen<LobbyModeSelect>();
    preBattle->doButtonSetVehicle();
    EXPECT_EQ(popup->text(), "계정 레벨 6에 열립니다.");
    answerPopup(true);

    network->SendStageEndRequest(0, 0, true, {true, true, true}, 30);
    // Drops what was to run after the reply, so that the lobby still shows the mode selection when
    // its vehicle button is pressed again.
    network->setPostAction(nullptr);
    ASSERT_TRUE(settles());
    preBattle->doButtonSetVehicle();
    ASSERT_TRUE(reaches(LOBBY_VEHICLE_SELECT));
    lobby->screen<LobbyVehicleSelect>()->doButtonMoveCommandCenter();
    ASSERT_TRUE(reaches(LOBBY_COMMANDER));
    EXPECT_EQ(screen().getPlayerInfo(0), account->findVehicle(4001));
    screen().doButtonMode(Screen::MODE_BUILDINGS);
    EXPECT_EQ(screen().getPlayerInfo(0), account->findBase(FIRST_BASE_BUILDING));
}

TEST_F(BaseManagement, UpgradesAVehicleAndPaysOnce) {
    enter(Screen::MODE_VEHICLES);
    const PlayerInfo& vehicle = *account->findVehicle(4002);
    // Worked out before the press, from the price of the vehicle as it stands now. The same figure
    // is compared again after the finish, so a second payment would show.
    const int iron = account->get(ACCOUNT_MATERIAL1) - BaseWork::costOf(vehicle, ITEM_MATERIAL1);
    screen().doButtonList(2);  // there are only two
    screen().doButtonList(1);
    ASSERT_TRUE(hears("45"));
    ASSERT_TRUE(settles());
    EXPECT_EQ(vehicle.workState, WORK_UPGRADING);
    EXPECT_GT(BaseWork::secondsLeft(vehicle), 0);
    EXPECT_EQ(account->get(ACCOUNT_MATERIAL1), iron);

    // Pressing an entry whose upgrade is running asks first, and a yes ends the upgrade at once.
    screen().doButtonList(1);
    answerPopup(true);
    ASSERT_TRUE(settles());
    EXPECT_EQ(vehicle.get(PLAYER_LEVEL), 2);
    EXPECT_EQ(vehicle.workState, WORK_IDLE);
    EXPECT_EQ(account->get(ACCOUNT_MATERIAL1), iron);
    expectSameAfterNewLogin();
}

TEST_F(BaseManagement, TellsThePriceInWhateverIsPaidAndAsksForNothingThatIsShort) {
    constexpr Color3B red{0xff, 0x27, 0x27};
    enter(Screen::MODE_BUILDINGS);
    account->findBase(FIRST_BASE_BUILDING + 1)->levelUp.add(ITEM_MATERIAL2, 1200);
    frames(1);
    savePicture("management_prices");
    ASSERT_TRUE(label("400") && label("1,200"));
    EXPECT_NE(label("400")->color, red);
    EXPECT_EQ(label("1,200")->color, red);
    // Entry 1 is the building whose price was just raised beyond the stock: the press gives a
    // message and sends no request.
    screen().doButtonList(1);
    EXPECT_EQ(lobby->messages.size(), 1);
    EXPECT_FALSE(network->isWaiting());

    // The old costs are cleared first, so that gold is what remains to be paid.
    account->findBase(FIRST_BASE_BUILDING)->levelUp = {};
    account->findBase(FIRST_BASE_BUILDING)->levelUp.add(ITEM_GOLD, 4000);
    frames(1);
    EXPECT_TRUE(label("4,000"));
}

TEST_F(BaseManagement, ARefusedFinishLeavesTheUpgradeRunning) {
    enter(Screen::MODE_BUILDINGS);
    PlayerInfo& factory = *account->findBase(BUILDING_ATTACK);
    factory.workEnd = app::FTAddSec(app::FTGetNow(), -1);  // but not for the server
    account->checkUpgrade();
    account->findBase(BUILDING_DEFENCE)->set(PLAYER_LEVEL, 20);
    screen().showObject(account->findBase(BUILDING_COOLDOWN));
    play(1);
    savePicture("management_finished");
    // The handler takes a position counted from the first building, hence the subtraction. Request
    // 46 goes out because the end has passed on this side, and the refusal must not touch the
    // running upgrade.
    screen().doButtonFinishUpgrade(BUILDING_ATTACK - FIRST_BASE_BUILDING);
    ASSERT_TRUE(hears("46"));
    ASSERT_TRUE(opensPopup());
    EXPECT_EQ(factory.workState, WORK_UPGRADING);
}

TEST_F(BaseManagement, TheMenuWaitsForItsTutorials) {
    enter(Screen::MODE_DEFENCES);
    tapText("타워 배치");
    account->setTutorialFinish(5, false);
    // While tutorial 5 is open the switch is ignored, and entry 0 is still that of the defences.
    screen().doButtonMode(Screen::MODE_BUILDINGS);
    EXPECT_EQ(screen().getPlayerInfo(0)->get(PLAYER_ID), OBJECT_OWN_BASE);

    account->setTutorialFinish(5, true);
    frames(1);
    tapText("지원 시설");
    EXPECT_EQ(screen().getPlayerInfo(0)->get(PLAYER_ID), FIRST_BASE_BUILDING);
    screen().doButtonBack();
    EXPECT_EQ(lobby->state, LOBBY_HOME);
    EXPECT_EQ(server.order("received"), "");
}

TEST_F(BaseManagement, TowersTakeOnePlaceEachAndAreSavedOnTheWayOut) {
    server.order("level 15");
    enter(Screen::MODE_TOWERS);
    const auto place = [this](int code, int slot) {
        screen().showObject(account->findUnit(code));
        screen().doButtonSelectTowerPos(slot);
    };
    // The turret moves from place 0 to place 1 and leaves a gap behind, since a tower stands in
    // one place at a time. The next two refusals leave that gap and place 2 as they are.
    place(OBJECT_TURRET, 0);
    place(OBJECT_TURRET, 1);
    place(OBJECT_ELECTRIC_ZONE, 2);
    place(OBJECT_ELECTRIC_ZONE, 0);  // no place for a trap
    place(OBJECT_GAS_ZONE, 2);       // not owned
    const std::array<PlayerInfo*, 3> towers{nullptr, account->findUnit(OBJECT_TURRET),
                                            account->findUnit(OBJECT_ELECTRIC_ZONE)};
    EXPECT_EQ(account->stageDeck.towers, towers);
    screen().doButtonSelectTower(0);
    play(0.5f);
    savePicture("management_towers");
    lobby->doShowTip(28);
    play(0.4f);
    savePicture("management_towers_tip");
    lobby->closeOverlay();

    screen().doButtonBack();
    // Leaving waits for the changed towers to be saved, so the screen is still there right after
    // the press.
    EXPECT_EQ(lobby->state, LOBBY_COMMANDER);
    EXPECT_TRUE(reaches(LOBBY_HOME));
    EXPECT_TRUE(server.order("received").starts_with("107"));
}
