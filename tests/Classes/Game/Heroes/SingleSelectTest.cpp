/*
 * Checks the two screens that put a single hero or vehicle into a deck. The shared fixture opens a
 * screen for a deck mode; the tests then select an entry, equip it and compare the deck's codes or
 * total power. Leaving is tested as well, since the deck mode decides where the back key leads and
 * a visit to another screen must not lose the selection.
 */
#include "Classes/Game/Heroes/LobbyHeroSelect.h"
#include "Classes/Game/Heroes/LobbyVehicleSelect.h"
#include "tests/fixtures/DeckScreenTest.h"

using HeroSelect = DeckScreenTest<LobbyHeroSelect>;
using VehicleSelect = DeckScreenTest<LobbyVehicleSelect>;

TEST_F(HeroSelect, AMemberLeadsOnlyWhenThePlayerAgrees) {
    account->stageDeck.addSlotIdx(account->findHero(2), 5);
    open(DECK_MODE_CAMPAIGN);
    play(1);
    savePicture("hero-select");
    tapText("리더 해제");
    // Without a leader the screen cannot be left: the popup appears instead.
    screen->doButtonBack();
    EXPECT_TRUE(popupShows(180));
    answerPopup(true);

    screen->doButtonHeroSelect(1);
    for (const bool yes : {false, true}) {
        // Slot 0 is still empty and hero 2 still stands in slot 5 on both rounds, so answering no
        // has changed nothing.
        EXPECT_EQ(codes(), (Codes{0, 1013, 1014, 1015, 1016, 2}));
        screen->doButtonEquip();
        EXPECT_TRUE(popupShows(192));
        answerPopup(yes);
    }
    // Agreeing moves hero 2 to the front and empties his old slot, so he is not in the deck twice.
    EXPECT_EQ(codes(), (Codes{2, 1013, 1014, 1015, 1016, 0}));

    screen->doButtonBack();
    EXPECT_EQ(stateAfterLeaving(), LOBBY_MODE_SELECT);
    EXPECT_EQ(server.order("received"), "27");
    expectSameAfterNewLogin();
}

TEST_F(HeroSelect, AHeroWhoCostsMoreThanTheStorageHoldsLeadsToTheBase) {
    account->findHero(2)->set(PLAYER_COST, 100000);
    account->findBase(BUILDING_COST)->set(PLAYER_OWNED, false);
    open(DECK_MODE_BOSS_DUNGEON);
    screen->doButtonHeroSelect(1);
    screen->doButtonEquip();
    EXPECT_EQ(codes()[0], 2) << "nothing is checked without the building";

    setDeck({1});
    // With the building owned, the cost of 100000 is checked. Hero 1 stays leader, and agreeing to
    // the popup leads to the base.
    account->findBase(BUILDING_COST)->set(PLAYER_OWNED, true);
    screen->doButtonEquip();
    play(0.6f);
    savePicture("hero-select-storage");
    answerPopup(true);
    EXPECT_EQ(codes()[0], 1);
    EXPECT_EQ(stateAfterLeaving(), LOBBY_COMMANDER);
}

TEST_F(HeroSelect, WarigariTakesTheSelectedHeroAtOnce) {
    open(DECK_MODE_WARIGARI);
    screen->doButtonHeroSelect(2);
    EXPECT_EQ(codes()[0], 3);
    // The account keeps the choice as an index into its heroes, which must point at the same
    // record as the deck's leader.
    EXPECT_EQ(account->heroes.at(account->warigari.heroIndex).get(), deck().getLeader());
    play(0.6f);
    savePicture("hero-select-warigari");

    screen->doButtonMoveHeroManager();
    EXPECT_EQ(stateAfterLeaving(), LOBBY_HEROES);
    lobby->doButtonHeader(LobbyManager::HEADER_BACK);
    EXPECT_EQ(screen->selection, 2);
    screen->doButtonBack();
    EXPECT_EQ(stateAfterLeaving(), LOBBY_WARIGARI);
}

TEST_F(VehicleSelect, OneVehicleIsInTheDeckAndStaysSelectedAcrossTheBase) {
    NormalBattleInfo& stageDeck = account->stageDeck;
    const int power = stageDeck.getTotalPower();
    open(DECK_MODE_CAMPAIGN);
    EXPECT_EQ(shownCode(), 4001);
    screen->doButtonEquip();
    screen->doButtonList(1);
    screen->doButtonEquip();
    // The first vehicle was equipped before, yet the power grows by the second one's alone:
    // equipping replaces. Equipping the same vehicle again takes it out.
    EXPECT_EQ(stageDeck.getTotalPower(), power + account->findVehicle(4002)->getPower());
    screen->doButtonEquip();
    EXPECT_EQ(stageDeck.getTotalPower(), power);

    screen->doButtonMoveCommandCenter();
    ASSERT_EQ(stateAfterLeaving(), LOBBY_COMMANDER);
    // This changes the record that the lobby shares, so the screen has to restore vehicle 4002
    // from its own selection.
    lobby->setHeroInfo(account->findHero(1));  // as an overlay may
    lobby->doButtonHeader(LobbyManager::HEADER_BACK);
    EXPECT_EQ(screen->selection, 1);
    EXPECT_EQ(shownCode(), 4002);

    screen->doButtonPrev();
    EXPECT_EQ(stateAfterLeaving(), LOBBY_MODE_SELECT);
    // The deck ends as it began, and nothing is sent.
    EXPECT_EQ(server.order("received"), "");
}

TEST_F(VehicleSelect, TheChoiceOutlastsTheAccountsRecords) {
    NormalBattleInfo& stageDeck = account->stageDeck;
    open(DECK_MODE_CAMPAIGN);
    screen->doButtonList(1);
    screen->doButtonEquip();
    const int power = stageDeck.getTotalPower();
    server.order("send 0x1008");  // the whole account comes anew
    ASSERT_TRUE(hears("23 26 118 163"));
    ASSERT_TRUE(settles());
    EXPECT_EQ(stageDeck.getTotalPower(), power);

    // Stops the test if the new login fails, since the checks below depend on it.
    ASSERT_NO_FATAL_FAILURE(expectSameAfterNewLogin());
    // Pointers are compared, so the deck must refer to the record of the new login, not just to an
    // equal code.
    EXPECT_EQ(stageDeck.getVehicle(), account->findVehicle(4002));
    EXPECT_EQ(stageDeck.getTotalPower(), power);
}

TEST_F(VehicleSelect, ItShowsItsRecordAgainAndDoesWithoutOne) {
    open(DECK_MODE_CAMPAIGN);
    lobby->forgetRecords();
    frames(1);
    EXPECT_EQ(shownCode(), 4001);

    // With no vehicles, equipping and asking for a skill must both do nothing.
    account->vehicleCount = 0;
    open(DECK_MODE_CAMPAIGN);
    screen->doButtonEquip();
    screen->doButtonShowSkillInfo(0);
    play(0.1f);
    EXPECT_EQ(lobby->state, LOBBY_VEHICLE_SELECT);
    EXPECT_EQ(account->stageDeck.getVehicle(), nullptr);
}
