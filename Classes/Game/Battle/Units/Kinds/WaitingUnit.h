#pragma once

#include "Classes/Game/Battle/Units/Kinds/SpeechBubble.h"
#include "Classes/Game/Battle/Units/Kinds/UprightUnit.h"

// A civilian, or the booth that holds one: it calls for help and waits for the leading hero
// to stay with it for a while.
class WaitingUnit : public UprightUnit {
public:
    float waitTime = 0;  // seconds that the hero still has to stay
    float waitTotal = 0;

protected:
    void drawWaitTime();

    SpeechBubble bubble{130, 5};
};
