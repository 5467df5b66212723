#pragma once

#include "Classes/Game/Battle/Units/Player.h"

// A structure that others walk through: one layer of it lies below all units, one over them.
// It stands still and chooses no motions, and none of them is locked or counts as a death.
class LayeredUnit : public Player {
public:
    void prePaint() override;
    void paint() override {}
    void postPaint() override;

protected:
    virtual void drawLowerLayer() = 0;
    virtual void drawUpperLayer() = 0;
    virtual float layerScale() const { return 1; }

    // Both tickers start again.
    void playMotion(int newMotion, bool playsOnce);
    bool isLeaving() const { return motion == MOTION_DIE || motion == MOTION_REMOVE; }
};
