/*
 * Moves lists and popups, a step for each call. The touch handlers gather a finger's path in
 * dragOffset and turn it into flingVelocity; the lists share both, and a list follows them only if
 * it asks for the rectangle in which the finger began. getScrollPos and getScrollPosX ease the
 * displayed place towards the target, then moveScroll sets the next target from the drag, a way
 * back or the fling. Targets fall from start to start minus range as a list runs on. onFling has
 * to come before resetScroll, which ends the drag.
 */
#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/drawing/KSGraphics.h"

namespace {

constexpr float easing = 15;    // parts of the way to the target, a second
constexpr float fastMove = 50;  // units a frame, x aniScale
constexpr float flingFactor = 500;
constexpr float longestStep = 0.5f;  // seconds: a popup waits for the end of a longer hitch

// Units a frame. Flings that are faster than the first run on into the margin; a
// list that snaps settles once it is slower than the other two.
constexpr int marginVelocity = 4;
constexpr float snapVelocity = 1;
constexpr float snapVelocityX = 30;

int pitchOf(const SCROLL& scroll) { return scroll.itemSize + scroll.gap; }

int endOf(const SCROLL& scroll) { return scroll.start - scroll.range; }

// Needs a margin of 0 or more, since clamp is undefined once its lower bound is above its upper
// one.
float withinMargins(const SCROLL& scroll, float position) {
    return std::clamp<float>(position, endOf(scroll) - scroll.margin, scroll.start + scroll.margin);
}

// Compares how much of each item lies between 0 and visibleLength. With items of 100, no gap, a
// view of 300 and a target of -130, item 1 shows 70 and items 2 and 3 show 100, so 2 wins as the
// first of them. With nothing in view the answer is 0.
int mostVisibleItem(const SCROLL& scroll) {
    int best = 0;
    float bestLength = 0;
    for (int i = 0; i < scroll.itemCount; i++) {
        const float top = i * pitchOf(scroll) + scroll.target;
        const float bottom = top + scroll.itemSize;
        const float length = std::min<float>(bottom, scroll.visibleLength) - std::max(top, 0.0f);
        if (length > bestLength) {
            best = i;
            bestLength = length;
        }
    }
    return best;
}

float arrive(MOVINGPOPUP& popup) {
    popup.position = popup.target;
    popup.moving = false;
    popup.arrived = true;
    return popup.target;
}

}  // namespace

// ---- Setting up lists ----

void KSGraphics::setScroll(SCROLL& scroll, const Rect& window, int count, float itemSize, float gap,
                           float margin) {
    setScroll(scroll, count, static_cast<int>(window.y), static_cast<int>(itemSize),
              static_cast<int>(gap * aniScale), static_cast<int>(margin * aniScale),
              static_cast<int>(window.height), SCROLL::flingDivisor * aniScale, false, 1);
    // Has to follow the call, which empties the whole SCROLL first.
    scroll.clip = window;
}

void KSGraphics::setScroll(SCROLL& scroll, int count, int start, int itemSize, int gap, int margin,
                           int visibleLength, float flingDivisor, bool snap, float speed) {
    scroll = {};
    setScroll(scroll, count, start, itemSize, gap, margin, visibleLength, flingDivisor, snap);
    // Replaces the range from the call above, so that the list stops with its last item and a gap
    // at the end of the view. Ten items of 80 with gaps of 10 in a view of 500 give 10 * 90 + 10 -
    // 500 = 410; a list that fits gives 0.
    scroll.range = std::max(0, count * pitchOf(scroll) + gap - visibleLength);
    scroll.speed = speed;
}

// Leaves displayed alone, so a list that is set up again through this overload glides to start
// from where it was shown.
void KSGraphics::setScroll(SCROLL& scroll, int count, int start, int itemSize, int gap, int margin,
                           int visibleLength, float newFlingDivisor, bool snap) {
    scroll.itemCount = count;
    scroll.start = start;
    scroll.itemSize = itemSize;
    scroll.gap = gap;
    scroll.margin = margin;
    scroll.visibleLength = visibleLength;
    scroll.snap = snap;
    scroll.range = visibleLength >= 0 ? std::max(0, (count - 1) * pitchOf(scroll)) : 0;
    scroll.target = scroll.lastTarget = static_cast<float>(start);
    scroll.dragOrigin = start;
    // The lists share one divisor, so the one set up last decides how strong a fling is.
    flingDivisor = newFlingDivisor;
}

