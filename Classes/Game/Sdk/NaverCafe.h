#pragma once

#include <string>

// The community on the phone, and the account that the player has there.
class NaverCafe {
public:
    static NaverCafe* Instance();

    void startHome();
    // The title goes on once its answer has come.
    void login();
    void logout();
    bool isLogin();  // asks for the player's id as well
    const std::string& getPlayerId() const { return playerId; }

private:
    NaverCafe() = default;

    std::string playerId;  // empty until the profile has come
};
