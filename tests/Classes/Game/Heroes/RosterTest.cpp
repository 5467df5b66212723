/*
 * Checks how the hero and unit screens choose, keep and restore their selected record while lists
 * are sorted, overlays open, screens change and the account's records are replaced. The lobby has
 * one selectedHero that its screens share, while each of the two screens also keeps a
 * selectedRecord and a tab of its own. The tests change one side, let a frame or a state change
 * pass and check that the other side follows or stays. The last test needs no screen and checks
 * the stat lines built from a hero's gear bonuses.
 */
#include "Classes/Game/Heroes/LobbyHeroManager.h"
#include "Classes/Game/Heroes/LobbyUnitManager.h"
#include "Classes/Game/Heroes/StatLines.h"
#include "tests/fixtures/ScreenTest.h"

namespace {

class RosterTest : public ScreenTest {
protected:
    void open(int state) {
        logIn();
        heroes = lobby->screen<LobbyHeroManager>();
        units = lobby->screen<LobbyUnitManager>();
        lobby->setState(state, true);
        frames(1);
    }
    void enterFromDeck(int state, PlayerInfo* shown) {
        // The state is written directly, so the lobby counts as coming from the deck without that
        // screen being entered. The shown record must be set before setState, which opens the
        // screen with it.
        lobby->state = LOBBY_UNIT_SELECT;
        lobby->setHeroInfo(shown);
        lobby->setState(state, false);
    }

