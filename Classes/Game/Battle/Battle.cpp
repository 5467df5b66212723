/*
 * Small services that the rest of the battle shares: a pie shape, numbered sounds and the loading
 * of animation sets. Both loaders end in findOrLoad, so that sets are requested with the same
 * scale and flags.
 */
#include "Classes/Game/Battle/Battle.h"

#include <string>

#include "Classes/Game/Account/UserDataManager.h"
#include "engine/KSSound.h"

void Battle::drawPie(Vec2 centre, float radius, float part, int rgb, float alpha) {
    KSGraphics* const graphics = KSGraphics::Instance();
    const KSDrawGuard guard(*graphics);
    graphics->setColor(rgb);
    graphics->setAlphaF(alpha);
    // The part becomes whole degrees, rounded down: 0.25 fills 90 degrees, and anything under
    // 1/360 fills none.
    graphics->fillArc(centre.x, centre.y, 0, static_cast<int>(part * 360), radius, radius);
}

void Battle::playSound(int number) {
    if (number > 0) KSSound::Instance()->playEffect(std::to_string(number) + ".mp3");
}

KSAnimationInfo* Battle::findOrLoad(std::string_view name) {
    KSGraphics* const graphics = KSGraphics::Instance();
    return graphics->loadAniData(name, graphics->aniScale, true, false, true);
}

KSAnimationInfo* Battle::findOrLoadInQuality(const std::string& name) {
    // A missing plain twin gives null, and the ordinary set is then loaded under its own name.
    KSAnimationInfo* const low =
        UserDataManager::Instance()->lowGraphics ? findOrLoad(name + "_low") : nullptr;
    return low ? low : findOrLoad(name);
}
