#pragma once

#include <iterator>
#include <span>
#include <utility>

#include "platform/graphics/Layer.h"

// Nodes of one kind that are made once and drawn anew each frame: a frame takes
// them from the front, and those that it didn't reach are hidden at its end. The
// container keeps its nodes in place, since the layer points at them.
template <class Nodes>
class KSNodePool {
public:
    void fill(Nodes made, platform::Layer& target) {
        nodes.swap(made);
        layer = &target;
        for (auto& node : nodes) {
            node.setVisible(false);
            layer->attach(node);
        }
    }

    // Null when the frame has used them all.
    auto* next() { return used < std::ssize(nodes) ? &nodes[used] : nullptr; }

    // Takes the next node, once it is set up.
    void showNext(int z) {
        auto& node = nodes[used++];
        if (!node.isVisible()) node.setVisible(true);
        layer->reorder(node, z);
    }

    // Those that this frame has taken so far.
    auto taken() { return std::span(nodes).first(used); }

    void hideUnused() {
        for (int i = used; i < usedLastFrame; i++) nodes[i].setVisible(false);
        usedLastFrame = std::exchange(used, 0);
    }

private:
    Nodes nodes;
    platform::Layer* layer = nullptr;
    int used = 0;
    int usedLastFrame = 0;
};
