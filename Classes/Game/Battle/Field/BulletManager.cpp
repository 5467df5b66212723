/*
 * Holds a fixed pool of bullets, so firing allocates nothing and a bullet's address stays the same
 * throughout the battle. A slot is found here, set up by the bullet's own init, painted every
 * frame and ended once its paint returns true.
 */
#include "Classes/Game/Battle/Field/BulletManager.h"

#include <algorithm>
#include <utility>

#include "Classes/Game/Battle/Battle.h"

void BulletManager::init() {
    removeAll();
    sharedAni = Battle::findOrLoad("cannonball");
}

void BulletManager::release() {
    removeAll();
    // The pointer is cleared as it is handed over, so the destructor, which releases again,
    // doesn't free the same set twice.
    KSGraphics::Instance()->freeAniData(std::exchange(sharedAni, nullptr), false);
}

void BulletManager::removeAll() {
    for (Bullet& bullet : slots) {
        if (bullet.alive) bullet.end();
    }
}

// Doesn't reserve the slot: until the bullet is started, another search returns the same one.
Bullet* BulletManager::findEmtpy() {
    const auto free = std::ranges::find(slots, false, &Bullet::alive);
    return free == slots.end() ? nullptr : &*free;
}

void BulletManager::checkOwner(const Player* unit) {
    for (Bullet& bullet : slots) bullet.forget(unit);
}

void BulletManager::paint() {
    for (Bullet& bullet : slots) {
        if (bullet.alive && bullet.paint()) bullet.end();
    }
}
