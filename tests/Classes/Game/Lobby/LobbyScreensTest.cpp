/*
 * Exercises the lobby's changes of state without a server. Tests often write lobby->state and its
 * neighbours directly to stage a starting point, because setState and the show methods judge by
 * the state that they leave. Then they check which screen is current, where it returns to and what
 * it took over. Loading is run by calling paint by hand, and the answer to a request is played by
 * running the action that the request left behind.
 */
#include <functional>

#include "Classes/Game/Data/DesignTables.h"
#include "Classes/Game/Data/UpgradeItem.h"
#include "Classes/Game/Dialogue/DialogueManager.h"
#include "Classes/Game/Heroes/LobbyHeroManager.h"
#include "Classes/Game/Heroes/LobbyUnitManager.h"
#include "Classes/Game/Modes/Screens/LobbyStageSelect.h"
#include "Classes/Game/Modes/Screens/LobbyWorldMap.h"
#include "Classes/Game/Shop/LobbyEventManager.h"
#include "Classes/Game/Shop/LobbyNewShopManager.h"
#include "engine/ui/PopupManager.h"
#include "tests/fixtures/GuildTest.h"

namespace {

// Whether a screen comes out of the dark.
struct Fade : KSUICanvas {
    // The member's address is taken through the derived struct, the form in which C++ lets a class
    // name a protected member of its base. The pointer still fits any KSUICanvas, so the tests can
    // read and write the flag with screen->*Fade::on.
    static constexpr bool KSUICanvas::* on = &Fade::fading;
};

}  // namespace

class LobbyScreensTest : public ReplyTest {
protected:
    // Leaves each test at home with no dialogue, no popup and an idle network. The popup loses its
    // button's action before it is hidden, so nothing can run from it later. The busy flag is
    // cleared by hand because no answer will come to do it.
    void SetUp() override {
        ReplyTest::SetUp();
        loadLobby(-1);
        // The home base begins with a tutorial, which would tell the server.
        DialogueManager::Instance()->release();
        PopupManager::Instance()->setButtonAction0(nullptr);
        PopupManager::Instance()->setHide();
        closePopup();
        network->busy = false;
    }

    // Loads the lobby and enters the given state; -1 leads home. The first 26 paints must stay in
    // LOBBY_LOADING without a current screen, and the 27th enters the target. A change to the
    // number of loading steps has to be matched here. A failed ASSERT leaves this method but not
    // the test that called it.
    void loadLobby(int stateAfterwards) {
        lobby->setState(LOBBY_LOADING, true);
        lobby->stateAfterLoading = stateAfterwards;
        for (int step = 0; step < 26; ++step) lobby->paint();
        ASSERT_EQ(lobby->state, LOBBY_LOADING);
        ASSERT_EQ(lobby->currentScreen, nullptr);
        lobby->paint();
    }

    // Without frames of the game, which would look for the server.
    static void closePopup() {
        PopupManager* const popup = PopupManager::Instance();
        popup->graphics->frameTime = 1.0f / 60;  // loading art takes no time in the game
        // A hidden popup needs some paints until it is gone. The limit of 100 frames, about 1.7
        // seconds at this frame time, keeps a popup that stays open from hanging the test.
        for (int frame = 0; frame < 100 && popup->isVisible(); ++frame) popup->paint();
    }

    // Stands in for the server's answer: runs the action that waits for it, then clears it so that
    // a later answer can't run it again.
    void answerShopRequest() {
        network->doNextAction();
        network->setPostAction(nullptr);
    }
};

