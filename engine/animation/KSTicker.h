#pragma once

#include <array>
#include <vector>

#include "engine/drawing/KSParticleEmitter.h"
#include "platform/RecycledMemory.h"

// How far a sub-animation inside a linked animation has played.
struct SUBSUBANITICKER {
    int frame = 0;
    int hold = 0;  // frame delays spent on this frame
    int loopMs = 0;
    int totalMs = 0;
    int playsDone = 0;
    int limit = -1;  // plays, -1 for ever
    float speed = 1;
};

// How far one sub-animation has played.
struct SUBANITICKER {
    // Forgets the emitters without ending them; the direction of playback stays.
    void reset(int playLimit);

    int frame = 0;
    int hold = 0;
    bool reversing = false;
    int loopMs = 0;   // since the start, taken modulo the timeline's length
    int totalMs = 0;  // of the current play
    int playsDone = 0;
    int limit = -1;
    float accumulator = 0;  // seconds towards the next frame
    bool newFrame = true;   // a frame has just begun: its sound is due
    float speed = 1;
    std::array<KSEmitterId, 10> emitters{};
    std::array<SUBSUBANITICKER, 50> sub;
};

// The playback of one animation, held by whoever draws it. It can be made before
// KSGraphics. The ticker of a linked animation comes when that first plays, so that
// every record and effect can hold one, and starting again costs little.
class KSTicker {
public:
    static constexpr int linkedSlots = 50;

    KSTicker() = default;
    ~KSTicker() { reset(-1); }
    KSTicker(const KSTicker&) = delete;
    KSTicker& operator=(const KSTicker&) = delete;

    // Starts again: -1 loops, n plays n times and holds the last frame. Ends the
    // particle effects that it started; the speed stays.
    void reset(int limit);
    void setSpeed(float speed);
    void stopParticle();  // those in the air finish

    SUBANITICKER& linked(int slot);  // of the linked object's slot; good until the next call

    SUBANITICKER main;
    int playCount = 0;
    int playLimit = -1;

private:
    std::pmr::vector<SUBANITICKER> links{platform::recycledMemory()};
};
