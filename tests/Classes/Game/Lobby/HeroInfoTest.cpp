/*
 * Checks what the lobby works out for its hero screens: the order and filtering of unit lists,
 * price text, the animations behind each figure and the length of the summon scene. The helpers
 * change records inside the account, and the lobby then reads those same records. The summon test
 * replaces the screen's drawing so that the scene runs frame by frame.
 */
#include "tests/fixtures/LobbyTest.h"

class HeroInfoTest : public LobbyTest {
protected:
    PlayerInfo& own(int code, int grade, int level, int evolution) {
        PlayerInfo& unit = *account->findUnit(code);
        unit.set(PLAYER_OWNED, 1);
        unit.set(PLAYER_GRADE, grade);
        unit.set(PLAYER_LEVEL, level);
        unit.set(PLAYER_EVOLUTION, evolution);
        return unit;
    }

    // setUnitSort returns how many entries it listed. The parentheses make that the vector's size,
    // where braces would make a single element, and the loop then swaps in the ids by position.
    std::vector<int> listed(int mode, bool excludeLocked, int unitClass = 0) {
        std::vector<int> codes(lobby->setUnitSort(mode, 0, excludeLocked, unitClass));
        for (size_t i = 0; i < codes.size(); ++i) codes[i] = account->getPlayerInList(i)->get(PLAYER_ID);
        return codes;
    }

    void summon(PlayerInfo& record) {
        lobby->setSummonCanvas(&record);
        over = false;
        screen->draw = [this] {
            // Once drawSummon has reported its end, the short circuit keeps it from being called
            // again, and over stays true.
            graphics->resetButton();
            over = over || lobby->drawSummon();
        };
    }

    bool over = false;
};

TEST_F(HeroInfoTest, UnitsAreListedByDeckGradeAndLevel) {
    for (const auto& unit : account->units) unit->set(PLAYER_OWNED, 0);
    account->stageDeck.clearSlots();
    account->stageDeck.addSlotIdx(&own(1017, 0, 1, 1), 5);
    own(1013, 0, 5, 3);
    own(1014, 0, 9, 2);
    own(1015, 0, 5, 1);
    own(1047, 1, 1, 3);
    account->findUnit(1050)->levelUpBadge = true;

    using Codes = std::vector<int>;
    // 1017 leads from the deck despite level 1, then 1047 by grade, then 1014 by level 9 ahead of
    // the two at level 5.
    EXPECT_EQ(listed(0, true), (Codes{1017, 1047, 1014, 1013, 1015}));
    EXPECT_EQ(listed(8, true), (Codes{1014, 1013, 1015, 1017})) << "the endless battle bars 1047";
    EXPECT_EQ(listed(1, true), Codes{1013}) << "hero battles want the third step as well";
    EXPECT_EQ(listed(2, true), (Codes{1047, 1013}));
    EXPECT_EQ(listed(0, true, 2), (Codes{1017, 1014}));
    EXPECT_EQ(listed(-1, false).at(5), 1050) << "the first of the locked ones can be unlocked";

    // Sorting from position 2 keeps the first two entries and drops both 7s. The result counts the
    // new entry alone, and the list holds a listIndex, not a unit code.
    account->displayList = {1000, 1001, 7, 7};
    EXPECT_EQ(lobby->setUnitSort(1, 2, true, 0), 1);
    EXPECT_EQ(account->displayList, (Codes{1000, 1001, account->findUnit(1013)->listIndex}));
}

TEST_F(HeroInfoTest, APriceGetsCommasUnlessTheStoreHasWrittenIt) {
    network->market = MARKET_ONESTORE;
    EXPECT_EQ(LobbyManager::getPrice("3300"), "₩3,300");
    network->market = MARKET_GAMECENTER;
    EXPECT_EQ(LobbyManager::getPrice("3300"), "₩3300");
}

TEST_F(HeroInfoTest, EveryFigureHasABodyAndAnAttack) {
    std::vector<PlayerInfo*> records;
    for (const auto& hero : account->heroes) records.push_back(hero.get());
    for (const auto& unit : account->units)
        if (unit->get(PLAYER_KIND) == KIND_UNIT && unit->get(PLAYER_CLASS) != 0)
            records.push_back(unit.get());

    for (PlayerInfo* const record : records) {
        SCOPED_TRACE(record->get(PLAYER_ID));
        lobby->setHeroInfo(record);
        EXPECT_TRUE(graphics->getArea(lobby->heroInfoAni, 0, 0, 0));
        // The three rows that must have a playing time are 5 to 7 for heroes and subtype 0, and 4
        // to 6 for the rest.
        const int first = record->get(PLAYER_KIND) == KIND_HERO || record->get(PLAYER_SUBTYPE) == 0 ? 5 : 4;
        for (int row = first; row < first + 3; ++row)
            EXPECT_GT(graphics->getAniPlayTime(lobby->heroInfoAni, row), 0) << row;
    }
}

TEST_F(HeroInfoTest, ASummonEndsByItselfOrWithThreeTaps) {
    account->lowGraphics = false;  // which would leave out the first step
    summon(*account->heroes.front());
    frames(50);
    const auto flash = [this] { return int{pixel(640, 360).r} + pixel(640, 360).g; };
    for (int frame = 0, before = flash(); frame < 15; ++frame) {
        frames(1);
        EXPECT_LE(flash(), before) << "it only fades";
        before = flash();
    }
    // 50 + 15 + 85 makes 150 frames with the scene still running; by frame 240 it must have ended.
    frames(85);
    EXPECT_FALSE(over);
    frames(90);
    EXPECT_TRUE(over);
    EXPECT_FALSE(lobby->heroInfoAni) << "no screen goes on showing him";

    summon(own(1013, 0, 1, 200));  // more stars than there is room for
    for (int taps = 0; taps < 3; ++taps) {
        frames(2);
        EXPECT_FALSE(over);
        tap(100, 100);
    }
    frames(2);
    EXPECT_TRUE(over);
}
