/*
 * Keeps the attached nodes and builds each frame's draw list by merging the nodes placed since the
 * last frame into the previous list. Placing only queues a node; collectDrawList sorts, merges and
 * starts the next frame. Owned nodes are also updated here, and removed ones stay alive until a
 * later update destroys them.
 */
#include "platform/graphics/Layer.h"

#include <algorithm>
#include <iterator>
#include <utility>

namespace platform {

Layer::~Layer() {
    // Owned nodes are destroyed after this body and others may outlive the layer; neither may call
    // detach on it then.
    for (Node* node : nodes) node->layer = nullptr;
}

void Layer::attach(Node& node, int z) {
    if (node.layer) node.layer->detach(node);
    node.layer = this;
    node.layerIndex = static_cast<uint32_t>(nodes.size());
    node.placedInFrame = 0;
    nodes.push_back(&node);
    node.z = z;
    node.arrival = ++arrivals;
    if (node.visible) place(node);
}

void Layer::detach(Node& node) {
    if (node.layer != this) return;

    // The last node fills the gap, so its index must change with it. If the node is itself the
    // last, this does nothing.
    nodes[node.layerIndex] = nodes.back();
    nodes[node.layerIndex]->layerIndex = node.layerIndex;
    nodes.pop_back();
    std::erase(placed, &node);
    std::erase(drawList, &node);
    node.layer = nullptr;
}

Node* Layer::add(std::unique_ptr<Node> node, int z, int tag) {
    Node* added = node.get();
    added->tag = tag;
    owned.push_back(std::move(node));
    attach(*added, z);
    return added;
}

void Layer::remove(Node* node) {
    const auto found =
        std::find_if(owned.begin(), owned.end(), [node](auto& each) { return each.get() == node; });
    if (!node || found == owned.end()) return;
    detach(*node);
    // Leaves a null in owned instead of erasing it, so the indices of a running update stay valid.
    removed.push_back(std::move(*found));
}

Node* Layer::findByTag(int tag) const {
    for (const auto& node : owned) {
        if (node && node->tag == tag) return node.get();
    }
    return nullptr;
}

void Layer::update(float seconds) {
    // Moved out first: a node may remove others as it goes.
    std::exchange(removed, {}).clear();
    std::erase(owned, nullptr);

    scheduler.update(seconds);
    // Goes by index because a callback may add nodes and make the vector move its contents; nodes
    // added this way are updated in the same pass.
    for (size_t i = 0; i < owned.size(); ++i) {
        if (owned[i]) owned[i]->update(seconds);
    }
}

void Layer::draw(Renderer& renderer) {
    collectDrawList();
    for (Node* node : drawList) node->draw(renderer);
}

void Layer::place(Node& node) {
    if (node.layer != this) return;
    node.placedInFrame = frame;
    placed.push_back(&node);
}

void Layer::collectDrawList() {
    const auto isBelow = [](const Node* a, const Node* b) {
        return a->z != b->z ? a->z < b->z : a->arrival < b->arrival;
    };
    std::erase_if(placed, [](const Node* node) { return !node->visible; });
    if (!std::is_sorted(placed.begin(), placed.end(), isBelow))
        std::sort(placed.begin(), placed.end(), isBelow);

    // Nodes placed again must leave the old list, or they would appear twice and, with their new
    // z, break the order that merge relies on.
    std::erase_if(drawList,
                  [this](const Node* node) { return !node->visible || node->placedInFrame == frame; });
    merged.clear();
    std::merge(drawList.begin(), drawList.end(), placed.begin(), placed.end(), std::back_inserter(merged),
               isBelow);
    drawList.swap(merged);

    placed.clear();
    // Makes every placedInFrame out of date, so the next reorder or show queues its node again.
    ++frame;
}

}  // namespace platform
