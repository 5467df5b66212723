/*
 * Paints a textured rectangle as one quad. The upright corners come from position, anchor, scale
 * and content size, and turn then moves them in place when there is a rotation or tilt, so an
 * upright sprite needs no trigonometry.
 */
#include "platform/Sprite.h"

#include <cmath>
#include <numbers>
#include <utility>

namespace platform {

void Sprite::draw(Renderer& renderer) {
    if (clip.changed) renderer.setClip(clip);

    float left = textureRect.x;
    float right = left + textureRect.width;
    float top = textureRect.y;
    float bottom = top + textureRect.height;
    if (flipX) std::swap(left, right);
    if (flipY) std::swap(top, bottom);

    const Vec2 size{contentSize.width * scale.x, contentSize.height * scale.y};
    // With position 100, anchor 0.5 and a scaled width of 40, x runs from 80 to 120.
    const Vec2 low{position.x - anchor.x * size.x, position.y - anchor.y * size.y};
    const Vec2 high = low + size;
    const uint32_t shade = vertexColor(color, opacity);

    material.blend = blend;
    Vertex* corners = renderer.addQuads(material, 1);
    corners[0] = {low.x, high.y, left, top, shade};
    corners[1] = {low.x, low.y, left, bottom, shade};
    corners[2] = {high.x, high.y, right, top, shade};
    corners[3] = {high.x, low.y, right, bottom, shade};
    if (rotation != 0 || tilt != Vec2{}) turn(corners);
}

// Turns the upright corners about the anchor.
void Sprite::turn(Vertex* corners) const {
    constexpr float radians = std::numbers::pi_v<float> / 180;
    const float sine = std::sin(rotation * radians);
    const float cosine = std::cos(rotation * radians);

    // The turned picture is tilted about x, then about y, and looked at straight on.
    const float shrinkX = std::cos(tilt.y * radians);
    const float shrinkY = std::cos(tilt.x * radians);
    // The depth that a tilt about x gives a point shifts it sideways in the tilt about y; without
    // either tilt this is 0.
    const float lean = std::sin(tilt.x * radians) * std::sin(tilt.y * radians);

    for (int i = 0; i < 4; ++i) {
        const Vec2 from = Vec2{corners[i].x, corners[i].y} - position;
        // A positive rotation goes clockwise with y upward: at 90 degrees (1, 0) becomes (0, -1).
        const Vec2 turned{from.x * cosine + from.y * sine, from.y * cosine - from.x * sine};
        corners[i].x = position.x + turned.x * shrinkX + turned.y * lean;
        corners[i].y = position.y + turned.y * shrinkY;
    }
}

}  // namespace platform
