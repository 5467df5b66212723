#pragma once

#include <array>
#include <memory>
#include <span>

#include "platform/graphics/Texture.h"

// One image of an image group.
struct KSImage {
    // Decodes the picture; without a valid one the image draws nothing.
    void loadTexture(std::span<const uint8_t> encoded);

    float width = 0;
    float height = 0;
    Vec2 anchor;  // the point that is placed, as a fraction of the size
    bool additive = false;
    std::array<int, 10> costume{-1, -1, -1, -1, -1, -1, -1, -1, -1, -1};  // the image to draw instead
    std::unique_ptr<platform::Texture> texture;
};
