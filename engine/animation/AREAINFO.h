#pragma once

// A hit rectangle relative to the point where its animation is drawn.
struct _HitRectF {
    float x = 0;
    float y = 0;
    float width = 0;
    float height = 0;
    float centerX = 0;
    float centerY = 0;
    int type = 0;
};

// An area of an animation frame, also mirrored for flipped drawing.
struct AREAINFO {
    _HitRectF rect;
    _HitRectF mirrored;
    float x1 = 0;  // the corners as drawn by the artist, in any order
    float y1 = 0;
    float x2 = 0;
    float y2 = 0;
    int type = 0;
};
