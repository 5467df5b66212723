#pragma once

#include "Classes/Game/Battle/Units/Player.h"

// What both trucks share: zombies get off their bed one by one, and the next to come shows
// there. Their motions are never locked, and none counts as a death.
class CargoTruck : public Player {
public:
    using Player::init;
    void init();  // it appears anew, with all cooldowns to wait for

    int unloadCount = 0;  // it unloads one more

protected:
    static constexpr int bedRow = 5;

    // The cargo is this object of each frame of the bed's row.
    explicit CargoTruck(int object) : cargoObject(object) {}

    void addGenAni();  // chooses the next zombie
    void resetGenAni() { cargoId = noCargo; }
    bool drawBed();  // true at the row's end
    // The chosen one gets off this far from the truck, and the next is chosen. Null for none.
    Player* unload(float dx, int level);

    void drawMotionIdle() override { fadeAlpha -= graphics->frameTime; }

private:
    static constexpr int noCargo = 0;

    const int cargoObject;
    int cargoId = noCargo;
    int cargoRow = 0;  // of its own set
    float cargoY = 0;
};
