/*
 * Plays animation rows and draws single frames, objects and tiled layers. drawAni picks one of two
 * ways: frame rows step by counted delays, timeline rows look up a key frame from clocks in
 * milliseconds. The state of a play lives in the caller's ticker, which must be kept between
 * draws, while the rows belong to the set. drawSubAni and drawSubSubAni do the same for linked
 * animations, each with a smaller ticker nested in the one around it. A true result tells the
 * caller that a play has ended or that there is nothing to play.
 */
#include <algorithm>
#include <cmath>

#include "engine/animation/KSAniPainter.h"
#include "engine/animation/KSAniTimeline.h"
#include "engine/drawing/KSGraphics.h"

namespace {

// Null for a missing set or row.
KSSubAnimation* rowOf(KSAnimationInfo* ani, int sub) {
    return ani && ani->row(sub) ? &ani->subs[sub] : nullptr;
}

KSSubAnimation* shownRowOf(KSAnimationInfo& ani, int sub) {
    KSSubAnimation* row = rowOf(&ani, sub);
    // Both the set and the row must ask for the skip; either flag alone still shows the row. Rows
    // without frames are dropped here so that callers can index frames freely.
    return row && !row->frames.empty() && !(ani.skip && row->skip) ? row : nullptr;
}

KSAniPainter::PartTickers partsOf(KSTicker* ticker) {
    // Without a ticker the painter gets neither emitters nor linked tickers.
    if (!ticker) return {};
    return {.emitters = &ticker->main.emitters, .linked = ticker};
}

// Gives -1 for an empty row; the cast comes before the subtraction because an unsigned size of 0
// would wrap to a huge number.
int lastFrame(const KSSubAnimation& row) { return static_cast<int>(row.frames.size()) - 1; }

// Whoever draws may have gone on to a shorter row with the same ticker.
void fitFrame(const KSSubAnimation& row, SUBANITICKER& ticker, bool loops) {
    if (ticker.frame >= 0 && ticker.frame <= lastFrame(row)) return;
    // Frame 7 on a row of four becomes 0 when the row loops and 3 when it doesn't, so a limited
    // play rests at its end. The inner maximum turns the -1 of an empty row into 0.
    ticker.frame = loops ? 0 : std::max(lastFrame(row), 0);
    if (loops) ticker.hold = 0;
}

template <class Ticker>
void addPlayTime(Ticker& ticker, float seconds) {
    // Fractions of a millisecond are cut off: a sixtieth of a second at speed 1 adds 16. Both
    // clocks get the same amount, but later part ways, as loopMs finds the key frame and totalMs
    // tells when a play ends.
    const int ms = static_cast<int>(ticker.speed * seconds * 1000);
    ticker.loopMs += ms;
    ticker.totalMs += ms;
}

// Sets back position and clocks, also of the animations nested within. Speed, limit and the count
// of finished plays stay as they are.
void restart(SUBANITICKER& ticker) {
    ticker.frame = ticker.hold = ticker.loopMs = ticker.totalMs = 0;
    for (SUBSUBANITICKER& sub : ticker.sub) sub.frame = sub.hold = sub.loopMs = sub.totalMs = 0;
}

// A linked animation that the key frame before didn't show starts from its beginning.
void restartNewLinks(const KSSubAnimation& row, int keyFrame, KSTicker& ticker) {
    // The first key frame has none before it, so linked animations run on when the timeline comes
    // round.
    if (keyFrame == 0) return;
    const auto& before = row.frames[keyFrame - 1].objects;
    const auto& objects = row.frames[keyFrame].objects;
    for (size_t i = 0; i < objects.size(); ++i) {
        if (objects[i].kind != AniObjectKind::LinkedAnimation) continue;
        // Objects are compared by their place in the list. If object 2 links to the same group and
        // index in both key frames and was visible before, it goes on; another index, or a hidden
        // predecessor, restarts it.
        const bool goesOn = i < before.size() && before[i].visible && before[i].kind == objects[i].kind &&
                            before[i].group == objects[i].group && before[i].index == objects[i].index;
        if (!goesOn) restart(ticker.linked(objects[i].linkSlot));
    }
}

// The key frame that a linked timeline shows now, with its live values.
template <class Ticker>
FRAMEINFO& advanceLinkedTimeline(KSSubAnimation& row, Ticker& ticker, const KSDrawSettings& draw) {
    // Before the first key frame nothing is found; the first one is shown then, but ticker.frame
    // keeps its value.
    const int found = KSAniTimeline::findKeyFrame(row, ticker.loopMs);
    int shown = std::max(found, 0);
    if (found >= 0) ticker.frame = found;

    if (ticker.totalMs >= row.loopMs) {
        ++ticker.playsDone;
        if (ticker.limit < 1 || ticker.playsDone < ticker.limit) {
            // Subtracting keeps the overshoot: with a loop of 1000 ms, a total of 1016 goes on
            // from 16. A limit below 1 repeats without end.
            ticker.totalMs -= row.loopMs;
        } else {
            // After the last play both clocks are held at the loop's end, so each later draw lands
            // here again and shows the last frame.
            ticker.loopMs = ticker.totalMs = row.loopMs;
            ticker.frame = shown = lastFrame(row);
        }
    }

    FRAMEINFO& frame = row.frames[shown];
    KSAniTimeline::preCalLinkedAllObj(frame, KSAniTimeline::timeInLoop(row, ticker.loopMs), draw);
    return frame;
}

}  // namespace

