#pragma once

#include <memory>

#include "Classes/Game/Lobby/LobbyManager.h"
#include "app/AppDelegate.h"
#include "app/GameCanvas.h"
#include "engine/KSGraphics.h"
#include "platform/Clock.h"
#include "platform/Director.h"
#include "platform/Input.h"
#include "platform/Java.h"
#include "tests/GameFolders.h"

// The whole game with the sample content, started as the phone does it, in a window
// in memory. Positions have y downward, in a picture of 1280 x 720. The title, which
// would look for a server, comes with LobbyManager::setState.
class GameTest : public GameFolders {
protected:
    void SetUp() override {
        platform::Files::setFolders(CONTENT_FOLDER, writable);
        platform::Clock::stopAt(0);
        platform::View::wish.headless = true;
        ASSERT_TRUE(app.didFinishLaunching());
        LobbyManager::Instance()->release();
        canvas = GameCanvas::Instance();
        graphics = KSGraphics::Instance();
        frames(1);  // loads what every frame draws, and so takes no time in the game
    }

    void frames(int count) {
        for (int i = 0; i < count; i++) {
            platform::Clock::advance(1'000'000 / 60);
            director.turn(1.0f / 60);
        }
    }

    void press(float x, float y, int finger = 0) { input.press(finger, {x, 720 - y}); }
    void move(float x, float y, int finger = 0) { input.move(finger, {x, 720 - y}); }
    void release(float x, float y, int finger = 0) { input.release(finger, {x, 720 - y}); }
    void pressKey(platform::Key key) {
        input.keyPress(key);
        input.keyRelease(key);
    }

    // 0 for none.
    static void setNetworkType(int type) {
        platform::Java::Instance().answer("com/Veltra/lib/NetworkUtility", "isConnected", "()I",
                                          [type](const auto&) { return type; });
    }

    AppDelegate app;
    platform::Director& director = platform::Director::Instance();
    platform::Input& input = platform::Input::Instance();
    GameCanvas* canvas = nullptr;
    KSGraphics* graphics = nullptr;
};
