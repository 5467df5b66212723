// The bottom bar. Cooldowns run, and automatic play deploys, while it is drawn.

#include <algorithm>
#include <cmath>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Lobby/GameIcons.h"

namespace {

// Frames of the storage row. STORAGE_BACK also gives the area that the gauge clip is measured on,
// and STORAGE_NUMBERS holds the two numbers as its objects 0 and 1.
enum StorageFrame { STORAGE_BACK = 0, STORAGE_FILL = 1, STORAGE_NUMBERS = 2 };
enum BarFrame { BAR_FIVE = 0, BAR_SPECIAL_RIM = 2, BAR_SPECIAL = 3, BAR_SIX = 5, BAR_SPECIAL_OF_HERO2 = 6 };
enum PlateFrame { PLATE_COST = 1, PLATE_COUNT = 2, PLATE_CHARGES = 5 };
enum SkillSlotFrame { SKILL_SLOT_RIM = 0, SKILL_SLOT_BACK = 1 };

constexpr int secondHero = 2;  // his special attack has a picture of its own

}  // namespace

// The numbers are drawn before storageShown takes its step, so they show the value of the frame
// before, while the fill below already uses the new one.
void BattleHud::drawStorage() {
    const Vec2 corner = {0, graphics->screenHeight + footerY};
    drawFrame(corner, UI_ROW_STORAGE, STORAGE_BACK);
    int object = 0;
    // Object 0 gets the shown amount and object 1 the maximum. Both are rounded, so 99.6 reads
    // 100.
    for (const float amount : {storageShown, storageMax}) {
        graphics->drawAniOneObjInt(gameUiAni, corner.x, corner.y, UI_ROW_STORAGE, STORAGE_NUMBERS, object++,
                                   static_cast<int>(std::lround(amount)), nullptr);
    }

    Battle::ease(storageShown, storage, 3);
    // Whatever is drawn between here and reSetClip is cut to the filled share. The clip has to be
    // lifted before the deploy bar, or the bar would be cut as well.
    graphics->setGaugeClip(gameUiAni, UI_ROW_STORAGE, STORAGE_BACK, corner,
                           Battle::share(storageShown, storageMax));
    drawFrame(corner, UI_ROW_STORAGE, STORAGE_FILL);
    graphics->reSetClip();

    drawFrame(corner, UI_ROW_DEPLOY_BAR, Battle::stage().isMode(STAGE_MODE_ARMY_ONLY) ? BAR_SIX : BAR_FIVE);
    graphics->drawAniOneFrame(gameUiAni, corner, UI_ROW_AUTO_ARMY, autoArmy, &hudTicker[TICKER_AUTO_ARMY]);
}

// ---- Deploy buttons ----

// Layer by layer over all slots, so that no button covers its neighbour's plates.
void BattleHud::drawDeployButtons() {
    // Backs are drawn for empty slots too. The layers below skip those, since they read a face, a
    // price and a cooldown.
    for (int slot = 0; slot < deploySlotCount; ++slot) drawSlotBack(slot, deployPlace(slot, footerY));

    // The order counts for the state as well as for the picture. The glow layer may press a button
    // for automatic play, the face layer runs the cooldown, and the two fill layers then read the
    // cooldown that is left after this frame.
    for (const auto drawLayer :
         {&BattleHud::drawSlotGlow, &BattleHud::drawSlotFace, &BattleHud::drawSlotFill,
          &BattleHud::drawSlotFilledFace, &BattleHud::drawSlotPlates, &BattleHud::drawSlotNumbers}) {
        for (int slot = 0; slot < deploySlotCount; ++slot) {
            if (deployButton[slot].id != -1) (this->*drawLayer)(slot, deployPlace(slot, footerY));
        }
    }
}

void BattleHud::drawSlotBack(int slot, Vec2 place) {
    const tagUIBUTTONINFO& button = deployButton[slot];
    // Comes before the return for empty slots. An empty slot gets no glow layer, and automatic
    // play presses from there, so a cursor resting on one would hold it up.
    if (slot == nextAutoSlot && (button.id == -1 || button.isAtLimit())) passCursor(slot);
    if (button.id == -1) return drawFrame(place, UI_ROW_DEPLOY_SLOT, SLOT_EMPTY);

    // Cooling is tested first, so a slot that is both cooling and at its limit gets the cooling
    // back. drawSlotFill then lays the at-limit frame over the part that has cooled.
    drawFrame(place, UI_ROW_DEPLOY_SLOT,
              button.isCooling()   ? SLOT_COOLING
              : button.isAtLimit() ? SLOT_AT_LIMIT
                                   : SLOT_READY);
}

