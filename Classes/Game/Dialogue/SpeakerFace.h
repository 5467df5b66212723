#pragma once

#include "platform/Geometry.h"

namespace platform {
class Skeleton;
}

// Someone who speaks, as a figure of the download folder. It stands in the layer for as
// long as it is loaded, and whoever shows it places it anew each frame.
class SpeakerFace {
public:
    static constexpr int none = -1;

    // Out of sight until it is placed.
    void load(int number);
    void remove();

    void mirror();
    void setSize(float size);  // 1 as it is loaded
    // Its feet with y downward, over all that this frame has drawn so far.
    void place(Vec2 feet);
    void hide();

    int id() const { return loadedId; }

private:
    platform::Skeleton* node = nullptr;  // the layer owns it
    int loadedId = none;
};
