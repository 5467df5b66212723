#include "engine/drawing/KSImage.h"

void KSImage::loadTexture(std::span<const uint8_t> encoded) {
    texture = platform::Texture::fromImage(encoded);
}
