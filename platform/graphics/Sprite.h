#pragma once

#include "platform/graphics/Node.h"
#include "platform/graphics/Renderer.h"
#include "platform/graphics/Texture.h"

namespace platform {

// A rectangle of a texture. Mirroring happens inside the node's own rectangle;
// positive angles turn clockwise on screen.
class Sprite final : public Node {
public:
    void draw(Renderer& renderer) override;

    // The rectangle counts texture pixels from the top left and is the node's size.
    void setTexture(const Texture& texture, const Rect& rect) {
        material.texture = texture.number();
        contentSize = {rect.width, rect.height};
        textureRect = texture.partOf(rect);
    }
    void setShader(uint32_t shader) { material.shader = shader; }

    Color3B color;
    uint8_t opacity = 255;
    bool flipX = false;
    bool flipY = false;
    float rotation = 0;  // degrees
    Vec2 tilt;           // degrees about the x and y axes, on top of the rotation
    BlendFunction blend;
    ClipChange clip;

private:
    Material material;
    Rect textureRect;  // in parts of the texture
};

}  // namespace platform
