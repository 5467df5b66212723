#pragma once

#include "Classes/Game/Data/ItemInfo.h"

// What a piece of gear would be with the experience of the picked materials, and the gauge
// that follows it level by level. The preview may pass the last level, so that experience
// can be taken back exactly; the gauge never does.
class GearPreview {
public:
    void reset(const ItemInfo& target);
    void addExp(int amount) { gear.addLevelExp(amount); }  // or takes it back
    // Moves the gauge on by a frame. True when it has just gained a level.
    bool procGauge(float seconds);

    bool isAtMaximum() const { return gear.get(GEAR_LEVEL) >= maxLevel(); }
    int maxLevel() const { return gear.get(GEAR_MAX_LEVEL); }
    int exp() const { return gear.get(GEAR_EXP); }
    int expOfLevel() const { return gear.getTotalExp(gear.get(GEAR_LEVEL)); }
    float expShare() const;

    int shownLevel() const { return gaugeLevel; }
    float shownShare() const { return gaugeShare; }

private:
    ItemInfo gear;
    int gaugeLevel = 1;
    float gaugeShare = 0;
};
