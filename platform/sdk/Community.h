#pragma once

#include <string>
#include <vector>

namespace platform {

// Hears from the community on the game's thread, never from inside the call that asked.
class CommunityListener {
public:
    virtual void onNaverIdLoggedIn(bool success) = 0;
    virtual void onNaverIdProfileResult(const std::string& json) = 0;
    // A recording of the screen is ready to be posted; either of the two may tell.
    virtual void onCafeSdkOnRecordFinished(const std::string& uri) = 0;
    virtual void onSDKRecordFinish(const std::string& uri) = 0;
    // The player wants to post a picture of the game.
    virtual void onCafeSdkWidgetScreenshotClick() = 0;

protected:
    ~CommunityListener() = default;
};

// The game's community on the phone: its home page, where players post pictures and
// recordings, and the account that they have there. Here it keeps what it is told. Nobody
// can log in before it has a player.
class Community {
public:
    static Community& Instance();

    struct Configuration {
        std::string clientId;
        std::string clientSecret;
        int communityId = 0;
    };
    void init(Configuration settings) { configuration = std::move(settings); }
    void setThemeColor(const std::string& main, const std::string& text) { colors = {main, text}; }

    void login();
    void logout() { loggedIn = false; }
    bool isLoggedIn() const { return loggedIn; }
    void getProfile();

    void startHome() { homeShown = true; }
    void startImageWrite(const std::string& path) { posts.push_back(path); }
    void startVideoWrite(const std::string& uri) { posts.push_back(uri); }

    std::string playerId;  // who plays on this phone
    CommunityListener* listener = nullptr;
    Configuration configuration;
    std::vector<std::string> colors;
    std::vector<std::string> posts;  // files that the player has been offered to post
    bool homeShown = false;

private:
    Community() = default;

    bool loggedIn = false;
};

}  // namespace platform