TEST_F(LobbyScreensTest, AScreenKnowsItsWayBack) {
    // A marker that no case uses as origin or target. If returnState still holds it afterwards,
    // setState has not touched it.
    constexpr int before = LOBBY_INFINITY;
    struct {
        int from;
        int to;
        bool keepPrev;
        int returnState;
        bool fades;
    } cases[] = {
        {LOBBY_HOME, LOBBY_WORLD_MAP, true, LOBBY_HOME, true},
        {LOBBY_STAGE_SELECT, LOBBY_WORLD_MAP, false, before, false},
        {LOBBY_WORLD_MAP, LOBBY_HOME, true, LOBBY_HOME, true},
        {LOBBY_LOADING, LOBBY_HERO_BATTLE, true, LOBBY_HOME, false},
        {LOBBY_MODE_SELECT, LOBBY_STAGE_SELECT, false, before, false},
        {LOBBY_WORLD_MAP, LOBBY_HEROES, true, LOBBY_WORLD_MAP, true},
        {LOBBY_HERO_SELECT, LOBBY_HEROES, true, LOBBY_HERO_SELECT, false},
        {LOBBY_HOME, LOBBY_GUILD_MAIN, true, LOBBY_HOME, false},
        {LOBBY_GUILD_SEARCH, LOBBY_GUILD_MAIN, true, LOBBY_HOME, false},
        {LOBBY_HOME, LOBBY_CAMP_MISSION, true, LOBBY_HOME, true},
    };
    // With keepPrev the way back is the state that was left, as from the world map to the heroes.
    // Exceptions are loading and the guild search, which are no places to return to and give home
    // instead, and home, which returns to itself. Without keepPrev the old way back stays.
    for (const auto& c : cases) {
        SCOPED_TRACE(std::to_string(c.from) + " to " + std::to_string(c.to));
        // This first change just finds the screen that belongs to the state, so that its way back
        // and its fade can be set to known values before the change under test.
        lobby->setState(c.to, false);
        KSUICanvas* const screen = lobby->currentScreen;
        screen->returnState = before;
        screen->*Fade::on = false;

        // Writing the fields pretends that the lobby is in the origin state without entering it.
        // With currentScreen empty, the next setState has to find the screen again by itself, and
        // it must be the same object.
        lobby->state = c.from;
        lobby->currentScreen = nullptr;
        lobby->setState(c.to, c.keepPrev);
        EXPECT_EQ(lobby->currentScreen, screen);
        EXPECT_EQ(screen->returnState, c.returnState);
        EXPECT_EQ(screen->*Fade::on, c.fades);
    }
}

TEST_F(LobbyScreensTest, ScreensGoOnWhereThePlayerLeftThem) {
    auto& heroes = *lobby->screen<LobbyHeroManager>();
    auto& units = *lobby->screen<LobbyUnitManager>();
    lobby->state = LOBBY_STAGE_SELECT;
    // Coming from the stage selection, the hero list opens at the lobby's selected hero, not at a
    // choice of its own.
    lobby->selectedHero = account->heroes[1].get();
    lobby->setState(LOBBY_HEROES, true);
    EXPECT_EQ(heroes.selectedRecord, account->heroes[1].get());

    // Whoever comes from a battle's units leaves the heroes to the home base.
    heroes.returnState = LOBBY_HERO_SELECT;
    units.returnState = LOBBY_UNIT_SELECT;
    // 2 differs from the full countdown of 5, so the checks can tell a kept countdown from a
    // restarted one.
    lobby->autoRepeatCountdown = 2;
    lobby->state = LOBBY_MODE_SELECT;
    lobby->setState(LOBBY_STAGE_SELECT, false);
    EXPECT_EQ(heroes.returnState, LOBBY_HOME);
    EXPECT_EQ(units.returnState, LOBBY_UNIT_SELECT);
    EXPECT_EQ(lobby->autoRepeatCountdown, 2);

    // The same two states as before, but now with an item's overlay in between and keepPrev set,
    // which restarts the countdown.
    lobby->state = LOBBY_MODE_SELECT;
    lobby->openOverlay(LOBBY_ITEM_INFO);
    lobby->setState(LOBBY_STAGE_SELECT, true);
    EXPECT_EQ(lobby->autoRepeatCountdown, 5) << "a material may be found in another chapter";

    // Lowered again, since the step before left it at 5 and a missing restart would go unnoticed.
    lobby->autoRepeatCountdown = 2;
    lobby->state = LOBBY_WORLD_MAP;
    lobby->setState(LOBBY_STAGE_SELECT, true);
    EXPECT_EQ(lobby->autoRepeatCountdown, 5);
    EXPECT_TRUE(lobby->autoRepeatArmed);
}

