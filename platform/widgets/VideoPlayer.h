#pragma once

#include <functional>
#include <string_view>

#include "platform/graphics/Node.h"

namespace platform {

// A film of the package on the whole screen. Without a decoder it shows nothing
// and lasts a second, whether the file exists or not.
class VideoPlayer final : public Node {
public:
    enum class Event { Paused, Completed };

    explicit VideoPlayer(std::string_view /*file*/) {}

    void update(float seconds) override;
    void draw(Renderer& /*renderer*/) override {}

    // From the start. The film completes in a later frame, once for the last play().
    void play();
    void pause();  // as a call or another app does
    void resume();
    void stop();

    // May remove the player.
    std::function<void(Event)> listener;

private:
    float left = 0;  // seconds
    bool playing = false;
    bool interrupted = false;  // the listener hears of it in the next frame
};

}  // namespace platform
