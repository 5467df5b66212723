#pragma once

#include "Classes/Game/Battle/Units/Kinds/TrapZone.h"

// A trap that charges, then zaps its zone five times.
class PlayerElectricZone : public TrapZone {
public:
    void prePaint() override;

private:
    void drawMotion() override;
    void drawMotionAttack_1() override;
    Vec2 coilPos() const;
};
