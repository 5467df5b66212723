/*
 * Drives the game from one layer: a callback per frame paints the current screen and the popup,
 * then handles the buttons and at last the network. Touch events arrive apart from that cycle and
 * leave their phase and position in the shared KSGraphics, where the button step finds them.
 * MeantTaps records what each frame has shown and decides at a lift whether it counts as a tap.
 * init has to come first, because it fills in the graphics pointer that nearly all the rest uses.
 */
#include "app/GameCanvas.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/GameManager.h"
#include "Classes/Game/Battle/Hud/InGameUI.h"
#include "Classes/Game/Dialogue/DialogueManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "Classes/Game/Sdk/AdbrixAnalytics.h"
#include "engine/KSSound.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/files/KSFile.h"
#include "engine/ui/PopupManager.h"
#include "net/NetworkManager.h"
#include "platform/Director.h"
#include "platform/services/Clock.h"

namespace {

constexpr float longestFrame = 0.1f;  // seconds
constexpr float hitchFactor = 3;      // x the frame before

// Distances in design units.
constexpr float scrollDistance = 5;
constexpr float flingDistance = 10;

// Doesn't own the canvas: createScene hands that to its caller, and the destructor clears this
// pointer.
GameCanvas* instance = nullptr;

int64_t nowMs() { return platform::Clock::now() / 1000; }

// Measures each axis by itself, so a move of (4, 4) is not longer than 5, though its diagonal is
// about 5.7.
bool isLonger(Vec2 way, float distance) { return std::abs(way.x) > distance || std::abs(way.y) > distance; }

}  // namespace

// ---- Start-up ----

std::unique_ptr<platform::Layer> GameCanvas::createScene() {
    auto canvas = std::make_unique<GameCanvas>();
    // Set before init, so that whatever init creates can already reach the canvas through
    // Instance().
    instance = canvas.get();
    if (canvas->init()) return canvas;

    instance = nullptr;
    return nullptr;
}

GameCanvas* GameCanvas::Instance() { return instance; }

// The listeners' callbacks capture this canvas, so they have to go before it does. The comparison
// keeps the pointer of a newer canvas that was created before this one died.
GameCanvas::~GameCanvas() {
    auto& input = platform::Input::Instance();
    input.removeListener(fingers);
    input.removeListener(keys);
    if (instance == this) instance = nullptr;
}

bool GameCanvas::init() {
    if (!Layer::init()) return false;

    scheduler.everyFrame([this](float seconds) { onFrame(seconds); });
    listen();

    auto& director = platform::Director::Instance();
    const Size visible = director.visibleSize();
    // Up to the top edge, which may lie within a unit.
    const int height = static_cast<int>(std::ceil(visible.height));
    graphics = KSGraphics::Instance(static_cast<int>(visible.width), height, 0, virtualWidth(visible));
    // Before the pools: they start with a clip that is computed from it.
    graphics->uiScale = director.view()->frameSize().width / visible.width;
    graphics->setupArrays(this);
    graphics->loadStrData();

    KSFile::Instance();  // creates the download folder
    initApplication();

    graphics->timeScale = 1;
    director.setKeepScreenOn(true);
    return true;
}

void GameCanvas::initApplication() {
    // Needs graphics, which init sets beforehand; setGameState uses it too when it resets the
    // buttons.
    graphics->setClip(0, 0, graphics->screenWidth, graphics->screenHeight, true);
    GameManager::Instance();
    setGameState(GameState::Lobby);
}

void GameCanvas::listen() {
    // Turns a handler for one touch into a callback for a whole batch. The returned lambda copies
    // the canvas pointer and the handler, so it stays valid after listen has returned.
    const auto each = [this](void (GameCanvas::*handle)(const platform::Touch&)) {
        return [this, handle](const platform::Touches& touches) {
            for (const platform::Touch* touch : touches) (this->*handle)(*touch);
        };
    };
    fingers = {
        .began = each(&GameCanvas::touchPressEvent),
        .moved = each(&GameCanvas::touchMoveEvent),
        .ended = each(&GameCanvas::touchReleaseEvent),
        .cancelled = nullptr,
    };
    keys = {
        .pressed = [this](platform::Key key) { keyPressed(key); },
        .released = [this](platform::Key key) { keyReleased(key); },
    };
    auto& input = platform::Input::Instance();
    input.addListener(fingers);
    input.addListener(keys);
}

float GameCanvas::virtualWidth(Size visible) {
    // 1024 x 768 has a ratio of 1.33 and gets 1160, 1280 x 720 has 1.78 and gets 1280, 2340 x 1080
    // has 2.17 and gets 1440.
    const float ratio = visible.width / visible.height;
    if (ratio <= 1.5f) return 1160;
    if (ratio <= 1.8f) return 1280;
    return 1440;
}

// ---- Screens ----