// Automatic play deploys from here, and just for a slot that has cooled down and whose price the
// storage covers. With 40 in storage and a price of 50 the method returns before the glow and the
// press.
void BattleHud::drawSlotGlow(int slot, Vec2 place) {
    tagUIBUTTONINFO& button = deployButton[slot];
    if (button.isCooling() || storage < button.price()) return;

    if (!button.isAtLimit()) drawAni(gameUiAni, place, UI_ROW_DEPLOY_READY, &button.ticker);
    // The cursor's slot is the one that is pressed, whatever the other slots could afford. During
    // a tutorial nothing is pressed.
    if (autoArmy && slot == nextAutoSlot && !graphics->tutorialMode) touchPressArmyButton(slot);
}

// The portrait is grey while the storage is below the price, cooling or not. The cooldown runs
// after it, once per frame and filled slot, so a second call in a frame would make it run twice as
// fast.
void BattleHud::drawSlotFace(int slot, Vec2 place) {
    const tagUIBUTTONINFO& button = deployButton[slot];
    drawPortrait(place, button.face, storage < button.price());
    if (button.isCooling()) procDeployCooldown(slot, place);
}

void BattleHud::procDeployCooldown(int slot, Vec2 place) {
    tagUIBUTTONINFO& button = deployButton[slot];
    // A single-use button at its limit keeps the cooldown it has, so it never comes back as ready.
    // The others stand still while the battle is not playing.
    if (Battle::manager().isPlaying() && !(button.singleUse && button.isAtLimit()))
        button.cooldownLeft -= graphics->frameTime;
    if (button.isCooling()) return;

    // The last step can overshoot, for example from 0.01 by a frame of 0.016 to -0.006, so the
    // rest is put back to 0.
    button.cooldownLeft = 0;
    button.ticker.reset(-1);
    // This point is reached in the frame in which the cooldown ends, because drawSlotFace calls in
    // here just while the button cools. If the storage is short at that moment, there is no flash.
    if (storage >= button.price()) flashOnce(button, UI_ROW_DEPLOY_READY_FLASH, place);
}

// Lays the bright slot over the cooling back, cut to the share that has already cooled.
void BattleHud::drawSlotFill(int slot, Vec2 place) {
    const tagUIBUTTONINFO& button = deployButton[slot];
    // Tested anew, since the face layer may have ended the cooldown earlier in this same frame.
    if (!button.isCooling()) return;

    clipToCooldown(place, button.cooldownLeft, button.cooldown);
    drawFrame(place, UI_ROW_DEPLOY_SLOT, button.isAtLimit() ? SLOT_AT_LIMIT : SLOT_READY);
    graphics->reSetClip();
}

// The bright slot of the layer before covers the first portrait, so the portrait is drawn again
// under the same clip. Its lower part then stands on the bright slot and its upper part on the
// cooling one.
void BattleHud::drawSlotFilledFace(int slot, Vec2 place) {
    const tagUIBUTTONINFO& button = deployButton[slot];
    if (!button.isCooling()) return;

    clipToCooldown(place, button.cooldownLeft, button.cooldown);
    drawPortrait(place, button.face, storage < button.price());
    graphics->reSetClip();
}

// Object 1 of the cost plate is left out because it just marks the place where drawSlotNumbers
// puts the price.
void BattleHud::drawSlotPlates(int /*slot*/, Vec2 place) {
    drawObject(place, UI_ROW_PLATES, PLATE_COST, 0);
    drawObject(place, UI_ROW_PLATES, PLATE_COST, 2);
    drawObject(place, UI_ROW_PLATES, PLATE_COUNT, 0);
}

void BattleHud::drawSlotNumbers(int slot, Vec2 place) {
    const tagUIBUTTONINFO& button = deployButton[slot];
    drawObject(place, UI_ROW_PLATES, PLATE_COUNT, 1);
    // Count and limit are not written as text. The value itself is the frame number, so the digit
    // rows need a frame for every value that can occur.
    drawFrame(objectPlace(place, UI_ROW_PLATES, PLATE_COUNT, 2), UI_ROW_COUNT_DIGITS, button.count);
    drawFrame(objectPlace(place, UI_ROW_PLATES, PLATE_COUNT, 3), UI_ROW_LIMIT_DIGITS, button.limit);
    drawCostNumber(objectPlace(place, UI_ROW_PLATES, PLATE_COST, 1), button.price(),
                   ALIGN_RIGHT | ALIGN_VCENTER);
    // Part of the last layer, so the cursor lies over the slot's plates and numbers.
    if (slot == nextAutoSlot) drawAni(gameUiAni, place, UI_ROW_DEPLOY_CURSOR, &autoCursorTicker);
}

// ---- Special attack, skills and combo ----

