#pragma once

#include <cstdint>
#include <string>

#include "engine/drawing/KSParticleData.h"
#include "platform/graphics/ParticleSystem.h"

// Names one running effect and is never given twice, so it can safely outlive the
// effect; 0 names none.
using KSEmitterId = uint64_t;

// One running particle effect. KSGraphics owns the list of them.
class KSParticleEmitter {
public:
    KSParticleEmitter(const KSParticleData& definition, float scale, bool mirrored);

    // Points have y upward. The shift moves the particles in the air.
    void update(float seconds, Vec2 emission, Vec2 shift);
    void updateDelta(float seconds) { system.advance(seconds * speed); }
    void setAddParticle(bool on) { system.setEmitting(on); }  // whether new particles appear
    void stopParticleEmitter() { active = false; }

    KSEmitterId id = 0;
    std::string name;
    float speed = 1;
    bool active = false;  // counts as running even without particles
    platform::ParticleSystem system;
};
