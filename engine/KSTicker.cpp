/*
 * Restarts tickers, changes their speed and ends their particle effects, for a main ticker and its
 * linked ones alike. Emitters are kept as ids, with 0 for none.
 */
#include "engine/KSTicker.h"

#include "engine/KSGraphics.h"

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
    // Has to come before the resets below: they set the ids to 0, and the emitters could then no
    // longer be found to release.
    release(main.emitters);
    for (SUBANITICKER& ticker : linked) release(ticker.emitters);

    // SUBANITICKER::reset puts the speed back to 1, so the one in use is kept here and handed out
    // again afterwards.
    const float speed = main.speed;
    main.reset(-1);
    for (SUBANITICKER& ticker : linked) ticker.reset(limit);
    setSpeed(speed);
    playLimit = limit;
    playCount = 0;
}

void KSTicker::setSpeed(float speed) {
    main.speed = speed;
    for (SUBANITICKER& ticker : linked) {
        ticker.speed = speed;
        for (SUBSUBANITICKER& sub : ticker.sub) sub.speed = speed;
    }
}

void KSTicker::stopParticle() {
    stopEmitting(main.emitters);
    for (const SUBANITICKER& ticker : linked) stopEmitting(ticker.emitters);
}
