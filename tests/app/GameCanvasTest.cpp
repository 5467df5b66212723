/*
 * Drives the game's canvas from outside, by window sizes, frame times, keys, touches and the app's
 * way to the background and back, and checks what becomes of popups, battle, lobby and connection.
 * Most tests put the shared managers into a state, send some input, let frames pass while a popup
 * opens or closes, and then look at the managers again. The fixtures differ only in the window
 * they open.
 */
#include <algorithm>

#include "Classes/Game/Battle/GameManager.h"
#include "Classes/Game/Battle/Hud/InGameUI.h"
#include "Classes/Game/Battle/Units/PlayerManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "desktop/SampleServer.h"
#include "engine/ui/PopupManager.h"
#include "net/NetworkManager.h"
#include "platform/services/Java.h"
#include "tests/fixtures/GameTest.h"

using platform::Key;

class GameCanvasTest : public GameTest {
protected:
    // Counts by the method's name alone, whatever its class, over all calls recorded so far.
    int javaCalls(std::string_view method) const {
        return std::ranges::count(platform::Java::Instance().calls, method, &platform::JavaCall::method);
    }

    void startBattle() {
        canvas->setGameState(GameState::Battle);
        battle->setState(BATTLE_RUNNING);
    }

    PopupManager* popup() const { return PopupManager::Instance(); }
    LobbyManager* lobby() const { return LobbyManager::Instance(); }

    NetworkManager* const network = NetworkManager::Instance();
    GameManager* battle = nullptr;

    void SetUp() override {
        GameTest::SetUp();
        battle = GameManager::Instance();
    }
};

class WideGameCanvasTest : public GameCanvasTest {
protected:
    // The constructor runs before SetUp, so the window has its size by then. This one is twice
    // 1280 by 720, hence the uiScale of 2 below.
    WideGameCanvasTest() { openWindow(2560, 1440); }
};

class LongGameCanvasTest : public GameCanvasTest {
protected:
    LongGameCanvasTest() { openWindow(2340, 1080); }
};

// Width over height decides: 1.33 and 1.5 give 1160, 1.78 and 1.8 give 1280, and 2.17 gives 1440.
TEST(GameCanvas, LayoutsAreMadeForTheShapeOfTheScreen) {
    struct {
        Size visible;
        float expected;
    } cases[] = {{{1024, 768}, 1160},
                 {{1080, 720}, 1160},
                 {{1280, 720}, 1280},
                 {{1296, 720}, 1280},
                 {{1280, 590}, 1440}};
    for (const auto& c : cases)
        EXPECT_EQ(GameCanvas::virtualWidth(c.visible), c.expected) << c.visible.height;
}

TEST_F(WideGameCanvasTest, AWideScreenIsLaidOutAtTheDesignWidth) {
    EXPECT_EQ(graphics->screenWidth, 1280);
    EXPECT_EQ(graphics->screenHeight, 720);
    EXPECT_EQ(graphics->uiScale, 2);
}

TEST_F(LongGameCanvasTest, IsPaintedUpToItsEdges) {
    graphics->setColor(0xFF0000);
    graphics->fillRect(0, 0, graphics->screenWidth, graphics->screenHeight);
    frames(1);
    // The first and the last of the window's 1080 rows; a layout that stopped short would leave
    // one of them black.
    for (const int y : {0, 1079}) EXPECT_EQ(pixel(0, y), (Color3B{255, 0, 0})) << y;
}

// The cases run in order on one canvas. 0.08 s at speed 1.5 is 0.12 and counts as a tenth, 0.012.
// 0.09 s would be 0.135, but it follows another long frame and comes to 0.1. The raw time stays as
// it was given.
TEST_F(GameCanvasTest, AHitchMovesTheGameOnByATenth) {
    struct {
        float seconds;
        float timeScale;
        float expected;
    } cases[] = {
        {0.3f, 1, 0.03f},     {0.1f, 1, 0.1f},
        {0.02f, 1.5f, 0.03f}, {0.08f, 1.5f, 0.012f},  // long at this speed
        {0.09f, 1.5f, 0.1f},                          // no hitch, but a slow machine
    };
    for (const auto& c : cases) {
        graphics->timeScale = c.timeScale;
        canvas->onFrame(c.seconds);
        EXPECT_FLOAT_EQ(graphics->frameTime, c.expected) << c.seconds;
        EXPECT_EQ(graphics->rawFrameTime, c.seconds);
    }
}

