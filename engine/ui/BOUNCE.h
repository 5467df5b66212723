#pragma once

// A decaying swing, one step a frame.
struct BOUNCE {
    float amplitude = 0;
    float step = 0;
    float value = 0;
    bool rising = false;
    bool active = false;
};