TEST_F(LobbyScreensTest, LoadingLeadsWhereTheBattleWasEntered) {
    struct {
        int wanted;
        bool hasGuild;
        int state;
        int returnState;
    } cases[] = {
        {-1, true, LOBBY_HOME, LOBBY_HOME},
        {LOBBY_HERO_BATTLE, true, LOBBY_HERO_BATTLE, LOBBY_HOME},
        {LOBBY_GUILD_DUNGEON, true, LOBBY_GUILD_DUNGEON, LOBBY_GUILD_MAIN},
        {LOBBY_GUILD_DUNGEON, false, LOBBY_HOME, LOBBY_HOME},  // dismissed in the meantime
    };
    // Each case lists either user 1 or user 2 as the guild's only member. The account is user 1,
    // so with user 2 it has no guild any more, and the wish for the guild dungeon has to end at
    // home.
    account->userId = 1;
    for (const auto& c : cases) {
        SCOPED_TRACE(c.wanted);
        GuildMessage guild;
        guild.members = {{.userId = c.hasGuild ? 1u : 2u}};
        guild.load();
        // Leftovers from before the battle: the message must be gone after loading, and the
        // waiting tutorial must not change where the lobby leads.
        lobby->setMessage("Before the battle", 0);
        lobby->pendingTutorial = TUTORIAL_GEAR;
        // The old screens are released before loading and deleted after it, so the checks ask the
        // lobby for its screens anew and keep no pointer across the reload.
        lobby->releaseLobbyRes();
        loadLobby(c.wanted);
        lobby->deleteReleasedScreens();
        EXPECT_EQ(lobby->state, c.state);
        EXPECT_EQ(lobby->currentScreen->returnState, c.returnState);
        EXPECT_EQ(lobby->screen<LobbyGuildMain>()->returnState, LOBBY_HOME);
        EXPECT_TRUE(lobby->messages.empty());
    }

    account->set(ACCOUNT_CHAPTER, 1);
    account->getNowChapter()->currentStage = 3;
    // The flag holds for one loading: it sets the zoom to 0.8 and is cleared on the way.
    lobby->focusStageOnReturn = true;
    loadLobby(LOBBY_STAGE_SELECT);
    EXPECT_EQ(lobby->screen<LobbyStageSelect>()->targetZoom, 0.8f);
    EXPECT_FALSE(lobby->focusStageOnReturn) << "a later defeat leads to the map";

    // Loads once more with the flag cleared, and waits for the view to arrive at the node of the
    // current stage.
    account->getNowChapter()->currentStage = 9;
    loadLobby(LOBBY_STAGE_SELECT);
    frames(180);
    EXPECT_EQ(lobby->state, LOBBY_STAGE_SELECT);
    EXPECT_NEAR(lobby->screen<LobbyStageSelect>()->nodePos(9).x, 640, 1) << "where the hero stands";
}

TEST_F(LobbyScreensTest, OverlaysLieOverEachOther) {
    // The world map stays the current screen below; quest, item info and shop then lie on it in
    // this order, and closing one uncovers the next.
    lobby->setState(LOBBY_WORLD_MAP, true);
    lobby->doShowQuest();
    lobby->openOverlay(LOBBY_ITEM_INFO);
    lobby->doShowShop();
    EXPECT_EQ(lobby->currentScreen, lobby->screen<LobbyWorldMap>());
    lobby->closeOverlay();
    EXPECT_EQ(lobby->state, LOBBY_ITEM_INFO);
    // The quest overlay is still open below the item info. Showing it again goes back to it and
    // drops what lay above, so a single close reaches the map.
    lobby->doShowQuest();  // once more, from above
    EXPECT_EQ(lobby->state, LOBBY_QUEST);
    lobby->closeOverlay();
    EXPECT_EQ(lobby->state, LOBBY_WORLD_MAP);

    // Some states are overlays even when setState is used: the event changes lobby->state but
    // leaves the map as current screen. Therefore the stage selection opened from it returns to
    // the map and not to the event.
    lobby->setState(LOBBY_EVENT, true);
    EXPECT_EQ(lobby->currentScreen, lobby->screen<LobbyWorldMap>());
    lobby->setState(LOBBY_STAGE_SELECT, true);
    EXPECT_EQ(lobby->currentScreen->returnState, LOBBY_WORLD_MAP);
    lobby->openOverlay(LOBBY_ITEM_INFO);
    lobby->setState(LOBBY_STAGE_SELECT, true);
    EXPECT_EQ(lobby->currentScreen->returnState, LOBBY_WORLD_MAP) << "no way back to itself";

    lobby->doShowEvent(-1, true);
    EXPECT_TRUE(lobby->screen<LobbyEventManager>()->hyperQuestMode);
    // A second call while the event is open changes its mode without stacking another overlay, so
    // one close is enough afterwards.
    lobby->doShowEvent(2, false);
    EXPECT_FALSE(lobby->screen<LobbyEventManager>()->hyperQuestMode);
    lobby->closeOverlay();
    EXPECT_EQ(lobby->state, LOBBY_STAGE_SELECT);
}

