#pragma once

#include <functional>
#include <string>

#include "Classes/Game/Account/UserDataManager.h"
#include "engine/KSDownloadManager.h"
#include "engine/PopupManager.h"
#include "net/NetworkManager.h"
#include "platform/GameThread.h"
#include "platform/PlayGames.h"
#include "platform/Settings.h"
#include "platform/player/SampleServer.h"
#include "tests/GameTest.h"

// The whole game with a server of its own, from the title on.
class ServerTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        lobby = LobbyManager::Instance();
        popup = PopupManager::Instance();
        setNetworkType(1);
        network->loginPort = server.gamePort;

        platform::PlayGames::Instance().player = {"gamer", "Player"};
        account->loginId = "player";
        account->password = "secret";
        account->nickname = "Player";
        account->saveID();
        platform::Settings::Instance().setBool("USER_AGREEMENT", true);
        platform::Settings::Instance().setInt("LOGIN_TYPE", LOGIN_PASSWORD);
    }

    // Nobody looks at these, so they aren't drawn: that would take most of the time.
    void frames(int count) {
        for (int i = 0; i < count; i++) {
            platform::Clock::advance(1'000'000 / 60);
            platform::GameThread::runWaiting();
            director.runningLayer()->update(1.0f / 60);
        }
    }

    // Plays on until this holds. Frames wait for the server, which may take its time.
    bool until(const std::function<bool()>& condition) {
        int milliseconds = 30'000;
        for (int frame = 0; frame < 1000; ++frame) {
            if (condition()) return true;
            while ((network->isReplyDue() || KSDownloadManager::Instance()->isAtWork()) && --milliseconds > 0)
                usleep(1000);
            frames(1);
        }
        return false;
    }

    // Without film and logo.
    void startTitle() {
        lobby->release();
        lobby->setState(LOBBY_TITLE, false);
        lobby->screen<LobbyTitle>()->setState(TITLE_ROAD);
    }
    // Touches the title where it asks for that.
    void playOn() {
        const auto place = [this]() -> Vec2 {
            switch (lobby->screen<LobbyTitle>()->subState) {
                case TITLE_SIGN_IN:
                    if (account->loginType == LOGIN_NONE) return {460, 602};
                    return graphics->screenCentre;
                case TITLE_PASSWORD: return {946, 580};
                case TITLE_NICKNAME: return {640, 510};
                case TITLE_OPENING_STORY: return {1175, 46};
                default: return graphics->screenCentre;
            }
        }();
        press(place.x, place.y);
        frames(1);
        release(place.x, place.y);
    }
    bool entersGame() {
        return until([this] {
            if (lobby->state == LOBBY_TITLE) playOn();
            return lobby->state != LOBBY_TITLE && !network->busy;
        });
    }
    void enterHome() {
        startTitle();
        ASSERT_TRUE(entersGame());
        // The home base has questions of its own.
        ASSERT_TRUE(until([this] { return lobby->state == LOBBY_HOME && !network->busy; }));
        server.order("received");
    }
    bool opensPopup() {
        return until([this] {
            if (!popup->isVisible() && lobby->state == LOBBY_TITLE) playOn();
            return popup->isVisible();
        });
    }
    // The back key presses the popup's button, unless the game waits for the server.
    void pressPopup() {
        frames(1);
        pressKey(platform::Key::Back);
        frames(30);
    }

    // Whether the server hears just these requests next, such as "106 29".
    bool hears(const std::string& requests) {
        std::string heard;
        until([&] {
            if (const std::string next = server.order("received"); !next.empty())
                heard += (heard.empty() ? "" : " ") + next;
            return heard.size() >= requests.size();
        });
        EXPECT_EQ(heard, requests);
        return heard == requests;
    }

    // Empty unless a test puts files there, which the server then offers.
    std::string makePatchFolder() const {
        platform::Files::createFolder(root + "patch/");
        return root + "patch/";
    }

    const std::string patch = makePatchFolder();
    SampleServer server = SampleServer({"--patch", patch});
    NetworkManager* const network = NetworkManager::Instance();
    UserDataManager* const account = UserDataManager::Instance();
    LobbyManager* lobby = nullptr;
    PopupManager* popup = nullptr;
};
