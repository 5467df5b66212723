/*
 * Gives each command one look a frame until it says true, then goes on to the next within the same
 * call. The first error ends the run, named by the command's place.
 */
#include "desktop/ScriptPlayer.h"

#include <stdexcept>

#include "platform/Director.h"

ScriptPlayer::ScriptPlayer(const std::filesystem::path& script, const std::string& shotFolder,
                           SampleServer* server)
    : commands(ScriptReader::read(script, shotFolder, server)),
      failurePicture(shotFolder + script.stem().string() + "_failed.png") {}

void ScriptPlayer::afterFrame() {
    while (!isAtEnd()) {
        try {
            if (!commands[next].action(frame++)) return;
        } catch (const std::runtime_error& error) {
            fail(error.what());
        }
        ++next;
        frame = 0;
    }
}

void ScriptPlayer::stopEarly(const std::string& reason) const {
    if (!isAtEnd()) fail(reason);
}

void ScriptPlayer::fail(const std::string& reason) const {
    // Both callers have made sure that a command is left, so next is in range.
    std::string message = commands[next].place + reason;
    if (platform::Director::Instance().savePicture(failurePicture))
        message += " (see " + failurePicture + ")";
    throw std::runtime_error(message);
}
