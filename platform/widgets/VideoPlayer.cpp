#include "platform/widgets/VideoPlayer.h"

#include <utility>

#include "platform/Director.h"
#include "platform/widgets/WidgetFont.h"

namespace platform {

VideoPlayer::VideoPlayer(std::string_view file) : label(widgetFont, 35) { label.setText(file); }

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
    playing = false;
    if (listener) listener(Event::Completed);
}

void VideoPlayer::draw(Renderer& renderer) {
    const Size screen = Director::Instance().visibleSize();
    label.position = {screen.width / 2, screen.height / 2};
    label.draw(renderer);
}

}  // namespace platform
