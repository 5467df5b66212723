/*
 * Links the phone's game service with the game's waiting state, its title and its ranking. Signing
 * in, signing out and showing a leaderboard set the network's busy flag, and the matching callback
 * clears it, directly or through SignIn. A successful sign-in also loads the achievements, whose
 * steps go into the account's own list.
 */
#include "Classes/Game/Sdk/PGLogin.h"

#include <limits>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Home/LobbyMain.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "Classes/Game/Sdk/SignIn.h"
#include "net/NetworkManager.h"
#include "platform/services/JsonObject.h"

using platform::PlayGames;

PGLogin* PGLogin::Instance() {
    static PGLogin* const instance = new PGLogin;
    return instance;
}

// Nothing is heard before the first call of Instance. The object is never deleted, so the listener
// stays valid.
PGLogin::PGLogin() { PlayGames::Instance().listener = this; }

// ---- The account ----

void PGLogin::connect() {
    NetworkManager::Instance()->busy = true;
    // The same status reports a failed sign-in and a finished sign-out; this flag tells
    // onConnectionStatusChanged which was asked for.
    signingOut = false;
    PlayGames::Instance().signIn();
}

void PGLogin::disconnect() {
    NetworkManager::Instance()->busy = true;
    signingOut = true;
    PlayGames::Instance().signOut();
}

bool PGLogin::isSignedIn() const { return PlayGames::Instance().isSignedIn(); }

void PGLogin::onConnectionStatusChanged(int status) {
    if (status == CONNECTED) {
        // Stored before the title learns of the success, so that the id is there once the player
        // can start.
        playerId = PlayGames::Instance().player.id;
        SignIn::succeed();
        return loadAchievements();
    }
    // Signing out ends like this, too, with the title back already.
    if (status == NOT_CONNECTED && (signingOut || !SignIn::isTitleShowing())) {
        NetworkManager::Instance()->busy = false;
        return;
    }
    // Reached by NOT_CONNECTED too, if the title shows and no sign-out was asked for: then the
    // sign-in has failed.
    SignIn::fail();
}

// ---- Achievements ----

void PGLogin::showAchievements() { PlayGames::Instance().showAchievements(); }

void PGLogin::incrementAchievement(const std::string& name, int steps) {
    PlayGames::Instance().incrementAchievement(name, steps);
}

void PGLogin::loadAchievements() { PlayGames::Instance().loadAchievements(); }

void PGLogin::onAchievementsLoaded(bool /*success*/, const std::string& achievements) {
    UserDataManager* const account = UserDataManager::Instance();
    for (const Json::Value& achievement : platform::parseJsonList(achievements)) {
        const std::string name = platform::textIn(achievement, "name");
        // Missing steps become -1 and are skipped like those too large for an int, which the cast
        // below couldn't hold.
        const double steps = platform::numberIn(achievement, "current_steps", -1);
        if (steps < 0 || steps > std::numeric_limits<int>::max()) continue;
        // The search begins at 1, so entry 0 is never filled, and it ends at the first entry of
        // that name.
        for (int type = 1; type < ACHIEVE_TYPES; ++type) {
            if (account->platformAchieves[type].name != name) continue;
            account->platformAchieves[type].steps = static_cast<int>(steps);
            break;
        }
    }
}

// ---- Leaderboards ----

void PGLogin::showAllLeaderboards() { PlayGames::Instance().showAllLeaderboards(); }

void PGLogin::showLeaderboard(const std::string& name) {
    NetworkManager::Instance()->busy = true;
    PlayGames::Instance().showLeaderboard(name);
}

void PGLogin::submitScore(const std::string& leaderboard, int64_t score) {
    PlayGames::Instance().submitScore(leaderboard, score);
}

void PGLogin::onPlayerCenteredScores(const std::string& /*leaderboard*/, const std::string& list) {
    // Cleared before the list is read, so that an unreadable answer doesn't leave the game
    // waiting.
    NetworkManager::Instance()->busy = false;
    const Json::Value entries = platform::parseJsonList(list);
    // The former scores stay then, and no ranking opens.
    if (entries.isNull()) return;
    scores.clear();
    for (const Json::Value& entry : entries) {
        scores.push_back({platform::textIn(entry, "display_score"),
                          platform::textIn(entry, "holder_display_name"),
                          platform::textIn(entry, "display_rank")});
    }
    // If the player has left the main lobby meanwhile, the scores are kept but not shown.
    if (auto* const home = LobbyManager::Instance()->screen<LobbyMain>()) home->doShowRanking();
}

void PGLogin::onPlayerCenteredScoresError(const std::string& /*leaderboard*/, const std::string& message) {
    NetworkManager::Instance()->busy = false;
    NetworkManager::showMessage(message, "onPlayerCenteredScoresError");
}
