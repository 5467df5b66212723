/*
 * Stateless helpers for hit tests on scaled rectangles, rounding and tweening.
 */
#include "engine/KSMath.h"

#include <algorithm>
#include <cmath>

bool KSMath::isCollisionRect(Vec2 point, const _HitRectF& rect, float scale) {
    // The scale applies to the rectangle's offset as well as its size.
    const float left = rect.x * scale;
    const float top = rect.y * scale;
    return left < point.x && point.x < left + rect.width * scale &&  //
           top < point.y && point.y < top + rect.height * scale;
}

// The span of both together is shorter than their widths when they overlap.
bool KSMath::isCollisionRectX(Vec2 positionA, Vec2 positionB, const _HitRectF& rectA, const _HitRectF& rectB,
                              float scaleA, float scaleB) {
    const float leftA = positionA.x + rectA.x * scaleA;
    const float leftB = positionB.x + rectB.x * scaleB;
    const float widthA = rectA.width * scaleA;
    const float widthB = rectB.width * scaleB;
    const int right = static_cast<int>(std::max(leftA + widthA, leftB + widthB));
    const int left = static_cast<int>(std::min(leftA, leftB));
    // Two widths of 10 starting at 0 and 5 span 15, less than 20, and overlap; starting at 0 and
    // 15 they span 25 and don't.
    return static_cast<float>(right - left) < widthA + widthB;
}

double KSMath::round(double value, int digits) {
    const int power = static_cast<int>(std::pow(10, digits));
    // Halves go up, also below zero: with one digit, 1.25 gives 1.3 and -1.25 gives -1.2.
    return std::floor(0.5 + value * power) / power;
}

std::pair<float, float> KSMath::Constant(std::pair<float, float> valueAndProgress, float from, float to,
                                         float step) {
    const float progress = valueAndProgress.second;
    // From 0 to 10 at progress 0.5 with step 0.1, this returns 5 and 0.6.
    return {from + (to - from) * progress, std::clamp(progress + step, 0.0f, 1.0f)};
}
