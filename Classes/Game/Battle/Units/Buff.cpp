/*
 * Scales the damage of an attack and rolls its random part.
 */
#include "Classes/Game/Battle/Units/Buff.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/KSRandomUtility.h"

int scaleAmount(int amount, double factor) {
    // A float's 0.7 is a little less, and would make 69 of 100.
    constexpr double steps = 1e6;
    const double scaled = amount * std::round(factor * steps) / steps;
    // Clamped while still a double, because converting one beyond int's range is undefined.
    return static_cast<int>(std::clamp<double>(scaled, 0, std::numeric_limits<int>::max()));
}

// Damage 100 with a random part of 20 gives 81 to 100.
int tagDAMAGEINFO::roll() const { return std::max(damage - randomBelow(randomPart), 0); }

void tagDAMAGEINFO::scale(double factor) {
    damage = scaleAmount(damage, factor);
    randomPart = scaleAmount(randomPart, factor);
}
