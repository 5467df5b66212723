#pragma once

#include <string>

#include "platform/sdk/Community.h"

// The game's community on the phone: its home page, where players post pictures of the
// game, and a way to sign in.
class NaverCafe : private platform::CommunityListener {
public:
    static NaverCafe* Instance();

    void startHome();
    void login();  // the game waits until the community has answered
    void logout();
    bool isLogin();  // asks for the player's id as well
    const std::string& getPlayerId() const { return playerId; }

private:
    NaverCafe();

    void onNaverIdLoggedIn(bool success) override;
    void onNaverIdProfileResult(const std::string& json) override;
    void onCafeSdkOnRecordFinished(const std::string& uri) override;
    void onSDKRecordFinish(const std::string& uri) override;
    void onCafeSdkWidgetScreenshotClick() override;

    std::string playerId;  // empty until the profile has come
};
