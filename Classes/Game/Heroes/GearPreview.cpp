/*
 * Applies picked experience to a copy of the target at once, while the shown gauge chases that
 * copy frame by frame, upwards or downwards.
 */
#include "Classes/Game/Heroes/GearPreview.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr float easing = 10;       // parts of the way, a second
constexpr float arrived = 0.002f;  // of the gauge: about a pixel

}  // namespace

void GearPreview::reset(const ItemInfo& target) {
    gear.paste(target);
    gear.wearer = nullptr;
    gaugeLevel = gear.get(GEAR_LEVEL);
    gaugeShare = expShare();
}

float GearPreview::expShare() const {
    return expOfLevel() > 0 ? static_cast<float>(exp()) / static_cast<float>(expOfLevel()) : 0;
}

bool GearPreview::procGauge(float seconds) {
    const int level = std::min(gear.get(GEAR_LEVEL), maxLevel());
    const bool rises = gaugeLevel < level;
    float target = rises ? 1 : 0;
    if (gaugeLevel == level) target = isAtMaximum() ? 1 : expShare();

    gaugeShare += (target - gaugeShare) * std::min(seconds * easing, 1.0f);
    if (gaugeLevel == level || std::abs(target - gaugeShare) > arrived) return false;

    // From level 3 towards 5 the share first eases to 1, then level 4 starts at 0; on the way down
    // it empties and enters the lower level full.
    gaugeLevel += rises ? 1 : -1;
    gaugeShare = rises ? 0 : 1;
    return rises;
}
