/*
 * Simulates and draws one particle effect from a table of settings. Settings reads the table once;
 * advance then moves the living particles, drops the dead and emits new ones, and draw turns those
 * left into quads without changing them. Particles either fly under acceleration or circle the
 * emission point, and both kinds end up as an offset from the origin fixed at their birth. Random
 * values are picked at birth, so a particle's later course depends only on its own fields, the
 * settings and the shift.
 */
#include "platform/graphics/ParticleSystem.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <random>

namespace platform {

namespace {

constexpr float radians = std::numbers::pi_v<float> / 180;

// From -1 to 1, the same row of numbers in every run.
float chance() {
    // One engine serves all effects, so the numbers that an effect gets depend on which others
    // emit before it.
    static std::minstd_rand engine;
    return static_cast<float>(engine()) / static_cast<float>(std::minstd_rand::max()) * 2 - 1;
}

// Takes a float, an int or a bool as a number; a missing key or another type counts as 0.
float numberIn(const ValueMap& values, std::string_view key) {
    const auto found = values.find(key);
    if (found == values.end()) return 0;
    if (const float* number = std::get_if<float>(&found->second)) return *number;
    if (const int* number = std::get_if<int>(&found->second)) return static_cast<float>(*number);
    const bool* flag = std::get_if<bool>(&found->second);
    return flag && *flag ? 1 : 0;
}

float numberIn(const ValueMap& values, std::string_view keyStart, std::string_view keyEnd) {
    return numberIn(values, std::pmr::string(keyStart, recycledMemory()).append(keyEnd));
}

// Stricter than numberIn: only an int counts, and a float of 50 gives 0.
int countIn(const ValueMap& values, std::string_view key) {
    const auto found = values.find(key);
    const int* count = found == values.end() ? nullptr : std::get_if<int>(&found->second);
    return count ? *count : 0;
}

Color4F colorIn(const ValueMap& values, std::string_view key) {
    return {numberIn(values, key, "Red"), numberIn(values, key, "Green"), numberIn(values, key, "Blue"),
            numberIn(values, key, "Alpha")};
}

// Each channel takes its own chance. The result may leave the range from 0 to 1; vertexColor
// clamps it when drawing.
Color4F varied(const Color4F& color, const Color4F& variance) {
    return {color.r + variance.r * chance(), color.g + variance.g * chance(), color.b + variance.b * chance(),
            color.a + variance.a * chance()};
}

Vec2 towards(float degrees, float length) {
    return {std::cos(degrees * radians) * length, std::sin(degrees * radians) * length};
}

}  // namespace

template <class T>
T ParticleSystem::Range<T>::pick() const {
    // A single chance scales the whole variance, so a size keeps both sides in step: a middle of
    // (20, 10), a variance of (4, 2) and a chance of 0.5 give (22, 11).
    return middle + variance * chance();
}

ParticleSystem::Settings::Settings(const ValueMap& values) {
    const auto number = [&values](std::string_view key) { return numberIn(values, key); };
    const auto range = [&](std::string_view key, std::string_view varianceKey) {
        return Range<float>{number(key), number(varianceKey)};
    };
    const auto size = [&](std::string_view key) {
        return Range<Vec2>{{numberIn(values, key, "X"), numberIn(values, key, "Y")},
                           {numberIn(values, key, "XVariance"), numberIn(values, key, "YVariance")}};
    };

    maxParticles = countIn(values, "maxParticles");
    duration = number("duration");
    oneShot = number("bOneShot") != 0;
    circling = countIn(values, "emitterType") == 1;
    life = range("particleLifespan", "particleLifespanVariance");
    sourceVariance = {number("sourcePositionVariancex"), number("sourcePositionVariancey")};
    angle = range("angle", "angleVariance");

    speed = range("speed", "speedVariance");
    gravity = {number("gravityx"), number("gravityy")};
    radialAcceleration = range("radialAcceleration", "radialAccelVariance");
    tangentialAcceleration = range("tangentialAcceleration", "tangentialAccelVariance");

    // The circle runs from the maximum radius to the minimum, so particles spiral inward when the
    // minimum is smaller.
    startRadius = range("maxRadius", "maxRadiusVariance");
    finishRadius = range("minRadius", "minRadiusVariance");
    turnPerSecond = range("rotatePerSecond", "rotatePerSecondVariance");

    startSize = size("startParticleSize");
    finishSize = size("finishParticleSize");
    startRotation = range("rotationStart", "rotationStartVariance");
    finishRotation = range("rotationEnd", "rotationEndVariance");
    startColorVariance = colorIn(values, "startColorVariance");
    finishColorVariance = colorIn(values, "finishColorVariance");

    const bool isStrip = number("bPlanAni") != 0;
    // At least 1, because draw divides by the count and pictureOf takes a remainder by it.
    pictureCount = isStrip ? std::max(1, countIn(values, "nPlanAniCount")) : 1;
    picturesPerSecond = number("nPlanAniSpeed");
    randomPicture = number("bRandomPlanAni") != 0;
}

ParticleSystem::ParticleSystem(const ValueMap& values, float effectScale, bool isMirrored)
    : startColor(colorIn(values, "startColor")),
      finishColor(colorIn(values, "finishColor")),
      settings(values),
      mirrored(isMirrored) {
    scale = {effectScale, effectScale};
    // emit keeps the number of particles within this, so the vector doesn't have to grow while the
    // effect runs.
    particles.reserve(settings.maxParticles);
}

void ParticleSystem::setTexture(const Texture* texture) {
    material.texture = texture ? texture->number() : 0;
}

void ParticleSystem::setAdditive(bool on) { material.blend = on ? additiveBlend : BlendFunction{}; }

// New particles come last: they start at the current emission point, so they must get neither the
// shift nor a full step of movement.
void ParticleSystem::advance(float seconds) {
    for (Particle& particle : particles) {
        particle.origin = particle.origin + shift;
        move(particle, seconds);
    }
    shift = {};
    std::erase_if(particles, [](const Particle& particle) { return particle.age >= particle.life; });
    if (emitting && !finished) emit(seconds);
}

void ParticleSystem::emit(float seconds) {
    constexpr float shortestLife = 0.01f;

    // As many a second as keep the number in the air at its most.
    const float perSecond = settings.maxParticles / std::max(settings.life.middle, shortestLife);
    const int room = settings.maxParticles - static_cast<int>(particles.size());
    // Carries the fraction over to the next step. With 100 particles and a life of 2 seconds, 50
    // are due a second; a step of 1/60 adds 0.83, so the first makes 1.83, emits one and keeps
    // 0.83. The cap at the free room keeps a long step or a full effect from saving up a burst.
    due = std::min(due + perSecond * seconds, static_cast<float>(room));
    int count = static_cast<int>(due);
    if (settings.oneShot) count = std::min(count, settings.maxParticles - emitted);
    due -= count;
    emitted += count;

    for (int i = 0; i < count; ++i) {
        // Spread over the time that has passed, or they would fly in clumps.
        Particle particle = create();
        // Four particles in a step of 0.1 seconds start with ages of 0, 0.025, 0.05 and 0.075. The
        // call matters even for zero seconds, as it gives a circling particle its first offset.
        move(particle, seconds * i / count);
        // The variance can bring a life down to 0 or below. Such a particle is dropped here but
        // still counts as emitted, so the divisions by life in draw don't meet a zero.
        if (particle.age < particle.life) particles.push_back(particle);
    }

    elapsed += seconds;
    // A one-shot effect ends by its count and ignores the duration. Otherwise a negative duration
    // never ends, and one of 0 ends after the first step that emits.
    finished = settings.oneShot ? emitted >= settings.maxParticles
                                : settings.duration >= 0 && elapsed >= settings.duration;
}

ParticleSystem::Particle ParticleSystem::create() const {
    Particle particle;
    particle.life = settings.life.pick();
    particle.origin = emissionPoint;
    // The direction of flight, or the starting place on the circle when circling.
    particle.angle = settings.angle.pick();

    if (settings.circling) {
        particle.radius = {settings.startRadius.pick(), settings.finishRadius.pick()};
        particle.turnPerSecond = settings.turnPerSecond.pick();
    } else {
        particle.offset = {settings.sourceVariance.x * chance(), settings.sourceVariance.y * chance()};
        particle.velocity = towards(particle.angle, settings.speed.pick());
        particle.radialAcceleration = settings.radialAcceleration.pick();
        particle.tangentialAcceleration = settings.tangentialAcceleration.pick();
    }

    particle.size = {settings.startSize.pick(), settings.finishSize.pick()};
    particle.rotation = {settings.startRotation.pick(), settings.finishRotation.pick()};
    particle.startColor = varied(startColor, settings.startColorVariance);
    particle.finishColor = varied(finishColor, settings.finishColorVariance);
    if (settings.randomPicture) {
        // Maps the chance to a picture: 0 with four pictures gives 2. A chance of exactly 1 gives
        // 4, one past the last, which pictureOf wraps to 0.
        particle.firstPicture = static_cast<int>((chance() + 1) / 2 * settings.pictureCount);
    }
    return particle;
}

// Ages a particle and recomputes its offset. A circling one follows directly from its angle and
// its share of life, while a flying one adds up velocity step by step, so its path depends on the
// length of the steps.
void ParticleSystem::move(Particle& particle, float seconds) const {
    particle.age += seconds;
    if (settings.circling) {
        particle.angle += particle.turnPerSecond * seconds;
        particle.offset = towards(particle.angle, particle.radius.at(particle.age / particle.life));
        return;
    }

    const float distance = std::hypot(particle.offset.x, particle.offset.y);
    // At the origin itself there is no outward direction, so only gravity acts there and a
    // division by 0 is avoided.
    const Vec2 outward = distance > 0 ? particle.offset * (1 / distance) : Vec2{};
    // Outward turned a quarter against the clock: (1, 0) becomes (0, 1).
    const Vec2 sideways{-outward.y, outward.x};
    const Vec2 acceleration =
        settings.gravity + outward * particle.radialAcceleration + sideways * particle.tangentialAcceleration;
    particle.velocity = particle.velocity + acceleration * seconds;
    // Uses the velocity just updated, so the acceleration already shows in this step.
    particle.offset = particle.offset + particle.velocity * seconds;
}

void ParticleSystem::draw(Renderer& renderer) {
    if (material.texture == 0 || particles.empty()) return;

    // Applied to offsets and to the picture's half sides, so mirroring flips both the paths and
    // the pictures. The origin is added unscaled.
    const Vec2 stretch{mirrored ? -scale.x : scale.x, scale.y};
    const auto stretched = [stretch](Vec2 v) { return Vec2{v.x * stretch.x, v.y * stretch.y}; };
    const float pictureWidth = 1.0f / settings.pictureCount;

    // Asks for room for all particles at once; the loop must then write exactly four vertices for
    // each.
    Vertex* corner = renderer.addQuads(material, static_cast<int>(particles.size()));
    for (const Particle& particle : particles) {
        const float progress = particle.age / particle.life;
        const Vec2 size = particle.size.at(progress);
        // Negated because picture angles turn with the clock, while towards counts against it.
        const float rotation = -particle.rotation.at(progress);
        const Vec2 center = position + particle.origin + stretched(particle.offset);
        // A size can fall below 0 through its variance; it is held at 0, or the picture would come
        // out flipped.
        const Vec2 right = stretched(towards(rotation, std::max(0.0f, size.x) / 2));
        const Vec2 up = stretched(towards(rotation + 90, std::max(0.0f, size.y) / 2));

        // Picture 2 of a strip of 4 covers u from 0.5 to 0.75.
        const float u = static_cast<float>(pictureOf(particle)) * pictureWidth;
        const uint32_t color = colorOf(particle, progress);
        const auto place = [&corner, color](Vec2 at, float u, float v) {
            *corner++ = {at.x, at.y, u, v, color};
        };
        place(center - right + up, u, 0);
        place(center - right - up, u, 1);
        place(center + right + up, u + pictureWidth, 0);
        place(center + right - up, u + pictureWidth, 1);
    }
}

int ParticleSystem::pictureOf(const Particle& particle) const {
    const int count = settings.pictureCount;
    // Taken modulo the count before it becomes whole; a strip may also run backwards.
    const int played = static_cast<int>(std::fmod(particle.age * settings.picturesPerSecond, count));
    // Adding the count keeps the remainder from being negative. With 4 pictures at -8 a second, an
    // age of 0.3 gives -2.4, cut to -2, and from picture 0 that makes 2.
    return (particle.firstPicture + played + count) % count;
}

uint32_t ParticleSystem::colorOf(const Particle& particle, float progress) const {
    const Color4F& from = particle.startColor;
    const Color4F& to = particle.finishColor;
    const Color4F color{std::lerp(from.r, to.r, progress), std::lerp(from.g, to.g, progress),
                        std::lerp(from.b, to.b, progress), std::lerp(from.a, to.a, progress)};
    if (material.blend != additiveBlend) return vertexColor(color);

    // Additive blending multiplies by the alpha itself.
    constexpr uint32_t colorBits = 0xFFFFFF;
    // Takes the colour as if opaque and only the top byte from the real alpha, or the alpha would
    // count twice. Full red at an alpha of 0.5 keeps a red of 255 beside an alpha of 128, where
    // the normal path stores 128 for both.
    return (vertexColor({color.r, color.g, color.b, 1}) & colorBits) | (vertexColor(color) & ~colorBits);
}

}  // namespace platform
