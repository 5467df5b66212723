#pragma once

#include <cstdint>

#include "platform/Color.h"
#include "platform/Geometry.h"

namespace platform {

// Source and destination factors with OpenGL's numbers.
struct BlendFunction {
    uint16_t source = 1;
    uint16_t destination = 771;

    friend bool operator==(const BlendFunction&, const BlendFunction&) = default;
};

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

// A change of the scissor that a node brings along: it holds from that node on
// until the next one that brings a change. The rectangle is in frame pixels, y
// from the bottom.
struct ClipChange {
    bool changed = false;
    bool enabled = false;
    Rect rect;
};

// Collects quads while neighbours share their material and the scissor, and
// draws each run in one call.
class Renderer {
public:
    Renderer();
    ~Renderer();
    Renderer(const Renderer&) = delete;
    Renderer& operator=(const Renderer&) = delete;

    // The scissor is off at the start of a frame, before the screen is cleared.
    void beginFrame(Size design, Size frame);
    void endFrame();

    // Room for that many quads, to be filled at once: four vertices each, in the
    // order top left, bottom left, top right, bottom right.
    Vertex* addQuads(const Material& material, int count);
    void setClip(const ClipChange& change);

    // Deletes the texture after the current frame.
    static void discardTexture(uint32_t texture);

    int drawCalls() const { return calls; }  // of the last frame

private:
    void flush();

    int calls = 0;
};

}  // namespace platform
