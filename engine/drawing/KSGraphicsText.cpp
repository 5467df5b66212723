/*
 * Draws and measures text with labels from a pool, and looks up the strings of the game.
 * drawString sends plain text to a single label and text with tags to drawTaggedString, which cuts
 * it into runs and places them side by side. prepareLabel only fills the next free label;
 * showLabel gives it colour, place and clip and takes it from the pool. Measuring therefore uses
 * up no label, but it overwrites one that is prepared and not yet shown.
 */
#include <algorithm>
#include <charconv>
#include <cstdint>

#include "engine/drawing/KSGraphics.h"
#include "platform/services/Log.h"
#include "platform/services/Settings.h"

namespace {

constexpr int maxSegments = 100;
constexpr float bigFactor = 3.5f;
constexpr float neverWrap = 0;      // as a line width
constexpr float marqueeSpeed = 40;  // units a second
constexpr float marqueeGap = 50;    // between the text's end and its return, at font size 1
constexpr float stillSeconds = 5;   // a lap of a text that doesn't move

bool hasTag(std::string_view text) {
    const size_t open = text.find('<');
    return open != text.npos && text.find('>', open) != text.npos;
}

bool isTag(std::string_view segment) { return segment.front() == '<' && segment.back() == '>'; }

// Takes the first part off a text that isn't empty: a tag, a line break or a run of letters.
std::string_view cutSegment(std::string_view& text) {
    // A '<' without a later '>' counts as a letter. With one, the whole stretch up to the first
    // '>' is a tag, so "ab<c00ff00>cd" is cut into "ab", "<c00ff00>" and "cd".
    const size_t close = text.front() == '<' ? text.find('>') : text.npos;
    size_t length = 1;
    if (close != text.npos) {
        length = close + 1;
    } else if (text.front() != '\n') {
        // Searches from the second character on, so that a lone '<' at the front can't give an
        // empty segment and an endless loop.
        length = std::min(text.find_first_of("<\n", 1), text.size());
    }
    const std::string_view segment = text.substr(0, length);
    text.remove_prefix(length);
    return segment;
}

std::string withoutTags(std::string_view text) {
    std::string plain;
    while (!text.empty()) {
        const std::string_view segment = cutSegment(text);
        if (!isTag(segment)) plain += segment;
    }
    return plain;
}

}  // namespace

// The next label, set up with this text but not shown yet. Null when the frame has used them all.
platform::Label* KSGraphics::prepareLabel(std::string_view text) {
    platform::Label* label = labels.next();
    if (!label) return nullptr;

    label->scale = {draw.fontSize, draw.fontSize};
    // lineWidth counts at font size 1, so it grows with the text.
    label->setMaxLineWidth(draw.lineWidth * draw.fontSize);
    label->setText(text);
    return label;
}

void KSGraphics::setFontShader(platform::Label& label, AniShader shader) {
    if (shader != AniShader::Gray) return;

    const uint8_t grey = (label.color.r + label.color.g + label.color.b) / 3;
    label.color = {grey, grey, grey};
}

void KSGraphics::showLabel(platform::Label& label, float centreX, float centreY) {
    label.color = draw.textColor;
    // Has to follow the line above, since the shader works on the label's own colour: 255, 100 and
    // 50 become 405 / 3 = 135.
    setFontShader(label, draw.shader);
    label.opacity = draw.alphaByte;
    label.anchor = {0.5f, 0.5f};
    label.position = {centreX, screenHeight - centreY};
    // The first label after a new clip carries the change; those after it get it unmarked.
    label.clip = takeClip();
    labels.showNext(drawOrder++);
}

void KSGraphics::drawString(float x, float y, std::string_view text, int align, bool big) {
    if (draw.fontSize <= 0) return;

    // Made before draw is changed, by the font size here or by colour tags further down.
    KSDrawGuard guard(*this);
    if (big) draw.fontSize *= bigFactor;
    if (hasTag(text)) {
        drawTaggedString(x, y, text, align);
        return;
    }

    platform::Label* label = prepareLabel(text);
    if (!label) return;
    const Size size = label->boundsSize();
    showLabel(*label, x - GetHorAlign(size.width, align) + size.width / 2,
              y - GetVerAlign(size.height, align) + size.height / 2);
}

