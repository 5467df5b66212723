/*
 * Creates the one HUD on first use, and clears its own tickers, stars and art after the base class
 * has cleared its share.
 */
#include "Classes/Game/Battle/Hud/InGameUI.h"

InGameUI* InGameUI::Instance() {
    static InGameUI* const instance = new InGameUI;
    return instance;
}

void InGameUI::resetForBattle() {
    BattleHud::resetForBattle();
    starsBefore.reset();
    for (KSTicker& ticker : deckIconTicker) ticker.reset(-1);
}

void InGameUI::releaseRes() {
    BattleHud::releaseRes();
    // Each pointer is nulled as its set is given up, so none is left dangling.
    for (KSAnimationInfo** const set : {&resultAni, &resultTitleAni})
        graphics->freeAniData(std::exchange(*set, nullptr), false);
}
