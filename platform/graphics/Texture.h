#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string_view>

#include "platform/Geometry.h"

namespace platform {

// A picture in graphics memory, its colours multiplied by their alpha. Nodes
// note its number only, so the number stays valid until the frame in which the
// texture is destroyed has been drawn.
class Texture {
public:
    // From an encoded picture (PNG and the like); null when it can't be decoded. A PNG is decoded
    // when it is first painted, since most of what a screen loads never is. Until then it keeps
    // the owner of its bytes, or else a copy. One that is damaged only inside shows nothing.
    static std::unique_ptr<Texture> fromImage(std::span<const uint8_t> encoded,
                                              std::shared_ptr<const void> owner = nullptr);
    static std::unique_ptr<Texture> fromPackage(std::string_view name);

    // From plain pixels, four bytes each, the top row first. Null leaves the content
    // to replacePart.
    Texture(int width, int height, const uint8_t* premultipliedPixels);
    ~Texture();
    Texture(const Texture&) = delete;
    Texture& operator=(const Texture&) = delete;

    void replacePart(int x, int y, int width, int height, const uint8_t* premultipliedPixels);

    uint32_t number() const { return name; }
    float width() const { return size.width; }
    float height() const { return size.height; }

    // A rectangle of pixels as parts of the picture.
    Rect partOf(const Rect& pixels) const {
        return {pixels.x * pixel.width, pixels.y * pixel.height, pixels.width * pixel.width,
                pixels.height * pixel.height};
    }

private:
    Texture(int width, int height);  // a number without pixels

    uint32_t name = 0;
    Size size;
    Size pixel;  // as a part of the picture
};

}  // namespace platform
