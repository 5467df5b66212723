#pragma once

#include "Classes/Game/Battle/Units/Kinds/UprightUnit.h"

// The bus of a guard stage. It drives to the left end of the map, which wins the stage, and
// draws zombie trucks on its way. Its wreck stays.
class PlayerSchoolBus : public UprightUnit {
public:
    void setMove() override;

private:
    void drawMotion() override;
    void drawMotionWalk() override;
    void drawMotionDie() override;

    void checkDamage();
    void drawBreaking();
    void checkArrival();
    void drawDistance();
    void genZombie();

    bool damaged = false;
    float distance = 0;  // since the last truck
};
