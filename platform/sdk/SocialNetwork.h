#pragma once

#include <string>
#include <vector>

namespace platform {

// Hears from the social network on the game's thread, never from inside the call that asked.
class SocialNetworkListener {
public:
    struct User {
        std::string id;
        std::string name;
    };

    virtual void onLogin(bool success, const std::string& message) = 0;
    // The answer to a call with this tag.
    virtual void onAPI(const std::string& tag, const std::string& json) = 0;
    virtual void onGetUserInfo(const User& user) = 0;  // the player, as onAPI() tells of him
    virtual void onRequestInvitableFriends(const std::vector<User>& friends) = 0;

protected:
    ~SocialNetworkListener() = default;
};

// The social network on the phone. Nobody can log in before it has a player.
class SocialNetwork {
public:
    static SocialNetwork& Instance();

    void login();
    void logout() { loggedIn = false; }
    bool isLoggedIn() const { return loggedIn; }

    void api(const std::string& path, const std::string& method, const std::string& tag);
    void requestInvitableFriends();

    std::string player;  // the answer about him, as the network gives it
    SocialNetworkListener* listener = nullptr;

private:
    SocialNetwork() = default;

    bool loggedIn = false;
};

}  // namespace platform
