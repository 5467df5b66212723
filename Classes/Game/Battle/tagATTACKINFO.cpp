/*
 * Lists the hitting frames of a row with their start times, then counts down to each in turn.
 */
#include "Classes/Game/Battle/tagATTACKINFO.h"

#include "engine/drawing/KSGraphics.h"

void tagATTACKINFO::read(const KSAnimationInfo* set, int setRow, Hits hits) {
    const KSSubAnimation* const found = set ? set->row(setRow) : nullptr;
    row = found ? setRow : 0;
    count = 0;
    for (int i = 0; found && i < std::ssize(found->frames) && count < maxHits; ++i) {
        // A frame starts where the one before it ends. Hits beyond maxHits are left out.
        if (hits(found->frames[i])) list[count++] = {i, i == 0 ? 0 : found->frames[i - 1].endMs / 1000};
    }
    rewind();
}

void tagATTACKINFO::rewind() {
    next = 0;
    // With no hits this value is of no account, since countDown stops at next == count.
    timeLeft = list[0].start;
}

bool tagATTACKINFO::countDown(const KSTicker& clock) {
    const KSGraphics& graphics = *KSGraphics::Instance();
    if (next == count || graphics.getAniPause()) return false;

    timeLeft -= graphics.frameTime * clock.main.speed;
    return timeLeft < 0;
}

int tagATTACKINFO::takeFrame(const KSTicker& clock) {
    const int frame = list[next++].frame;
    // Measured afresh from the row's clock, so a late hit does not delay the next: a start of 0.8
    // s at 500 ms leaves 0.3.
    if (next < count) timeLeft = list[next].start - clock.main.totalMs / 1000.0f;
    return frame;
}
