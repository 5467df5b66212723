/*
 * Draws the hero's remaining stay as a pie, with offset and radius following the set's scale.
 */
#include "Classes/Game/Battle/Units/Kinds/WaitingUnit.h"

void WaitingUnit::drawWaitTime() {
    const float size = setScale() * graphics->draw.size;
    drawCountdown(screenPos + Vec2{100, -170} * size, waitTime, waitTotal, 35 * size);
}
