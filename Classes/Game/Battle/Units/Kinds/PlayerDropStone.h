#pragma once

#include "Classes/Game/Battle/Units/Kinds/LayeredUnit.h"

// A stone that hurts what it falls on, then blocks the player's side until it is broken.
class PlayerDropStone : public LayeredUnit {
public:
    void setMotion(int newMotion) override;

private:
    void drawLowerLayer() override;
    void drawUpperLayer() override;
};
