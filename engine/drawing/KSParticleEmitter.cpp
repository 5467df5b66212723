/*
 * Builds a particle system from a shared definition and moves it: each update sets the emission
 * point and shift before advancing time, scaled by speed.
 */
#include "engine/drawing/KSParticleEmitter.h"

KSParticleEmitter::KSParticleEmitter(const KSParticleData& definition, float scale, bool mirrored)
    : name(definition.name), system(definition.settings, scale, mirrored) {
    system.setTexture(definition.picture.texture.get());
    system.setAdditive(definition.additive);
}

void KSParticleEmitter::update(float seconds, Vec2 emission, Vec2 shift) {
    system.emissionPoint = emission;
    system.shift = shift;
    updateDelta(seconds);
}
