/*
 * Answers login and profile requests from its own fields in tasks for a later frame. Each reads
 * the player and the listener only when it runs, and without a listener nobody is told.
 */
#include "platform/sdk/Community.h"

#include "platform/GameThread.h"

namespace platform {

Community& Community::Instance() {
    static Community& service = *new Community;
    return service;
}

void Community::login() {
    GameThread::runNextFrame([this] {
        loggedIn = !playerId.empty();
        if (listener) listener->onNaverIdLoggedIn(loggedIn);
    });
}

void Community::getProfile() {
    GameThread::runNextFrame([this] {
        if (listener)
            listener->onNaverIdProfileResult(R"({"message":"success","response":{"id":")" + playerId +
                                             "\"}}");
    });
}

}  // namespace platform
