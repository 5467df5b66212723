#pragma once

#include <array>

#include "engine/animation/KSAnimationInfo.h"
#include "engine/animation/KSTicker.h"

// When the frames of one row hit. Its owner, a unit or an effect, counts it down beside the
// ticker that plays the row, so that no hit is lost with a frame that is never drawn.
class tagATTACKINFO {
public:
    static constexpr int maxHits = 25;
    using Hits = bool (*)(const FRAMEINFO&);

    // Takes the frames that hit. A row that the set lacks has none, and becomes row 0.
    void read(const KSAnimationInfo* set, int setRow, Hits hits);
    void rewind();

    bool countDown(const KSTicker& clock);  // once a frame; true when a hit is due
    int takeFrame(const KSTicker& clock);   // of that hit
    bool isDone() const { return next > 0 && next == count; }

    int row = 0;

private:
    struct Hit {
        int frame = 0;
        float start = 0;  // seconds into the row
    };

    std::array<Hit, maxHits> list;
    int count = 0;
    int next = 0;
    float timeLeft = 0;  // to the next one
};
