/*
 * Taps units into and out of decks in the editor's modes and compares the result as a row of
 * codes, where 0 is an empty slot. A mode is opened with open(), which decides the deck being
 * edited and the lobby to return to. Changes are sent when the editor is left, if the mode sends
 * any, so the tests wait for the leaving to end before they ask the server what it received. An
 * incomplete or refused deck keeps the editor open, and the tests then answer the popup and go on
 * from the idle state.
 */
#include <vector>

#include "Classes/Game/Heroes/LobbyUnitSelect.h"
#include "Classes/Game/Modes/Screens/LobbyCampBattleManager.h"
#include "tests/fixtures/DeckScreenTest.h"
#include "tests/fixtures/GuildTest.h"

// Tests name units by code while the list's handler takes positions. The position is looked up
// anew for each tap, because the order of the list can change between two of them.
class DeckEditor : public DeckScreenTest<LobbyUnitSelect> {
protected:
    static constexpr int textIncomplete = 180;

    int entryOf(int code) const {
        for (int entry = 0; entry < std::ssize(account->displayList); ++entry) {
            if (account->getPlayerInList(entry)->get(PLAYER_ID) == code) return entry;
        }
        ADD_FAILURE() << code << " isn't listed";
        return -1;
    }
    void tapEntry(int code) { screen->doButtonList(entryOf(code)); }

    // Chooses which of the two camp battle decks is edited. The tests set it before they open that
    // mode.
    void setCampDefence(bool on) { lobby->screen<LobbyCampBattleManager>()->editsDefenceDeck = on; }

    // A tap that counts only when the button there has this number.
    bool isButton(int number, Vec2 fromCentre) {
        frames(1);
        graphics->tutorialMode = true;
        graphics->tutorialButton = number;
        graphics->tutorialButtonFired = false;
        // The offset is in unscaled units from the middle of the screen: with an aniScale of 2, an
        // x of -186 becomes 372 to the left of the centre.
        graphics->tapPosition = graphics->screenCentre + fromCentre * graphics->aniScale;
        graphics->setTouchInfo(TouchPhase::Release, 0, 0);
        graphics->getToucButtonIdx();
        // Left on, this would keep later taps from reaching other buttons.
        graphics->tutorialMode = false;
        return graphics->tutorialButtonFired;
    }
};

TEST_F(DeckEditor, TapsPlaceSwapAndRemove) {
    // So that hero battles and the world boss take them.
    for (const auto& unit : account->units) unit->set(PLAYER_EVOLUTION, 3);
    constexpr Codes full{1, 1013, 1014, 1015, 1016, 1017};
    // The taps of a case run in order, starting from the deck in before with slot place selected.
    // In "members swap" slot 2 holds 1014, and tapping 1017 from slot 5 exchanges the two. In hero
    // battles index 0 of the codes stays empty and selectedSlot is one less than the index: with 1
    // selected, 1014 replaces the 2 at index 2.
    const struct {
        const char* what;
        eDeckMode mode;
        Codes before;
        int place;  // selected before the taps
        std::vector<int> taps;
        Codes after;
        int selected;
    } cases[] = {
        {"a hero leads", DECK_MODE_CAMPAIGN, full, 3, {2}, {2, 1013, 1014, 1015, 1016, 1017}, 3},
        {"out of the selected slot", DECK_MODE_CAMPAIGN, full, 0, {1}, {0, 1013, 1014, 1015, 1016, 1017}, 0},
        {"members swap", DECK_MODE_CAMPAIGN, full, 2, {1017}, {1, 1013, 1017, 1015, 1016, 1014}, 2},
        {"no unit leads", DECK_MODE_CAMPAIGN, full, 0, {1019}, {1, 1019, 1014, 1015, 1016, 1017}, 1},
        {"the first gap", DECK_MODE_INFINITY, {1, 1013, 0, 1015}, 3, {1019}, {1, 1013, 1019, 1015}, 2},
        {"on to the next gap", DECK_MODE_HERO_BATTLE, {}, 2, {2, 1013}, {0, 2, 1013}, 2},
        {"only four", DECK_MODE_HERO_BATTLE, {0, 1, 2, 3, 1013}, 1, {1014}, {0, 1, 1014, 3, 1013}, 1},
        {"units from slot 1 on", DECK_MODE_WORLD_BOSS, {}, 0, {1013, 2, 3}, {2, 1013, 3}, 3},
        {"nor by a swap", DECK_MODE_WORLD_BOSS, {1, 1013}, 1, {1}, {1, 1013}, 1},
        {"always the one slot", DECK_MODE_WARIGARI, {1}, 0, {2, 3, 3}, {3}, 0},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        open(c.mode);
        setDeck(c.before);
        screen->selectedSlot = c.place;
        for (const int code : c.taps) tapEntry(code);
        EXPECT_EQ(codes(), c.after);
        EXPECT_EQ(screen->selectedSlot, c.selected);
        // The unit tapped last is the one shown, even if the deck refused it, as in "nor by a
        // swap".
        EXPECT_EQ(shownCode(), c.taps.back());
    }
    // Checks the account too: the last case was DECK_MODE_WARIGARI, whose choice is kept as an
    // index into the heroes and not as a code.
    EXPECT_EQ(account->heroes.at(account->warigari.heroIndex)->get(PLAYER_ID), 3);
}

