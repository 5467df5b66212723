#pragma once

#include <utility>
#include <vector>

#include "engine/drawing/KSNodePool.h"
#include "platform/graphics/Quad.h"
#include "platform/graphics/QuadRun.h"

// The sprites of a frame. Thousands are drawn anew each time, so a sprite is no node
// of its own but four vertices in one piece of memory; neighbours in the draw order
// with the same material and clip make up one node.
class KSSpritePool {
public:
    void create(int count, platform::Layer& target);

    // Draws a sprite at this z and counts it on. The sprite takes a clip that waits.
    // Nothing happens when the frame has used them all.
    void add(const platform::Material& material, const platform::Quad& quad,
             platform::ClipChange& pendingClip, int& z) {
        if (free == end) return;
        if (!run || z != nextZ || pendingClip.changed || run->material != material) {
            startRun(material, pendingClip, z);
        }
        nextZ = ++z;
        run->corners = {run->corners.data(), run->corners.size() + 4};
        quad.write(std::exchange(free, free + 4));
    }

    void hideUnused();

private:
    void startRun(const platform::Material& material, platform::ClipChange& pendingClip, int z);
    void splitRun(int z, int runCount);

    std::vector<platform::Vertex> corners;
    platform::Vertex* free = nullptr;  // the next sprite's
    platform::Vertex* end = nullptr;
    const platform::Layer* layer = nullptr;
    KSNodePool<std::vector<platform::QuadRun>> runs;
    platform::QuadRun* run = nullptr;  // the one that grows
    int nextZ = 0;
};
