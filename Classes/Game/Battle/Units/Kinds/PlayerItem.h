#pragma once

#include "Classes/Game/Battle/Units/Player.h"

// Gold, a supply pack or a first-aid kit on the field. It drifts to the leading hero, and
// is gone after five seconds. It has no record and no gauge.
class PlayerItem : public Player {
public:
    PlayerItem() { neutral = true; }

    using Player::init;
    void init(int itemId);
    void paint() override;
    void setMotion(int newMotion) override;

    int value = 0;

protected:
    void drawMotion() override;
    void drawMotionGen() override;
    void drawMotionIdle() override;
    void drawMotionRemove() override;  // it was picked up
    void drawMotionDie() override;     // nobody came

private:
    enum Look { LOOK_LYING = 0, LOOK_LEAVING = 1 };

    void setAni(int row, int picture);
    bool drawAs(Look look, int row);  // true at the row's end
    void driftToHero();

    void checkGet();
    Player* findPicker() const;
    void flyToHud(int effectType) const;

    const _HitRectF* pickUpArea = nullptr;
    float timeLeft = 0;  // seconds that it still lies there
};