TEST_F(GameCanvasTest, TheBackKeyAsksBeforeItQuits) {
    pressKey(Key::Back);
    frames(30);
    ASSERT_TRUE(popup()->isVisible());
    // Here the key closes the question without quitting. Pressed once more while it closes, it
    // must neither open it again nor end the game.
    pressKey(Key::Back);
    frames(1);
    pressKey(Key::Back);  // while it closes
    frames(30);
    EXPECT_FALSE(popup()->isVisible());
    EXPECT_FALSE(director.hasEnded());

    // Backspace does the same as Back, and the first button confirms.
    pressKey(Key::Backspace);
    frames(30);
    popup()->doButton0();
    frames(30);
    EXPECT_TRUE(director.hasEnded());
    EXPECT_EQ(javaCalls("protectSessionTracking"), 1);
}

TEST_F(GameCanvasTest, AScreensBackActionGoesFirst) {
    int calls = 0;
    const auto set = [&] {
        graphics->setBackButtonAction([&calls, this](int argument) {
            graphics->resetButton();
            // The action is called with -1, so subtracting counts up: 1 means that it ran once and
            // with that argument.
            calls -= argument;
        });
    };
    set();
    // While the game waits for a reply, the key does nothing, not even the screen's own action.
    network->busy = true;
    pressKey(Key::Back);
    EXPECT_EQ(calls, 0);
    network->busy = false;
    pressKey(Key::Back);
    EXPECT_EQ(calls, 1);
    EXPECT_FALSE(popup()->isVisible());

    lobby()->setState(11, false);
    pressKey(Key::Back);
    EXPECT_EQ(calls, 1);
    EXPECT_FALSE(popup()->isVisible()) << "no way out from an inner screen";
}

TEST_F(GameCanvasTest, ATapThatMeetsNoButtonIsOver) {
    int answers = 0;
    const auto tell = [&] { PopupManager::tell("Paid", [&] { ++answers; }); };
    tell();
    frames(60);
    // The popup needs its frames to open before it has a button; value() throws if there is none.
    const Rect ok = graphics->getButtonArea(0).value();

    // A popup that closes has no button. The next has its own in the same place.
    popup()->doButton0();
    // If this tap were kept until the next popup has its button, it would press that one and make
    // the answers 2.
    press(ok.x + ok.width / 2, ok.y + ok.height / 2);
    release(ok.x + ok.width / 2, ok.y + ok.height / 2);
    frames(60);
    tell();
    frames(120);
    EXPECT_TRUE(popup()->isVisible());
    EXPECT_EQ(answers, 1);
}

// All popups share one counter, so the expected numbers are running totals over the whole test.
TEST_F(GameCanvasTest, AMessageIsAnsweredOnlyByATapThatIsMeantForIt) {
    int answers = 0;
    const auto count = [&] { ++answers; };
    Vec2 place;
    // The place is kept for the later questions, and taken anew for the messages with a single
    // button.
    const auto aimAtFirstKey = [&] {
        frames(60);
        const Rect key = graphics->getButtonArea(0).value();
        place = {key.x + key.width / 2, key.y + key.height / 2};
    };
    // A click takes 22 frames, 12 down and 10 up, so several in a row count as quick ones.
    const auto click = [&](int times) {
        for (; times > 0; --times) {
            press(place.x, place.y);
            frames(12);
            release(place.x, place.y);
            frames(10);
        }
    };

    PopupManager::ask("Pay?", count);
    aimAtFirstKey();
    press(place.x, place.y);
    frames(1);
    // The press began on the first question and ends on the second, so it answers neither.
    PopupManager::ask("Another?", count);  // under the finger
    frames(30);
    release(place.x, place.y);
    frames(30);
    EXPECT_EQ(answers, 0);
    click(1);
    frames(30);
    EXPECT_EQ(answers, 1);

    // This click meets no popup but begins the series: the five that follow come too soon after it
    // and each other. After a pause of 30 frames one click is enough.
    click(1);
    PopupManager::ask("Dissolve?", count);
    click(5);
    frames(30);
    EXPECT_EQ(answers, 1) << "by quick clicks that began before it";
    click(1);
    frames(30);
    EXPECT_EQ(answers, 2);

    PopupManager::tell("Paid", count);
    aimAtFirstKey();
    click(1);
    PopupManager::tell("Dissolved", count);
    click(1);
    frames(10);
    // Neither the click on the first message nor the one on the second has counted by now.
    EXPECT_EQ(answers, 2);
    click(3);
    frames(30);
    EXPECT_EQ(answers, 3) << "there is nothing to lose, so quick clicks get through";
}

