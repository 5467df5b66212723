/*
 * Blocks between frames in short sleeps until no reply or download is due or patience runs out.
 */
#include "desktop/ServerWait.h"

#include <thread>

#include "engine/files/KSDownloadManager.h"
#include "net/NetworkManager.h"
#include "platform/services/Log.h"

using namespace std::chrono;

namespace {

bool isAnswerDue() {
    return NetworkManager::Instance()->isReplyDue() || KSDownloadManager::Instance()->isAtWork();
}

}  // namespace

void ServerWait::pass() {
    const auto end = steady_clock::now() + patience;
    while (isAnswerDue()) {
        // After a timeout, later passes return at once, until one finds nothing due and clears the
        // flag.
        if (givenUp) return;
        if (steady_clock::now() > end) {
            givenUp = true;
            return platform::log(platform::LogPriority::Warn, "ServerWait", "no answer; the frames go on");
        }
        std::this_thread::sleep_for(200us);
    }
    givenUp = false;
}