void KSGraphics::setScrollRect(float x, float y, float w, float h) { dragArea.rect = {x, y, w, h}; }

void KSGraphics::setScrollRect2(float x, float y, float w, float h) { dragArea.rect2 = {x, y, w, h}; }

void KSGraphics::saveScroll() { savedDragArea = dragArea; }

void KSGraphics::recoverScroll() { setDragArea(savedDragArea); }

void KSGraphics::setDragArea(const DragArea& area) {
    dragArea = area;
    // The offset so far belongs to a finger that began in the old rectangles.
    resetScroll();
}

// ---- The drag ----

bool KSGraphics::onScroll(Vec2 start, Vec2 last, Vec2 current) {
    const bool inRect = isInside(start, dragArea.rect);
    if (!inRect && !isInside(start, dragArea.rect2)) return false;

    // Another finger has taken over, in the other rectangle.
    if (dragArea.inRect2 == inRect) resetScroll();

    dragArea.inRect2 = !inRect;
    dragOffset = dragOffset + (current - last);
    dragging = true;
    resetTouchInfo();
    return true;
}

void KSGraphics::onScroll(float x, float y) {
    onScroll(touchStart, std::exchange(touchLast, {x, y}), {x, y});
}

void KSGraphics::onFling(float milliseconds) {
    // Without a drag there is no path to fling, and the two zeros would divide by zero below.
    if (!dragging || flingDivisor == 0 || milliseconds == 0) return;

    // Takes the whole path of the drag over its duration: 200 units in 250 ms with a divisor of 4
    // give 200 * 500 / 1000 = 100 units a frame.
    flingVelocity = dragOffset * (flingFactor / (milliseconds * flingDivisor));
    resetTouchInfo();
}

void KSGraphics::resetScroll() {
    dragOffset = {};
    dragging = false;
    // The new number makes a list take a fresh dragOrigin when the next drag moves it.
    dragCount++;
}

void KSGraphics::resetScrollVelocity() { flingVelocity = {}; }

// ---- Moving lists ----

float KSGraphics::getScrollPos(SCROLL& scroll, bool active, bool useRect2) {
    // At 60 frames a second this covers a quarter of the way that is left. It comes before the
    // tests, so a locked or inactive list still glides to its target.
    scroll.displayed += (scroll.target - scroll.displayed) * frameTime * easing;
    if (scroll.locked || tutorialMode || !active || buttonsHeld) return scroll.displayed;

    const bool runsFreely = moveScroll(scroll, useRect2, dragOffset.y, flingVelocity.y);
    if (runsFreely && scroll.snap && std::abs(flingVelocity.y) < snapVelocity) {
        // Cleared before the call, so that snapScroll settles on the most visible item.
        // getScrollPosX passes its velocity on instead, and a list that still runs goes to the
        // neighbour in its direction.
        flingVelocity.y = 0;
        snapScroll(scroll, flingVelocity.y);
    }
    return scroll.displayed;
}

float KSGraphics::getScrollPosX(SCROLL& scroll, bool active, bool useRect2) {
    scroll.displayed += (scroll.target - scroll.displayed) * frameTime * easing;
    if (!active || buttonsHeld) return scroll.displayed;

    const bool runsFreely = moveScroll(scroll, useRect2, dragOffset.x, flingVelocity.x);
    if (runsFreely && scroll.snap && std::abs(flingVelocity.x) < snapVelocityX) {
        snapScroll(scroll, flingVelocity.x);
    }
    return scroll.displayed;
}

