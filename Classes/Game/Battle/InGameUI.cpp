/*
 * Turns presses on the battle's buttons into state: deployed units per slot, the hero's current
 * skill and the pause.
 */
#include "Classes/Game/Battle/InGameUI.h"

#include "Classes/Game/Battle/GameManager.h"
#include "Classes/Game/Battle/Player.h"
#include "engine/KSGraphics.h"

InGameUI* InGameUI::Instance() {
    static InGameUI* const instance = new InGameUI;
    return instance;
}

void InGameUI::setPause() {
    resetFade(FADE_UNDIM, 1);
    GameManager::Instance()->setState(BATTLE_PAUSED);
    setFade(FADE_DIM, 0.8f, 1);
    graphics->timeScale = 1;
}

void InGameUI::touchPressArmyButton(int slot) {
    tagUIBUTTONINFO& button = deployButton[slot];
    if (button.count < button.limit) ++button.count;
}

void InGameUI::touchPressSkillButton(int id) {
    Player* const hero = GameManager::Instance()->mainHero();
    // Button 7 gives skill 0 and button 9 gives skill 2; a motion above MOTION_DOWN makes the
    // press void.
    if (hero && hero->motion <= MOTION_DOWN) hero->currentSkill = id - firstSkillButton;
}
