/*
 * Gives the battle's tutorials what their tables can't express: units to add, a camera to hold,
 * hands that point the way and conditions that end a row. The DialogueManager methods at the end
 * choose by dialogueId: startBattleRow() acts once when a row begins, and procBattleRow() watches
 * a scripted one until setNextStep() moves on. An id without a case gets no extra rule. The
 * functions here keep no state of their own; it is in the dialogue, the units and the map.
 */
#include <cmath>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/Direction.h"
#include "Classes/Game/Dialogue/DialogueManager.h"
#include "Classes/Game/Dialogue/FirstBattleScript.h"
#include "Classes/Game/Dialogue/Staging.h"
#include "engine/KSRandomUtility.h"

// What the battle's tutorials do beyond their tables. The rows named here are fixed for these.
// No row waits for a unit or a button that isn't there.

namespace {

using Battle::scaled;
using Staging::Edge;

Player* hero() { return Battle::units().mainHero; }

// The tests follow the button numbers: deploy slots lie below BUTTON_SPECIAL, skills between it
// and BUTTON_VEHICLE. Each range is settled before a number is used as an index into its slots,
// and a slot with id -1 is empty.
bool canBePressed(int button) {
    const InGameUI& hud = Battle::hud();
    if (!KSGraphics::Instance()->getFixedButtonArea(button)) return false;
    if (button == InGameUI::BUTTON_SPECIAL) return Battle::units().cannon != nullptr;
    if (button < InGameUI::BUTTON_SPECIAL) return hud.deployButton.at(button).id != -1;
    if (button >= InGameUI::BUTTON_VEHICLE) return true;
    return hero() && hud.skillButton.at(button - InGameUI::BUTTON_SKILL).id != -1;
}

// ---- The artillery ----

constexpr int targetsRow = 1;

void addTargets() {
    constexpr int count = 10;

    // Without a hero the targets are placed from the base, and without either the loop ends before
    // it adds one.
    const Player* const front = hero() ? hero() : Battle::units().myBase;
    for (int i = 0; front && i < count; ++i) {
        Player* const zombie = Battle::units().addEnemy(ZOMBIE_DIGGER, 1, 0.1f, {});
        if (!zombie) continue;
        zombie->pos.x = front->pos.x + scaled(400) + 50 * randomBelow(10);
        // They stay where they are put, scattered in steps of 50.
        zombie->moveSpeed = 0;
    }
}

void startArtilleryRow(const DialogueManager& dialogue) {
    if (dialogue.state == DialogueManager::TUTORIAL_HIGHLIGHT && hero()) hero()->canChangeMotion = false;
    if (dialogue.getStep() == targetsRow) addTargets();
}

void procArtilleryRow(DialogueManager& dialogue) {
    if (dialogue.getStep() != targetsRow) return;

    dialogue.setNextStep();
    UserDataManager::Instance()->setTutorialFinish(TUTORIAL_ARTILLERY, true);  // the HUD unlocks its button
}

// ---- The rescue ----

// The booth ends its countdown's row, and the civilian those after it.
enum RescueRow {
    ROW_SHOW_BOOTH = 1,
    ROW_SHOW_HERO = 3,
    ROW_TO_BOOTH = 5,
    ROW_COUNTDOWN = 7,
    ROW_FETCH = 11,
};

constexpr int civilianMarkTicker = 11;

// A missing unit leaves the camera as it was. endBattleHighlight() lifts the hold again.
void holdCameraOn(Player* unit) {
    if (!unit) return;

    MapManager& map = Battle::map();
    map.setTarget(unit, false);
    map.setTargetHold(true);
    map.followRate = 2;
}

void showBooth() {
    PlayerManager& units = Battle::units();
    Player* const booth = Staging::findUnit(OBJECT_RESCUE_BOOTH);
    holdCameraOn(booth ? booth : units.enemyBase);
    if (booth) units.addItem(ITEM_GOLD, booth->pos, 0);
    if (units.enemyBase) units.enemyBase->removing = true;
}

void startRescueRow(DialogueManager& dialogue) {
    switch (dialogue.getStep()) {
        case ROW_SHOW_BOOTH: return showBooth();
        case ROW_SHOW_HERO: return holdCameraOn(hero());
        // The seconds before leadToBooth() shows the hand.
        case ROW_TO_BOOTH: dialogue.scriptTimer = 2;
    }
}

// Expects a hero, which procRescueRow() has checked. If scaled(50) is 50 and the booth stands at
// 1000, the row ends once the hero is beyond 1050; a booth that is gone ends it too.
void leadToBooth(DialogueManager& dialogue, const Player* booth) {
    if (Direction::runsOut(dialogue.scriptTimer)) Staging::drawHand(dialogue, Edge::Right);
    if (!booth || booth->pos.x + scaled(50) < hero()->pos.x) dialogue.setNextStep();
}

void leadToCivilian(DialogueManager& dialogue, const Player& civilian) {
    constexpr float near = 200;  // on the map

    KSGraphics& graphics = *KSGraphics::Instance();
    // While the civilian is off the screen, a hand at that edge shows the way; on the screen a
    // pointer above him does, until the hero is within 200.
    if (civilian.screenPos.x < 0) return Staging::drawHand(dialogue, Edge::Left);
    if (civilian.screenPos.x > graphics.screenWidth) return Staging::drawHand(dialogue, Edge::Right);
    if (std::abs(civilian.pos.x - hero()->pos.x) <= near) return;

    const KSDrawGuard guard(graphics);
    graphics.setAniSize(0.5f);
    graphics.drawAni(Battle::hud().gameUiAni, civilian.screenPos - Vec2{0, scaled(100)}, UI_ROW_POINTER,
                     &dialogue.tickers[civilianMarkTicker]);
}

void procRescueRow(DialogueManager& dialogue) {
    const Player* const booth = Staging::findUnit(OBJECT_RESCUE_BOOTH);
    const bool isFreed = std::ranges::any_of(Battle::units().all(), isCivilian, &Player::id);
    // Without a hero, or with neither booth nor civilian left, there is nothing to lead the player
    // to, so the row is skipped.
    if (!hero() || !(booth || isFreed)) return dialogue.setNextStep();

    switch (dialogue.getStep()) {
        case ROW_SHOW_BOOTH:
        // startRescueRow() has already done the work of these two.
        case ROW_SHOW_HERO: return dialogue.setNextStep();
        case ROW_TO_BOOTH: return leadToBooth(dialogue, booth);
        case ROW_COUNTDOWN:
            if (isFreed) dialogue.setNextStep();  // it has run out during an earlier row
            return;
        case ROW_FETCH:
            for (const Player* const unit : Battle::units().all()) {
                if (isCivilian(unit->id())) leadToCivilian(dialogue, *unit);
            }
    }
}

}  // namespace