TEST_F(GameCanvasTest, TheBackKeyPausesABattle) {
    startBattle();
    // Level 2 runs the battle at 1.8. A pause sets the scale back to 1, and going on has to
    // restore it.
    InGameUI::Instance()->speedLevel = 2;
    pressKey(Key::Back);
    EXPECT_EQ(battle->state, BATTLE_PAUSED);
    EXPECT_EQ(graphics->timeScale, 1);
    pressKey(Key::Back);
    EXPECT_EQ(battle->state, BATTLE_RUNNING);
    EXPECT_FLOAT_EQ(graphics->timeScale, 1.8f);

    pressKey(Key::Back);
    PopupManager::tell("An error");
    // The message is on top and gets the key, so the battle beneath it must not go on.
    pressKey(Key::Back);
    EXPECT_EQ(battle->state, BATTLE_PAUSED) << "under a message";
}

TEST_F(GameCanvasTest, ArrowKeysWalkTheHero) {
    startBattle();
    Player hero;
    battle->playerManager = std::make_unique<PlayerManager>();
    battle->playerManager->mainHero = &hero;

    input.keyPress(Key::Left);
    EXPECT_EQ(hero.motion, MOTION_WALK);
    EXPECT_TRUE(hero.retreating);
    EXPECT_EQ(hero.retreatTime, 1);

    // Letting go has to clear all these flags even while the network is busy, or the hero would
    // walk on with no key held.
    hero.turnedBack = hero.facingFlipped = hero.knockActive = true;
    network->busy = true;  // while a lost connection is made anew
    input.keyRelease(Key::Left);
    network->busy = false;
    EXPECT_EQ(hero.motion, MOTION_IDLE);
    EXPECT_FALSE(hero.turnedBack || hero.facingFlipped || hero.knockActive || hero.retreating);

    // In a motion past MOTION_DOWN the hero doesn't obey the keys.
    hero.motion = MOTION_DOWN + 1;
    pressKey(Key::Right);
    EXPECT_EQ(hero.motion, MOTION_DOWN + 1);
    // The battle outlives this test, and its player manager points to the hero on this stack.
    battle->playerManager = nullptr;
}

// The title needs no connection. Elsewhere a lost one is first made anew without a word; after a
// failed try a battle goes on trying, while the home base asks. The last case leaves its popup
// open for the checks after the loop.
TEST_F(GameCanvasTest, ALostConnectionIsMadeAnewWhereTheGameNeedsIt) {
    const SampleServer server;
    ASSERT_TRUE(network->ConnectToServer("127.0.0.1", server.gamePort));
    struct {
        const char* what;
        GameState game;
        int lobbyState;
        int failedConnects;
        bool reconnects;
        bool asks;
    } cases[] = {
        {"title", GameState::Lobby, LOBBY_TITLE, 0, false, false},
        {"home", GameState::Lobby, LOBBY_HOME, 0, true, false},
        {"battle after a failed try", GameState::Battle, LOBBY_HOME, 1, true, false},
        {"home after a failed try", GameState::Lobby, LOBBY_HOME, 1, false, true},
    };
    for (const auto& c : cases) {
        canvas->setGameState(c.game);
        lobby()->setState(c.lobbyState, false);
        lobby()->release();
        network->failedConnectCount = c.failedConnects;
        // The loss is noticed in the next frame, so one frame is enough to see the choice.
        network->ShutDown();
        frames(1);
        EXPECT_EQ(network->isConnecting(), c.reconnects) << c.what;
        EXPECT_EQ(network->isDisconnectPopupShowing(), c.asks) << c.what;
    }

    frames(30);
    EXPECT_FALSE(network->isConnecting()) << "the popup would start anew with each try";
    popup()->doButton0();
    frames(30);
    EXPECT_EQ(lobby()->state, LOBBY_TITLE);
}

TEST_F(GameCanvasTest, ComingBackFromTheBackground) {
    setNetworkType(1);
    // The manager's own record has to match the device's network, so that only the later change to
    // 2 counts as a switch.
    network->networkType = 1;
    startBattle();
    EXPECT_EQ(javaCalls("startSession"), 1);
    app.didEnterBackground();
    EXPECT_EQ(battle->state, BATTLE_PAUSED);
    EXPECT_EQ(javaCalls("endSession"), 1);
    app.willEnterForeground();
    EXPECT_EQ(javaCalls("startSession"), 2);

    const SampleServer server;
    ASSERT_TRUE(network->ConnectToServer("127.0.0.1", server.gamePort));
    setNetworkType(2);
    network->currentServerKind = SERVER_GAME;
    // The app hasn't left in between, so this return and the next start no further session: the
    // count stays at 2.
    app.willEnterForeground();
    EXPECT_TRUE(network->reLoginPending) << "connects anew over the other network";

    // With no network at all, the login still pending from the switch has to give way to the
    // popup.
    setNetworkType(0);
    app.willEnterForeground();
    EXPECT_TRUE(network->isDisconnectPopupShowing());
    EXPECT_FALSE(network->isConnecting()) << "the popup's button would wait for the new login";
    EXPECT_EQ(javaCalls("startSession"), 2);
}
