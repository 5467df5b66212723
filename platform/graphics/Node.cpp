/*
 * Detaches a node from its layer when it is destroyed, and queues it at most once a frame when it
 * is shown.
 */
#include "platform/graphics/Node.h"

#include "platform/graphics/Layer.h"

namespace platform {

Node::~Node() {
    if (layer) layer->detach(*this);
}

void Node::show() {
    if (layer && placedInFrame != layer->frame) layer->place(*this);
}

}  // namespace platform
