/*
 * Turns a picture of a group, alone or as an object of an animation, into a quad in the sprite
 * batch. Both addVertices overloads combine position, size, colour and flips with the current draw
 * settings, and drawImage adds texture, anchor and blending. Callers count y downward from the
 * top, while quads count it upward from the bottom.
 */
#include <cmath>
#include <numbers>

#include "engine/drawing/KSGraphics.h"

namespace {

uint32_t vertexColor(float r, float g, float b, float alpha) {
    return platform::vertexColor({colorByte(r), colorByte(g), colorByte(b)}, colorByte(alpha));
}

// Turns 10, 0 by 90 degrees into 0, 10, which is clockwise on the screen since y counts downward
// here.
Vec2 turned(Vec2 offset, float degrees) {
    const float angle = degrees * std::numbers::pi_v<float> / 180;
    const float cosine = std::cos(angle);
    const float sine = std::sin(angle);
    return {offset.x * cosine - offset.y * sine, offset.x * sine + offset.y * cosine};
}

}  // namespace

void KSGraphics::drawGID(const KSGid& group, int image, float x, float y) { addVertices(group, image, x, y); }

void KSGraphics::drawGID(const KSGid& group, const KSAniObjInfo& object, float x, float y) {
    addVertices(group, object, x, y, false);
}

inline void KSGraphics::drawImage(const KSGid& group, int image, Vec2 scale, platform::Quad quad) {
    Rect pixels;
    const platform::Texture* texture = group.textureOf(image, pixels);
    // Comes before images is indexed, because costumeOf passes on image numbers that are out of
    // range.
    if (!texture || !layer) return;

    const KSImage& source = group.images[image];
    // A flipped picture needs its anchor mirrored too: 0.25 becomes 0.75.
    quad.anchor = {quad.flipX ? 1 - source.anchor.x : source.anchor.x,
                   quad.flipY ? 1 - source.anchor.y : source.anchor.y};
    quad.size = {pixels.width * scale.x * group.scale, pixels.height * scale.y * group.scale};
    quad.part = texture->partOf(pixels);
    platform::Material material{
        .texture = texture->number(),
        .blend = source.additive ? platform::additiveBlend : platform::BlendFunction{},
    };
    setShader(material, draw.shader);
    sprites.add(material, quad, pendingClip, drawOrder);
}

void KSGraphics::addVertices(const KSGid& group, int image, float x, float y) {
    drawImage(group, image, {draw.size, draw.size},
              {.position = {x, screenHeight - y},
               .color = vertexColor(draw.tint.r, draw.tint.g, draw.tint.b, draw.colorF.a),
               .flipX = draw.flip});
}

void KSGraphics::addVertices(const KSGid& group, const KSAniObjInfo& object, float x, float y,
                             bool timeline) {
    const AniObjectValues& values = timeline ? object.live : object.base;

    // A timeline has worked the draw settings into place and rotation already.
    Vec2 offset = object.livePosition;
    float rotation = values.rotation;
    if (!timeline) {
        // An object at 10, 5 with draw.size 2 gets the offset 20, 10.
        offset = Vec2{values.x, values.y} * draw.size;
        if (draw.rotation != 0) {
            offset = turned(offset, draw.rotation);
            rotation += draw.rotation;
        }
        // Mirrors after turning, so the finished pose is reflected: offset 20, 10 at 30 degrees
        // becomes -20, 10 at -30.
        if (draw.flip) {
            offset.x = -offset.x;
            rotation = -rotation;
        }
    }

    drawImage(group, costumeOf(group, object.index), Vec2{values.scaleX, values.scaleY} * draw.size,
              {.position = {x + offset.x, screenHeight - y - offset.y},
               .color = vertexColor(values.r * draw.tint.r, values.g * draw.tint.g, values.b * draw.tint.b,
                                    values.alpha * draw.colorF.a),
               .flipX = object.flipX != draw.flip,
               .flipY = object.flipY,
               .tilt = {static_cast<float>(object.rotX), static_cast<float>(-object.rotY)},
               .rotation = rotation});
}

// Picks the replacement picture for the current costume. The image itself is kept when it has no
// entry for that costume or a negative one; draw.costume has to be 0 or more.
int KSGraphics::costumeOf(const KSGid& group, int image) const {
    if (image < 0 || image >= std::ssize(group.images)) return image;

    const auto& costumes = group.images[image].costume;
    if (draw.costume >= std::ssize(costumes)) return image;
    const int other = costumes[draw.costume];
    return other < 0 ? image : other;
}
