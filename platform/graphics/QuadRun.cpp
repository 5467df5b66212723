/*
 * Hands vertices that others own to the renderer unchanged, after any clip change.
 */
#include "platform/graphics/QuadRun.h"

namespace platform {

void QuadRun::draw(Renderer& renderer) {
    if (clip.changed) renderer.setClip(clip);
    renderer.addQuads(material, corners);
}

}  // namespace platform
