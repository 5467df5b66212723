#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "platform/sdk/PlayGames.h"

// The player's account at the phone's game service: a way to sign in, achievements and
// leaderboards.
class PGLogin : private platform::PlayGamesListener {
public:
    static PGLogin* Instance();

    // The game waits until the service has answered.
    void connect();
    void disconnect();
    bool isSignedIn() const;
    const std::string& getPlayerId() const { return playerId; }

    void showAllLeaderboards();
    void showLeaderboard(const std::string& name);  // the game waits for its scores
    void showAchievements();
    void submitScore(const std::string& leaderboard, int64_t score);
    void incrementAchievement(const std::string& name, int steps);
    void loadAchievements();

    // Those around the player on the leaderboard that was shown last.
    struct Score {
        std::string score;
        std::string name;
        std::string rank;
    };
    std::vector<Score> scores;

private:
    PGLogin();

    void onConnectionStatusChanged(int status) override;
    void onAchievementsLoaded(bool success, const std::string& achievements) override;
    void onPlayerCenteredScores(const std::string& leaderboard, const std::string& list) override;
    void onPlayerCenteredScoresError(const std::string& leaderboard, const std::string& message) override;

    std::string playerId;
    bool signingOut = false;
};
