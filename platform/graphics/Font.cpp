/*
 * Loads fonts with FreeType and packs their rendered letters into one texture per font. A letter
 * is rendered when a size of it is first asked for, and its place is remembered. When the texture
 * is full, startAtlas makes a new one and forgets the glyphs, so places and references taken
 * before are no longer valid.
 */
#include "platform/graphics/Font.h"

#include <ft2build.h>
#include FT_FREETYPE_H

#include <algorithm>
#include <map>
#include <string>

#include "platform/services/Files.h"
#include "platform/services/Log.h"

namespace platform {

namespace {

constexpr int atlasSize = 2048;

FT_Library library() {
    static FT_Library library = [] {
        FT_Library made = nullptr;
        FT_Init_FreeType(&made);
        return made;
    }();
    return library;
}

}  // namespace

Font& Font::of(std::string_view file) {
    // Never destroyed: the labels of static objects use them to the end.
    static auto& fonts = *new std::map<std::string, std::unique_ptr<Font>, std::less<>>;
    const auto found = fonts.find(file);
    if (found != fonts.end()) return *found->second;
    // A font that failed to load is kept too, so its file is read and reported once.
    return *fonts.emplace(file, std::unique_ptr<Font>(new Font(file))).first->second;
}

Font::Font(std::string_view file) {
    content = Files::readPackageFile(file).value_or(ByteBuffer{});
    if (content.empty() ||
        FT_New_Memory_Face(library(), content.data(), static_cast<FT_Long>(content.size()), 0, &face) != 0 ||
        !FT_IS_SCALABLE(face)) {
        log(LogPriority::Error, "Font", std::string(file) + " can't be read");
        face = nullptr;
        return;
    }
    const auto unit = static_cast<float>(face->units_per_EM);
    ascentPart = static_cast<float>(face->ascender) / unit;
    linePart = static_cast<float>(face->height) / unit;
}

// Unscaled metrics are in font units: 1024 of 2048 per em gives 0.5. A letter that can't be loaded
// keeps the width 0 in the table and isn't tried again.
float Font::advance(uint32_t letter) {
    const auto [entry, isNew] = advances.try_emplace(letter, 0.0f);
    if (isNew && FT_Load_Char(face, letter, FT_LOAD_NO_SCALE) == 0) {
        entry->second =
            static_cast<float>(face->glyph->metrics.horiAdvance) / static_cast<float>(face->units_per_EM);
    }
    return entry->second;
}

const Font::Glyph& Font::glyph(uint32_t letter, int halfPixels) {
    const uint64_t key = uint64_t{letter} << 32 | static_cast<uint32_t>(halfPixels);
    const auto found = glyphs.find(key);
    if (found != glyphs.end()) return found->second;

    const Glyph made = render(letter, halfPixels);  // may empty the table
    return glyphs[key] = made;
}

Font::Glyph Font::render(uint32_t letter, int halfPixels) {
    if (!texture) startAtlas();
    // 24 half pixels make 768, which is 12 pixels; at 72 dpi a point is one pixel.
    FT_Set_Char_Size(face, 0, halfPixels * 32, 72, 72);  // in 1/64 of a pixel
    if (FT_Load_Char(face, letter, FT_LOAD_RENDER | FT_LOAD_TARGET_LIGHT) != 0) return {};

    const FT_GlyphSlot slot = face->glyph;
    const FT_Bitmap& bitmap = slot->bitmap;
    const int width = static_cast<int>(bitmap.width);
    const int height = static_cast<int>(bitmap.rows);
    // An empty border of one pixel keeps the neighbours out when the letter is stretched.
    const int outerWidth = width + 2;
    const int outerHeight = height + 2;
    if (width == 0 || height == 0 || std::max(outerWidth, outerHeight) > atlasSize) return {};

    pixels.assign(static_cast<size_t>(outerWidth) * outerHeight * 4, 0);
    for (int y = 0; y < height; ++y) {
        // Rows lie pitch bytes apart, which can differ from the width.
        const uint8_t* from = bitmap.buffer + static_cast<ptrdiff_t>(y) * bitmap.pitch;
        // Starts one row down and one pixel in, past the border. The coverage fills all four
        // channels, which makes white with premultiplied alpha.
        uint8_t* to = pixels.data() + (static_cast<size_t>(y + 1) * outerWidth + 1) * 4;
        for (int x = 0; x < width; ++x, to += 4) std::fill_n(to, 4, from[x]);
    }
    // May start a new texture, so it has to come before the upload.
    const Vec2 room = findRoom(outerWidth, outerHeight);
    texture->replacePart(static_cast<int>(room.x), static_cast<int>(room.y), outerWidth, outerHeight,
                         pixels.data());

    constexpr float texel = 1.0f / atlasSize;
    // The part leaves out the border: a letter 10 wide at room 0 starts at 1/2048 and is 10/2048
    // wide.
    return {{static_cast<float>(slot->bitmap_left), static_cast<float>(slot->bitmap_top)},
            {static_cast<float>(width), static_cast<float>(height)},
            {(room.x + 1) * texel, (room.y + 1) * texel, static_cast<float>(width) * texel,
             static_cast<float>(height) * texel}};
}

Vec2 Font::findRoom(int width, int height) {
    // Letters fill rows from left to right, each row as high as its tallest. At rowX 2040 a width
    // of 12 passes 2048, so a new row starts below.
    if (rowX + width > atlasSize) {
        rowY += rowHeight;
        rowX = 0;
        rowHeight = 0;
    }
    // The row marks are 0 after this, so the letter gets the first place of the new texture.
    if (rowY + height > atlasSize) startAtlas();

    const Vec2 room{static_cast<float>(rowX), static_cast<float>(rowY)};
    rowX += width;
    rowHeight = std::max(rowHeight, height);
    return room;
}

void Font::startAtlas() {
    texture = std::make_unique<Texture>(atlasSize, atlasSize, nullptr);
    // The glyphs point into the texture just replaced. The advances stay, since they don't depend
    // on it.
    glyphs.clear();
    rowX = rowY = rowHeight = 0;
}

}  // namespace platform
