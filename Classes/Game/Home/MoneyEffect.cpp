/*
 * Flies one coin to its counter by steering it a little each frame. The constructor draws a random
 * heading and turn rate and looks up the target; every draw() then turns, moves, draws and tests
 * for arrival, in that order. The true it returns on arrival comes with a sound, so the owner
 * should drop the coin then.
 */
#include "Classes/Game/Home/MoneyEffect.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

#include "engine/KSRandomUtility.h"
#include "engine/KSSound.h"
#include "engine/drawing/KSGraphics.h"

namespace {

constexpr int rowCoins = 54;  // of "lobby", a frame for each kind

// Of "common_mainmenu".
constexpr int rowTopBar = 2;
// Indexed by Kind, so the order must match that enum: MATERIAL2, which is 2, takes frame 9.
constexpr std::array counterFrames{4, 5, 9, 10};  // by kind
constexpr int objectTarget = 3;

constexpr float widestStart = 3;  // radians
constexpr float leastTurnRate = 0.08f;
constexpr float turnRateSpread = 0.1f;

// Lengths, x aniScale.
constexpr float speed = 700;  // a second
constexpr Vec2 reach{10, 20};
constexpr float widthBeyond = 20;

// To the range from -pi to pi.
float normalized(float angle) { return std::remainder(angle, 2 * std::numbers::pi_v<float>); }

}  // namespace

MoneyEffect::MoneyEffect(Kind coinKind, Vec2 start)
    : kind(coinKind),
      position(start),
      angle(KSRandomUtility::getRandomFloatValue(0, widestStart)),
      turnRate(leastTurnRate + KSRandomUtility::getRandomFloatValue(0, turnRateSpread)) {
    KSGraphics& graphics = *KSGraphics::Instance();
    const Vec2 corner{graphics.screenWidth, 0};
    target = graphics.getObjPos(graphics.findAnimation("common_mainmenu"), rowTopBar, counterFrames[kind],
                                objectTarget, &corner);
}

bool MoneyEffect::draw() {
    KSGraphics& graphics = *KSGraphics::Instance();
    steer();
    // The distance follows the frame time, while the turn in steer() is a fixed amount a frame.
    position =
        position + Vec2{std::cos(angle), std::sin(angle)} * (speed * graphics.aniScale * graphics.frameTime);
    graphics.drawAniOneFrame(graphics.findAnimation("lobby"), position, rowCoins, kind, &ticker);
    if (!hasArrived()) return false;

    KSSound::Instance()->playEffect("99.mp3");
    return true;
}

void MoneyEffect::steer() {
    // The difference is normalized so that the coin turns the short way round: from a heading of 3
    // to one of -3 it is -6, which becomes about 0.28.
    const float turn = normalized(std::atan2(target.y - position.y, target.x - position.x) - angle);
    angle = normalized(angle + std::clamp(turn, -turnRate, turnRate));
}

// The goal reaches far to the right, along the bar: a coin that overshoots needn't circle.
bool MoneyEffect::hasArrived() const {
    const float scale = KSGraphics::Instance()->aniScale;
    // Measured from a corner up and to the left of the target. For a target at (800, 40) and a
    // scale of 1, the goal runs from (790, 20) to (1610, 60).
    const Vec2 inside = position - (target - reach * scale);
    return inside.x > 0 && inside.x < target.x + widthBeyond * scale && inside.y > 0 && inside.y < target.y;
}
