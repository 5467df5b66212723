#pragma once

#include <cstdint>
#include <map>
#include <string>

namespace platform {

// Hears from the game service on the game's thread, never from inside the call that asked.
class PlayGamesListener {
public:
    enum Status { CONNECTED = 1000, NOT_CONNECTED = 1001 };

    virtual void onConnectionStatusChanged(int status) = 0;
    // Lists in JSON.
    virtual void onAchievementsLoaded(bool success, const std::string& achievements) = 0;
    virtual void onPlayerCenteredScores(const std::string& leaderboard, const std::string& scores) = 0;
    virtual void onPlayerCenteredScoresError(const std::string& leaderboard, const std::string& message) = 0;

protected:
    ~PlayGamesListener() = default;
};

// The phone's game service: the player's account, achievements that grow step by step, and
// leaderboards. Here it keeps what it is told. Nobody can sign in before it has a player.
class PlayGames {
public:
    static PlayGames& Instance();

    struct Player {
        std::string id;
        std::string name;
    };
    Player player;  // who plays on this phone
    PlayGamesListener* listener = nullptr;

    void signIn();
    void signOut();
    bool isSignedIn() const { return signedIn; }

    void loadAchievements();
    void incrementAchievement(const std::string& name, int steps) { achievements[name] += steps; }
    void submitScore(const std::string& leaderboard, int64_t score) { scores[leaderboard] = score; }

    // Screens of the service's own. Only the one leaderboard reports its scores to the game.
    void showAchievements() { shown = "achievements"; }
    void showAllLeaderboards() { shown = "leaderboards"; }
    void showLeaderboard(const std::string& leaderboard);

    std::map<std::string, int> achievements;  // steps
    std::map<std::string, int64_t> scores;
    std::string shown;

private:
    PlayGames() = default;

    bool signedIn = false;
};

}  // namespace platform
