#include "Classes/Game/Battle/Battle.h"

#include <string>

#include "engine/KSSound.h"

void Battle::playSound(int number) {
    if (number > 0) KSSound::Instance()->playEffect(std::to_string(number) + ".mp3");
}

KSAnimationInfo* Battle::findOrLoad(std::string_view name) {
    KSGraphics* const graphics = KSGraphics::Instance();
    if (KSAnimationInfo* const loaded = graphics->findAnimation(name)) return loaded;
    return graphics->loadAniData(name, graphics->aniScale, true, false, true);
}
