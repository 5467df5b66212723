#include "Classes/Game/Sdk/PGLogin.h"

#include "platform/PlayGames.h"

PGLogin* PGLogin::Instance() {
    static PGLogin* const instance = new PGLogin;
    return instance;
}

void PGLogin::connect() {}

void PGLogin::disconnect() {}

void PGLogin::incrementAchievement(const std::string& name, int steps) {
    platform::PlayGames::Instance().incrementAchievement(name, steps);
}

void PGLogin::submitScore(const std::string& leaderboard, int64_t score) {
    platform::PlayGames::Instance().submitScore(leaderboard, score);
}
