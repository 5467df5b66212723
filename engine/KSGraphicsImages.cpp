/*
 * Turns requests to draw a group's image into settings on pooled sprites. Both forms of drawGID go
 * through addVertices, which combines the image's or object's values with the current draw
 * settings, and then placeImage, which fills the next sprite and shows it. Callers count y
 * downward from the top; placeImage turns it round for the sprite.
 */
#include <cmath>
#include <numbers>

#include "engine/KSGraphics.h"

namespace {

constexpr platform::BlendFunction normalBlend{1, 771};    // one, one minus source alpha
constexpr platform::BlendFunction additiveBlend{770, 1};  // source alpha, one

// As y points down here, positive degrees turn clockwise on the screen: (1, 0) by 90 becomes (0,
// 1), straight below.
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

void KSGraphics::addVertices(const KSGid& group, int image, float x, float y) {
    placeImage(group, image,
               {.position = {x, y},
                .scale = {draw.size, draw.size},
                .color = {draw.tint.r, draw.tint.g, draw.tint.b, draw.colorF.a},
                .flipX = draw.flip});
}

void KSGraphics::addVertices(const KSGid& group, const KSAniObjInfo& object, float x, float y,
                             bool timeline) {
    const AniObjectValues& values = timeline ? object.live : object.base;

    // A timeline has worked the draw settings into place and rotation already.
    Vec2 offset = object.livePosition;
    float rotation = values.rotation;
    if (!timeline) {
        offset = Vec2{values.x, values.y} * draw.size;
        if (draw.rotation != 0) {
            offset = turned(offset, draw.rotation);
            rotation += draw.rotation;
        }
        // Mirroring comes after the turn, so it flips the whole turned figure. A mirrored turn
        // runs the other way: offset (10, 5) with rotation 30 becomes (-10, 5) with -30.
        if (draw.flip) {
            offset.x = -offset.x;
            rotation = -rotation;
        }
    }

    // An object that is itself flipped and drawn flipped ends up unflipped, as the two cancel out.
    placeImage(group, costumeOf(group, object.index),
               {.position = Vec2{x, y} + offset,
                .scale = Vec2{values.scaleX, values.scaleY} * draw.size,
                .color = {values.r * draw.tint.r, values.g * draw.tint.g, values.b * draw.tint.b,
                          values.alpha * draw.colorF.a},
                .flipX = object.flipX != draw.flip,
                .flipY = object.flipY,
                .rotation = rotation,
                .tilt = {static_cast<float>(object.rotX), static_cast<float>(-object.rotY)}});
}

// With costumes {7, 9} and draw.costume 1, the image is replaced by 9. If the list is too short or
// names an image the group doesn't have, the original image stays.
int KSGraphics::costumeOf(const KSGid& group, int image) const {
    if (image < 0 || image >= std::ssize(group.images)) return image;

    const auto& costumes = group.images[image].costume;
    if (draw.costume >= std::ssize(costumes)) return image;
    const int other = costumes[draw.costume];
    return other >= 0 && other < std::ssize(group.images) ? other : image;
}

void KSGraphics::placeImage(const KSGid& group, int image, const ImagePlace& place) {
    Rect part;
    const platform::Texture* texture = group.textureOf(image, part);
    platform::Sprite* sprite = sprites.next();
    // Leaving here neither takes the clip nor uses up a drawing order.
    if (!texture || !sprite) return;

    const KSImage& source = group.images[image];
    sprite->setTexture(*texture, part);
    sprite->blend = source.additive ? additiveBlend : normalBlend;
    setShader(*sprite, draw.shader);

    // A flipped picture needs its anchor mirrored too, or it would jump sideways: 0.2 from the
    // left becomes 0.8.
    sprite->anchor = {place.flipX ? 1 - source.anchor.x : source.anchor.x,
                      place.flipY ? 1 - source.anchor.y : source.anchor.y};
    // On a screen 640 high, y 100 becomes 540.
    sprite->position = {place.position.x, screenHeight - place.position.y};
    sprite->scale = place.scale * group.scale;
    sprite->flipX = place.flipX;
    sprite->flipY = place.flipY;
    sprite->rotation = place.rotation;
    sprite->tilt = place.tilt;
    sprite->color = {toByte(place.color.r), toByte(place.color.g), toByte(place.color.b)};
    sprite->opacity = toByte(place.color.a);
    sprite->clip = takeClip();
    sprites.showNext(drawOrder++);
}

void KSGraphics::setShader(platform::Sprite& sprite, AniShader shader) {
    const int number = static_cast<int>(shader);
    // The sprite remembers its shader, so setting the same one again is skipped. A number outside
    // the table leaves the current shader in place.
    if (number == sprite.shaderNumber || number < 0 || number >= std::ssize(shaders)) return;

    sprite.shaderNumber = number;
    sprite.setShader(shaders[number]->number());
}
