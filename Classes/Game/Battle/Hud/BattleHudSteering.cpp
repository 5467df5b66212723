// Touches on the field, and keys: they walk the leading hero, or drag the map where there is none.

#include "Classes/Game/Battle/Battle.h"

namespace {

constexpr int tapsToWake = 5;
constexpr float dragSpeed = 3;
constexpr float dragHoldSeconds = 5;

// Each call writes the full time again, so the hold runs from the latest drag step or the lift,
// not from the first touch.
void holdCamera() {
    Battle::map().scrollHold = true;
    Battle::map().scrollTime = dragHoldSeconds;
}

}  // namespace

void BattleHud::tapField(Vec2 place) {
    PlayerManager& units = Battle::units();
    Player* const hero = units.mainHero;
    if (!hero) return startDrag(place.x);

    // A tap on a vehicle comes before steering, so it boards instead of walking. A stunned hero
    // fails the motion test and goes on to the wake count.
    if (Player* const vehicle = units.vehicleAt(place.x, place.y); vehicle && hero->motion < MOTION_STUN) {
        units.vehicle = vehicle;
        return hero->setMotion(MOTION_BOARD);
    }
    // Taps one to four only count and end at the return below; the fifth clears the count and
    // wakes him.
    if (hero->motion == MOTION_STUN && ++stunTaps == tapsToWake) {
        stunTaps = 0;
        hero->setMotion(MOTION_IDLE);
        hero->showEmoticon(EMOTICON_HAPPY);
    }
    // The motion is read afresh, so the tap that has just set him idle can steer him as well.
    if (hero->motion >= MOTION_STUN) return;

    const bool toTheLeft = place.x < graphics->screenCentre.x;
    if (hero->motion != MOTION_WALK) hero->setMotion(MOTION_WALK);
    if (battleType == BATTLE_WARIGARI) {
        hero->facingFlipped = toTheLeft;
    } else {
        hero->retreating = toTheLeft;
        hero->retreatTime = 1;
    }
}

void BattleHud::startDrag(float x) {
    if (!Battle::stage().isMode(STAGE_MODE_ARMY_ONLY)) return;

    MapManager& map = Battle::map();
    // Starting from where the camera stands lets the first move carry on from there without a
    // jump.
    map.scrollPos = map.cameraPos - map.screenOffsetZoomed;
    map.lastTouchX = x;
    map.touchDown = true;
}

// A finger on a button slides as well, if only by a pixel.
void BattleHud::touchMoveEvent(float x, float /*y*/, int touchId) {
    if (touchId != steeringFinger || battleType == BATTLE_HERO || battleType == BATTLE_WARIGARI) return;

    MapManager& map = Battle::map();
    Player* const hero = Battle::units().mainHero;
    if (map.touchDown) {
        // A finger going from 200 to 190 adds (200 - 190) * 3 = 30. The last x is then renewed, so
        // a move counts only its own step.
        map.scrollPos.x += (map.lastTouchX - x) * dragSpeed;
        map.lastTouchX = x;
        holdCamera();
    } else if (hero && hero->motion == MOTION_WALK && !hero->turnedBack) {
        // Sliding across the middle turns a walking hero but starts no walk.
        hero->retreating = x < graphics->screenCentre.x;
    }
}

void BattleHud::touchReleaseEvent(float /*x*/, float /*y*/, int touchId) {
    if (touchId == steeringFinger) steeringFinger = noFinger;
    if (battleType == BATTLE_HERO) return;

    Player* const hero = Battle::units().mainHero;
    if (battleType == BATTLE_WARIGARI) {
        if (hero && hero->motion != MOTION_STUN) hero->setMotion(MOTION_IDLE);  // no lift wakes him
    } else if (std::exchange(Battle::map().touchDown, false)) {
        holdCamera();
    } else {
        stopHero();
    }
}

void BattleHud::walkHero(bool back) {
    Player* const hero = Battle::manager().mainHero();
    if (Battle::manager().state != BATTLE_RUNNING || !hero) return;
    // This comes before the direction is written, so a hero already walking keeps his.
    if (hero->motion == MOTION_WALK || hero->motion > MOTION_DOWN) return;

    hero->retreating = back;
    hero->footstep = 0;
    hero->setMotion(MOTION_WALK);
    if (back) hero->retreatTime = 1;
}

void BattleHud::stopHero() {
    Player* const hero = Battle::manager().mainHero();
    if (!hero) return;

    if (std::exchange(hero->turnedBack, false)) {
        hero->facingFlipped = false;
        hero->resetKnockBack();
    }
    hero->retreating = false;
    // With autoAdvance he walks on after the lift, but no longer in retreat.
    if (hero->motion == MOTION_WALK && !hero->autoAdvance) hero->setMotion(MOTION_IDLE);
}
