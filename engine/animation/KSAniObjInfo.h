#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "platform/Geometry.h"

// What an object of an animation frame is. Any other kind draws nothing.
enum class AniObjectKind : uint8_t {
    LinkedFrame = 214,
    Text = 215,
    Particle = 216,
    LinkedAnimation = 217,
    Image2 = 220,
    Outline = 252,
    Line = 253,
    Image = 254,
    FilledRect = 255,
};

// The values of an object that a timeline moves.
struct AniObjectValues {
    float x = 0;
    float y = 0;
    float r = 1;
    float g = 1;
    float b = 1;
    float rotation = 0;  // degrees
    float scaleX = 1;
    float scaleY = 1;
    float alpha = 1;
};

// One object placed in an animation frame. Lengths are multiplied by the
// animation's scale when it is loaded.
struct KSAniObjInfo {
    bool isImage() const { return kind == AniObjectKind::Image || kind == AniObjectKind::Image2; }

    AniObjectKind kind = AniObjectKind::Image;
    bool visible = true;
    bool flipX = false;
    bool flipY = false;
    int textStyle = 0;    // not 0: a text drawn larger, also scaled by scaleX
    int group = 0;        // in the animation's image groups, or in its linked animations
    int index = 0;        // image, sub-animation, sub-animation x 100 + frame, or particle slot
    int element = 0;      // in the animation's elements
    int linkSlot = 0;     // of the ticker's 50 linked tickers
    int emitterSlot = 0;  // of the ticker's 10 emitters
    int rotX = 0;         // degrees of tilt
    int rotY = 0;

    AniObjectValues base;
    AniObjectValues live;     // at the current instant of a timeline
    Vec2 livePosition;        // the live place with all parents' places added
    bool liveVisible = true;  // together with all parents
    // To the same object of the next key frame.
    AniObjectValues delta{0, 0, 0, 0, 0, 0, 0, 0, 0};

    int parent = -1;  // in the same frame, -1 for a root
    std::vector<uint8_t> children;

    std::string formatText;   // from the file; also a format for numbers and texts
    std::string displayText;  // set by the game for one draw
};
