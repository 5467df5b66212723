/*
 * Keeps the current colour, opacity and clip, and draws filled rectangles, outlines, lines and
 * arcs with them. Callers count y downward from the top, while nodes, sprites and scissors count
 * it upward, so the drawing calls and setClip turn it over. Shapes share drawOrder, which puts a
 * later draw node above an earlier one. A new clip waits in pendingClip until takeClip hands it
 * on.
 */
#include <algorithm>
#include <cmath>
#include <numbers>
#include <span>
#include <utility>

#include "engine/drawing/KSGraphics.h"

namespace {

constexpr int fullCircle = 360;

// The centre, then a point of the unit circle for each degree from the top on, y upward.
std::array<Vec2, fullCircle + 1> makeCircle() {
    std::array<Vec2, fullCircle + 1> points;
    for (int i = 1; i <= fullCircle; i++) {
        // Index 1 is 90 degrees, the top, and the points run counterclockwise from there: index 91
        // is the left end.
        const double angle = (i + 89) * std::numbers::pi / 180;
        points[i] = {static_cast<float>(std::cos(angle)), static_cast<float>(std::sin(angle))};
    }
    return points;
}

}  // namespace

// The casts to uint8_t in the other overload drop the higher bits, so red needs no mask and an
// alpha in the top byte does no harm.
void KSGraphics::setColor(int rgb) { setColor(rgb >> 16, rgb >> 8, rgb); }

void KSGraphics::setColor(int r, int g, int b) {
    const Color3B color{static_cast<uint8_t>(r), static_cast<uint8_t>(g), static_cast<uint8_t>(b)};
    draw.textColor = color;
    draw.fillColor = color;
    draw.colorF = {color.r / 256.0f, color.g / 256.0f, color.b / 256.0f, draw.colorF.a};
}

void KSGraphics::setColorF(float r, float g, float b) {
    setColor(colorByte(r), colorByte(g), colorByte(b));
    // Has to come after setColor, which fills colorF with the rounded bytes over 256.
    draw.colorF = {r, g, b, draw.colorF.a};
}

void KSGraphics::setARGB(uint32_t argb) {
    const Color3B fillColor = draw.fillColor;
    setColor(static_cast<int>(argb));
    // Only the text colour and colorF change. The alpha bits of the argument are dropped, and the
    // opacity stays as it was.
    draw.fillColor = fillColor;
}

void KSGraphics::setAlpha(int alpha) {
    draw.alphaByte = std::clamp(alpha, 0, 255);
    draw.colorF.a = alpha / 256.0f;
}

void KSGraphics::setAlphaF(float alpha) {
    draw.colorF.a = std::clamp(alpha, 0.0f, 1.0f);
    draw.alphaByte = colorByte(draw.colorF.a);
}

void KSGraphics::fillRect(float x, float y, float w, float h) {
    if (!fillTexture || !layer) return;
    sprites.add({.texture = fillTexture->number(), .shader = shaders[0]->number(), .blend = {}},
                {.position = {x, screenHeight - y - h},
                 .size = {w, h},
                 .part = fillTexture->partOf({0.5f, 0.5f, 0, 0}),  // the middle of its corner pixel
                 .color = platform::vertexColor(draw.fillColor, draw.alphaByte)},
                pendingClip, drawOrder);
}

// An empty draw node on top of everything so far, its origin at this point of the screen.
platform::DrawNode* KSGraphics::takeDrawNode(Vec2 origin, Vec2 scale) {
    platform::DrawNode* node = drawNodes.next();
    if (!node) return nullptr;

    // The nodes are used again in later frames and still hold their old shapes.
    node->clear();
    node->position = {origin.x, screenHeight - origin.y};
    node->scale = scale;
    drawNodes.showNext(drawOrder++);
    return node;
}

void KSGraphics::drawRect(float x, float y, float w, float h) {
    // The node's origin is the upper left corner, so the rectangle hangs below it, from -h to 0.
    if (auto* node = takeDrawNode({x, y})) node->addOutline({0, -h, w, h}, draw.colorF);
}

void KSGraphics::drawLine(float x1, float y1, float x2, float y2, float /*width*/) {
    if (auto* node = takeDrawNode({x1, y1})) node->addLine({}, {x2 - x1, y1 - y2}, draw.colorF);
}

void KSGraphics::fillArc(float x, float y, int from, int to, float scaleX, float scaleY) {
    static const auto circle = makeCircle();

    // Degrees are clamped and don't wrap round: from 350 to 370 draws only 350 to 360.
    from = std::clamp(from, 0, fullCircle);
    to = std::clamp(to, 0, fullCircle);
    if (from > to) return;

    auto* node = takeDrawNode({x, y}, {scaleX, scaleY});
    if (!node) return;

    // The fan starts at the centre, which is also what degree 0 stands for.
    std::array<Vec2, fullCircle + 2> fan;
    // At most 361 points are copied behind the centre, which fills the 362 places of the fan
    // exactly.
    const auto end = std::copy(circle.begin() + from, circle.begin() + to + 1, fan.begin() + 1);
    node->addFan(std::span(fan.begin(), end), draw.colorF);
}

void KSGraphics::setClip(float x, float y, float w, float h, bool save) {
    // Saved before the limits of the screen are applied, so recoverClip repeats the call as it was
    // made.
    if (save) savedClip = {x, y, w, h};

    const float left = std::max(x, 0.0f);
    const float top = std::max(y, 0.0f);
    // The bounds keep right from falling below left, so a clip outside the screen or with a
    // negative width becomes empty. On a screen 800 wide, x = -20 and w = 100 give 0 to 80.
    const float right = std::clamp(x + w, left, std::max(left, screenWidth));
    const float bottom = std::clamp(y + h, top, std::max(top, screenHeight));
    clip = {left, top, right - left, bottom - top};

    const Rect scissor{left * uiScale, (screenHeight - bottom) * uiScale, clip.width * uiScale,
                       clip.height * uiScale};
    pendingClip = {.changed = true, .enabled = true, .rect = scissor};
}

void KSGraphics::setClip2(float x, float y, float w, float h) {
    const float left = std::max(x, clip.x);
    const float top = std::max(y, clip.y);
    const float right = std::min(x + w, clip.x + clip.width);
    const float bottom = std::min(y + h, clip.y + clip.height);
    // Areas that don't overlap give a negative size here, which setClip turns into an empty clip.
    setClip(left, top, right - left, bottom - top, false);
}

void KSGraphics::setGaugeClip(const KSAnimationInfo* ani, int sub, int frame, Vec2 position, float share) {
    const Rect gauge = placedArea(ani, sub, frame, position);
    setClip(gauge.x, gauge.y, gauge.width * share, gauge.height, false);
}

void KSGraphics::reSetClip() { setClip(0, 0, screenWidth, screenHeight, true); }

void KSGraphics::recoverClip() {
    // Returns to the last saved clip, not to the one before the latest call; clips aren't stacked.
    setClip(savedClip.x, savedClip.y, savedClip.width, savedClip.height, false);
}

platform::ClipChange KSGraphics::takeClip() {
    const platform::ClipChange taken = pendingClip;
    // Only the mark is cleared, so that the change is handed over once; the rectangle stays for
    // later reads.
    pendingClip.changed = false;
    return taken;
}