void GameCanvas::setGameState(GameState state) {
    currentState = state;
    if (state == GameState::Battle) {
        GameManager::Instance()->setState(BATTLE_LOADING);
    } else {
        // MeantTaps compares this value as the step of a scene, so it must not linger from the
        // last battle.
        InGameUI::Instance()->subState = 0;
    }
    graphics->resetButton();
}

bool GameCanvas::isPastTitle() const {
    // In a battle the lobby's state doesn't matter.
    return currentState == GameState::Battle || LobbyManager::Instance()->state != LOBBY_TITLE;
}

KSUICanvas& GameCanvas::currentScreen() const {
    if (currentState == GameState::Battle) return *GameManager::Instance();
    return *LobbyManager::Instance();
}

// ---- Frames ----

void GameCanvas::onFrame(float seconds) {
    // The raw time stays unscaled: procNetwork counts its waits with it, whatever timeScale the
    // game runs at.
    const float lastFrame = std::exchange(graphics->rawFrameTime, seconds);
    graphics->frameTime = seconds * graphics->timeScale;
    // After a hitch the game goes on almost where it was. A machine for which each frame is
    // long plays on as fast as it may.
    if (graphics->frameTime > longestFrame) {
        // Both sides are unscaled. At timeScale 1, a frame of 0.5 s after one of 0.016 s is a
        // hitch and counts as 0.05 s; after one of 0.3 s it is none, as 0.5 < 0.9, and counts as
        // 0.1 s.
        const bool isHitch = seconds > hitchFactor * lastFrame;
        graphics->frameTime = isHitch ? graphics->frameTime / 10 : longestFrame;
    }
    render();
}

void GameCanvas::render() {
    PopupManager* const popup = PopupManager::Instance();

    // Comes before anything is painted, so no screen is deleted in the middle of its own paint
    // call.
    LobbyManager::Instance()->deleteReleasedScreens();
    if (isPastTitle()) UserDataManager::Instance()->startNewDay();
    KSSound::Instance()->delayProc();
    graphics->buttonHold(popup->isVisible());
    currentScreen().paint();
    // Painted after the screen, so that it lies on top.
    popup->paint();
    procButtons();
    graphics->removeUnusedSprite();
    procNetwork();
}

// A request that a continuation has sent counts too: a second one would take its continuations.
// The popup about a lost connection has to be answered while one is out.
bool GameCanvas::waitsForServer() const {
    const NetworkManager* const network = NetworkManager::Instance();
    // These two block at any time, even on the title screen or behind a popup, unlike the plain
    // request below.
    if (network->busy || network->isReloading()) return true;
    return network->isRequestOut() && isPastTitle() && !PopupManager::Instance()->isVisible();
}

void GameCanvas::procButtons() {
    const bool waits = waitsForServer();
    // Has to run before the buttons are handled, since an action may change the scene. The next
    // press is judged by what is recorded here.
    meantTaps.look(currentScreen(), waits);
    if (waits) {
        LobbyManager::Instance()->drawNetLoading();
    } else {
        // Called on both sides of the button step: first for a step that was completed earlier, so
        // that its lock doesn't stop this frame's tap, then for a step that this very tap
        // completes.
        releaseTutorialLock();
        graphics->getToucButtonIdx();
        releaseTutorialLock();
    }
    // A tap made while waiting, or while there was no button, must not press one afterwards.
    if (graphics->getTouchPhase() == TouchPhase::Release) graphics->tapPosition = KSGraphics::noTap;
}

void GameCanvas::releaseTutorialLock() {
    const DialogueManager* const dialogue = DialogueManager::Instance();
    if (dialogue->isTutorialRunning() && dialogue->isStepComplete()) graphics->tutorialMode = false;
}

void GameCanvas::procNetwork() {
    NetworkManager* const network = NetworkManager::Instance();
    // A frame that took 30 s in the background adds only 1 s to the waits.
    const float seconds = std::min(graphics->rawFrameTime, longestCountedWait);
    if (isPastTitle()) {
        network->procSilence(seconds);
        network->procReload();
    }
    if (network->NetProcess() || network->isConnecting() || !isPastTitle()) return;
    if (network->procRetry(seconds)) return;

    // After a failed attempt the lobby asks the player instead of trying again by itself. A battle
    // skips this branch and reconnects below.
    if (currentState == GameState::Lobby && network->failedConnectCount != 0) {
        // Another popup has taken the place of the one that leads out.
        if (!PopupManager::Instance()->isVisible())
            network->showErrorMessage(NetworkManager::disconnected, "");
        return;
    }
    network->currentServerKind = SERVER_GAME;
    network->doButtonReConnet();
}

// ---- Touches ----

Vec2 GameCanvas::gamePosition(Vec2 location) const {
    // On a screen 720 high, a touch at 700 from the bottom lies at 20 from the top.
    return {location.x, graphics->screenHeight - location.y};
}

