#pragma once

#include "engine/KSUICanvas.h"

class ItemInfo;
class SkillInfo;

// The heroes, with their skills and gear. The screen of the units uses its skills too.
class LobbyHeroManager : public KSUICanvas {
public:
    SkillInfo* levelledSkill = nullptr;  // of the last request
    int enchantResult = 0;               // levels that the gear has gained, 0 when it failed
    ItemInfo* selectedGear = nullptr;
};
