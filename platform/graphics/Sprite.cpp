/*
 * Turns a node's state into one quad, setting the clip first because it must already hold for this
 * quad.
 */
#include "platform/graphics/Sprite.h"

#include "platform/graphics/Quad.h"

namespace platform {

void Sprite::draw(Renderer& renderer) {
    if (clip.changed) renderer.setClip(clip);

    material.blend = blend;
    const Quad quad{.position = position,
                    .anchor = anchor,
                    .size = {contentSize.width * scale.x, contentSize.height * scale.y},
                    .part = textureRect,
                    .color = vertexColor(color, opacity),
                    .flipX = flipX,
                    .flipY = flipY,
                    .tilt = tilt,
                    .rotation = rotation};
    // The vertices are written at once, since the next addQuads may move the buffer they lie in.
    quad.write(renderer.addQuads(material, 1));
}

}  // namespace platform
