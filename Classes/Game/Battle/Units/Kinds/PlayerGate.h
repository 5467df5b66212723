#pragma once

#include "Classes/Game/Battle/Units/Kinds/LayeredUnit.h"

// A base: the player's gate, an opponent's, or that of the zombies, whose aniIndex is how
// far it is damaged. Its ruin stays, but for the one that makes way for a stage's target.
class PlayerGate : public LayeredUnit {
public:
    void setMotion(int newMotion) override;
    void drawMapPos() override {}

private:
    void drawLowerLayer() override;
    void drawUpperLayer() override;
    float layerScale() const override { return unitScale; }

    void drawCollapse();
    void fadeAway();
    bool isZombieGate() const { return id() == OBJECT_ZOMBIE_BASE; }
    int standingRow() const;  // of the lower layer; the upper one's is the next
    bool drawLayer(int row, KSTicker& clock) { return drawAni(ani, screenPos, row, clock); }

    KSTicker ruinTicker;  // the lower layer's collapse
};