// The rules of a stage rest while a tutorial runs, and the first one needs supplies.
void DialogueManager::procBattleTutorial() {
    if (dialogueId == TUTORIAL_FIRST_BATTLE) Battle::manager().procPlant();
}

void DialogueManager::startBattleRow() {
    switch (dialogueId) {
        case TUTORIAL_FIRST_BATTLE: return FirstBattleScript::startRow(*this);
        case TUTORIAL_ARTILLERY: return startArtilleryRow(*this);
        case TUTORIAL_RESCUE: return startRescueRow(*this);
    }
}

void DialogueManager::procBattleRow() {
    switch (dialogueId) {
        case TUTORIAL_FIRST_BATTLE: return FirstBattleScript::procRow(*this);
        case TUTORIAL_ARTILLERY: return procArtilleryRow(*this);
        case TUTORIAL_RESCUE: return procRescueRow(*this);
    }
}

void DialogueManager::endBattleBox() {
    if (dialogueId == TUTORIAL_FIRST_BATTLE) FirstBattleScript::endBox(*this);
}

void DialogueManager::procBattleHighlight() {
    // While a tutorial runs the player can press just the lit button, so a row whose button can't
    // be used would hold him for good.
    if (!canBePressed(targetButton)) setNextStep();
}

void DialogueManager::endBattleHighlight() {
    // Otherwise the camera would stay on the unit that holdCameraOn() gave it.
    if (dialogueId == TUTORIAL_RESCUE) Battle::map().setTargetHold(false);
}
