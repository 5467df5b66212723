#pragma once

#include <array>

#include "engine/KSUICanvas.h"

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

    int speedLevel = 0;  // 0 to 2

private:
    struct tagUIBUTTONINFO {
        int count = 0;  // units deployed so far
        int limit = 0;
    };

    InGameUI() = default;

    std::array<tagUIBUTTONINFO, 6> deployButton;
};
