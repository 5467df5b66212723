#pragma once

#include "engine/animation/KSTicker.h"
#include "platform/Geometry.h"

struct KSAnimationInfo;

// A civilian's call for help: every 10 to 14 seconds a bubble appears with a cry, stays a
// while and vanishes. Its time passes only while it is drawn.
class SpeechBubble {
public:
    // How far over its owner's feet it shows, and the least seconds that it stays.
    SpeechBubble(float bubbleHeight, int leastSeconds);

    void drawHelp(Vec2 feet, float unitScale, bool secondVoice);
    void resetHelp();
    void callAtOnce() { timer = 0; }

private:
    enum Step { HIDDEN = -1, APPEARING = 0, STAYING = 1, VANISHING = 2 };  // its rows

    void startStep(Step next, int plays);
    bool procTimer();

    KSAnimationInfo* const ani;
    const float height;
    const int staySeconds;
    Step step = HIDDEN;
    float timer = 0;
    KSTicker ticker;
};
