#pragma once

#include <memory>
#include <ranges>
#include <vector>

#include "platform/Scheduler.h"
#include "platform/graphics/Node.h"

namespace platform {

// The one layer of the scene: it draws its nodes by their z, whatever their type,
// equal ones in the order in which they were placed. The game gives thousands of
// nodes a new z each frame, mostly in ascending order, so a frame's draw list is
// collected while they are placed. Visible nodes that nobody places stay where they are.
class Layer {
public:
    Layer() = default;
    virtual ~Layer();
    Layer(const Layer&) = delete;
    Layer& operator=(const Layer&) = delete;

    virtual bool init() { return true; }

    // A node that somebody else owns; it leaves the layer when it is destroyed.
    void attach(Node& node, int z = 0);
    void detach(Node& node);

    // A node that the layer owns. Removing it is allowed from its own callback.
    Node* add(std::unique_ptr<Node> node, int z = 0, int tag = -1);
    void remove(Node* node);
    Node* findByTag(int tag) const;

    void reorder(Node& node, int z) {
        node.z = z;
        node.arrival = ++arrivals;
        if (node.placedInFrame != frame) place(node);
    }

    // Calls with the z of every visible node that has not been placed since the last
    // frame and so stays where it is, from the topmost down.
    template <class Visitor>
    void visitStaying(Visitor visit) const {
        for (const Node* node : drawList | std::views::reverse) {
            if (node->visible && node->placedInFrame != frame) visit(node->z);
        }
    }

    void update(float seconds);

    // Each of these ends a frame: the first settles what it shows, the second also draws that.
    void collectDrawList();
    void draw(Renderer& renderer);

    // What the last frame shows, from the lowest to the topmost.
    const std::vector<Node*>& drawnNodes() const { return drawList; }

    Scheduler scheduler;

private:
    friend class Node;
    void place(Node& node);

    std::vector<Node*> nodes;  // all that are attached, in no order
    uint32_t frame = 1;
    uint64_t arrivals = 0;
    std::vector<Node*> placed;                   // since the last frame was drawn
    std::vector<Node*> drawList;                 // of the last frame
    std::vector<Node*> merged;                   // the next draw list in the making
    std::vector<std::unique_ptr<Node>> owned;    // null where one was removed since the last update
    std::vector<std::unique_ptr<Node>> removed;  // destroyed before the next update
};

}  // namespace platform
