#pragma once

#include "Classes/Game/Battle/Units/Kinds/UprightUnit.h"

// A gun emplacement that shoots at what comes into range and blocks the other side.
class PlayerTurret : public UprightUnit {
public:
    void paint() override;

private:
    void drawMotion() override;
    void drawMotionIdle() override;
    void drawMotionAttack_1() override;
    void drawMotionDie() override;
};
