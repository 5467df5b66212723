#pragma once

#include <array>
#include <memory>

#include "platform/Geometry.h"
#include "platform/Input.h"
#include "platform/Layer.h"

class KSFile;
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

    bool init() override;
    void initApplication();

    // The only way from the lobby into a battle and back.
    void setGameState(GameState state);
    GameState gameState() const { return currentState; }

    void onFrame(float seconds);
    void render();

    void touchPressEvent(const platform::Touch& touch);
    void touchMoveEvent(const platform::Touch& touch);
    void touchReleaseEvent(const platform::Touch& touch);
    void keyPressed(platform::Key key);
    void keyReleased(platform::Key key);

    void buttonActionExitOk();  // ends the app

private:
    static constexpr int touchCount = 5;

    KSUICanvas& currentScreen() const;
    void procButtons();
    void procNetwork();
    void doBackKey();
    void showQuitPopup();
    Vec2 gamePosition(Vec2 location) const;  // y downward

    KSGraphics* graphics = nullptr;
    KSFile* file = nullptr;
    std::array<Vec2, touchCount> touchStart;
    std::array<Vec2, touchCount> touchLast;
    int64_t pressTimeMs = 0;
    GameState currentState = GameState::Lobby;
};
