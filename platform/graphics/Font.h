#pragma once

#include <cstdint>
#include <memory>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "platform/ByteBuffer.h"
#include "platform/Geometry.h"
#include "platform/graphics/Texture.h"

struct FT_FaceRec_;

namespace platform {

// A TTF font of the package. All its letters, in every size that was asked for, lie
// in one texture, so that texts batch and a text that changes costs no upload.
// Lengths are parts of the font size unless they are called pixels.
class Font {
public:
    // Shared by all who name the same file. One that can't be read has no letters.
    static Font& of(std::string_view file);

    bool isLoaded() const { return face != nullptr; }
    float ascent() const { return ascentPart; }
    float lineHeight() const { return linePart; }
    float advance(uint32_t letter);

    struct Glyph {
        Vec2 offset;  // pixels from the pen to the top left corner, y upward
        Size size;    // pixels, 0 for one that shows nothing
        Rect part;    // of the texture, from 0 to 1
    };
    static constexpr float largestSize = 128;  // pixels; larger texts stretch this one
    // The size counts in half pixels. Valid until the next call.
    const Glyph& glyph(uint32_t letter, int halfPixels);

    // Changes when the letters no longer fit and start on a new texture.
    const Texture& atlas() const { return *texture; }

private:
    explicit Font(std::string_view file);
    Glyph render(uint32_t letter, int halfPixels);
    Vec2 findRoom(int width, int height);
    void startAtlas();

    ByteBuffer content;  // the face reads from it
    FT_FaceRec_* face = nullptr;
    float ascentPart = 0;
    float linePart = 0;
    std::unordered_map<uint32_t, float> advances;
    std::unordered_map<uint64_t, Glyph> glyphs;  // by letter and size

    std::unique_ptr<Texture> texture;
    int rowX = 0;
    int rowY = 0;
    int rowHeight = 0;
    std::vector<uint8_t> pixels;  // of the letter being added
};

}  // namespace platform
