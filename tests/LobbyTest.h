/*
 * Runs the lobby with a screen whose painting each test supplies as a function. SetUp makes that
 * screen the current one, play() paints it and the popup frame by frame, and tap() presses and
 * releases with frames between. The screen belongs to the lobby and is gone after TearDown.
 */
#pragma once

#include <functional>
#include <string>

#include "engine/PopupManager.h"
#include "net/NetworkManager.h"
#include "tests/AccountTest.h"

// The lobby on a screen that draws what the test asks for.
class LobbyTest : public AccountTest {
protected:
    class Screen : public KSUICanvas {
    public:
        static constexpr int lobbyState = LOBBY_GOLD_STORAGE;
        void paint() override {
            // Buttons are set anew in each frame, so the last frame's go even when there is
            // nothing to draw.
            graphics->resetButton();
            if (draw) draw();
        }
        std::function<void()> draw;
    };

    void SetUp() override {
        AccountTest::SetUp();
        lobby = LobbyManager::Instance();
        popup = PopupManager::Instance();
        graphics->loadAniData("mode", graphics->aniScale, true, false, true);
        screen = &lobby->makeScreen<Screen>();
        lobby->setState(Screen::lobbyState, false);
        // play() sets no frame time of its own, so both are fixed here.
        graphics->frameTime = graphics->rawFrameTime = 1.0f / 60;
    }
    void TearDown() override {
        lobby->release();
        lobby->deleteReleasedScreens();
        AccountTest::TearDown();
    }

    // Frames without the connection, which would look for a server.
    void play(int count) {
        // In a battle the lobby doesn't paint, so the screen is painted directly.
        const bool inBattle = canvas->gameState() == GameState::Battle;
        for (int i = 0; i < count; ++i) {
            graphics->buttonHold(popup->isVisible());
            inBattle ? screen->paint() : lobby->paint();
            popup->paint();
            // While a reply is due, touches press no button.
            if (!network->busy) graphics->getToucButtonIdx();
            graphics->removeUnusedSprite();
        }
    }

    void tap(float x, float y) {
        press(x, y);
        // A frame has to see the finger down before it lifts.
        play(1);
        release(x, y);
        play(1);
    }

    // Writes the last frame to NAME.png in the build folder, to be looked at.
    void savePicture(const std::string& name) {
        const std::string folder = CONTENT_FOLDER "../pictures/";
        platform::Files::createFolder(folder);
        EXPECT_TRUE(director.savePicture(folder + name + ".png"));
    }

    NetworkManager* const network = NetworkManager::Instance();
    LobbyManager* lobby = nullptr;
    PopupManager* popup = nullptr;
    Screen* screen = nullptr;
};
