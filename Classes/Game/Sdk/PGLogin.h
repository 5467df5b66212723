#pragma once

#include <cstdint>
#include <string>

// The player's account at the phone's game service.
class PGLogin {
public:
    static PGLogin* Instance();

    // The title goes on once its answer has come.
    void connect();
    void disconnect();
    bool isSignedIn() const { return false; }
    const std::string& getPlayerId() const { return playerId; }

    void incrementAchievement(const std::string& name, int steps);
    void submitScore(const std::string& leaderboard, int64_t score);

private:
    PGLogin() = default;

    std::string playerId;
};
