#pragma once

#include "platform/Geometry.h"

// The state of one scrolling list, owned by the screen that draws it. Positions
// are those of the first item along the list's axis.
struct SCROLL {
    // Most lists share it, x aniScale: the less, the further a fling goes.
    static constexpr float flingDivisor = 70;

    float backSpeed = 0;
    int start = 0;   // where the first item rests
    int range = 0;   // positions run from start down to start - range
    int margin = 0;  // how far a drag pulls beyond either end
    float target = 0;
    float displayed = 0;  // eases towards the target
    int dragOrigin = 0;
    int drag = 0;  // the last one that moved it
    bool movingBack = false;
    int itemCount = 0;
    int backDestination = 0;
    int itemSize = 0;
    int gap = 0;
    int visibleLength = 0;
    int snapItem = 0;
    bool snap = false;  // settles on the most visible item
    bool locked = false;
    bool movedFast = false;  // cancels a tap on the list's buttons
    Rect clip;               // the list's window, set by its screen
    float speed = 1;         // x the steps of flings and ways back
    float lastTarget = 0;
};
