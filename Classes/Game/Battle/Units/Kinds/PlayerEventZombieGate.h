#pragma once

#include "Classes/Game/Battle/StageInfo.h"
#include "Classes/Game/Battle/Units/Kinds/LayeredUnit.h"

// A gate that rises for one wave of zombies and leaves again. It can't be hurt.
class PlayerEventZombieGate : public LayeredUnit {
public:
    // On the ground at x, with a copy of the wave. Null when there is no room for it.
    static Player* raise(float x, const StageInfo::Generator& wave);

    void setMotion(int newMotion) override;

private:
    void drawLowerLayer() override;
    void drawUpperLayer() override;

    void startWave();
    void procWave();
    void spawn(int zombieId);

    StageInfo::Generator wave;  // its roundPause is how long the gate lingers
};
