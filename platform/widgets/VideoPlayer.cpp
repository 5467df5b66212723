/*
 * Counts down the one second that stands for a film, and tells the listener of a pause or the end
 * from update().
 */
#include "platform/widgets/VideoPlayer.h"

#include <utility>

namespace platform {

void VideoPlayer::play() {
    left = 1;
    resume();
}

void VideoPlayer::pause() { interrupted = std::exchange(playing, false); }

void VideoPlayer::resume() {
    playing = true;
    interrupted = false;
}

void VideoPlayer::stop() {
    playing = false;
    interrupted = false;
}

void VideoPlayer::update(float seconds) {
    if (std::exchange(interrupted, false)) {
        if (listener) listener(Event::Paused);
        return;
    }
    if (!playing) return;

    left -= seconds;
    if (left > 0) return;
    // Cleared before the call, so that the listener can start play() again.
    playing = false;
    if (listener) listener(Event::Completed);
}

}  // namespace platform