// ---- Frame after frame ----

// Frames with a hold of n stay for n more delays.
int KSGraphics::holdLimit(const FRAMEINFO& frame) const {
    const int own = frame.props[FRAME_HOLD];
    if (extraDelay == 0) return own;
    // With an extra delay, holds of 0 and 1 come out alike: an extra delay of 2 gives 3 for both,
    // and a hold of 4 gives 6.
    return extraDelay + (own == 0 ? 1 : own);
}

// Moves on by the time of this frame; true when a play ends.
bool KSGraphics::advanceFrames(const KSSubAnimation& row, SUBANITICKER& ticker, int playLimit,
                               int& playsDone) const {
    // Time that doesn't fill a delay waits in the accumulator, and a slow draw can take several
    // steps. At 20 ms per delay, a draw of 50 ms takes two steps and leaves 10 ms. The ticker's
    // frame must already be within the row, as it is used as an index.
    const float delay = static_cast<float>(row.frameDelayMs) / 1000;
    ticker.accumulator += frameTime * ticker.speed;
    while (ticker.accumulator > delay) {
        ticker.accumulator -= delay;
        if (ticker.hold < holdLimit(row.frames[ticker.frame])) {
            ++ticker.hold;
            continue;
        }

        ticker.hold = 0;
        if (ticker.frame < lastFrame(row)) {
            ++ticker.frame;
            ticker.newFrame = true;
            continue;
        }
        // With a limit of 2, the first end goes back to frame 0 without a word; the second returns
        // true, clears the count and leaves the row on its last frame. A limit of -1 returns true
        // at every end, after going back to frame 0.
        if (playLimit != -1 && ++playsDone == playLimit) {
            playsDone = 0;
            return true;
        }
        ticker.frame = 0;
        if (playLimit == -1) return true;
    }
    return false;
}

bool KSGraphics::playFrames(KSAnimationInfo& ani, Vec2 position, KSSubAnimation& row, KSTicker& ticker,
                            bool visible) {
    SUBANITICKER& main = ticker.main;
    // Must come before the draw and advanceFrames, which both index the row with main.frame.
    fitFrame(row, main, ticker.playLimit == -1);
    if (row.frames.empty()) return !aniPaused;

    // A single frame never changes, so each draw counts as a new frame.
    if (row.frames.size() == 1) main.newFrame = true;
    // Draws before advancing, so the first frame is seen before its time is counted. An invisible
    // row still advances.
    if (visible) KSAniPainter(*this, ani, position, partsOf(&ticker)).drawFrame(row.frames[main.frame]);
    return !aniPaused && advanceFrames(row, main, ticker.playLimit, ticker.playCount);
}

// ---- Timelines ----

bool KSGraphics::playTimeline(KSAnimationInfo& ani, Vec2 position, KSSubAnimation& row, KSTicker& ticker,
                              bool visible) {
    if (row.frames.empty()) return true;

    SUBANITICKER& main = ticker.main;
    // Unlike frame rows, a timeline moves its clocks first and then draws what they point to.
    if (!aniPaused) addPlayTime(main, frameTime);
    const int found = KSAniTimeline::findKeyFrame(row, main.loopMs);
    int shown = std::max(found, 0);
    if (found >= 0 && found != main.frame) {
        main.newFrame = true;
        restartNewLinks(row, found, ticker);
        main.frame = found;
    }

    const bool ended = main.totalMs >= row.loopMs;
    if (ended) {
        main.newFrame = false;
        // With a limit of 3 the count goes from 0 to 1 to 2, and the third end holds the clocks,
        // after which every draw returns true. A limit of -1 is never matched by a count that
        // rises from 0, so the timeline repeats.
        if (ticker.playCount != ticker.playLimit - 1) {
            ++ticker.playCount;
            main.totalMs = 0;
        } else {
            main.loopMs = main.totalMs = row.loopMs;
            main.frame = shown = lastFrame(row);
        }
    }

    // Stands after the clocks so that a play outside the bound still runs and ends on time; only
    // computing and drawing its objects is saved.
    if (position.x > cullBound || position.y < -cullBound) return ended;
    FRAMEINFO& frame = row.frames[shown];
    KSAniTimeline::preCalLinkedAllObj(frame, KSAniTimeline::timeInLoop(row, main.loopMs), draw);
    if (visible) KSAniPainter(*this, ani, position, partsOf(&ticker)).drawKeyFrame(frame);
    return ended;
}

