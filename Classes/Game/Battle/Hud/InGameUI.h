#pragma once

#include <array>

#include "engine/ui/KSUICanvas.h"

class PlayerInfo;

// The buttons and gauges over a battle.
class InGameUI : public KSUICanvas {
public:
    static InGameUI* Instance();

    void setPause();
    void touchPressArmyButton(int slot);  // 0 to 5
    // For a unit that the battle itself brought: 0 to 4.
    void setDeployed(int slot) { deployButton[slot].count = 1; }
    void touchPressSkillButton(int id);  // firstSkillButton and the two after it

    static constexpr int firstSkillButton = 7;

    void setStorage(float maximum);  // starts empty
    void setSpecialButton(const PlayerInfo& artillery);

    struct tagUIBUTTONINFO {
        int id = -1;  // of what it calls
        int face = 0;
        float cooldown = 0;  // seconds
        float cooldownLeft = 0;
        float cost = 0;  // of the storage
        int count = 0;   // units deployed so far
        int limit = 0;
    };

    int speedLevel = 0;  // 0 to 2

    float storage = 0;  // pays for what is deployed
    float storageShown = 0;
    float storageMax = 0;
    tagUIBUTTONINFO specialButton;

private:
    InGameUI() = default;

    std::array<tagUIBUTTONINFO, 6> deployButton;
};
