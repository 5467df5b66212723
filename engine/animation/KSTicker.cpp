/*
 * Restarts, speeds up and winds down the playback of an animation and of the animations linked
 * inside it. Tickers of links are appended on demand up to the asked slot and start with the main
 * speed, so they keep pace even when the speed was set before they existed. Emitters are held by
 * id, with 0 for none, and belong to KSGraphics, so they have to be released before a ticker
 * forgets their ids.
 */
#include "engine/animation/KSTicker.h"

#include <algorithm>

#include "engine/drawing/KSGraphics.h"

namespace {

// Speeds grow with the buffs of a battle. A damaged one must not hold up the frame.
constexpr float fastest = 1000;

// An id that was never given belongs to a ticker made before the drawing layer.
void release(std::array<KSEmitterId, 10>& emitters) {
    for (KSEmitterId& id : emitters) {
        if (id != 0) KSGraphics::Instance()->releaseParticleEmitter(id);
        id = 0;
    }
}

void stopEmitting(const std::array<KSEmitterId, 10>& emitters) {
    for (KSEmitterId id : emitters) {
        KSParticleEmitter* emitter = id != 0 ? KSGraphics::Instance()->findEmitter(id) : nullptr;
        if (emitter) emitter->setAddParticle(false);
    }
}

void setLinkedSpeed(SUBANITICKER& ticker, float speed) {
    ticker.speed = speed;
    for (SUBSUBANITICKER& sub : ticker.sub) sub.speed = speed;
}

}  // namespace

// The nested tickers are refilled with the same play limit, and their speed falls back to 1 like
// this one's.
void SUBANITICKER::reset(int playLimit) {
    frame = hold = loopMs = totalMs = playsDone = 0;
    limit = playLimit;
    accumulator = 0;
    newFrame = true;
    speed = 1;
    emitters.fill(0);
    sub.fill({.limit = playLimit});
}

void KSTicker::reset(int limit) {
    // Resetting the main ticker puts its speed back to 1, so the speed is carried across by hand.
    const float speed = main.speed;
    release(main.emitters);
    main.reset(-1);
    main.speed = speed;
    for (SUBANITICKER& ticker : links) release(ticker.emitters);
    links.clear();
    playLimit = limit;
    playCount = 0;
}

SUBANITICKER& KSTicker::linked(int slot) {
    while (slot >= std::ssize(links)) setLinkedSpeed(links.emplace_back(), main.speed);
    return links[slot];
}

void KSTicker::setSpeed(float speed) {
    main.speed = std::min(speed, fastest);
    for (SUBANITICKER& ticker : links) setLinkedSpeed(ticker, main.speed);
}

void KSTicker::stopParticle() {
    stopEmitting(main.emitters);
    for (const SUBANITICKER& ticker : links) stopEmitting(ticker.emitters);
}
