/*
 * Checks enchanting, evolving and unlocking on the unit screen, and the popup in which universal
 * cells are chosen. The fixture opens a unit on a given tab; a test presses the upgrade key, waits
 * for the answer and, where a result popup appears, taps through it. Tries that cannot succeed are
 * checked too: at the last step or with too few cells no request may go out, and a refused one
 * must change nothing.
 */
#include "Classes/Game/Heroes/LobbyUnitManager.h"
#include "tests/fixtures/ScreenTest.h"

namespace {

class UnitUpgradesTest : public ScreenTest {
protected:
    PlayerInfo& open(int code, int tabKey) {
        logIn(LOBBY_UNITS);
        screen = lobby->screen<LobbyUnitManager>();
        screen->setUnitInfo(account->findUnit(code));
        screen->doButtonTap(tabKey);
        frames(2);
        return *account->findUnit(code);
    }

    // Returns the taps that it took.
    int tapThroughPopup(bool closesByKey = false) {
        // Taps at the centre move the popup on until its confirm key appears, which then closes
        // it. The limit of 9 ends the loop if the popup never closes.
        int taps = 0;
        for (; screen->popupShown && taps < 9; ++taps) {
            frames(1);
            if (!label("확인")) {
                tap(graphics->screenCentre);
            } else {
                closesByKey ? pressKey(platform::Key::Back) : tapText("확인");
            }
        }
        frames(2);
        EXPECT_EQ(screen->state, LobbyUnitManager::STATE_NORMAL);
        // The upgrade may have sorted the list anew, so the index must still point at the selected
        // record.
        EXPECT_EQ(account->getPlayerInList(screen->selection), screen->selectedRecord);
        return taps;
    }

    LobbyUnitManager* screen = nullptr;
};

}  // namespace

TEST_F(UnitUpgradesTest, TheFourthEnchantmentRaisesTheGrade) {
    PlayerInfo& unit = open(1013, LobbyUnitManager::TAB_ENCHANT);
    for (int step = 1; step <= 4; ++step) {
        play(1);
        ASSERT_EQ(screen->state, LobbyUnitManager::STATE_NORMAL);
        // The preview is read before the request, since it describes the next step and changes
        // with the upgrade.
        const int promised = screen->after.getPower();
        screen->doButtonEnChant();
        ASSERT_TRUE(settles());
        EXPECT_EQ(unit.getPower(), promised);
        EXPECT_EQ(screen->popupShown, step == 4);
    }
    // The fourth step turns into a grade, and the count of enchantments starts again at 0.
    EXPECT_EQ(unit.get(PLAYER_GRADE), 1);
    EXPECT_EQ(unit.get(PLAYER_ENCHANT), 0);
    EXPECT_EQ(tapThroughPopup(), 3);

    // The next request 43 is refused, so a popup opens and the count stays at 0.
    server.order("result 43 55");
    screen->doButtonEnChant();
    ASSERT_TRUE(opensPopup());
    EXPECT_EQ(unit.get(PLAYER_ENCHANT), 0);
    expectSameAfterNewLogin();
}

TEST_F(UnitUpgradesTest, EvolvingTakesItsCellsOnce) {
    PlayerInfo& unit = open(1013, LobbyUnitManager::TAB_EVOLUTION);
    screen->doButtonEvolution();
    ASSERT_TRUE(settles());
    EXPECT_EQ(unit.get(PLAYER_EVOLUTION), 2);
    EXPECT_EQ(tapThroughPopup(true), 3);
    EXPECT_TRUE(label("20/60"));

    // The unit now has 20 of 60, too few for another step, so the key sends nothing.
    screen->doButtonEvolution();
    EXPECT_FALSE(network->isWaiting());
    expectSameAfterNewLogin();
}

TEST_F(UnitUpgradesTest, AnUnlockedUnitStaysSelected) {
    PlayerInfo& unit = open(1020, 0);
    // Worked out before unlocking: what is held beyond the requirement must be left over
    // afterwards.
    const int pieces = unit.levelUp.items.front().held() - unit.levelUp.items.front().required;
    screen->doButtonEvolution();
    ASSERT_TRUE(settles());
    play(6);
    EXPECT_EQ(screen->state, LobbyUnitManager::STATE_NORMAL);
    EXPECT_EQ(screen->selectedRecord, &unit);
    EXPECT_EQ(screen->tab, LobbyUnitManager::TAB_LEVELUP);
    EXPECT_TRUE(unit.isNew);
    EXPECT_EQ(account->getItemAmount(66020), pieces);
    expectSameAfterNewLogin();
}

TEST_F(UnitUpgradesTest, AtTheLastStepNothingIsSent) {
    PlayerInfo& unit = open(1013, LobbyUnitManager::TAB_LEVELUP);
    // The step is set directly, so the tab is opened again to show it.
    unit.set(PLAYER_EVOLUTION, 4);
    screen->doButtonTap(LobbyUnitManager::TAB_EVOLUTION);
    play(1);
    savePicture("unit-last-step");
    EXPECT_TRUE(label("MAX LEVEL"));
    screen->doButtonEvolution();
    EXPECT_FALSE(network->isWaiting());
}

TEST_F(UnitUpgradesTest, CellsAreChosenWithinWhatIsOwnedAndMissing) {
    PlayerInfo& unit = open(1014, LobbyUnitManager::TAB_EVOLUTION);  // it has 20 of 30
    constexpr int cells = 68006;
    const struct {
        int owned;
        int held;
        // With 0 cells the 20 held stay 20. With 12 cells and none held, two taps on +10 stop at
        // 12 instead of 20. With 50 cells and 27 held, just the 3 missing are taken.
        const char* reached;
    } cases[] = {{0, 20, "20/30"}, {12, 0, "12/30"}, {50, 27, "30/30"}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.reached);
        for (const auto& [item, amount] : {std::pair{cells, c.owned}, {60014, c.held}}) {
            // Emptying both items first keeps an earlier case from adding to this one.
            account->removeItem(item, account->getItemAmount(item));
            account->addItem(item, amount, item);
        }
        lobby->doButtonUniversalCell();
        play(0.3f);
        for (int i = 0; i < 2; ++i) tapText("+10");
        for (int i = 0; i < 3; ++i) tap(graphics->screenCentre + Vec2{-255, 204});
        play(0.6f);
        EXPECT_TRUE(label(c.reached));
        savePicture("cells-" + std::to_string(c.owned));

        tap(graphics->screenCentre + Vec2{200, 204});
        // With no cells there is nothing to confirm, so no popup opens and the Back key leaves
        // instead.
        EXPECT_EQ(popup->isVisible(), c.owned > 0);
        popup->isVisible() ? answerPopup(true) : pressKey(platform::Key::Back);
        EXPECT_TRUE(reaches(LOBBY_UNITS));
        EXPECT_EQ(account->getItemAmount(cells), c.owned);
    }

    // Without an evolution nothing is required, and the popup must cope with a total of 0.
    unit.evolution = {};
    lobby->doButtonUniversalCell();
    frames(2);
    EXPECT_TRUE(label("0/0"));
}
