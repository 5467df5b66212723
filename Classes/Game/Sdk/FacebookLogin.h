#pragma once

#include <string>

// The player's account at the social network.
class FacebookLogin {
public:
    static FacebookLogin* Instance();

    bool isSignedIn() const { return false; }
    // The title goes on once the profile has come.
    void doLogin();
    void doLogout();
    void doGetMyInfo();
    const std::string& getAccountId() const { return accountId; }

private:
    FacebookLogin() = default;

    std::string accountId;
};
