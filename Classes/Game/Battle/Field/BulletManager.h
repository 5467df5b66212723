#pragma once

#include <array>

#include "Classes/Game/Battle/Field/Bullet.h"

// The bullets of one battle.
class BulletManager {
public:
    static constexpr int maxBullets = 50;

    ~BulletManager() { release(); }
    void init();
    void release();
    void removeAll();

    Bullet* findEmtpy();                  // null when all are in the air
    void checkOwner(const Player* unit);  // it leaves the field
    void paint();

    KSAnimationInfo* sharedAni = nullptr;  // "cannonball"
    std::array<Bullet, maxBullets> slots;  // those not alive are free
};
