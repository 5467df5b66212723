/*
 * Plays the game service from what its fields hold. Sign-in, sign-out and the two queries run as
 * tasks on a later frame, so state and listener are those of that moment, not of the call. A score
 * or step reported in between is therefore already in the answer.
 */
#include "platform/sdk/PlayGames.h"

#include <json/writer.h>

#include "platform/GameThread.h"

namespace platform {
namespace {

constexpr int achievementSteps = 10;  // of each

std::string toText(const Json::Value& value) { return Json::writeString(Json::StreamWriterBuilder(), value); }

}  // namespace

PlayGames& PlayGames::Instance() {
    // The object is never destroyed, so tasks that captured its address can't outlast it.
    static PlayGames& service = *new PlayGames;
    return service;
}

void PlayGames::signIn() {
    GameThread::runNextFrame([this] {
        signedIn = !player.id.empty();
        if (!listener) return;
        listener->onConnectionStatusChanged(signedIn ? PlayGamesListener::CONNECTED
                                                     : PlayGamesListener::NOT_CONNECTED);
    });
}

void PlayGames::signOut() {
    GameThread::runNextFrame([this] {
        signedIn = false;
        if (listener) listener->onConnectionStatusChanged(PlayGamesListener::NOT_CONNECTED);
    });
}

void PlayGames::loadAchievements() {
    GameThread::runNextFrame([this] {
        Json::Value list(Json::arrayValue);
        for (const auto& [name, steps] : achievements) {
            Json::Value achievement;
            achievement["name"] = name;
            achievement["current_steps"] = steps;
            achievement["total_steps"] = achievementSteps;
            list.append(achievement);
        }
        if (listener) listener->onAchievementsLoaded(true, toText(list));
    });
}

void PlayGames::showLeaderboard(const std::string& leaderboard) {
    // The name is captured as a copy, since the caller's string may be gone when the task runs.
    GameThread::runNextFrame([this, leaderboard] {
        if (!listener) return;
        if (!signedIn) return listener->onPlayerCenteredScoresError(leaderboard, "not signed in");
        Json::Value own;
        // A leaderboard without a score is entered here with 0 and reported as "0".
        own["display_score"] = std::to_string(scores[leaderboard]);
        own["holder_display_name"] = player.name;
        own["display_rank"] = "1";
        Json::Value list(Json::arrayValue);
        list.append(own);
        listener->onPlayerCenteredScores(leaderboard, toText(list));
    });
}

}  // namespace platform
