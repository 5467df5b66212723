#pragma once

#include "platform/Geometry.h"

class Player;

// Keeps the running battle at so many units, bullets and effects, all within sight: soldiers
// and zombies of many kinds that fight but never fall, and the shared sets' shots and hits.
class Crowd {
public:
    explicit Crowd(int percent);  // of what the battle has room for

    void replenish();  // between two frames

private:
    void addUnit(int index);
    void addBullet(Player& shooter);
    void addEffect();

    int units;
    int bullets;
    int effects;
    int added = 0;  // chooses each next row
};