void BattleHud::drawSpecialButton() {
    const Vec2 place = deployPlace(BUTTON_SPECIAL, footerY);
    const int charges = Battle::stage().get(STAGE_INFO_SPECIALS);
    // No cannon, no charges left or an unfinished tutorial shows the lock. The return comes before
    // the cooldown step, so a locked button does not cool down.
    if (!Battle::units().cannon || charges == 0 ||
        !UserDataManager::Instance()->getTutorialFinish(TUTORIAL_ARTILLERY))
        return drawFrame(place, UI_ROW_SPECIAL_LOCKED, 0);

    if (Battle::manager().state == BATTLE_RUNNING)
        specialButton.cooldownLeft = std::max(specialButton.cooldownLeft - graphics->frameTime, 0.0f);
    if (specialButton.isCooling()) {
        drawFrame(place, UI_ROW_DEPLOY_BAR,
                  mainHero && mainHero->id() == secondHero ? BAR_SPECIAL_OF_HERO2 : BAR_SPECIAL);
        drawCooldownPie(place, specialButton.cooldownLeft, specialButton.cooldown);
    } else {
        // Asked in every frame while the button is ready, so the flash also comes when the storage
        // reaches the price later on. flashOnce keeps it to a single one.
        if (storage >= specialButton.price()) flashOnce(specialButton, UI_ROW_SKILL_READY_FLASH, place);
        drawAni(gameUiAni, place, UI_ROW_SPECIAL_READY, &specialButton.ticker);
    }

    // Drawn after the pie, which would otherwise darken the rim.
    drawFrame(place, UI_ROW_DEPLOY_BAR, BAR_SPECIAL_RIM);
    drawObject(place, UI_ROW_PLATES, PLATE_CHARGES, 0);
    drawCostNumber(objectPlace(place, UI_ROW_PLATES, PLATE_CHARGES, 1), charges, ALIGN_CENTER);
}

// lastSkillButton is an index, not a count: 2 means three buttons, and a negative value means no
// skill bar at all.
void BattleHud::drawHeroSkillUI() {
    if (lastSkillButton < 0) return;

    // The index is also the frame, so the bar's art has one frame for each number of buttons.
    drawFrame({graphics->screenWidth, graphics->screenHeight + footerY}, UI_ROW_SKILL_BAR, lastSkillButton);
    for (const auto drawLayer :
         {&BattleHud::drawSkillFace, &BattleHud::drawSkillCooldown, &BattleHud::drawSkillRim}) {
        for (int index = 0; index <= lastSkillButton; ++index) {
            // A place without a skill is skipped, and the others keep their places.
            if (SkillInfo* const skill = heroSkill(index))
                (this->*drawLayer)(index, *skill, skillPlace(index, footerY));
        }
    }
}

// Draws the icon and also runs the skill's cooldown, so the HUD has to be drawn for skills to
// become ready. The pie and the rim come later in the frame and see the new value.
void BattleHud::drawSkillFace(int index, SkillInfo& skill, Vec2 place) {
    drawFrame(place, UI_ROW_SKILL_SLOT, SKILL_SLOT_BACK);
    const KSDrawGuard guard(*graphics);
    if (!skill.isOpen()) graphics->setAniShader(AniShader::Gray);
    GameIcons::drawSkillIcon(place, &skill, 1.4f, false, false);
    // A skill that is not open stays grey, and its cooldown is neither shown nor run.
    if (!skill.isOpen()) return;

    if (skill.cooldown <= 0) {
        flashOnce(skillButton[index], UI_ROW_SKILL_READY_FLASH, place);
        drawAni(gameUiAni, place, UI_ROW_SKILL_READY, &skillButton[index].ticker);
    } else if (Battle::manager().isPlaying()) {
        // Stopped at 0, which is what the tests for a ready skill look for. If it gets there in
        // this frame, the rim layer already plays the ready animation, and the flash follows in
        // the next frame.
        skill.cooldown = std::max(skill.cooldown - graphics->frameTime, 0.0f);
    }
}

void BattleHud::drawSkillCooldown(int /*index*/, SkillInfo& skill, Vec2 place) {
    if (skill.isOpen() && skill.cooldown > 0) drawCooldownPie(place, skill.cooldown, skill.cooldownStart);
}

void BattleHud::drawSkillRim(int index, SkillInfo& skill, Vec2 place) {
    drawFrame(place, UI_ROW_SKILL_SLOT, SKILL_SLOT_RIM);
    // The same animation as in drawSkillFace, now over the rim, with the same ticker so that both
    // show one state.
    if (skill.isOpen() && skill.cooldown <= 0)
        drawAni(gameUiAni, place, UI_ROW_SKILL_READY, &skillButton[index].ticker);
    // A press shows as the slot's back laid over icon and rim.
    if (graphics->takeButtonPress(BUTTON_SKILL + index)) drawFrame(place, UI_ROW_SKILL_SLOT, SKILL_SLOT_BACK);
}

