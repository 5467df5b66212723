#pragma once

#include "engine/ui/BOUNCE.h"

enum class MovingPopupMode { SlideThenBounce = 0, Bouncing = 1, Slide = 2 };

// Something that slides in and may swing at its end.
struct MOVINGPOPUP {
    MovingPopupMode mode = MovingPopupMode::Slide;
    float position = 0;
    float stepCount = 0;
    float target = 0;
    float start = 0;
    float speed = 0;
    BOUNCE bounce;
    float bounceAmplitude = 0;
    float bounceStep = 0;
    bool moving = false;
    bool arrived = false;
    bool decreasing = false;
    float progress = 0;  // 0 to 1, for the slide by time
};