void GameCanvas::touchPressEvent(const platform::Touch& touch) {
    // The id is an index into arrays of touchCount entries; moves and releases keep to the same
    // limit.
    if (touch.id >= touchCount) return;

    const Vec2 position = touchStart[touch.id] = scrolledTo[touch.id] = gamePosition(touch.location);
    pressTimeMs[touch.id] = nowMs();
    // Comes before the screen hears of the press, as its handler may change the scene that the
    // press is judged by.
    meantTaps.press(touch.id, position);
    graphics->resetScrollVelocity();
    graphics->setTouchInfo(TouchPhase::Press, position.x, position.y);
    graphics->tapPosition = position;
    currentScreen().touchPressEvent(position.x, position.y, touch.id);
}

void GameCanvas::touchMoveEvent(const platform::Touch& touch) {
    if (touch.id >= touchCount) return;

    const Vec2 position = gamePosition(touch.location);
    // A trembling finger moves nothing, a slow one does.
    if (isLonger(position - scrolledTo[touch.id], scrollDistance)) {
        // Small moves add up until they pass the limit. After three moves of 2 units the distance
        // is 6, more than 5, and the list gets all 6 at once.
        const Vec2 last = std::exchange(scrolledTo[touch.id], position);
        if (graphics->onScroll(touchStart[touch.id], last, position)) scrollingFinger = touch.id;
        // The release cuts the last move of a flick short.
        if (!flicked) graphics->resetScrollVelocity();
    }
    flicked = isLonger(touch.delta(), flingDistance);
    // Passes the time since the finger came down, in milliseconds.
    if (flicked) graphics->onFling(static_cast<float>(nowMs() - pressTimeMs[touch.id]));
    graphics->setTouchInfo(TouchPhase::Move, position.x, position.y);
    graphics->tapPosition = position;
    currentScreen().touchMoveEvent(position.x, position.y, touch.id);
}

void GameCanvas::touchReleaseEvent(const platform::Touch& touch) {
    if (touch.id >= touchCount) return;

    const Vec2 position = gamePosition(touch.location);
    // Asked before the screen handles the release, because lift compares the scene at the press
    // with the present one.
    const bool isTap = meantTaps.lift(touch.id, position, currentScreen());
    graphics->tapPosition = isTap ? position : KSGraphics::noTap;  // another finger may have moved last
    graphics->setTouchInfo(TouchPhase::Release, position.x, position.y);
    graphics->resetScroll();
    if (touch.id == scrollingFinger) {
        scrollingFinger = noFinger;  // its list may run on
    } else if (scrollingFinger != noFinger) {
        graphics->resetScrollVelocity();  // that finger still rests on its list
    }
    currentScreen().touchReleaseEvent(position.x, position.y, touch.id);
}

// ---- Keys ----

void GameCanvas::keyPressed(platform::Key key) {
    if (currentState == GameState::Battle) GameManager::Instance()->pressKey(key);
}

void GameCanvas::keyReleased(platform::Key key) {
    if (key == platform::Key::Back || key == platform::Key::Backspace) {
        // Back is dropped while the game waits, as touch buttons are.
        if (!waitsForServer()) doBackKey();
    } else if (currentState == GameState::Battle) {
        GameManager::Instance()->releaseKey();
    }
}

void GameCanvas::doBackKey() {
    if (DialogueManager::Instance()->isTutorialRunning()) return;

    if (currentState == GameState::Battle && !PopupManager::Instance()->isVisible()) {
        InGameUI* const hud = InGameUI::Instance();
        // In other states, such as loading, the key does nothing.
        switch (GameManager::Instance()->state) {
            case BATTLE_RUNNING: return hud->setPause();
            case BATTLE_PAUSED: return hud->doButtonPause(InGameUI::PAUSE_RESUME);
            default: return;
        }
    }

    // Out of its place first: many actions reset the buttons, and this one with them.
    if (const ButtonAction action = std::exchange(graphics->backButtonAction, nullptr)) {
        action(-1);
        return;
    }
    // Reached only without a back action. A battle gets here only with a popup visible, and then
    // the check below offers no quitting.
    const int lobbyState = LobbyManager::Instance()->state;
    const bool canQuit = lobbyState == LOBBY_TITLE || lobbyState == LOBBY_HOME;
    // A popup that is just opening or closing keeps its own action.
    if (canQuit && !graphics->tutorialMode && !PopupManager::Instance()->isVisible()) showQuitPopup();
}

void GameCanvas::showQuitPopup() {
    PopupManager* const popup = PopupManager::Instance();
    popup->setPopup(PopupKind::Message, PopupButtons::Two, "게임을 종료 하시겠습니까?");
    popup->setCaptions("YES", "NO");
    // The action captures this canvas, which therefore has to outlive the popup's use of it.
    popup->setButtonAction0([this] { buttonActionExitOk(); });
}

void GameCanvas::buttonActionExitOk() {
    platform::Director::Instance().end();
    AdbrixAnalytics::Instance()->protectSessionTracking();
}
