#pragma once

#include <array>

#include "platform/Geometry.h"

struct KSAnimationInfo;

// The view of a map that is larger than the screen: one finger pans it, two zoom it. It glides
// to its targets, and never lets an edge of the map come into sight.
class MapCamera {
public:
    static constexpr float farthestZoom = 0.7f;  // that fingers can reach
    static constexpr float nearestZoom = 1.5f;

    void press(Vec2 place, int touchId);
    void move(Vec2 place, int touchId, bool steers);  // else it only keeps track of the finger
    void release(int touchId);  // no tap after a pinch, though the finger may have rested

    // Once a frame. The map's extent is area 0 of the row's first frame. From here on art is drawn
    // and measured at the new zoom.
    void follow(const KSAnimationInfo* ani, int row);

    Vec2 origin;  // of the map, on the screen
    Vec2 target;
    float zoom = 1;
    float targetZoom = 1;

private:
    float spread() const;

    std::array<Vec2, 2> fingers;
    std::array<bool, 2> pinched{};  // by each finger since it came down
    int fingersDown = 0;
    float firstSpread = 0;  // when the last finger came down
    float lastSpread = 0;
};