// Draws a label for each run of letters. The block is aligned as a whole; all its
// lines start at its left edge.
void KSGraphics::drawTaggedString(float x, float y, std::string_view text, int align) {
    const std::string plain = withoutTags(text);
    const Size block = getStringLen(plain);
    // A block 60 high with two line breaks has lines of 20, and the middle of the first is 10
    // below its top.
    const float lineHeight = block.height / (std::ranges::count(plain, '\n') + 1);
    const float left = x - GetHorAlign(block.width, align);
    float penX = left;
    float centreY = y - GetVerAlign(block.height, align) + lineHeight / 2;

    Color3B colorBefore = draw.textColor;
    for (int segments = 0; !text.empty(); segments++) {
        // Tags and line breaks count as segments too. The first hundred stay drawn and the rest is
        // left out.
        if (segments == maxSegments) {
            platform::logAssertion("KSGraphics", "drawString", __LINE__);
            return;
        }

        const std::string_view segment = cutSegment(text);
        if (isTag(segment)) {
            applyTag(segment, colorBefore);
        } else if (segment == "\n") {
            penX = left;
            centreY += lineHeight;
        } else if (platform::Label* label = prepareLabel(segment)) {
            const float width = label->boundsSize().width;
            showLabel(*label, penX + width / 2, centreY);
            penX += width;
        }
    }
}

void KSGraphics::applyTag(std::string_view tag, Color3B& colorBefore) {
    if (tag.starts_with("</")) {
        // Only one earlier colour is remembered. With a green tag inside a red one, the first
        // closing tag brings back red and a second one changes nothing.
        draw.textColor = colorBefore;
        return;
    }

    constexpr size_t digits = 6;
    if (!tag.starts_with("<c") || tag.size() < 2 + digits) return;
    const char* first = tag.data() + 2;
    uint32_t rgb = 0;
    // All six characters must be hex digits, or the tag is ignored. The size test above keeps them
    // within the text.
    if (std::from_chars(first, first + digits, rgb, 16).ptr != first + digits) return;

    colorBefore = draw.textColor;
    draw.textColor = {static_cast<uint8_t>(rgb >> 16), static_cast<uint8_t>(rgb >> 8),
                      static_cast<uint8_t>(rgb)};
}

Size KSGraphics::drawTFTString(float x, float y, std::string_view text) {
    if (draw.fontSize <= 0) return {};
    platform::Label* label = prepareLabel(text);
    if (!label) return {};

    // The point is the middle of the text here; there is no alignment, and tags are drawn as
    // letters.
    showLabel(*label, x, y);
    return label->boundsSize();
}

Size KSGraphics::getStringLen(std::string_view text, bool big) {
    if (draw.fontSize <= 0) return {};

    KSDrawGuard guard(*this);
    if (big) draw.fontSize *= bigFactor;
    platform::Label* label = hasTag(text) ? prepareLabel(withoutTags(text)) : prepareLabel(text);
    return label ? label->boundsSize() : Size{};
}

bool KSGraphics::drawMovingString(float x, float y, float boxWidth, std::string_view text, float& offset,
                                  int align) {
    if (draw.fontSize <= 0) return true;

    const KSDrawGuard guard(*this);
    fntSetLineWidth(neverWrap);
    std::string line(text);
    std::ranges::replace(line, '\n', ' ');

    const float width = getStringLen(line).width;
    if (boxWidth >= width) {
        drawString(x, y, line, align);
        // For a text that fits, offset is only a clock that runs down. It isn't set back here, so
        // the answer stays true after five seconds until the caller changes it.
        offset -= rawFrameTime;
        return offset < -stillSeconds;
    }

    const float half = boxWidth / 2;
    const float gap = draw.fontSize * marqueeGap;
    // The jump can't be seen, because the first copy lands where the second one was. With a box of
    // 200, a text of 300 and font size 1, a lap ends at -500 and goes on at -150; the left edge of
    // the text is 50 left of the box both times. The lap is 350 units long, the text and its gap.
    const bool lapDone = offset < half - 2 * width;
    if (lapDone) offset = half - width + gap;

    // Offsets count from the middle of the box, whatever the alignment.
    const float boxLeft = x - GetHorAlign(boxWidth, align);
    const float textLeft = boxLeft + half + offset;
    // The area is a square around y, as high as the box is wide, so that the sides do the cutting.
    setClip2(boxLeft, y - half, boxWidth, boxWidth);
    drawString(textLeft, y, line, ALIGN_LEFT | ALIGN_VCENTER);
    drawString(textLeft + width + gap, y, line, ALIGN_LEFT | ALIGN_VCENTER);
    recoverClip();

    offset -= marqueeSpeed * rawFrameTime;
    return lapDone;
}

// The game's texts are Korean, whatever is asked for.
void KSGraphics::setLanguage(int /*index*/) {
    languageCode = "kr";
    platform::Settings::Instance().setString("LANGUAGE", "0");
}

// The file name comes from languageCode, so a call to setLanguage takes effect only when this runs
// after it.
void KSGraphics::loadStrData() { stringTable.load("string_etc_" + languageCode, false); }

std::string KSGraphics::getStrData(int index) const { return stringTable.getString(index); }
