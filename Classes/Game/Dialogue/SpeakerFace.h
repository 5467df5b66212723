#pragma once

#include <string>

#include "platform/Geometry.h"

namespace platform {
class Skeleton;
}

// A figure of the download folder, mostly someone who speaks. It stands in the layer for as
// long as it is loaded, and whoever shows it places it anew each frame.
class SpeakerFace {
public:
    static constexpr int none = -1;

    // Out of sight until it is placed.
    void load(int number);
    void load(const std::string& series, int number, float scale);  // x aniScale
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
    float loadedScale = 1;
};
