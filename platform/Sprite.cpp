#include "platform/Sprite.h"

#include <cmath>
#include <numbers>

namespace platform {

void Sprite::setTexture(const Texture& texture, const Rect& rect) {
    material.texture = texture.number();
    contentSize = {rect.width, rect.height};
    textureRect = {rect.x / texture.width(), rect.y / texture.height(), rect.width / texture.width(),
                   rect.height / texture.height()};
}

void Sprite::draw(Renderer& renderer) {
    if (clip.changed) renderer.setClip(clip);

    float left = textureRect.x;
    float right = left + textureRect.width;
    float top = textureRect.y;
    float bottom = top + textureRect.height;
    if (flipX) std::swap(left, right);
    if (flipY) std::swap(top, bottom);

    const float width = contentSize.width * scale.x;
    const float height = contentSize.height * scale.y;
    const Vec2 low{-anchor.x * width, -anchor.y * height};
    const Vec2 high = low + Vec2{width, height};
    const uint32_t shade = vertexColor(color, opacity);

    material.blend = blend;
    Vertex* corner = renderer.addQuads(material, 1);
    if (rotation == 0 && tilt == Vec2{}) {
        const Vec2 from = position + low;
        const Vec2 to = position + high;
        corner[0] = {from.x, to.y, left, top, shade};
        corner[1] = {from.x, from.y, left, bottom, shade};
        corner[2] = {to.x, to.y, right, top, shade};
        corner[3] = {to.x, from.y, right, bottom, shade};
        return;
    }

    const Turn turn = currentTurn();
    const auto place = [&](float x, float y) { return position + turn.alongX * x + turn.alongY * y; };
    const Vec2 points[] = {place(low.x, high.y), place(low.x, low.y), place(high.x, high.y),
                           place(high.x, low.y)};
    corner[0] = {points[0].x, points[0].y, left, top, shade};
    corner[1] = {points[1].x, points[1].y, left, bottom, shade};
    corner[2] = {points[2].x, points[2].y, right, top, shade};
    corner[3] = {points[3].x, points[3].y, right, bottom, shade};
}

Sprite::Turn Sprite::currentTurn() const {
    constexpr float radians = std::numbers::pi_v<float> / 180;
    const float sine = std::sin(rotation * radians);
    const float cosine = std::cos(rotation * radians);

    // The turned picture is tilted about x, then about y, and looked at straight on.
    const float shrinkX = std::cos(tilt.y * radians);
    const float shrinkY = std::cos(tilt.x * radians);
    const float lean = std::sin(tilt.x * radians) * std::sin(tilt.y * radians);
    const auto tilted = [&](Vec2 v) { return Vec2{v.x * shrinkX + v.y * lean, v.y * shrinkY}; };
    return {tilted({cosine, -sine}), tilted({sine, cosine})};
}

}  // namespace platform
