// In automatic play the leading hero keeps near the bus, the civilians and their booths.

#include <cmath>

#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Battle/Units/PlayerHero.h"
#include "engine/KSRandomUtility.h"

namespace {

// How near is near enough.
float busDistance() { return Battle::scaled(static_cast<float>(300 + randomBelow(50))); }
float civilianDistance() { return Battle::scaled(70); }
float boothDistance() { return Battle::scaled(3); }

}  // namespace

bool PlayerHero::isEscorting() const {
    return autoAdvance && isMainHero() && Battle::manager().state == BATTLE_RUNNING;
}

const Player* PlayerHero::busGuardProc() {
    const Player* const bus = Battle::units().guardedUnit;
    if (!bus || !isEscorting()) return nullptr;

    // The distance is drawn anew at each call, from 300 up to 349 before scaling, so he does not
    // stop at the same spot each time.
    followGoal(*bus, busDistance(), MOTION_TO_BUS);
    return bus;
}

// The farthest of them comes first.
const Player* PlayerHero::rescueModeProc() {
    if (!Battle::stage().isMode(STAGE_MODE_RESCUE) || !isEscorting()) return nullptr;

    const Player* goal = nullptr;
    const auto consider = [&goal](const Player* unit) {
        // The greatest x wins. At equal x the first one considered stays, so a civilian goes
        // before a booth.
        if (!goal || unit->pos.x > goal->pos.x) goal = unit;
    };
    for (const Player* const civilian : Battle::units().escortList) consider(civilian);
    for (const Player* const unit : Battle::units().all()) {
        if (unit->id() == OBJECT_RESCUE_BOOTH) consider(unit);
    }

    // A booth also uses the civilians' distance for setting out; only the walk itself goes on
    // until the smaller booth distance.
    if (goal) followGoal(*goal, civilianDistance(), MOTION_TO_RESCUE);
    return goal;
}

void PlayerHero::followGoal(const Player& goal, float distance, int walk) {
    // Without the test against walk, the motion would be set again in each frame of the way.
    const bool isFree = motion < MOTION_STUN && motion != walk && escortWait <= 0;
    if (isFree && std::abs(pos.x - goal.pos.x) > distance) setMotion(walk);
}

void PlayerHero::drawMotionComeCloseBus() { walkToGoal(busDistance()); }

void PlayerHero::drawMotionCitizenRescue() {
    walkToGoal(escortGoal && escortGoal->id() == OBJECT_RESCUE_BOOTH ? boothDistance() : civilianDistance());
}

// Once there he is free to fight for three seconds.
void PlayerHero::walkToGoal(float distance) {
    // Kept from before setMove(), to notice a step that jumps over the goal. With a goal at 102
    // and a distance of 3, a step from 98 to 106 ends 4 away, yet it has passed and counts as
    // arrived.
    const float before = pos.x;
    // A goal at a smaller x lies behind him, so he walks back to it.
    if (escortGoal) retreating = pos.x > escortGoal->pos.x;
    drawLoop(walkRow());
    setMove();
    // The goal may vanish on the way, and then he rests.
    if (!escortGoal) return setMotion(restingMotion());

    const float goal = escortGoal->pos.x;
    const bool hasPassed = (before > goal) != (pos.x > goal);
    if (!hasPassed && std::abs(pos.x - goal) > distance) return;

    escortWait = 3;
    setMotion(MOTION_WALK);
}
