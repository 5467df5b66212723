#pragma once

#include <string>
#include <vector>

#include "platform/sdk/SocialNetwork.h"

class SpriteEx;

// The player's account at the social network, as a way to sign in.
class FacebookLogin : private platform::SocialNetworkListener {
public:
    static FacebookLogin* Instance();

    bool isSignedIn() const;
    // The game waits until the network has answered.
    void doLogin();
    void doLogout();
    void doGetMyInfo();
    void showInviteDialog();

    const std::string& getAccountId() const { return accountId; }

    SpriteEx* profileSprite = nullptr;  // gets the player's picture
    std::vector<User> invitableFriends;

private:
    FacebookLogin();

    void onLogin(bool success, const std::string& message) override;
    void onAPI(const std::string& tag, const std::string& json) override;
    void onGetUserInfo(const User& user) override;
    void onRequestInvitableFriends(const std::vector<User>& friends) override;

    std::string accountId;  // outlives a log-out
};
