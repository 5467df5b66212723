#pragma once

#include <cstdint>
#include <random>
#include <vector>

#include "platform/Color.h"
#include "platform/Node.h"
#include "platform/Renderer.h"
#include "platform/Texture.h"
#include "platform/Value.h"

namespace platform {

// One running particle effect, built from a table of settings. It moves only when
// somebody advances it.
class ParticleSystem final : public Node {
public:
    // Mirrored effects run the other way along x.
    ParticleSystem(const ValueMap& settings, float scale, bool mirrored);

    void draw(Renderer& renderer) override;

    void advance(float seconds);
    void setTexture(const Texture* texture);
    void setAdditive(bool on);
    void setEmitting(bool on) { emitting = on; }
    bool isRunning() const;  // emits or still has particles

    Vec2 emissionPoint;  // y upward
    Vec2 shift;          // added to the particles in the air, for one advance
    Color4F startColor;
    Color4F finishColor;

private:
    bool emitting = true;
};

}  // namespace platform
