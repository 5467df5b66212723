/*
 * Builds the full path at the call but takes the picture in a queued task, which passes on that
 * path or an empty text.
 */
#include "platform/graphics/ScreenCapture.h"

#include "platform/Director.h"
#include "platform/GameThread.h"
#include "platform/services/Files.h"

namespace platform {

void captureScreen(const std::string& fileName, std::function<void(const std::string& path)> answer) {
    GameThread::runNextFrame([path = Files::writablePath() + fileName, answer = std::move(answer)] {
        answer(Director::Instance().savePicture(path) ? path : "");
    });
}

}  // namespace platform
