/*
 * Runs a bubble through its steps, hidden, appearing, staying and vanishing, one call of drawHelp
 * per frame. One timer serves both the wait and the stay, while the ends of the rows drive the
 * other changes. Without its set it does nothing, not even the sound.
 */
#include "Classes/Game/Battle/Units/Kinds/SpeechBubble.h"

#include "Classes/Game/Battle/Battle.h"
#include "engine/KSRandomUtility.h"

namespace {

enum Cry { CRY_FIRST_VOICE = 90, CRY_SECOND_VOICE = 91 };

}  // namespace

SpeechBubble::SpeechBubble(float bubbleHeight, int leastSeconds)
    : ani(Battle::findOrLoad("help")), height(bubbleHeight), staySeconds(leastSeconds) {
    resetHelp();
}

void SpeechBubble::resetHelp() {
    step = HIDDEN;
    // Random, so that civilians don't all cry together.
    timer = 10 + randomBelow(5);
}

void SpeechBubble::drawHelp(Vec2 feet, float unitScale, bool secondVoice) {
    if (!ani) return;
    if (step == HIDDEN) {
        if (!procTimer()) return;
        Battle::playSound(secondVoice ? CRY_SECOND_VOICE : CRY_FIRST_VOICE);
        return startStep(APPEARING, 1);
    }

    KSGraphics* const graphics = KSGraphics::Instance();
    const KSDrawGuard guard(*graphics);
    graphics->setAniFlip(false);
    // The step doubles as the row, so the values of Step have to match the set.
    const bool ended =
        graphics->drawAni(ani, feet - Vec2{0, Battle::map().zoom * height * unitScale}, step, &ticker);

    if (step == STAYING) {
        if (procTimer()) startStep(VANISHING, 1);
    } else if (ended && step == APPEARING) {
        // This row loops, so the timer and not the row's end finishes it.
        startStep(STAYING, -1);
        // With a least stay of 5 it lasts from 5 to 7 seconds.
        timer = staySeconds + randomBelow(3);
    } else if (ended) {
        resetHelp();
    }
}

void SpeechBubble::startStep(Step next, int plays) {
    step = next;
    ticker.reset(plays);
}

bool SpeechBubble::procTimer() {
    timer -= KSGraphics::Instance()->frameTime;
    return timer < 0;
}
