/*
 * Keeps particle definitions, shared by name and counted by their users, and the running emitters
 * made from them. An emitter is reached through its id, and an id whose emitter is gone is simply
 * ignored. Updating an emitter moves its particles on and gives it a place in the drawing order;
 * renderParticle removes it once it has run out.
 */
#include <algorithm>

#include "engine/drawing/KSGraphics.h"
#include "engine/files/KSFile.h"

// ---- Definitions ----

int KSGraphics::loadParticleData(std::string_view name, float scale) {
    const int loaded = findSlot(particleSlots, name);
    if (loaded >= 0) {
        // A name already loaded shares its definition, so each load needs its own
        // freeParticleData.
        ++particles[loaded].refCount;
        return loaded;
    }

    const auto free = std::ranges::find(particles, false, &KSParticleData::loaded);
    if (free == particles.end()) return -1;
    loadParticleData(*free, name, scale);
    return static_cast<int>(free - particles.begin());
}

void KSGraphics::loadParticleData(KSParticleData& definition, std::string_view name, float scale) {
    const auto content = KSFile::Instance()->loadFileFromRes(std::string(name) + ".pdd", "res/Ani/");
    if (!content) return;

    definition.name = name;
    definition.read(*content, scale);
    definition.loaded = true;
    definition.refCount = 1;
    // The definition has to be an element of particles, since its slot is worked out from its
    // address.
    particleSlots[definition.name] = static_cast<int>(&definition - particles.data());
}

void KSGraphics::freeParticleData(KSParticleData& definition) {
    // With two users the first call leaves 1 and returns; the second goes on to free.
    if (!definition.loaded || --definition.refCount > 0) return;

    // What still runs of it would show whatever takes the place of its picture.
    std::erase_if(emitters, [&](const auto& entry) { return entry.second.name == definition.name; });
    // Both this and the search above read the name, so the definition is emptied last.
    particleSlots.erase(definition.name);
    definition = {};
}

// ---- Running effects ----

KSEmitterId KSGraphics::addParticleEmitter(const KSParticleData& definition, float x, float y, float scale,
                                           bool mirrored) {
    // Ids count upward and releasing doesn't set them back, so an old id doesn't lead to a newer
    // effect.
    const KSEmitterId id = ++lastEmitter;
    KSParticleEmitter& emitter = emitters.try_emplace(id, definition, scale, mirrored).first->second;
    emitter.id = id;
    emitter.system.emissionPoint = {x, screenHeight - y};
    // Attached from its place in the map, once it is built there. A layer has to exist by now.
    layer->attach(emitter.system);
    return id;
}

KSParticleEmitter* KSGraphics::findEmitter(KSEmitterId id) {
    const auto found = emitters.find(id);
    return found != emitters.end() ? &found->second : nullptr;
}

void KSGraphics::updateParticle(KSEmitterId id, float seconds) {
    KSParticleEmitter* emitter = findEmitter(id);
    if (!emitter) return;
    emitter->updateDelta(seconds * particleSpeed);
    // Takes the current drawOrder and raises it, so sprites added afterwards get a higher number.
    layer->reorder(emitter->system, drawOrder++);
}

void KSGraphics::updateParticle(KSEmitterId id, float seconds, Vec2 emission, Vec2 shift) {
    KSParticleEmitter* emitter = findEmitter(id);
    if (!emitter) return;
    // The emission is a point and is measured from the other edge, the shift is a distance and
    // just changes sign: with a screenHeight of 480, y 100 becomes 380 and a shift of 5 becomes
    // -5.
    emitter->update(seconds * particleSpeed, {emission.x, screenHeight - emission.y}, {shift.x, -shift.y});
    layer->reorder(emitter->system, drawOrder++);
}

void KSGraphics::setActiveParticle(KSEmitterId id, bool on) {
    if (KSParticleEmitter* emitter = findEmitter(id)) emitter->active = on;
}

bool KSGraphics::isParticleAlive(KSEmitterId id) { return findEmitter(id) != nullptr; }

// Asks whether the system still runs; isParticleAlive is also true for an emitter that has stopped
// but is not yet released.
bool KSGraphics::getParticleAlive(KSEmitterId id) {
    const KSParticleEmitter* emitter = findEmitter(id);
    return emitter && emitter->system.isRunning();
}

bool KSGraphics::renderParticle(KSEmitterId id) {
    const KSParticleEmitter* emitter = findEmitter(id);
    if (!emitter) return false;
    // An emitter switched off by setActiveParticle stays until its system has stopped; after that
    // the id is no longer valid.
    if (emitter->active || emitter->system.isRunning()) return true;
    releaseParticleEmitter(id);
    return false;
}

void KSGraphics::releaseParticleEmitter(KSEmitterId id) { emitters.erase(id); }

void KSGraphics::releaseAllParticleEmitter() { emitters.clear(); }