// Tutorials find them by their number.
TEST_F(LobbyScreensTest, TheTopBarsButtonsHaveFixedNumbers) {
    constexpr int row = 2;
    KSAnimationInfo* const art = graphics->findAnimation("common_mainmenu");
    // The index is the button's number and the value its frame in the art: button 0 lies on frame
    // 2. Reordering the buttons breaks this pairing, which the tutorials rely on.
    constexpr int frames[] = {2, 3, 4, 5, 6, 7};
    for (int number = 0; number < 6; ++number) {
        // Drawing registers the buttons, so those of the last round are removed first, and the
        // recording actions are set after the drawing.
        graphics->resetButton();
        lobby->drawLobbyHeaderButton(true, true);
        int pressed = -1;
        for (int i = 0; i < 6; ++i) graphics->setButtonAction(i, [&, i](int) { pressed = i; });

        const int frame = frames[number];
        // Button 0 is placed from the left edge, the other five from the right one. The tap goes
        // to the middle of the button's area, which is its offset from that origin plus half its
        // size.
        const Vec2 origin{number == 0 ? 0 : graphics->screenWidth, 0};
        graphics->tapPosition = {
            origin.x + graphics->getAreaX(art, row, frame, 0) + graphics->getAreaW(art, row, frame, 0) / 2,
            origin.y + graphics->getAreaY(art, row, frame, 0) + graphics->getAreaH(art, row, frame, 0) / 2};
        graphics->setTouchInfo(TouchPhase::Release, graphics->tapPosition.x, graphics->tapPosition.y);
        // Runs the action of the button under the released touch; if none is hit, pressed stays -1
        // and the check fails.
        graphics->getToucButtonIdx();
        EXPECT_EQ(pressed, number);
    }
}

TEST_F(LobbyScreensTest, ShopsOpenAfterTheAnswer) {
    // Until this tutorial is finished the shops stay closed, as the next test shows.
    account->setTutorialFinish(TUTORIAL_EVOLUTION, true);
    struct {
        void (LobbyManager::*show)();
        int from;
        int tab;
        int back;
    } cases[] = {
        {&LobbyManager::doShowChargeStamina, LOBBY_QUEST, SHOP_TAB_STAMINA, LOBBY_QUEST},
        {&LobbyManager::doShowChargeCoin, LOBBY_GUIDE_QUEST, SHOP_TAB_GOLD, LOBBY_GUIDE_QUEST},
        {&LobbyManager::doShowJewelShop, LOBBY_GUIDE_QUEST, SHOP_TAB_JEWEL, LOBBY_GUIDE_QUEST},
        {&LobbyManager::doShowGearShop, LOBBY_GUIDE_QUEST, SHOP_TAB_GEAR, LOBBY_HOME},
        {&LobbyManager::doShowUnitShop, LOBBY_GUIDE_QUEST, SHOP_TAB_UNIT, LOBBY_HOME},
    };
    // Asking for a shop leaves the state alone until the answer is there. Closing the shops for
    // stamina, coins and jewels uncovers the overlay that asked for them, while those for gear and
    // units lead home.
    for (const auto& c : cases) {
        SCOPED_TRACE(c.tab);
        lobby->openOverlay(c.from);
        std::invoke(c.show, lobby);
        EXPECT_EQ(lobby->state, c.from);
        answerShopRequest();
        EXPECT_EQ(lobby->state, LOBBY_SHOP);
        EXPECT_EQ(lobby->screen<LobbyNewShopManager>()->tab, c.tab);
        lobby->closeOverlay();
        EXPECT_EQ(lobby->state, c.back);
        lobby->setState(LOBBY_HOME, false);
    }

    account->showCoinErrorMsg();
    // The popup's button asks for the shop, so a request is now open when the lobby is released.
    // Its answer comes too late and must not open anything.
    PopupManager::Instance()->doButton0();
    closePopup();
    EXPECT_TRUE(network->busy);
    lobby->release();  // a battle has begun
    answerShopRequest();
    EXPECT_EQ(lobby->state, LOBBY_HOME);
}

TEST_F(LobbyScreensTest, ShopsAreClosedAtFirst) {
    DialogueManager* const dialogue = DialogueManager::Instance();
    account->setTutorialFinish(TUTORIAL_EVOLUTION, false);
    lobby->doButtonHeader(LobbyManager::HEADER_JEWEL);
    EXPECT_TRUE(graphics->tutorialMode);
    EXPECT_EQ(dialogue->getDialogueId(), 237);
    // The text of this dialogue has a place for a number, which has to be filled in before it is
    // shown.
    EXPECT_EQ(dialogue->table.getString(0, 0).find("%d"), std::string::npos);
    EXPECT_FALSE(network->busy);

    dialogue->release();
    // While the tutorial itself runs, asking for a shop must not replace it by the dialogue that
    // turns the player away.
    dialogue->init(TUTORIAL_EVOLUTION, true);  // it teaches to use them
    lobby->doShowUnitShop();
    EXPECT_EQ(dialogue->getDialogueId(), TUTORIAL_EVOLUTION);
    dialogue->release();

    lobby->release();
    lobby->doShowChargeCoin();
    EXPECT_FALSE(dialogue->isDialogueRunning()) << "nobody would see it in a battle";
}