// True when neither a finger nor a way back moves the list.
bool KSGraphics::moveScroll(SCROLL& scroll, bool useRect2, float offset, float& velocity) {
    const bool isDragged = dragArea.inRect2 == useRect2;
    if (dragging) {
        if (!isDragged) return false;
        // One finger may begin in the same frame in which another ends.
        if (std::exchange(scroll.drag, dragCount) != dragCount)
            scroll.dragOrigin = static_cast<int>(scroll.target);
        // The offset itself has no limit: a finger that pulled 50 past the margin has to come back
        // 50 before the list follows again.
        scroll.target = withinMargins(scroll, scroll.dragOrigin + offset);
        scroll.movingBack = false;
        return false;
    }

    scroll.movedFast = std::abs(scroll.target - scroll.lastTarget) > fastMove * aniScale;
    scroll.lastTarget = scroll.target;

    if (!isDragged) {
        // The velocity is another list's now: a way back ends at once.
        if (scroll.movingBack) scroll.target = static_cast<float>(scroll.backDestination);
        scroll.movingBack = false;
        return false;
    }

    if (!scroll.movingBack) {
        // The cast drops the fraction, so 4.9 still counts as slow and turns back at the edge
        // itself; from 5 on the list may use its whole margin.
        const int reach = std::abs(static_cast<int>(velocity)) > marginVelocity ? scroll.margin : 0;
        if (scroll.target >= scroll.start + reach) {
            setBackMove(scroll, scroll.start);
        } else if (scroll.target <= endOf(scroll) - reach) {
            setBackMove(scroll, endOf(scroll));
        }
    }
    if (scroll.movingBack) {
        // A fling left over from before would push the list out again.
        if (stepBack(scroll)) velocity = 0;
        return false;
    }

    // The step is a fixed length for each frame, while the loss of speed follows the frame time:
    // at 60 frames a second a little over a third is left after one second.
    scroll.target += velocity * scroll.speed;
    velocity -= velocity * frameTime;
    return true;
}

void KSGraphics::setBackMove(SCROLL& scroll, int destination) {
    // A list that rests exactly at its edge mustn't begin a way back, whose arrival would clear a
    // slow fling that leads inward.
    if (scroll.target == destination) return;

    // The first speed whose steps, each one shorter than the last, lead past the destination.
    const int distance = std::abs(static_cast<int>(destination - scroll.target));
    // Ends at the largest n with n * (n + 1) / 2 no greater than the distance. For 100 that is 13,
    // since 13 * 14 / 2 = 91 and 14 * 15 / 2 = 105. A distance below 1 gives 0, which stepBack
    // takes as arrival.
    int speed = 0;
    while ((speed + 1) * (speed + 2) / 2 <= distance) speed++;

    scroll.backSpeed = static_cast<float>(destination > scroll.target ? speed : -speed);
    scroll.backDestination = destination;
    scroll.movingBack = true;
}

// True on arrival.
bool KSGraphics::stepBack(SCROLL& scroll) {
    scroll.target += scroll.backSpeed * scroll.speed;
    scroll.backSpeed -= scroll.backSpeed * frameTime;

    const int reached = static_cast<int>(scroll.target);
    const bool arrived = scroll.backSpeed > 0 ? reached >= scroll.backDestination
                                              : reached <= scroll.backDestination || scroll.backSpeed == 0;
    if (!arrived) return false;

    scroll.target = static_cast<float>(scroll.backDestination);
    scroll.backSpeed = 0;
    scroll.movingBack = false;
    return true;
}

// A list that is still running settles one item further on.
void KSGraphics::snapScroll(SCROLL& scroll, float& velocity) {
    // The last items share a place if the range ends before them: with start 0, a pitch of 100 and
    // a range of 250, item 3 rests at -250 instead of -300.
    const auto placeOf = [&](int item) {
        return std::max(scroll.start - item * pitchOf(scroll), endOf(scroll));
    };
    scroll.snapItem = mostVisibleItem(scroll);
    if (scroll.target == placeOf(scroll.snapItem)) return;

    // A positive velocity raises the target, which brings earlier items into view.
    if (velocity != 0) scroll.snapItem += velocity > 0 ? -1 : 1;
    scroll.snapItem = std::clamp(scroll.snapItem, 0, std::max(0, scroll.itemCount - 1));
    velocity = 0;
    setBackMove(scroll, placeOf(scroll.snapItem));
}

// ---- Asking lists ----

int KSGraphics::getScrollMenuPos(const SCROLL& scroll, int item) const {
    return getScrollMenuPos(item, scroll.displayed, scroll.itemSize, scroll.gap);
}

int KSGraphics::getScrollMenuPos(int item, float base, int size, int gap) const {
    return static_cast<int>(base + item * (size + gap) * draw.size + size / 2);
}

void KSGraphics::setScrollMenuPos(SCROLL& scroll, int item) {
    scroll.target = withinMargins(scroll, scroll.start - item * pitchOf(scroll));
}