// ---- Linked animations ----

void KSGraphics::drawSubAni(KSAniPainter& around, KSAnimationInfo& ani, Vec2 position, int sub,
                            SUBANITICKER& ticker) {
    KSSubAnimation* row = shownRowOf(ani, sub);
    if (!row) return;

    // The new painter builds on the one around it but gets this ticker's own emitters and nested
    // tickers, so two links to the same row keep separate states.
    KSAniPainter painter(around, ani, position, {.emitters = &ticker.emitters, .subLinked = &ticker.sub});
    if (row->timeline) {
        // The pause holds a linked timeline's clocks, yet its current key frame is still computed
        // and drawn.
        if (!aniPaused) addPlayTime(ticker, frameTime);
        return painter.drawKeyFrame(advanceLinkedTimeline(*row, ticker, draw));
    }

    // A pause stops only the animation around.
    fitFrame(*row, ticker, ticker.limit == -1);
    painter.drawFrame(row->frames[ticker.frame]);
    advanceFrames(*row, ticker, ticker.limit, ticker.playsDone);
}

// Frames move on with each draw here, whatever the time.
void KSGraphics::drawSubSubAni(KSAniPainter& around, KSAnimationInfo& ani, Vec2 position, int sub,
                               SUBSUBANITICKER& ticker) {
    KSSubAnimation* row = shownRowOf(ani, sub);
    if (!row) return;

    // Takes no emitters or further tickers, as the smaller ticker has none to pass on.
    KSAniPainter painter(around, ani, position, {.linkedFrames = false});
    if (row->timeline) {
        addPlayTime(ticker, frameTime);
        return painter.drawKeyFrame(advanceLinkedTimeline(*row, ticker, draw));
    }

    if (ticker.frame > lastFrame(*row)) ticker.frame = 0;
    FRAMEINFO& frame = row->frames[ticker.frame];
    painter.drawFrame(frame);
    // The old hold is compared, so a frame with a limit of 2 is drawn three times before the next
    // one. A pause returns before the increment and leaves the hold untouched.
    if (aniPaused || ticker.hold++ < holdLimit(frame)) return;

    ticker.hold = 0;
    if (ticker.frame < lastFrame(*row)) {
        ++ticker.frame;
        return;
    }
    ++ticker.playsDone;
    // Once the limit is reached the frame isn't set back, so the last one stays on screen.
    if (ticker.limit < 1 || ticker.playsDone < ticker.limit) ticker.frame = 0;
}

// ---- What screens call ----

bool KSGraphics::drawAni(KSAnimationInfo* ani, float x, float y, int sub, KSTicker* ticker, bool visible) {
    KSSubAnimation* row = rowOf(ani, sub);
    // A skipped row counts as ended at once, and the ticker isn't touched.
    if (row && ani->skip && row->skip) return true;
    // Cleared at each draw, so that newFrame speaks of this draw alone. The ticker must exist even
    // when the row is missing.
    ticker->main.newFrame = false;
    if (!row) return true;
    return row->timeline ? playTimeline(*ani, {x, y}, *row, *ticker, visible)
                         : playFrames(*ani, {x, y}, *row, *ticker, visible);
}

bool KSGraphics::drawAni(KSAnimationInfo* ani, Vec2 position, int sub, KSTicker* ticker, bool visible) {
    return drawAni(ani, position.x, position.y, sub, ticker, visible);
}

bool KSGraphics::drawAniCenter(KSAnimationInfo* ani, int sub, KSTicker* ticker) {
    return drawAni(ani, screenCentre, sub, ticker);
}

bool KSGraphics::drawAniReverce(KSAnimationInfo* ani, float x, float y, int sub, KSTicker* ticker) {
    KSSubAnimation* row = rowOf(ani, sub);
    if (!row) return true;
    if (row->frames.empty()) return !aniPaused;

    SUBANITICKER& main = ticker->main;
    // The reversing flag tells frame 0 at the end of a backward run from frame 0 of a fresh
    // ticker; without it the run would jump back to the last frame before the first was shown.
    if (main.frame <= 0 && !main.reversing) {
        main.frame = lastFrame(*row);
        main.reversing = true;
    }
    main.frame = std::min(main.frame, lastFrame(*row));
    FRAMEINFO& frame = row->frames[main.frame];
    KSAniPainter(*this, *ani, {x, y}, {}).drawFrame(frame);
    // Steps are counted in draws, not in time, so neither ticker speed nor the row's delay matters
    // here.
    if (aniPaused || main.hold++ < holdLimit(frame)) return false;

    main.hold = 0;
    if (main.frame > 0) {
        --main.frame;
        return false;
    }
    // The frame stays at 0, so the next call begins a new backward run.
    main.reversing = false;
    return true;
}

