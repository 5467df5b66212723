/*
 * Drives the bus to its goal near the left end, calls a truck after each stretch of road, and wins
 * the stage on arrival. While it is alive a frame draws and moves it first and checks its damage
 * after. Falling under half its HP stops it for the breaking row, after which it drives on with
 * the damaged look.
 */
#include "Classes/Game/Battle/Units/Kinds/PlayerSchoolBus.h"

#include <cmath>

#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Battle/Units/Kinds/PlayerTruck.h"

namespace {

enum Row { ROW_DRIVES = 0, ROW_DRIVES_DAMAGED = 1, ROW_BREAKS = 2, ROW_WRECK = 3 };

// A motion that this class alone handles. drawMotion tests for it before driving, so the bus
// stands still while it breaks.
constexpr int motionBreaking = 9999;
constexpr float truckDistance = 1000;
constexpr float goalX = 100;

}  // namespace

void PlayerSchoolBus::drawMotion() {
    if (isDying()) return drawMotionDie();
    if (motion == motionBreaking) return drawBreaking();
    drawMotionWalk();
    checkDamage();
}

// ---- Driving ----

void PlayerSchoolBus::drawMotionWalk() {
    const int row = damaged ? ROW_DRIVES_DAMAGED : ROW_DRIVES;
    if (motion == MOTION_VICTORY) {
        drawRow(row);
    } else {
        drawLoop(row);
        setMove();
    }

    if (distance > Battle::scaled(truckDistance)) {
        genZombie();
        distance = 0;
    }
    // One look per animation frame is enough, and spares a search through the units on each draw.
    if (ticker.main.newFrame) checkArrival();
    drawDistance();
}

void PlayerSchoolBus::setMove() {
    if (graphics->getAniPause()) return;

    // The step is negative on the way left, so its size is what counts towards the next truck.
    const float step = walkStep();
    distance += std::abs(step);
    setAddPos(step);
}

void PlayerSchoolBus::checkArrival() {
    const float goal = Battle::scaled(goalX);
    // With several buses, one that is still right of the goal holds the win back.
    const auto isOnItsWay = [goal](const Player* unit) { return isBus(unit->id()) && unit->pos.x > goal; };
    if (pos.x < goal && std::ranges::none_of(Battle::units().all(), isOnItsWay)) {
        Battle::manager().setState(BATTLE_WON);
    }
}

void PlayerSchoolBus::drawDistance() {
    constexpr int labelFrame = 3;
    constexpr int unitsPerMetre = 100;

    // The cast drops the fraction: an x of 1250 reads 12M.
    const std::string text = std::to_string(static_cast<int>(pos.x / unitsPerMetre)) + "M";
    graphics->drawAniOneObjStr(Battle::hud().gameUiAni, screenPos - Vec2{0, Battle::scaled(240)},
                               UI_ROW_DISTANCE, labelFrame, 0, text, nullptr);
}

void PlayerSchoolBus::genZombie() {
    if (Battle::manager().isDecided()) return;

    PlayerTruck::call();
    Battle::messages().addWarning(UI_ROW_TRUCK_BANNER);
    if (Player* const hero = Battle::units().mainHero) hero->showEmoticon(EMOTICON_ALARMED);
}

// ---- Damage ----

void PlayerSchoolBus::checkDamage() {
    if (damaged || get(PLAYER_HP) >= get(PLAYER_MAXHP) * 0.5) return;

    // The motion is locked and written directly, so that nothing interrupts the row;
    // endLockedMotion releases it in drawBreaking.
    canChangeMotion = false;
    motion = motionBreaking;
    ticker.reset(1);
}

void PlayerSchoolBus::drawBreaking() {
    if (!drawRow(ROW_BREAKS) || graphics->getAniPause()) return;

    damaged = true;
    endLockedMotion(MOTION_WALK);
}

void PlayerSchoolBus::drawMotionDie() {
    if (drawRow(ROW_WRECK) && guardMode && Battle::manager().guardLoss)
        Battle::manager().setState(BATTLE_LOST);
}
