/*
 * Runs one zombie as a small state machine driven by its animations. draw() counts down the delay,
 * plays the row that row() picks for the state, and calls finishMove() when that animation ends to
 * choose the next state. hit() cuts in from outside and switches the state at once.
 */
#include "Classes/Game/Home/ZombieInvasion.h"

#include <array>

#include "engine/KSRandomUtility.h"
#include "engine/KSSound.h"
#include "engine/drawing/KSGraphics.h"

namespace {

// "loby_z".
enum ZombieArt {
    // Of the first facing.
    ROW_IDLE_A = 0,
    ROW_IDLE_B = 2,
    ROW_HIT = 3,
    ROW_FALL = 4,
    // The second facing repeats the same rows 5 further on, so its hit is row 5 + 3 = 8.
    ROWS_OF_FACING = 5,

    ROW_LANES = 10,
    ROW_BURST = 12,
    ROW_APPEARANCE = 13,  // and the next
};

constexpr std::array<bool, ZombieInvasion::lanes> isMirrored = {true, true, false, false,
                                                                true, true, false, true};

bool chance(int percent) { return randomBelow(100) < percent; }

void groan() { KSSound::Instance()->playEffect("22.mp3"); }

}  // namespace

ZombieInvasion::ZombieInvasion(int ownLane, float secondsToWait)
    : lane(ownLane), facing(randomBelow(2)), delay(secondsToWait) {
    ticker.reset(1);
}

Vec2 ZombieInvasion::place(const KSAnimationInfo* ani, Vec2 mapOrigin) const {
    return KSGraphics::Instance()->getObjPos(ani, ROW_LANES, 0, lane, &mapOrigin);
}

void ZombieInvasion::draw(KSAnimationInfo* ani, Vec2 pos) {
    KSGraphics* const graphics = KSGraphics::Instance();
    if (state == WAITING) delay -= graphics->frameTime;
    // WAITING covers both the delay, when nothing is drawn, and the rise that follows; only the
    // end of the rise leads on to idling.
    if (state == WAITING ? delay < 0 : state != DEAD) {
        const KSDrawGuard guard(*graphics);
        graphics->setAniFlip(isMirrored[lane]);
        if (graphics->drawAni(ani, pos, row(), &ticker)) finishMove();
    }
    // The burst runs on its own ticker and goes on being drawn after the fall has ended, as
    // isKilled() holds for DEAD too.
    if (isKilled()) graphics->drawAni(ani, pos, ROW_BURST, &burstTicker);
}

int ZombieInvasion::row() const {
    const int first = facing * ROWS_OF_FACING;
    switch (state) {
        case WAITING: return ROW_APPEARANCE + facing;
        case IDLE_A: return first + ROW_IDLE_A;
        case IDLE_B: return first + ROW_IDLE_B;
        case HIT: return first + ROW_HIT;
        default: return first + ROW_FALL;
    }
}

void ZombieInvasion::finishMove() {
    ticker.reset(1);
    if (state == FALLING) {
        state = DEAD;
    } else if (state == IDLE_B) {
        // Nine times in ten IDLE_B simply repeats.
        if (chance(10)) state = IDLE_A;
        if (chance(50)) groan();
    } else {
        // The rise, a flinch and IDLE_A all end here, but only the rise brings a sure groan.
        if (state == WAITING) groan();
        state = chance(50) ? IDLE_B : IDLE_A;
    }
}

// Starts the new animation from its beginning. Five hits bring hitPoints from 5 to 0 with a flinch
// each, and the sixth starts the fall. Call it only while isKilled() is false, since a later hit
// would start the fall and its sounds again.
void ZombieInvasion::hit() {
    KSSound* const sound = KSSound::Instance();
    ticker.reset(1);
    if (hitPoints > 0) {
        state = HIT;
        --hitPoints;
        sound->playEffect("3.mp3");
        return;
    }
    state = FALLING;
    burstTicker.reset(1);
    sound->playEffect("50.mp3");
    sound->playEffect("99.mp3");
}
