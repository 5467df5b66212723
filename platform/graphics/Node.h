#pragma once

#include <cstdint>

#include "platform/Geometry.h"

namespace platform {

class Layer;
class Renderer;

// Something that the game layer draws at a place in its draw order. Positions
// count from the bottom left, the anchor is a fraction of the node's size.
class Node {
public:
    Node() = default;
    virtual ~Node();
    Node(const Node&) = delete;
    Node& operator=(const Node&) = delete;

    virtual void draw(Renderer& renderer) = 0;

    // Once a frame, before anything is drawn, for nodes that the layer owns.
    virtual void update(float /*seconds*/) {}

    void setVisible(bool on) {
        if (on && !visible) show();
        visible = on;
    }
    bool isVisible() const { return visible; }
    int zOrder() const { return z; }
    int tagNumber() const { return tag; }
    bool isInLayer() const { return layer != nullptr; }

    Vec2 position;
    Vec2 scale{1, 1};
    Vec2 anchor;
    Size contentSize;

private:
    friend class Layer;
    void show();

    Layer* layer = nullptr;
    int z = 0;
    int tag = -1;
    uint64_t arrival = 0;  // orders nodes of the same z
    uint32_t placedInFrame = 0;
    uint32_t layerIndex = 0;
    bool visible = true;
};

}  // namespace platform
