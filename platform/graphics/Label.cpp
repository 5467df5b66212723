/*
 * Lays a text out once into letters with an unscaled place and a line number, then turns them into
 * textured quads at each draw. A changed text or wrap width runs arrange, which refills letters
 * and contentSize, so sizes are known before anything is drawn. Drawing only reads that layout and
 * asks the font for glyphs at the pixel size that the scale calls for.
 */
#include "platform/graphics/Label.h"

#include <algorithm>
#include <cmath>

#include "platform/Utf8.h"
#include "platform/graphics/Font.h"

namespace platform {

namespace {

constexpr char32_t damaged = 0xFFFD;  // stands for it

}  // namespace

Label::Label(std::string_view fontFile, float size) : font(Font::of(fontFile)), fontSize(size) {
    anchor = {0.5f, 0.5f};
}

void Label::setText(std::string_view text) {
    if (text == content) return;
    content = text;
    arrange();
}

void Label::setMaxLineWidth(float width) {
    if (width == maxLineWidth) return;
    maxLineWidth = width;
    arrange();
}

void Label::arrange() {
    letters.clear();
    contentSize = {};
    if (content.empty() || !font.isLoaded()) return;

    float x = 0;
    int line = 0;
    float lineEnd = 0;     // behind the last word that is complete
    size_t wordStart = 0;  // the word being read: its first letter and its place
    float wordX = 0;
    // Moves x back by the start of the word being read. After a word has moved down, x is the
    // width of its letters so far; otherwise wordX equals x and the new line starts at 0.
    const auto startLine = [&](float lastWidth) {
        contentSize.width = std::max(contentSize.width, lastWidth);
        ++line;
        x -= wordX;
        wordX = 0;
        lineEnd = 0;
    };

    for (std::string_view rest = content; !rest.empty();) {
        const uint32_t letter = utf8::takeLetter(rest).value_or(damaged);
        if (letter == '\n') {
            wordStart = letters.size();
            wordX = x;
            startLine(x);
            continue;
        }
        if (letter < ' ') continue;

        const float advance = font.advance(letter) * fontSize;
        if (letter == ' ') {
            // Only a blank right behind a word sets this, so a run of blanks before a wrap doesn't
            // widen the line.
            if (x > wordX) lineEnd = x;
            x += advance;
            wordStart = letters.size();
            wordX = x;
            continue;
        }

        // Loops because a word that has moved down may still be too long; its wordX is then 0 and
        // it breaks. With a limit of 100, a word from 80 to 95 and a next letter of 10, the word
        // shifts left by 80 and the letter lands at 15. Asking for x > 0 lets a letter wider than
        // the line stand alone instead of looping for ever.
        while (maxLineWidth > 0 && x > 0 && x + advance > maxLineWidth) {
            if (wordX > 0) {  // the whole word moves down
                for (size_t i = wordStart; i < letters.size(); ++i) {
                    letters[i].x -= wordX;
                    ++letters[i].line;
                }
                startLine(lineEnd);
            } else {  // a word longer than a line breaks here
                wordStart = letters.size();
                wordX = x;
                startLine(x);
            }
        }
        letters.push_back({letter, x, line});
        x += advance;
    }
    contentSize.width = std::max(contentSize.width, x);
    contentSize.height = static_cast<float>(line + 1) * font.lineHeight() * fontSize;
}

void Label::draw(Renderer& renderer) {
    // Comes before the early return, since the clip also holds for what is drawn later, even if
    // this text is empty.
    if (clip.changed) renderer.setClip(clip);

    const float pixels = renderer.pixelsPerUnit();
    const float size = fontSize * scale.y * pixels;
    // Glyphs come in steps of half a pixel: a size of 10.3 gives 21. Sizes that round to less than
    // one pixel draw nothing.
    const int halfPixels = static_cast<int>(std::lround(std::min(size, Font::largestSize) * 2));
    if (letters.empty() || halfPixels < 2 || scale.x <= 0) return;

    // Letters lie on whole pixels, which keeps them sharp; only a stretched one is scaled.
    const float stretch = std::max(1.0f, size / Font::largestSize);
    const Vec2 step{scale.x * pixels, font.lineHeight() * size};
    const float left = std::round((position.x - anchor.x * boundsSize().width) * pixels);
    const float top = (position.y + (1 - anchor.y) * boundsSize().height) * pixels;
    const float firstBaseline = top - font.ascent() * size;
    const uint32_t shade = vertexColor(color, opacity);
    const float unit = 1 / pixels;

    for (const Letter& letter : letters) {
        const Font::Glyph& glyph = font.glyph(letter.code, halfPixels);
        if (glyph.size.width == 0) continue;

        const float x0 = left + std::round(letter.x * step.x) + glyph.offset.x * stretch;
        const float y1 =
            std::round(firstBaseline - static_cast<float>(letter.line) * step.y) + glyph.offset.y * stretch;
        const float x1 = x0 + glyph.size.width * stretch;
        const float y0 = y1 - glyph.size.height * stretch;
        const Rect& part = glyph.part;
        Vertex* corner = renderer.addQuads({font.atlas().number(), 0, {}}, 1);
        corner[0] = {x0 * unit, y1 * unit, part.x, part.y, shade};
        corner[1] = {x0 * unit, y0 * unit, part.x, part.y + part.height, shade};
        corner[2] = {x1 * unit, y1 * unit, part.x + part.width, part.y, shade};
        corner[3] = {x1 * unit, y0 * unit, part.x + part.width, part.y + part.height, shade};
    }
}

}  // namespace platform
