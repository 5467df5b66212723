/*
 * Turns encoded picture bytes into the image's texture, replacing the old one.
 */
#include "engine/drawing/KSImage.h"

#include <utility>

void KSImage::loadTexture(std::span<const uint8_t> encoded, std::shared_ptr<const void> owner) {
    texture = platform::Texture::fromImage(encoded, std::move(owner));
}
