#pragma once

#include <array>
#include <memory>
#include <span>

#include "platform/graphics/Texture.h"

// One image of an image group.
struct KSImage {
    // Without a valid picture the image draws nothing. Bytes without an owner are copied.
    void loadTexture(std::span<const uint8_t> encoded, std::shared_ptr<const void> owner = nullptr);

    float width = 0;
    float height = 0;
    Vec2 anchor;  // the point that is placed, as a fraction of the size
    bool additive = false;
    std::array<int, 10> costume{-1, -1, -1, -1, -1, -1, -1, -1, -1, -1};  // the image to draw instead
    std::unique_ptr<platform::Texture> texture;
};
