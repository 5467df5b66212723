/*
 * Plays the outcome of an enchantment or evolution: a flash over the icon when the grade stays,
 * otherwise a popup whose effects gather, burst and at last shine behind the unit. The show
 * functions set the state and restart resultTicker, which both outcomes share. The draw functions
 * paint the current step and move subState on once its effect has played; a tap does the same
 * early. The last step waits for a press, and the state returns to normal when getPopupScale()
 * reports true.
 */
#include "Classes/Game/Heroes/LobbyUnitManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "Classes/Game/Lobby/StarRow.h"
#include "engine/drawing/KSGraphics.h"

namespace {

enum EnchantStep { ENCHANT_FLASH = 0, GRADE_GATHERS = 1, GRADE_BURSTS = 2, GRADE_SHOWN = 3 };
enum EvolutionStep { EVOLUTION_GATHERS = 0, EVOLUTION_BURSTS = 1, EVOLUTION_SHOWN = 2 };

// "mode".
enum ResultArt {
    ROW_GATHER = 49,
    ROW_RESULT = 51,
    FRAME_CAPTION = 0,
    OBJECT_CAPTION = 1,
    OBJECT_STARS = 2,
    FRAME_KEY = 1,
    FRAME_KEY_PRESSED = 2,
    ROW_GRADE_BURST = 55,
    ROW_GRADE_SHINE = 56,
    ROW_EVOLUTION_BURST = 57,
    ROW_EVOLUTION_SHINE = 58,

    // Over the unit's icon on the enchant tab.
    ROW_FLASH = 101,
    ROW_ENCHANT = 72,
    FRAME_ICONS = 1,
    OBJECT_BEFORE_ICON = 1,
};

constexpr float popupDim = 0.9f;
constexpr float dimSpeed = 8;
constexpr float enchantSpeed = 1.2f;
constexpr float hurriedSpeed = 2;
constexpr float figureSize = 1.2f;
constexpr float figureDrop = 120;  // x aniScale: its feet are half as far below the centre

}  // namespace

// ---- What both popups share ----

void LobbyUnitManager::showResultPopup() {
    // Kept across showPopup(), so that the unit's entry is still the selected one afterwards.
    const int entry = selection;
    setFade(FADE_DIM, popupDim, dimSpeed);  // before the popup starts its lighter one
    showPopup(0);
    selection = entry;
    figureTicker.reset(-1);
    LobbyManager::Instance()->setPlayerAni(LobbyManager::FIGURE_IDLE);
}

// One step of a popup: the unit under an effect, in the last step before it. True when that has played.
bool LobbyUnitManager::drawResultStep(int effectRow, bool isLast, void (LobbyUnitManager::*action)()) {
    const KSDrawGuard guard(*graphics);
    const float size = graphics->draw.size * popupScale;
    graphics->setAniSize(size);
    graphics->setAlphaF(popupScale);
    // The drop shrinks with the popup, so the figure keeps its place in it: with a draw size and
    // aniScale of 1 and a popupScale of 0.5 it is 120 x 0.5 = 60, and the figure's size is 1.2 x
    // 0.5 = 0.6.
    const Vec2 figure = graphics->screenCentre + Vec2{0, figureDrop * graphics->aniScale * size};
    // The last effect lies behind the figure; the earlier ones are drawn after it, on top.
    if (isLast) drawAni(mainAni, graphics->screenCentre, effectRow, &resultTicker);
    LobbyManager::Instance()->drawHeroAni(figure, figureSize * size, &figureTicker);

    const ButtonAction press = [this, action](int) { (this->*action)(); };
    if (!isLast) {
        graphics->drawEmptyButton(0, 0, graphics->screenWidth, graphics->screenHeight, press);
        return drawAni(mainAni, graphics->screenCentre, effectRow, &resultTicker);
    }
    graphics->setObjStr(mainAni, ROW_RESULT, FRAME_CAPTION, OBJECT_CAPTION, selectedRecord->text);
    graphics->drawAniOneFrameCenter(mainAni, ROW_RESULT, FRAME_CAPTION, nullptr);
    graphics->drawButton(mainAni, ROW_RESULT, FRAME_KEY, FRAME_KEY_PRESSED, graphics->screenCentre, press);
    graphics->setBackButtonAction(press, popupShown);
    return false;
}