// Just arms the effect. drawComboFill plays it at the head of the gauge and clears the flag at its
// end, so an effect armed while the gauge is empty waits until there is something to show. A
// second call starts it again.
void BattleHud::showHeroComboGaugeEffect() {
    comboFxOn = true;
    comboFxTicker.reset(1);
}

void BattleHud::drawHeroComboGauge(Vec2 place) {
    if (!mainHero) return;

    Player& hero = *mainHero;
    // Written back to the hero: with a maximum of 100, 130 becomes 100 and -5 becomes 0. The test
    // for a full gauge in drawComboFill compares for equality and relies on this.
    hero.comboGauge = std::max(std::min(hero.comboGauge, hero.comboMax), 0.0f);
    // comboShown trails the real value, with a different rate for falling than for rising.
    Battle::ease(hero.comboShown, hero.comboGauge, hero.comboGauge < hero.comboShown ? 10 : 5);
    place.y += footerY - Battle::scaled(200);
    if (hero.comboShown > 0) drawComboFill(hero, place);
    if (hero.motion == MOTION_STUN) drawAni(gameUiAni, place, UI_ROW_TAP_SIGN, &stunTicker);
}

void BattleHud::drawComboFill(const Player& hero, Vec2 place) {
    const KSDrawGuard guard(*graphics);
    // Below 1 the shown amount is the opacity, so 0.4 draws at 0.4 and the gauge fades out over
    // its last point instead of vanishing.
    graphics->setAlphaF(std::min(hero.comboShown, 1.0f));
    const float share = Battle::share(hero.comboShown, hero.comboMax);
    drawFrame(place, UI_ROW_COMBO_GAUGE, 0);
    graphics->setGaugeClip(gameUiAni, UI_ROW_COMBO_GAUGE, 0, place, share);
    drawFrame(place, UI_ROW_COMBO_GAUGE, 1);
    graphics->reSetClip();

    const Rect gauge = graphics->placedArea(gameUiAni, UI_ROW_COMBO_GAUGE, 0, place);
    // The head sits where the fill ends. A gauge from x 100 with a width of 200 and a share of
    // 0.25 puts it at 150.
    const Vec2 head = {gauge.x + gauge.width * share, place.y};
    drawFrame(head, UI_ROW_COMBO_HEAD, 0);
    const int flashRow = hero.comboGauge == hero.comboMax ? UI_ROW_COMBO_FULL_FLASH : UI_ROW_COMBO_FLASH;
    if (comboFxOn && drawAni(gameUiAni, head, flashRow, &comboFxTicker)) comboFxOn = false;
}

// ---- Pieces ----

void BattleHud::drawPortrait(Vec2 place, int face, bool grey) {
    Battle::manager().drawFace(place, face, 0.85f, grey, false);
}

// The slot fills from the bottom.
void BattleHud::clipToCooldown(Vec2 place, float left, float cooldown) {
    const Rect slot = graphics->placedArea(gameUiAni, UI_ROW_DEPLOY_SLOT, SLOT_COOLING, place);
    // With 3 seconds left of 12 and a slot 100 high, the top 25 stay covered and the clip shows
    // the 75 below. The caller has to lift the clip after drawing.
    const float covered = slot.height * Battle::share(left, cooldown);
    graphics->setClip(slot.x, slot.y + covered, slot.width, slot.height - covered, false);
}

// Takes the time left, not the time gone, so the dark pie is full at the start and shrinks to
// nothing.
void BattleHud::drawCooldownPie(Vec2 place, float left, float cooldown) {
    Battle::drawPie(place, artScaled(57), Battle::share(left, cooldown), 0x000000, 0.7f);
}

void BattleHud::drawCostNumber(Vec2 place, int value, int align) {
    const int cell = static_cast<int>(artScaled(10));
    graphics->drawNumber(place.x, place.y, value, align, gameUiAni, UI_ROW_COST_DIGITS, cell, cell);
}

// Hands the flash to the battle's effects, which play it from there on, so the caller need not
// draw it again. addFX may return null, and then there is no flash.
void BattleHud::flash(int row, Vec2 place) {
    FX* const effect = Battle::effects().addFX(FX_NORMAL, gameUiAni, row, FX::playOnce, place, 1, true);
    if (effect) effect->uiLayer = true;
}

// The exchange sets the flag and gives back its old value, so calls in every frame make one flash
// until the flag is cleared elsewhere.
void BattleHud::flashOnce(tagUIBUTTONINFO& button, int row, Vec2 place) {
    if (!std::exchange(button.readyFxShown, true)) flash(row, place);
}
