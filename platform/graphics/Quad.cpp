/*
 * Rotates and tilts the four corners that Quad::write has filled in, in place and about the quad's
 * anchor point. Texture coordinates and colours stay as they are.
 */
#include "platform/graphics/Quad.h"

#include <cmath>
#include <numbers>
#include <span>

namespace platform {

void Quad::turn(Vertex* corners, Vec2 center, float rotation, Vec2 tilt) {
    constexpr float radians = std::numbers::pi_v<float> / 180;
    const float sine = std::sin(rotation * radians);
    const float cosine = std::cos(rotation * radians);

    // The turned picture is tilted about x, then about y, and looked at straight on.
    const float shrinkX = std::cos(tilt.y * radians);
    // A tilt of 60 degrees about x halves the height. Depth is dropped, so far edges don't get
    // smaller.
    const float shrinkY = std::cos(tilt.x * radians);
    const float lean = std::sin(tilt.x * radians) * std::sin(tilt.y * radians);

    for (Vertex& corner : std::span(corners, 4)) {
        const Vec2 from = Vec2{corner.x, corner.y} - center;
        // Clockwise with y upward: at 90 degrees (1, 0) becomes (0, -1).
        const Vec2 turned{from.x * cosine + from.y * sine, from.y * cosine - from.x * sine};
        // The tilt about x gives a corner depth according to its height, and the tilt about y
        // turns that depth into a sideways shift.
        corner.x = center.x + turned.x * shrinkX + turned.y * lean;
        corner.y = center.y + turned.y * shrinkY;
    }
}

}  // namespace platform
