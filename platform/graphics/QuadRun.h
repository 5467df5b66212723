#pragma once

#include <span>

#include "platform/graphics/Node.h"
#include "platform/graphics/Renderer.h"

namespace platform {

// Neighbours in the draw order that share their material, as one node. Their
// vertices belong to whoever shows it.
class QuadRun final : public Node {
public:
    void draw(Renderer& renderer) override;

    Material material;
    ClipChange clip;
    std::span<const Vertex> corners;  // four a quad, kept until they are drawn
};

}  // namespace platform