int KSGraphics::getScrollMenuIdx(const SCROLL& scroll) const {
    if (pitchOf(scroll) == 0) return 0;
    // Goes by the target, not the displayed place: 250 scrolled with a pitch of 100 gives 2. The
    // result isn't limited to the item count.
    return static_cast<int>((scroll.start - scroll.target) / pitchOf(scroll));
}

float KSGraphics::getScrollBarPos(const SCROLL& scroll) const {
    if (scroll.range == 0) return 0;
    return std::clamp((scroll.start - scroll.target) / scroll.range, 0.0f, 1.0f);
}

// ---- Swings and moving popups ----

void KSGraphics::setBounce(BOUNCE& bounce, float amplitude, float step) {
    bounce = {.amplitude = amplitude, .step = step, .value = amplitude, .rising = false, .active = true};
}

// True once the swing has died down.
bool KSGraphics::bounceProc(BOUNCE& bounce) {
    if (bounce.amplitude < 0) bounce.active = false;
    if (!bounce.active) {
        bounce.value = 0;
        return true;
    }

    bounce.value += bounce.rising ? bounce.step : -bounce.step;
    // The value goes one step past the amplitude before it turns. Amplitude 2 and step 1 run from
    // 2 down to -3, turn with amplitude 1, rise to 2, turn with 0, fall to -1 and turn with -1,
    // which ends the swing on the next call. The step has to be above 0 for this.
    const bool turns = bounce.rising ? bounce.value > bounce.amplitude : bounce.value < -bounce.amplitude;
    if (turns) {
        bounce.rising = !bounce.rising;
        bounce.amplitude -= bounce.step;
    }
    return false;
}

void KSGraphics::setMovingPopup(MOVINGPOPUP& popup, float start, float target, float speed,
                                float bounceAmplitude, float bounceStep, int kind) {
    popup = {};
    popup.mode = kind == 1 ? MovingPopupMode::SlideThenBounce : MovingPopupMode::Slide;
    popup.position = popup.start = start;
    popup.target = target;
    popup.speed = speed;
    popup.bounceAmplitude = bounceAmplitude;
    popup.bounceStep = bounceStep;
    popup.decreasing = start >= target;
    popup.moving = true;
}

float KSGraphics::movingPopupProc(MOVINGPOPUP& popup) {
    if (!popup.moving) return popup.target;

    if (popup.mode == MovingPopupMode::Bouncing) {
        return bounceProc(popup.bounce) ? arrive(popup) : popup.target + popup.bounce.value;
    }

    // The step grows by speed with each call, so the popup gets faster; the frame time plays no
    // part.
    const float step = popup.stepCount++ * popup.speed;
    popup.position += popup.decreasing ? -step : step;
    const bool reached = popup.decreasing ? popup.position <= popup.target : popup.position >= popup.target;
    if (!reached) return popup.position;
    // Equal values also cover two zeros, a swing that would never turn and so never end.
    if (popup.mode == MovingPopupMode::Slide || popup.bounceAmplitude == popup.bounceStep) {
        return arrive(popup);
    }

    // It swings out further the way that it came.
    popup.mode = MovingPopupMode::Bouncing;
    popup.position = popup.target;
    setBounce(popup.bounce, popup.speed * popup.bounceAmplitude, popup.speed * popup.bounceStep);
    // A popup that came from below starts at the upper end and turns on the next call; one from
    // above starts at the lower end and rises back through its target.
    popup.bounce.rising = true;
    if (popup.decreasing) popup.bounce.value = -popup.bounce.amplitude;
    return popup.target + popup.bounce.value;
}

void KSGraphics::setMovingPopup2(MOVINGPOPUP& popup, float start, float target, float speed) {
    popup = {};
    popup.start = start;
    popup.target = target;
    popup.speed = speed;
    popup.moving = true;
}

float KSGraphics::movingPopupProc2(MOVINGPOPUP& popup) {
    if (frameTime < longestStep) {
        // Here position is the pace, held between 0.5 and 1, until arrive makes it a place. With
        // speed 2 and a frame of 0.1 s, progress grows by at least 0.5 * 0.1 * 2 = 0.1.
        popup.position = std::clamp(popup.position + frameTime * popup.speed, 0.5f, 1.0f);
        popup.progress = std::clamp(popup.progress + popup.position * frameTime * popup.speed, 0.0f, 1.0f);
    }
    if (popup.progress == 1) return arrive(popup);
    return popup.start + (popup.target - popup.start) * popup.progress;
}
