/*
 * Collects lines and filled quads with packed colours and paints them anew on each draw; they stay
 * until clear. The node's position and scale are applied at drawing time, so moving the node needs
 * no rebuilding. Line width is worked out there too, from the renderer's pixels per unit.
 */
#include "platform/graphics/DrawNode.h"

#include <algorithm>
#include <cmath>

#include "platform/graphics/Renderer.h"

namespace platform {

void DrawNode::clear() {
    lines.clear();
    quads.clear();
}

void DrawNode::addLine(Vec2 from, Vec2 to, const Color4F& color) {
    lines.push_back({from, to, vertexColor(color)});
}

void DrawNode::addOutline(const Rect& rect, const Color4F& color) {
    const Vec2 low{rect.x, rect.y};
    const Vec2 high{rect.x + rect.width, rect.y + rect.height};
    addLine(low, {high.x, low.y}, color);
    addLine({high.x, low.y}, high, color);
    addLine(high, {low.x, high.y}, color);
    addLine({low.x, high.y}, low, color);
}

void DrawNode::addFan(std::span<const Vec2> points, const Color4F& color) {
    const uint32_t shade = vertexColor(color);
    // Two neighbouring triangles share the edge from the centre and so make a quad.
    for (size_t i = 1; i + 1 < points.size(); i += 2) {
        // Five points give the quads 1, 0, 2, 3 and 3, 0, 4, 4: an odd triangle at the end repeats
        // its last point. Fewer than three points add nothing.
        const Vec2 last = points[std::min(i + 2, points.size() - 1)];
        quads.push_back({{points[i], points[0], points[i + 1], last}, shade});
    }
}

void DrawNode::draw(Renderer& renderer) {
    const auto place = [this](Vec2 point) { return position + Vec2{point.x * scale.x, point.y * scale.y}; };
    const auto add = [&renderer](const std::array<Vec2, 4>& corners, uint32_t color) {
        Vertex* vertex = renderer.addQuads({}, 1);
        for (const Vec2& corner : corners) *vertex++ = {corner.x, corner.y, 0, 0, color};
    };

    for (const Quad& quad : quads) {
        const auto& [a, b, c, d] = quad.corners;
        add({place(a), place(b), place(c), place(d)}, quad.color);
    }

    const float halfPixel = 0.5f / renderer.pixelsPerUnit();
    for (const Line& line : lines) {
        const Vec2 from = place(line.from);
        const Vec2 to = place(line.to);
        const Vec2 way = to - from;
        const float length = std::hypot(way.x, way.y);
        // A line without length has no direction, and dividing by it would spoil the corners.
        if (length == 0) continue;
        // Half a pixel to each side, and beyond both ends so that corners close.
        const Vec2 along = way * (halfPixel / length);
        const Vec2 across{-along.y, along.x};
        // From (0, 0) to (10, 0) with a halfPixel of 0.5, the quad spans -0.5 to 10.5 in x and
        // -0.5 to 0.5 in y.
        add({from - along + across, from - along - across, to + along + across, to + along - across},
            line.color);
    }
}

}  // namespace platform
