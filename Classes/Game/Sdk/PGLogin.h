#pragma once

#include <cstdint>
#include <string>

// The player's account at the phone's game service.
class PGLogin {
public:
    static PGLogin* Instance();

    void incrementAchievement(const std::string& name, int steps);
    void submitScore(const std::string& leaderboard, int64_t score);

private:
    PGLogin() = default;
};
