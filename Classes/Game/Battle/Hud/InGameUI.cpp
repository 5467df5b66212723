#include "Classes/Game/Battle/Hud/InGameUI.h"

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/GameManager.h"
#include "Classes/Game/Battle/Units/Player.h"
#include "engine/drawing/KSGraphics.h"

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
    if (hero && hero->motion <= MOTION_DOWN) hero->currentSkill = id - firstSkillButton;
}

void InGameUI::setStorage(float maximum) {
    storageMax = maximum;
    storage = storageShown = 0;
}

void InGameUI::setSpecialButton(const PlayerInfo& artillery) {
    const PlayerInfo* const building = UserDataManager::Instance()->findBase(BUILDING_COOLDOWN);
    const bool isFaster = building && building->get(PLAYER_OWNED);

    specialButton = {};
    specialButton.id = artillery.get(PLAYER_ID);
    specialButton.face = artillery.get(PLAYER_FACE);
    specialButton.cost = static_cast<float>(artillery.get(PLAYER_COST));
    specialButton.cooldown = artillery.get(PLAYER_SUMMON_COOLDOWN) / 1000.0f;
    if (isFaster) specialButton.cooldown *= building->get(PLAYER_PRODUCTION) / 10000.0f;
    specialButton.cooldownLeft = specialButton.cooldown;
}