// A material's popup on the screen of the units leads from the editor to the stages, and from there home.
TEST_F(DeckEditor, ALobbyIsBrightAgainHoweverItsEditorWasLeft) {
    // The using declaration makes the inherited member accessible. The pointer formed from it
    // still belongs to KSUICanvas, so it can be applied to the current screen without a cast.
    struct Inside : KSUICanvas {
        using KSUICanvas::fadeMode;
    };
    for (const int state : {LOBBY_HERO_BATTLE, LOBBY_WORLD_BOSS, LOBBY_BOSS_DUNGEON, LOBBY_CAMP_BATTLE,
                            LOBBY_WARIGARI, LOBBY_INFINITY}) {
        lobby->setState(state, true);
        // Leaves the screen dimmed, as an open editor would. Entering it a second time must start
        // the fade back, or the lobby would stay dark.
        lobby->currentScreen->setFade(FADE_DIM, 0.9f, 4);
        lobby->setState(LOBBY_HOME, false);
        lobby->setState(state, true);
        EXPECT_EQ(lobby->currentScreen->*(&Inside::fadeMode), FADE_UNDIM) << state;
    }
}

TEST_F(DeckEditor, EachModeSavesItsDeckAndReturnsToItsLobby) {
    // An empty request means that leaving sends nothing in that mode. The camp battle mode appears
    // twice because its defence deck is sent and its offence deck is not.
    const struct {
        eDeckMode mode;
        bool defence;
        const char* request;
        int lobby;
        const char* picture;
    } cases[] = {
        {DECK_MODE_CAMPAIGN, false, "27", LOBBY_MODE_SELECT, "deck-campaign"},
        {DECK_MODE_HERO_BATTLE, false, "27", LOBBY_HERO_BATTLE, "deck-hero-battle"},
        {DECK_MODE_WORLD_BOSS, false, "27", LOBBY_WORLD_BOSS, "deck-world-boss"},
        {DECK_MODE_GUILD_DUNGEON, false, "27", LOBBY_GUILD_DUNGEON, "deck-guild-dungeon"},
        {DECK_MODE_BOSS_DUNGEON, false, "27", LOBBY_BOSS_DUNGEON, "deck-boss-dungeon"},
        {DECK_MODE_CAMP_BATTLE, true, "94", LOBBY_CAMP_BATTLE, "deck-camp-defence"},
        {DECK_MODE_CAMP_BATTLE, false, "", LOBBY_CAMP_BATTLE, "deck-camp-offence"},
        {DECK_MODE_WARIGARI, false, "", LOBBY_WARIGARI, "deck-warigari"},
        {DECK_MODE_INFINITY, false, "27", LOBBY_INFINITY, "deck-infinity"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.picture);
        setCampDefence(c.defence);
        open(c.mode);
        screen->doButtonList(std::ssize(account->displayList) - 1);
        // Gives the deck something to save, for without a change leaving sends no request.
        tapEntry(2);
        play(0.6f);
        savePicture(c.picture);

        screen->doButtonBack();
        EXPECT_EQ(stateAfterLeaving(), c.lobby);
        // Each case expects just its own request, so the answer must no longer hold what earlier
        // cases sent.
        EXPECT_EQ(server.order("received"), c.request);

        // A second visit without a tap has to leave at once. This also shows that the first
        // visit's deck now counts as saved.
        open(c.mode);
        screen->doButtonBack();
        EXPECT_FALSE(network->isWaiting()) << "nothing has changed";
        EXPECT_EQ(screen->subState, LobbyDeckScreen::LEAVING);
    }
    expectSameAfterNewLogin();
}

