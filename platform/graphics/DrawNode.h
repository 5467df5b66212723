#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <vector>

#include "platform/graphics/Color.h"
#include "platform/graphics/Node.h"

namespace platform {

// Shapes in plain colour: outlines, lines and filled sectors, in node units.
class DrawNode final : public Node {
public:
    void draw(Renderer& renderer) override;

    void clear();
    void addLine(Vec2 from, Vec2 to, const Color4F& color);
    void addOutline(const Rect& rect, const Color4F& color);

    // Triangles from the first point to each pair of neighbours after it.
    void addFan(std::span<const Vec2> points, const Color4F& color);

private:
    struct Line {
        Vec2 from;
        Vec2 to;
        uint32_t color;
    };
    struct Quad {
        std::array<Vec2, 4> corners;
        uint32_t color;
    };
    std::vector<Line> lines;  // one pixel wide at any scale
    std::vector<Quad> quads;
};

}  // namespace platform
