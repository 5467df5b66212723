#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

#include "platform/Geometry.h"
#include "platform/graphics/Color.h"

namespace platform {

// Source and destination factors with OpenGL's numbers.
struct BlendFunction {
    uint16_t source = 1;
    uint16_t destination = 771;

    friend bool operator==(const BlendFunction&, const BlendFunction&) = default;
};
constexpr BlendFunction additiveBlend{770, 1};  // source alpha, one

// What neighbours in the draw order must share to go out in one draw call. No
// texture means plain colour; shader 0 is the renderer's own, texture times colour.
struct Material {
    uint32_t texture = 0;
    uint32_t shader = 0;
    BlendFunction blend;

    friend bool operator==(const Material&, const Material&) = default;
};

struct Vertex {
    float x = 0;  // design units, y upward
    float y = 0;
    float u = 0;
    float v = 0;
    uint32_t color = 0xFFFFFFFF;  // bytes r, g, b, a in memory
};

// Vertex colours, multiplied by the alpha as normal blending needs them.
inline uint32_t vertexColor(Color3B color, uint8_t alpha) {
    if (alpha == 255) return color.r | color.g << 8 | color.b << 16 | 0xFF000000;
    const auto dimmed = [alpha](uint32_t channel) { return (channel * alpha + 127) / 255; };
    return dimmed(color.r) | dimmed(color.g) << 8 | dimmed(color.b) << 16 |
           static_cast<uint32_t>(alpha) << 24;
}
uint32_t vertexColor(const Color4F& color);

// A change of the scissor that a node brings along: it holds from that node on
// until the next one that brings a change. The rectangle is in frame pixels, y
// from the bottom.
struct ClipChange {
    bool changed = false;
    bool enabled = false;
    Rect rect;
};

// Collects a frame's quads while its nodes draw themselves, then sends them all at
// once. Neighbours that share their material and the scissor make one draw call.
class Renderer {
public:
    Renderer();
    ~Renderer();
    Renderer(const Renderer&) = delete;
    Renderer& operator=(const Renderer&) = delete;

    // The scissor is off at the start of a frame, before the screen is cleared. The
    // frame fills the window, scaled down if that has fewer pixels.
    void beginFrame(Size design, Size frame, Size window);
    void endFrame();

    // Room for that many quads, to be filled before the next call: four vertices
    // each, in the order top left, bottom left, top right, bottom right.
    Vertex* addQuads(const Material& material, int count) {
        runFor(material, false).quads += count;
        const size_t first = vertexCount;
        vertexCount += static_cast<size_t>(count) * 4;
        if (vertexCount > vertices.size()) vertices.resize(vertexCount * 2);
        return &vertices[first];
    }
    // Quads that lie ready and stay where they are to the end of the frame.
    void addQuads(const Material& material, std::span<const Vertex> corners);

    void setClip(const ClipChange& change);

    float pixelsPerUnit() const { return pixelScale; }  // of the window

    int drawCalls() const { return calls; }  // of the last frame

private:
    struct Run {
        Material material;
        ClipChange clip;
        bool lent;
        size_t firstQuad;  // among the lent ones or the others
        size_t quads;
    };

    Run& runFor(const Material& material, bool lent) {
        if (clipChanged || runs.empty() || runs.back().lent != lent || runs.back().material != material) {
            startRun(material, lent);
        }
        return runs.back();
    }
    void startRun(const Material& material, bool lent);
    void uploadVertices();
    void drawRun(const Run& run);
    void useProgram(uint32_t program);
    void useQuadsFrom(size_t quad);

    std::vector<Vertex> vertices;  // grows only; the frame's own are the first ones
    size_t vertexCount = 0;
    std::vector<std::span<const Vertex>> lentVertices;  // follow the others in the buffer
    size_t lentCount = 0;
    std::vector<Run> runs;
    ClipChange clip;
    bool clipChanged = false;

    Size designSize;
    float pixelScale = 1;
    float clipScale = 1;  // pixels of the window in one of the frame
    uint32_t ownProgram = 0;
    uint32_t whiteTexture = 0;
    uint32_t vertexBuffer = 0;
    uint32_t indexBuffer = 0;
    uint32_t programInUse = 0;
    size_t firstQuadInUse = 0;  // the one that index 0 means
    int calls = 0;
};

}  // namespace platform
