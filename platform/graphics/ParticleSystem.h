#pragma once

#include <vector>

#include "platform/RecycledMemory.h"
#include "platform/graphics/Color.h"
#include "platform/graphics/Node.h"
#include "platform/graphics/Renderer.h"
#include "platform/graphics/Texture.h"
#include "platform/services/Value.h"

namespace platform {

// One running particle effect, built from a table of settings. It moves only when
// somebody advances it. Directions are degrees against the clock from the right, but
// pictures turn with the clock.
//
// The chance in it is its own, so the game's chance doesn't depend on what is drawn.
class ParticleSystem final : public Node {
public:
    // Mirrored effects run the other way along x.
    ParticleSystem(const ValueMap& settings, float effectScale, bool isMirrored);

    // The node's scale enlarges the effect about the point where it is emitted.
    void draw(Renderer& renderer) override;

    void advance(float seconds);
    void setTexture(const Texture* texture);  // without one nothing shows
    void setAdditive(bool on);
    void setEmitting(bool on) { emitting = on; }
    bool isRunning() const { return (emitting && !finished) || !particles.empty(); }

    Vec2 emissionPoint;  // y upward
    Vec2 shift;          // added to the particles in the air, for one advance
    Color4F startColor;
    Color4F finishColor;

private:
    // Each particle gets a value of its own, up to the variance off the middle.
    template <class T>
    struct Range {
        T pick() const;

        T middle{};
        T variance{};
    };

    // Changes evenly over a particle's life.
    template <class T>
    struct Change {
        T at(float progress) const { return start + (finish - start) * progress; }

        T start{};
        T finish{};
    };

    struct Settings {
        explicit Settings(const ValueMap& values);

        int maxParticles;
        float duration;  // seconds, below 0 for ever
        bool oneShot;    // emits each particle once, however long that takes
        bool circling;   // about the emission point instead of flying off
        Range<float> life;
        Vec2 sourceVariance;
        Range<float> angle;

        Range<float> speed;
        Vec2 gravity;
        Range<float> radialAcceleration;
        Range<float> tangentialAcceleration;

        Range<float> startRadius;
        Range<float> finishRadius;
        Range<float> turnPerSecond;

        Range<Vec2> startSize;
        Range<Vec2> finishSize;
        Range<float> startRotation;
        Range<float> finishRotation;
        Color4F startColorVariance;
        Color4F finishColorVariance;

        // The picture may be a strip of several, played from left to right.
        int pictureCount;
        float picturesPerSecond;
        bool randomPicture;  // to start with
    };

    struct Particle {
        float age = 0;
        float life = 0;
        Vec2 origin;  // the emission point of its time
        Vec2 offset;  // from there

        Vec2 velocity;
        float radialAcceleration = 0;
        float tangentialAcceleration = 0;

        float angle = 0;
        float turnPerSecond = 0;
        Change<float> radius;

        Change<Vec2> size;
        Change<float> rotation;
        Color4F startColor;
        Color4F finishColor;
        int firstPicture = 0;
    };

    void emit(float seconds);
    Particle create() const;
    void move(Particle& particle, float seconds) const;
    int pictureOf(const Particle& particle) const;
    uint32_t colorOf(const Particle& particle, float progress) const;

    Settings settings;
    Material material;
    bool mirrored;
    bool emitting = true;
    bool finished = false;  // has emitted all that it will
    float elapsed = 0;
    float due = 1;  // particles to emit, with the part of the next one
    int emitted = 0;
    std::pmr::vector<Particle> particles{recycledMemory()};  // never more than it has room for
};

}  // namespace platform
