#pragma once

#include <utility>

#include "engine/animation/AREAINFO.h"
#include "platform/Geometry.h"

namespace KSMath {

// Edges don't count as inside.
bool isCollisionRect(Vec2 point, const _HitRectF& rect, float scale);

// Whether two placed rectangles overlap along x; heights play no part.
bool isCollisionRectX(Vec2 positionA, Vec2 positionB, const _HitRectF& rectA, const _HitRectF& rectB,
                      float scaleA, float scaleB);

double round(double value, int digits);

// One step of a tween at constant speed: the value at the progress so far, then
// the progress moved on.
std::pair<float, float> Constant(std::pair<float, float> valueAndProgress, float from, float to, float step);

}  // namespace KSMath
