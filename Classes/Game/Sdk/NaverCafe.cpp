/*
 * Connects the game to the community service, both as a way to sign in and as a place to post
 * pictures and videos. Signing in and the player's id arrive separately: onNaverIdLoggedIn reports
 * the login, while the profile it asks for is answered later in onNaverIdProfileResult.
 */
#include "Classes/Game/Sdk/NaverCafe.h"

#include "Classes/Game/Sdk/SignIn.h"
#include "net/NetworkManager.h"
#include "platform/graphics/ScreenCapture.h"
#include "platform/services/JsonObject.h"
#include "platform/services/Settings.h"

using platform::Community;

NaverCafe* NaverCafe::Instance() {
    static NaverCafe* const instance = new NaverCafe;
    return instance;
}

NaverCafe::NaverCafe() {
    const platform::Settings& settings = platform::Settings::Instance();
    Community& community = Community::Instance();
    // The service is set up here, on the first use of Instance, so the settings have to be
    // available by then.
    community.init({settings.getString("COMMUNITY_CLIENT_ID"), settings.getString("COMMUNITY_CLIENT_SECRET"),
                    settings.getInt("COMMUNITY_ID")});
    community.listener = this;
    community.setThemeColor("#2e65d9", "#44484e");
}

void NaverCafe::startHome() { Community::Instance().startHome(); }

// ---- The account ----

void NaverCafe::login() {
    NetworkManager::Instance()->busy = true;
    Community::Instance().login();
}

void NaverCafe::logout() {
    Community::Instance().logout();
    playerId.clear();  // the next player's comes only some time after his login
}

bool NaverCafe::isLogin() {
    if (!Community::Instance().isLoggedIn()) return false;
    // Asking whether the player is logged in also requests his profile, which fills playerId
    // later.
    Community::Instance().getProfile();
    return true;
}

void NaverCafe::onNaverIdLoggedIn(bool success) {
    // Away from the title screen a login is no sign-in to the game, so it just ends the waiting.
    if (!SignIn::isTitleShowing()) {
        NetworkManager::Instance()->busy = false;
    } else if (success) {
        // succeed doesn't wait for this answer, so playerId may still be empty when it runs.
        Community::Instance().getProfile();
        SignIn::succeed();
    } else {
        SignIn::fail("Login Error");
    }
}

void NaverCafe::onNaverIdProfileResult(const std::string& json) {
    const Json::Value answer = platform::parseJsonObject(json);
    if (platform::textIn(answer, "message") != "success") return;
    const std::string id = platform::idIn(answer["response"], "id");
    // An answer without an id leaves the known one in place.
    if (!id.empty()) playerId = id;
}

// ---- What players post ----

void NaverCafe::onCafeSdkOnRecordFinished(const std::string& uri) {
    Community::Instance().startVideoWrite(uri);
}

void NaverCafe::onSDKRecordFinish(const std::string& uri) { onCafeSdkOnRecordFinished(uri); }

void NaverCafe::onCafeSdkWidgetScreenshotClick() {
    platform::captureScreen("captured_image.png", [](const std::string& path) {
        // An empty path means there is no picture, and then nothing is opened.
        if (!path.empty()) Community::Instance().startImageWrite(path);
    });
}
