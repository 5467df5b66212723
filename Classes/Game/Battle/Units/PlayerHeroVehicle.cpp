// The vehicle is flown in and waits. The hero boards it, it leads in his place, and he gets
// off when it is destroyed.

#include <utility>

#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Battle/Units/MotionRows.h"
#include "Classes/Game/Battle/Units/PlayerHero.h"
#include "Classes/Game/Dialogue/DialogueManager.h"

namespace {

enum VehicleRow {
    VEHICLE_CARRIED = 27,
    VEHICLE_CARRIER_LEAVES = 28,
    VEHICLE_DROPS = 29,
    VEHICLE_WAITS = 30,
    VEHICLE_STARTS = 31,
};
enum ArrivalPhase { ARRIVAL_APPROACHES = 0, ARRIVAL_DROPS = 1 };

constexpr float riderX = -2000;  // off the map

// Called when the lead changes hands, in both directions: from drawMotionVehicleReadyOk() for the
// vehicle and from dropRider() for the hero.
void showOnHud(Player& leader, bool isVehicle) {
    InGameUI& hud = Battle::hud();
    hud.setNormalModeHeroInfo(&leader, true);
    hud.renewFooterUI();
    hud.vehicleReady = isVehicle;
}

}  // namespace

void PlayerHero::drawMotionGenVehicle() {
    const auto above = [this](float height) { return screenPos - Vec2{0, height * setScale()}; };

    if (motionPhase == ARRIVAL_APPROACHES) {
        // Moves by time, not by frame: at 60 frames a second this is about 3.3 units each, before
        // scaling.
        if (!graphics->getAniPause()) pos.x += Battle::scaled(200) * graphics->frameTime;
        aniIndex = VEHICLE_CARRIED;
        drawAni(ani, above(250), aniIndex, ticker);
        if (pos.x <= driveInX) return;

        secondTicker.reset(1);
        return setPhase(ARRIVAL_DROPS);
    }

    // Carrier and vehicle are drawn together, each on its own ticker. Only the end of the
    // vehicle's drop ends the arrival.
    drawAni(ani, above(200), VEHICLE_CARRIER_LEAVES, secondTicker);
    if (!drawRow(VEHICLE_DROPS)) return;
    Battle::map().setZoom(1, 1, 1, MapManager::noReturn);
    setMotion(MOTION_VEHICLE_WAITS);
}

void PlayerHero::drawMotionVehicleReady() {
    drawRow(VEHICLE_WAITS);

    const PlayerManager& units = Battle::units();
    // Boarding needs a leading hero, nobody riding yet, and the hero standing within the vehicle's
    // width. Otherwise a mere pointer is drawn over it.
    const bool canBoard = units.mainHero && !units.ridingHero && spans(units.mainHero->pos.x);
    graphics->drawAni(Battle::hud().gameUiAni, gaugePos(), canBoard ? UI_ROW_BOARDING_PROMPT : UI_ROW_POINTER,
                      &thirdTicker);
    if (canBoard && isTutorialAt(STEP_BOARD)) DialogueManager::Instance()->drawPointingHand(screenPos);
}

void PlayerHero::drawMotionRideVehicle() {
    if (!drawRow(HeroRow::GET_IN) || graphics->getAniPause()) return;

    // Done before the vehicle is looked up, so that without one he simply stands idle and keeps
    // the lead.
    setMotion(MOTION_IDLE);
    PlayerManager& units = Battle::units();
    Player* const vehicle = units.vehicle;
    if (!vehicle) return;

    // The hero is not removed while he rides. He is parked at riderX and remembered in ridingHero,
    // from where dropRider() fetches him back.
    units.ridingHero = this;
    units.mainHero = vehicle;
    pos.x = riderX;
    initHPGauge();
    vehicle->invisible = false;
    vehicle->initHPGauge();
    vehicle->setMotion(MOTION_VEHICLE_STARTS);
    vehicle->canChangeMotion = false;  // thrown down now, it would never take over
    if (isTutorialAt(STEP_BOARD)) DialogueManager::Instance()->setNextStep();
}

void PlayerHero::drawMotionVehicleReadyOk() {
    if (!drawRow(VEHICLE_STARTS) || graphics->getAniPause()) return;

    autoAdvance = false;
    // From now on it is the leader and no longer the vehicle to be boarded. The test spares the
    // pointer if it names another one.
    if (Battle::units().vehicle == this) Battle::units().vehicle = nullptr;
    endLockedMotion(MOTION_IDLE);
    // If it was destroyed while starting, it must not take over the HUD.
    if (isDying()) return;

    // This acts on mainHero, which drawMotionRideVehicle() has already set to the vehicle.
    Battle::units().setHeroAutoPlay(Battle::hud().autoHero);
    showOnHud(*this, true);
    DialogueManager::Instance()->setNextStep();
}

void PlayerHero::dropRider() {
    PlayerManager& units = Battle::units();
    // Needs a rider, as the pointer is used without a test. Emptying ridingHero also lets
    // vehicleAt() find a vehicle again.
    Player& hero = *std::exchange(units.ridingHero, nullptr);
    units.mainHero = &hero;
    autoAdvance = true;

    hero.pos = pos;
    hero.removed = false;
    hero.turnedBack = hero.facingFlipped = false;  // a finger may have walked him back to the vehicle
    // Must come after the new position, since it copies pos.x into knockTargetX. Before it, the
    // target would still be the parking place at -2000.
    hero.resetKnockBack();
    hero.initHPGauge();
    // The lock has to be lifted before setMotion(), or he could be kept from getting off.
    hero.canChangeMotion = true;
    hero.setMotion(MOTION_GET_OFF);
    showOnHud(hero, false);
    // Both values are set at once, so that the gauge starts at his own HP instead of sliding
    // there.
    hero.hpShown = hero.hpLag = static_cast<float>(hero.get(PLAYER_HP));
    units.setHeroAutoPlay(Battle::hud().autoHero);  // the player may have switched it during the ride
}
