/*
 * Answers login, api and friend requests in tasks for a later frame, from the player kept here;
 * without a listener the answers are dropped.
 */
#include "platform/sdk/SocialNetwork.h"

#include "platform/GameThread.h"

namespace platform {

SocialNetwork& SocialNetwork::Instance() {
    static SocialNetwork& service = *new SocialNetwork;
    return service;
}

void SocialNetwork::login() {
    GameThread::runNextFrame([this] {
        loggedIn = !player.empty();
        if (listener) listener->onLogin(loggedIn, "");
    });
}

// The tag comes back unchanged to match the answer to its request; paths other than "me" get an
// empty text.
void SocialNetwork::api(const std::string& path, const std::string& /*method*/, const std::string& tag) {
    GameThread::runNextFrame([this, path, tag] {
        if (listener) listener->onAPI(tag, path == "me" ? player : "");
    });
}

void SocialNetwork::requestInvitableFriends() {
    GameThread::runNextFrame([this] {
        if (listener) listener->onRequestInvitableFriends({});
    });
}

}  // namespace platform