TEST_F(LobbyScreensTest, AMaterialLeadsToItsStage) {
    constexpr int code = 60013;
    const int row = DesignTables::table(TABLE_EXTRA_ITEM).findRow(1, code);
    // Writes into the shared table itself, past its const, so that doButtonGoStage finds the place
    // by its usual lookup. Each case overwrites the cell.
    const auto setPlace = [&](int place) {
        const_cast<KSExcel&>(DesignTables::table(TABLE_EXTRA_ITEM)).setString(row, 1, std::to_string(place));
    };
    // Three chapters are open, with five stages each.
    account->lastReleasedChapter = 2;
    for (int chapter = 0; chapter < 3; ++chapter) {
        account->normalChapters[chapter].set(CHAPTER_OPEN, 1);
        for (int stage = 0; stage < 5; ++stage)
            account->normalChapters[chapter].getSubChapter(stage)->set(STAGE_STATE, STAGE_OPEN);
    }
    // The one elite stage that is opened directly. It is therefore the answer when a place asks
    // for the latest elite stage.
    account->eliteChapters[1].getSubChapter(3)->set(STAGE_STATE, STAGE_OPEN);

    // Chapter and stage count from 0 here and from 1 in the place: 170305 leads to chapter 2 and
    // stage 4, and 170306 would be the sixth stage of a chapter with five open. A place without a
    // stage keeps the chapter's current one, as 170300 does with stage 1.
    struct {
        int place;
        bool elite;
        int chapter;  // -1: the way is closed
        int stage;
    } cases[] = {
        {170000, false, 2, 4},                           // the latest
        {180000, true, 1, 3},                            // likewise
        {170002, false, 0, 4},                           // a stage alone
        {170305, false, 2, 4},                           // a chapter and a stage
        {170300, false, 2, 1},                           // a chapter alone
        {180202, true, 1, 1},                            // open with the normal stage
        {170306, false, -1, 0},                          // not yet
        {170401, false, -1, 0}, {171101, false, -1, 0},  // there are none
        {170199, false, -1, 0}, {250000, false, -1, 0},
    };
    lobby->shownMaterial = UpgradeItem{.itemId = code, .required = 1};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.place);
        setPlace(c.place);
        // Set back for each case, because an earlier one may have moved it to stage 4, and the
        // case of a chapter alone depends on it.
        account->normalChapters[2].currentStage = 1;
        lobby->setState(LOBBY_HEROES, true);
        // The way back of the stage selection is the screen below this overlay, so the heroes are
        // expected there later.
        lobby->openOverlay(LOBBY_ITEM_INFO);
        lobby->doButtonGoStage(0);
        // The popup tells that the way is closed. It is hidden in both cases so that nothing is
        // left for the next round.
        EXPECT_EQ(PopupManager::Instance()->isVisible(), c.chapter < 0);
        PopupManager::Instance()->setHide();
        closePopup();
        if (c.chapter < 0) {
            EXPECT_EQ(lobby->state, LOBBY_ITEM_INFO);
            // A closed way leaves the item info open; it has to go before the next case opens its
            // own.
            lobby->closeOverlay();
            continue;
        }
        EXPECT_EQ(lobby->state, LOBBY_STAGE_SELECT);
        EXPECT_EQ(lobby->currentScreen->returnState, LOBBY_HEROES);
        EXPECT_EQ(account->eliteMode, c.elite);
        EXPECT_EQ(account->get(ACCOUNT_CHAPTER), c.chapter);
        EXPECT_EQ(account->getNowChapter()->currentStage, c.stage);
    }

    // Such a place is neither an open nor a closed stage for these buttons: they change no state
    // and show no popup.
    setPlace(100000);  // a battle of another kind
    lobby->setState(LOBBY_HEROES, true);
    lobby->doButtonGoStage(0);
    lobby->doButtonGoStage(1);
    EXPECT_EQ(lobby->state, LOBBY_HEROES);
    EXPECT_FALSE(PopupManager::Instance()->isVisible());
}