void KSGraphics::drawAniOneFrame(KSAnimationInfo* ani, float x, float y, int sub, int frame,
                                 KSTicker* ticker) {
    // Checks the set, row and frame at once, which makes the direct indexing below valid. The
    // ticker may be null and no frame is advanced.
    if (!ani || !ani->frameAt(sub, frame)) return;
    KSAniPainter(*this, *ani, {x, y}, partsOf(ticker)).drawFrame(ani->subs[sub].frames[frame]);
}

void KSGraphics::drawAniOneFrame(KSAnimationInfo* ani, Vec2 position, int sub, int frame, KSTicker* ticker) {
    drawAniOneFrame(ani, position.x, position.y, sub, frame, ticker);
}

void KSGraphics::drawAniOneFrameCenter(KSAnimationInfo* ani, int sub, int frame, KSTicker* ticker) {
    drawAniOneFrame(ani, screenCentre, sub, frame, ticker);
}

void KSGraphics::drawAniOneObj(KSAnimationInfo* ani, float x, float y, int sub, int frame, int object,
                               KSTicker* ticker) {
    KSAniObjInfo* found = ani ? ani->objectAt(sub, frame, object) : nullptr;
    if (found) KSAniPainter(*this, *ani, {x, y}, partsOf(ticker)).drawObject(*found);
}

void KSGraphics::drawAniOneObj(KSAnimationInfo* ani, Vec2 position, int sub, int frame, int object,
                               KSTicker* ticker) {
    drawAniOneObj(ani, position.x, position.y, sub, frame, object, ticker);
}

void KSGraphics::drawAniOneObjCenter(KSAnimationInfo* ani, int sub, int frame, int object, KSTicker* ticker) {
    drawAniOneObj(ani, screenCentre, sub, frame, object, ticker);
}

void KSGraphics::drawAniOneTiledLayer(const KSAnimationInfo* ani, Vec2 position, int sub, int frame) {
    // An image found here proves that object 0 exists and that its group is valid, so the lines
    // below use both without checks.
    const KSImage* const image = getImage(ani, sub, frame, 0);
    if (!image) return;

    const KSAniObjInfo& object = *ani->objectAt(sub, frame, 0);
    const KSGid& group = groups[ani->groupSlots[object.group]];
    const Vec2 tile = Vec2{image->width, image->height} * (group.scale * draw.size);
    // Tiles under one pixel are refused, as the loops step by the tile's size and a size of 0
    // would never reach the screen's edge.
    if (tile.x < 1 || tile.y < 1) return;

    // The set's size comes from its file: tiles far outside the screen are skipped, not walked.
    const auto firstTile = [](float start, float length) {
        // Moves the start by whole tiles, which keeps the pattern in place. With a length of 100,
        // a start of 250 becomes -50 and -250 becomes -150, while 30 stays.
        return start > length / 2 || start < -length ? std::fmod(start, length) - length : start;
    };
    // The position is the centre of the set, so half its scaled extent leads to the corner where
    // tiling starts.
    const Vec2 corner = position - ani->extent * (draw.size / 2);
    for (float y = firstTile(corner.y, tile.y);; y += tile.y) {
        for (float x = firstTile(corner.x, tile.x);; x += tile.x) {
            drawGID(group, object.index, x, y);
            // Tested after drawing, with half a tile added because x is the tile's centre, so the
            // tile that crosses the right edge is still drawn.
            if (x + tile.x / 2 > screenWidth) break;
        }
        if (y + tile.y / 2 > screenHeight) return;
    }
}

// ---- How they are drawn ----

void KSGraphics::setAniColor(int rgb) { setAniColor(rgb >> 16 & 0xFF, rgb >> 8 & 0xFF, rgb & 0xFF); }

void KSGraphics::setAniColor(int r, int g, int b) {
    // Full white is passed as exactly 1, because dividing by 256 would turn 255 into about 0.996
    // and darken the picture slightly. Other colours take the division, so 128 gives 0.5.
    if (r >= 255 && g >= 255 && b >= 255) return setAniColorF(1, 1, 1);
    setAniColorF(static_cast<float>(r) / 256, static_cast<float>(g) / 256, static_cast<float>(b) / 256);
}

// The ticker must not be null here, unlike in the calls that draw one frame or object.
void KSGraphics::resetTicker(KSTicker* ticker, int plays) { ticker->reset(plays); }

void KSGraphics::setTickerSpeed(KSTicker* ticker, float speed) { ticker->setSpeed(speed); }
