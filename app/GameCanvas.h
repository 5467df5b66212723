#pragma once

#include <array>
#include <cstdint>
#include <memory>

#include "app/MeantTaps.h"
#include "platform/Geometry.h"
#include "platform/Input.h"
#include "platform/graphics/Layer.h"

class KSGraphics;
class KSUICanvas;

enum class GameState { Lobby = 0, Battle = 1 };

// The one layer in which the game lives. Each frame it hands control to the current
// top-level screen, then to the popup, the touch buttons and the network, always in
// this order; touches and keys go the same way.
class GameCanvas : public platform::Layer {
public:
    // Null when the layer could not be initialised.
    static std::unique_ptr<platform::Layer> createScene();
    static GameCanvas* Instance();
    ~GameCanvas() override;

    bool init() override;
    void initApplication();

    // The only way from the lobby into a battle and back.
    void setGameState(GameState state);
    GameState gameState() const { return currentState; }
    bool isInBattle() const { return currentState == GameState::Battle; }
    // Where the game needs its server.
    bool isPastTitle() const;

    void onFrame(float seconds);
    void render();

    // While a frame stands still, as in the background, no reply can be read.
    static constexpr float longestCountedWait = 1;  // seconds

    // Only the first five fingers count.
    void touchPressEvent(const platform::Touch& touch);
    void touchMoveEvent(const platform::Touch& touch);
    void touchReleaseEvent(const platform::Touch& touch);
    void keyPressed(platform::Key key);
    void keyReleased(platform::Key key);

    void buttonActionExitOk();  // ends the app

    // The width that layouts are made for on a screen of this shape.
    static float virtualWidth(Size visible);

private:
    static constexpr int touchCount = MeantTaps::fingerCount;
    static constexpr int noFinger = -1;

    void listen();
    KSUICanvas& currentScreen() const;
    bool waitsForServer() const;
    void procButtons();
    void releaseTutorialLock();
    void procNetwork();
    void doBackKey();
    void showQuitPopup();
    Vec2 gamePosition(Vec2 location) const;  // y downward

    platform::TouchListener fingers;
    platform::KeyListener keys;
    KSGraphics* graphics = nullptr;
    std::array<Vec2, touchCount> touchStart;
    std::array<Vec2, touchCount> scrolledTo;  // how far the lists have followed each finger
    bool flicked = false;                     // by the last move
    int scrollingFinger = noFinger;           // the last that has dragged a list, while it is down
    std::array<int64_t, touchCount> pressTimeMs{};
    MeantTaps meantTaps;
    GameState currentState = GameState::Lobby;
};