    LobbyHeroManager* heroes = nullptr;
    LobbyUnitManager* units = nullptr;
};

TEST_F(RosterTest, OwnedHeroesComeFirstAndTheTabFollowsWhetherOneIsOwned) {
    open(LOBBY_HOME);
    account->findHero(1)->set(PLAYER_OWNED, 0);
    account->stageDeck.setLeader(account->findHero(3));
    lobby->setState(LOBBY_HEROES, true);
    std::vector<int> order;
    for (int entry = 0; entry < 4; ++entry) order.push_back(account->getPlayerInList(entry)->get(PLAYER_ID));
    // Heroes 2 and 3 are owned and come first, then 1 and 4. Both groups keep the order of their
    // ids.
    EXPECT_EQ(order, (std::vector{2, 3, 1, 4}));
    EXPECT_EQ(heroes->selectedRecord, account->findHero(3));

    heroes->doButtonTap(LobbyHeroManager::TAB_SKILLS);
    heroes->setHeroInfo(account->findHero(2));
    EXPECT_EQ(heroes->tab, LobbyHeroManager::TAB_SKILLS);
    heroes->setHeroInfo(account->findHero(4));
    EXPECT_EQ(heroes->tab, LobbyHeroManager::TAB_SUMMON);
    // The same key leads to different tabs: for a hero who is not owned, key 2 opens the locked
    // costumes.
    heroes->doButtonTap(2);
    EXPECT_EQ(heroes->tab, LobbyHeroManager::TAB_LOCKED_COSTUMES);
    heroes->setHeroInfo(account->findHero(2));
    // The locked tab does not exist for an owned hero, so the screen falls back to the gear.
    EXPECT_EQ(heroes->tab, LobbyHeroManager::TAB_GEAR);

    // Neither a unit nor null is a hero, so both calls leave the selection as it was.
    heroes->setHeroInfo(account->findUnit(1013));
    heroes->setHeroInfo(nullptr);
    EXPECT_EQ(heroes->selectedRecord, account->findHero(2));
}

TEST_F(RosterTest, TheSelectedUnitStaysWhenTheListIsSortedAnew) {
    open(LOBBY_UNITS);
    tap({291, 651});
    PlayerInfo* const unit = units->selectedRecord;
    ASSERT_EQ(units->selection, 2);

    // The higher grade moves the unit from entry 2 to entry 0 once the list is sorted, so the
    // index must follow the record.
    unit->set(PLAYER_GRADE, 5);
    units->doButtonChangeListType(LobbyRoster::LIST_GRID);
    EXPECT_EQ(units->selectedRecord, unit);
    EXPECT_EQ(units->selection, 0);
    frames(1);
    tap({197, 349});
    EXPECT_EQ(units->selection, 6);
}

TEST_F(RosterTest, ComingFromTheDeckKeepsTheShownUnitAndOnlyThePositionOfTheList) {
    open(LOBBY_HOME);
    while (account->units.size() < 100) account->addUnit(1013, true);
    PlayerInfo* const unit = account->findUnit(1020);
    enterFromDeck(LOBBY_UNITS, unit);
    EXPECT_EQ(units->selectedRecord, unit);
    EXPECT_LT(units->scroll.target, 0) << "the first visit scrolls to it";

    const int strip = units->scroll.itemSize;
    units->doButtonChangeListType(LobbyRoster::LIST_GRID);
    // Coming from the deck again brings back the strip's item size but keeps this position.
    units->scrollTo(-200);
    enterFromDeck(LOBBY_UNITS, unit);
    EXPECT_EQ(units->scroll.itemSize, strip);
    EXPECT_EQ(units->scroll.target, -200);

    // Entries far beyond the hundred buttons of a frame can be reached.
    units->scrollTo(-1e6f);
    frames(1);
    tap({1080, 651});
    EXPECT_EQ(units->selection, std::ssize(account->displayList) - 1);
}

TEST_F(RosterTest, TheScreenShowsItsOwnRecordAgainAfterAShop) {
    open(LOBBY_UNITS);
    PlayerInfo* const locked = account->findUnit(1020);
    units->setUnitInfo(locked);
    ASSERT_EQ(units->tab, LobbyUnitManager::TAB_UNLOCK);

    lobby->openOverlay(LOBBY_ITEM_INFO);
    lobby->setHeroInfo(account->findUnit(1013));
    // The unit is unlocked while the overlay covers the screen. Painting the screen beneath must
    // not take the shared selectedHero back from the overlay; that happens after closing, when the
    // index and the tab also catch up.
    locked->doOpen(false);
    lobby->paintScreenBeneath();
    EXPECT_EQ(lobby->selectedHero, account->findUnit(1013));

    lobby->closeOverlay();
    frames(1);
    EXPECT_EQ(lobby->selectedHero, locked);
    EXPECT_EQ(account->getPlayerInList(units->selection), locked);
    EXPECT_EQ(units->tab, LobbyUnitManager::TAB_LEVELUP);
}

TEST_F(RosterTest, ANewPowerIsNotToldOnTheNextScreen) {
    open(LOBBY_HEROES);
    heroes->doShowUpgradeStatInfo(4321, 1);
    frames(2);
    ASSERT_TRUE(label("4,321"));
    lobby->setState(LOBBY_HOME, false);
    lobby->setState(LOBBY_UNITS, false);
    frames(2);
    EXPECT_FALSE(label("4,321"));
}

TEST_F(RosterTest, AScreenOutlivesTheAccountsRecords) {
    open(LOBBY_HEROES);
    heroes->doButtonShowLevelupInfo();
    // The records are gone from here on, so the screen must drop its pointer within the next
    // frames. After init it takes the first entry and closes the level-up information.
    account->releaseArrays();
    frames(2);
    EXPECT_EQ(heroes->selectedRecord, nullptr);

    account->init();
    frames(2);
    EXPECT_EQ(heroes->selectedRecord, account->getPlayerInList(0));
    EXPECT_EQ(heroes->state, LobbyHeroManager::STATE_NORMAL);
}

TEST_F(RosterTest, GuideQuestsLandWhereTheyWork) {
    open(LOBBY_HEROES);
    lobby->guideQuestMove = 27;
    // The move stays pending on the hero screen, because 27 is carried out by the unit screen,
    // which then resets it to noMove.
    frames(1);
    lobby->setState(LOBBY_UNITS, false);
    frames(1);
    EXPECT_EQ(units->tab, LobbyUnitManager::TAB_EVOLUTION);
    EXPECT_EQ(lobby->guideQuestMove, LobbyManager::noMove);

    lobby->setState(LOBBY_HEROES, false);
    account->guideQuestIndex = lobby->guideQuestMove = 18;
    account->set(ACCOUNT_GEAR_EXPANSIONS, 10);
    EXPECT_TRUE(hears("165"));
    EXPECT_EQ(heroes->state, LobbyHeroManager::STATE_NORMAL);
}

TEST_F(RosterTest, StatLinesCountAGearsRatioOnce) {
    open(LOBBY_HOME);
    PlayerInfo& hero = *account->findHero(1);
    hero.gearBonus = {};
    // Speed counts from 10000, so 10500 is shown as 5.00%. The absorption of 250 becomes 2.50%,
    // and the attack of 20 stays a plain number.
    hero.gearBonus[BUFF_SPEED] = 10500;
    hero.gearBonus[BUFF_HP_ABSORB] = 250;
    hero.gearBonus[BUFF_CRI] = 300;  // has a line of its own
    hero.gearBonus[BUFF_I_ATT] = 20;

    const StatLines stats(hero);
    std::vector<std::string> values;
    // The first ten lines are skipped; the gear's extra lines follow them.
    for (size_t i = 10; i < stats.lines.size(); ++i) values.push_back(stats.lines[i].value);
    EXPECT_EQ(values, (std::vector<std::string>{"5.00%", "2.50%", "20"}));
    // Three extra lines of 23 each make the length 647.
    EXPECT_EQ(stats.getHeroDetailInfoLen(1), 578 + 3 * 23);
}

}  // namespace