TEST_F(DeckEditor, AnIncompleteDeckStays) {
    setCampDefence(true);
    // A deck falls short without a leader as well as without members: {0, 1013} lacks the first,
    // {1} the second.
    const struct {
        eDeckMode mode;
        Codes deck;
    } cases[] = {
        {DECK_MODE_CAMPAIGN, {1}},         {DECK_MODE_CAMPAIGN, {0, 1013}}, {DECK_MODE_HERO_BATTLE, {}},
        {DECK_MODE_WORLD_BOSS, {0, 2, 3}}, {DECK_MODE_CAMP_BATTLE, {1}},
    };
    for (const auto& c : cases) {
        open(c.mode);
        setDeck(c.deck);
        // Going on to the screen of the units is held back in the same way as the back button, and
        // the popup returns the editor to idle.
        screen->doButtonMoveManagerDeckChange(LobbyUnitSelect::UNIT_MANAGER);
        EXPECT_TRUE(popupShows(textIncomplete)) << c.mode;
        answerPopup(true);
        EXPECT_EQ(screen->subState, LobbyDeckScreen::IDLE);
    }

    open(DECK_MODE_INFINITY);
    // Empties the leader's slot. In this mode an incomplete deck doesn't hold the player back: the
    // change is dropped on leaving, and nothing is sent.
    screen->doButtonDeck(0);
    EXPECT_EQ(codes()[0], 0);
    screen->doButtonBack();
    EXPECT_EQ(stateAfterLeaving(), LOBBY_INFINITY);
    EXPECT_EQ(codes()[0], 1) << "the leader is back";
    EXPECT_EQ(server.order("received"), "");
}

TEST_F(DeckEditor, ARefusedDeckStaysAndTheSecondBackLeaves) {
    open(DECK_MODE_CAMPAIGN);
    tapEntry(2);
    // Makes the server answer request 27 with an error. The tapped hero stays in the deck, so the
    // player's choice isn't lost.
    server.order("result 27 1");
    screen->doButtonBack();
    ASSERT_TRUE(opensPopup());
    answerPopup(true);
    EXPECT_EQ(screen->subState, LobbyDeckScreen::IDLE);
    EXPECT_EQ(codes()[0], 2);

    screen->doButtonBack();
    EXPECT_EQ(stateAfterLeaving(), LOBBY_MODE_SELECT);
    // There is one 27 for two presses: after a refusal the second press leaves without sending
    // again.
    EXPECT_EQ(server.order("received"), "27");
}

TEST_F(DeckEditor, ADeckOutlastsALostConnection) {
    open(DECK_MODE_CAMPAIGN);
    tapEntry(2);
    // The connection breaks once the deck has arrived. The editor still gets away by itself, after
    // 106 on the new connection and the same deck once more.
    server.order("close-after 27");
    screen->doButtonBack();
    EXPECT_EQ(stateAfterLeaving(), LOBBY_MODE_SELECT);
    EXPECT_EQ(server.order("received"), "27 106 27");
}

TEST_F(DeckEditor, WhoHasNoUseLeftStaysOut) {
    // Hero 2 has used 2 of 5, which gives the "3/5" checked below, while hero 3 has used up all.
    // For unit 1019 a recent last use is enough to keep it out.
    account->findHero(2)->campUses = 2;
    account->findHero(3)->campUses = PlayerInfo::heroUses;
    for (const int code : {2, 3, 1019}) account->findPlayer(code)->campLastUse = app::FTGetNow();
    open(DECK_MODE_CAMP_BATTLE);
    const Codes before = codes();
    for (const int code : {3, 1019}) tapEntry(code);
    EXPECT_EQ(codes(), before);

    play(0.6f);
    EXPECT_TRUE(label("3/5") && label("사용 완료"));
    savePicture("deck-uses");
}

TEST_F(DeckEditor, TheGuildsBossHasTwoDecksThatMayGoAtAnyTime) {
    GuildMessage guild;
    // The player has to be a member of the loaded guild before its boss deck can be opened.
    guild.members = {{.userId = account->userId}};
    guild.load();
    open(DECK_MODE_GUILD_BOSS);
    for (const int code : {1, 1013}) tapEntry(code);

    // Chosen before the mode is opened again, so that the editor loads the second deck, which is
    // still empty and therefore can't be left.
    screen->guildBossDeck = GUILD_BOSS_SECOND_DECK;
    open(DECK_MODE_GUILD_BOSS);
    screen->doButtonBack();
    EXPECT_TRUE(popupShows(textIncomplete));
    answerPopup(true);
    for (const int code : {1, 1013, 1014}) tapEntry(code);
    // 1 and 1013 already serve in the first deck and are refused here, so 1014 is the one that
    // gets in.
    EXPECT_EQ(codes(), (Codes{0, 1014}));
    play(0.6f);
    savePicture("deck-guild-boss");

    // With the boss gone there is nothing left to edit. The editor leaves without a press,
    // although the second deck has no leader.
    account->guild.boss.reset();
    play(0.05f);
    EXPECT_EQ(stateAfterLeaving(), LOBBY_GUILD_BOSS);
}

