#include "engine/animation/KSTicker.h"

#include "engine/drawing/KSGraphics.h"

namespace {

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

}  // namespace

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
    const float speed = main.speed;
    release(main.emitters);
    main.reset(-1);
    if (links) {
        for (SUBANITICKER& ticker : *links) {
            release(ticker.emitters);
            ticker.reset(limit);
        }
    }
    setSpeed(speed);
    playLimit = limit;
    playCount = 0;
}

SUBANITICKER& KSTicker::linked(int slot) {
    if (!links) {
        links = std::make_unique<std::array<SUBANITICKER, linkedSlots>>();
        setSpeed(main.speed);
    }
    return (*links)[slot];
}

void KSTicker::setSpeed(float speed) {
    main.speed = speed;
    if (!links) return;
    for (SUBANITICKER& ticker : *links) {
        ticker.speed = speed;
        for (SUBSUBANITICKER& sub : ticker.sub) sub.speed = speed;
    }
}

void KSTicker::stopParticle() {
    stopEmitting(main.emitters);
    if (!links) return;
    for (const SUBANITICKER& ticker : *links) stopEmitting(ticker.emitters);
}
