#pragma once

#include <cstdint>
#include <map>
#include <string>

namespace platform {

// The phone's game service: achievements that grow step by step, and leaderboards.
// Here it keeps what it is told.
class PlayGames {
public:
    static PlayGames& Instance();

    void incrementAchievement(const std::string& name, int steps) { achievements[name] += steps; }
    void submitScore(const std::string& leaderboard, int64_t score) { scores[leaderboard] = score; }

    std::map<std::string, int> achievements;  // steps
    std::map<std::string, int64_t> scores;

private:
    PlayGames() = default;
};

}  // namespace platform
