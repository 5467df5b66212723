#include "Classes/Game/Battle/Battle.h"

#include <string>

#include "Classes/Game/Account/UserDataManager.h"
#include "engine/KSSound.h"

void Battle::playSound(int number) {
    if (number > 0) KSSound::Instance()->playEffect(std::to_string(number) + ".mp3");
}

KSAnimationInfo* Battle::findOrLoad(std::string_view name) {
    KSGraphics* const graphics = KSGraphics::Instance();
    return graphics->loadAniData(name, graphics->aniScale, true, false, true);
}

KSAnimationInfo* Battle::findOrLoadInQuality(const std::string& name) {
    KSAnimationInfo* const low =
        UserDataManager::Instance()->lowGraphics ? findOrLoad(name + "_low") : nullptr;
    return low ? low : findOrLoad(name);
}
