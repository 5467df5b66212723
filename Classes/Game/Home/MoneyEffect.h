#pragma once

#include "engine/animation/KSTicker.h"
#include "platform/Geometry.h"

// A coin on its way to a counter of the top bar. It sets off anywhere and can turn only so much in
// a frame, so it homes in on an arc.
class MoneyEffect {
public:
    enum Kind { GOLD = 0, JEWEL = 1, MATERIAL2 = 2, MATERIAL1 = 3 };

    MoneyEffect(Kind coinKind, Vec2 start);

    bool draw();  // moves it on as well; true once it has arrived

private:
    void steer();
    bool hasArrived() const;

    Kind kind;
    Vec2 position;
    Vec2 target;
    float angle;     // radians
    float turnRate;  // radians a frame
    KSTicker ticker;
};
