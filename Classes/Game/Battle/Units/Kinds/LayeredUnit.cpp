/*
 * Draws a unit in two passes around the others: prePaint() sets the screen position and runs the
 * buffs, and postPaint() relies on that having happened.
 */
#include "Classes/Game/Battle/Units/Kinds/LayeredUnit.h"

void LayeredUnit::prePaint() {
    setScreenPos();
    procBuff();
    drawBody(layerScale(), facingFlipped, [this] { drawLowerLayer(); });
}

void LayeredUnit::postPaint() {
    drawBody(layerScale(), facingFlipped, [this] { drawUpperLayer(); });
}

void LayeredUnit::playMotion(int newMotion, bool playsOnce) {
    motion = newMotion;
    motionPhase = 0;
    ticker.reset(playsOnce ? 1 : -1);
    secondTicker.reset(playsOnce ? 1 : -1);
}
