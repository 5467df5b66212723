#pragma once

#include <cstdint>
#include <utility>

#include "platform/Geometry.h"
#include "platform/graphics/Renderer.h"

namespace platform {

// A rectangle of a texture as it lies on screen. Mirroring happens inside its own
// rectangle; positive angles turn clockwise.
struct Quad {
    // The four vertices in the renderer's order.
    void write(Vertex* corners) const {
        float left = part.x;
        float right = left + part.width;
        float top = part.y;
        float bottom = top + part.height;
        if (flipX) std::swap(left, right);
        if (flipY) std::swap(top, bottom);

        const Vec2 low{position.x - anchor.x * size.width, position.y - anchor.y * size.height};
        const Vec2 high{low.x + size.width, low.y + size.height};
        corners[0] = {low.x, high.y, left, top, color};
        corners[1] = {low.x, low.y, left, bottom, color};
        corners[2] = {high.x, high.y, right, top, color};
        corners[3] = {high.x, low.y, right, bottom, color};
        if (rotation != 0 || tilt != Vec2{}) turn(corners, position, rotation, tilt);
    }

    Vec2 position{};  // of the anchor
    Vec2 anchor{};    // a fraction of the size
    Size size{};
    Rect part{};  // of the texture, in parts of it
    uint32_t color = 0xFFFFFFFF;
    bool flipX = false;
    bool flipY = false;
    Vec2 tilt{};         // degrees about the x and y axes, on top of the rotation
    float rotation = 0;  // degrees

private:
    static void turn(Vertex* corners, Vec2 center, float rotation, Vec2 tilt);
};

}  // namespace platform