// ---- Enchanted ----

void LobbyUnitManager::showEnchantResult(bool gradeRose) {
    setState(STATE_ENCHANT_RESULT);
    resultTicker.reset(1);
    resultTicker.setSpeed(enchantSpeed);
    if (!gradeRose) return;
    showResultPopup();
    // Set last, after setState() and the popup, so that the drawing starts past the flash.
    subState = GRADE_GATHERS;
}

void LobbyUnitManager::drawEnchantUpResult() {
    if (subState == ENCHANT_FLASH) {
        const Vec2 icon = graphics->getObjPos(mainAni, ROW_ENCHANT, FRAME_ICONS, OBJECT_BEFORE_ICON);
        if (drawAni(mainAni, icon, ROW_FLASH, &resultTicker)) setState(STATE_NORMAL);
        return;
    }

    // The popup's steps start at 1, after the flash, so GRADE_GATHERS takes index 0.
    constexpr int effects[] = {ROW_GATHER, ROW_GRADE_BURST, ROW_GRADE_SHINE};
    if (drawResultStep(effects[subState - GRADE_GATHERS], subState == GRADE_SHOWN,
                       &LobbyUnitManager::doButtonEnchantResult))
        resultTicker.reset(++subState == GRADE_SHOWN ? -1 : 1);
    if (getPopupScale()) setState(STATE_NORMAL);
}

void LobbyUnitManager::doButtonEnchantResult() {
    if (subState == GRADE_SHOWN) {
        hidePopup(0, true);
        resultTicker.setSpeed(1);
        return;
    }
    // Only a tap on the first effect hurries; if it plays out by itself, the speed stays as
    // showEnchantResult() set it.
    if (subState == GRADE_GATHERS) resultTicker.setSpeed(hurriedSpeed);
    // The last step gets -1 in place of 1, as nothing waits for its effect to end.
    resultTicker.reset(++subState == GRADE_SHOWN ? -1 : 1);
}

// ---- Evolved ----

void LobbyUnitManager::showEvolutionResult() {
    setState(STATE_EVOLUTION_RESULT);
    resultTicker.reset(1);
    resultTicker.setSpeed(1);
    showResultPopup();
}

void LobbyUnitManager::drawEvolutionResult() {
    constexpr int effects[] = {ROW_GATHER, ROW_EVOLUTION_BURST, ROW_EVOLUTION_SHINE};
    // The button's function also serves an effect that has played out. It can't close the popup
    // from here, since drawResultStep() returns false in the last step.
    if (drawResultStep(effects[subState], subState == EVOLUTION_SHOWN,
                       &LobbyUnitManager::doButtonEvolutionResult))
        doButtonEvolutionResult();

    if (subState == EVOLUTION_SHOWN && popupShown) {
        stateTimer += graphics->frameTime;
        const Vec2 stars = graphics->getObjPos(mainAni, ROW_RESULT, FRAME_CAPTION, OBJECT_STARS);
        drawStarRow(*this, stars.y, selectedRecord->get(PLAYER_EVOLUTION), starTickers);
    }
    if (getPopupScale()) setState(STATE_NORMAL);
}

void LobbyUnitManager::doButtonEvolutionResult() {
    if (subState == EVOLUTION_SHOWN) return hidePopup(0, true);
    if (++subState == EVOLUTION_BURSTS) return resultTicker.reset(1);

    // Entering the last step restarts the figure, the stars and the timer together, so the star
    // row begins from 0.
    resultTicker.reset(-1);
    figureTicker.reset(-1);
    for (KSTicker& star : starTickers) star.reset(1);
    stateTimer = 0;
}