TEST_F(DeckEditor, ButtonsHaveTheNumbersThatTutorialsKnow) {
    open(DECK_MODE_CAMPAIGN);
    play(1);
    EXPECT_TRUE(isButton(14, {-186, 24})) << "slot 2";
    EXPECT_EQ(shownCode(), 1014);
    EXPECT_TRUE(isButton(11, {-342, 270})) << "a unit's last skill is empty";
    EXPECT_EQ(lobby->state, LOBBY_UNIT_SELECT);
    // Entries are numbered from 25 on. The three heroes take 25 to 27, and the first unit gets 28
    // although it stands a row lower, at 33 instead of -117.
    EXPECT_TRUE(isButton(25, {137, -117})) << "the first hero";
    EXPECT_TRUE(isButton(25 + 3, {137, 33})) << "units start a row of their own";
    EXPECT_EQ(screen->selection, 3);
    // The filter shortens the list but leaves the selection at 3, beyond its end. What follows
    // must cope with that.
    EXPECT_TRUE(isButton(24, {523, -222})) << "the last class";
    EXPECT_EQ(account->getPlayerInList(std::ssize(account->displayList) - 1)->get(PLAYER_ID), 1016);
    EXPECT_EQ(screen->selection, 3) << "past the list's end now";

    EXPECT_TRUE(isButton(18, {-198, 277})) << "to the heroes";
    EXPECT_EQ(stateAfterLeaving(), LOBBY_HEROES);
    EXPECT_EQ(shownCode(), 1);
    lobby->doButtonHeader(LobbyManager::HEADER_BACK);
    EXPECT_EQ(lobby->state, LOBBY_UNIT_SELECT);
    EXPECT_EQ(screen->classTab, LobbyUnitSelect::allClasses);

    tapEntry(1019);
    play(1);
    EXPECT_TRUE(isButton(19, {-26, 277})) << "to the units";
    // Noted while the save is on its way. During the slide to the next screen neither the back key
    // nor an entry may act, so the deck must still equal this afterwards.
    const Codes saved = codes();
    ASSERT_TRUE(settles());
    frames(1);
    EXPECT_EQ(graphics->backButtonAction, nullptr);
    tap({1000, 243});  // an entry that slides away
    EXPECT_EQ(stateAfterLeaving(), LOBBY_UNITS);
    EXPECT_EQ(shownCode(), 1019);
    EXPECT_EQ(codes(), saved);
}

TEST_F(DeckEditor, TheSelectionFollowsItsRecordWhenAUnitIsWon) {
    open(DECK_MODE_CAMPAIGN);
    tapEntry(1019);
    const int before = screen->selection;
    lobby->doShowShop();
    PlayerInfo* const won = account->findUnit(1020);
    won->set(PLAYER_OWNED, 1);
    // The new unit changes the order of the list, so 1019 gets another position. The selection has
    // to move with its record rather than keep the old number.
    won->set(PLAYER_LEVEL, 30);
    lobby->setSummonCanvas(won);
    lobby->closeOverlay();
    play(0.1f);
    EXPECT_EQ(shownCode(), 1019);
    EXPECT_NE(screen->selection, before);
    EXPECT_EQ(screen->selection, entryOf(1019));
}

TEST_F(DeckEditor, OnlyRowsInTheWindowTakeButtons) {
    // Owning all units makes the list long enough to scroll.
    for (const auto& unit : account->units) unit->set(PLAYER_OWNED, true);
    open(DECK_MODE_CAMPAIGN);
    play(1);
    press(950, 600);
    frames(1);
    graphics->onScroll(950, 400);
    play(1);
    EXPECT_EQ(screen->scroll.target, -200);
    savePicture("deck-scrolled");

    // The drag from 600 to 400 moved the rows by -200, so the first row of units went from 33 to
    // about -167. It now has the number 25 that the heroes' row had before.
    EXPECT_TRUE(isButton(25, {137, -160})) << "the row of the heroes has left";
    EXPECT_EQ(screen->selection, 3);
}

TEST_F(DeckEditor, DeployValuesFollowTheBuildings) {
    PlayerInfo& hero = *account->findHero(1);
    hero.set(PLAYER_COST, 777);
    hero.set(PLAYER_SUMMON_COOLDOWN, 12500);
    account->findBase(BUILDING_COST)->set(PLAYER_PRODUCTION, 5000);
    account->findBase(BUILDING_COOLDOWN)->set(PLAYER_PRODUCTION, 8000);
    // Productions count in ten-thousandths: 777 * 5000 / 10000 is 388.5, shown as 388, and 12500 *
    // 8000 / 10000 is 10000 milliseconds. Owning BUILDING_COST switches both captions here.
    for (const bool owned : {false, true}) {
        account->findBase(BUILDING_COST)->set(PLAYER_OWNED, owned);
        open(DECK_MODE_CAMPAIGN);
        play(0.6f);
        EXPECT_TRUE(label(owned ? "388" : "777") && label(owned ? "10.00초" : "12.50초")) << owned;
    }
}
