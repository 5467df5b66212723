#pragma once

#include "Classes/Game/Battle/Units/Kinds/TrapZone.h"

// A trap that charges, then lets out one burst of gas.
class PlayerGasZone : public TrapZone {
public:
    void prePaint() override;
    void postPaint() override;

private:
    void drawMotionAttack_1() override;
};
