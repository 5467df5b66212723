/*
 * Moves a civilian through walking, waiting and rescue. While he follows, calFollow checks after
 * each drawn motion whether he has fallen too far behind the leading hero or has reached safety.
 * startWaiting puts him in Stun, where checkHero counts down until the hero has fetched him, and
 * reachSafety ends the following and counts the rescue.
 */
#include "Classes/Game/Battle/Units/Kinds/PlayerHuman.h"

#include <cmath>

#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Battle/Units/MotionRows.h"
#include "Classes/Game/Dialogue/DialogueManager.h"
#include "engine/KSRandomUtility.h"

namespace {

enum Row { ROW_WALKS = 1, ROW_DIES = 2, ROW_WAITS = 7 };
// The rows of the rescue's tutorial that he ends.
enum TutorialRow { UNTIL_LEFT_BEHIND = 9, UNTIL_FETCHED = 11, UNTIL_RESCUED = 13 };

constexpr float placeBehindHero = 150;
constexpr float leftBehindDistance = 500;  // from that place
constexpr float fetchDistance = 200;
constexpr float safeX = 300;
constexpr float goneX = -200;

void endTutorialRow(TutorialRow row) {
    if (KSGraphics::Instance()->tutorialMode) DialogueManager::Instance()->goOnAfter(row);
}

}  // namespace

void PlayerHuman::setMotion(int newMotion) {
    // Stun is his waiting, which only the hero's coming ends, so a civilian who doesn't follow
    // never enters it.
    if (newMotion != MOTION_STUN || following) WaitingUnit::setMotion(newMotion);
}

void PlayerHuman::setMove() {
    if (!rescued) return Player::setMove();
    if (!graphics->getAniPause()) pos.x += walkStep();  // past the map's end
}

// ---- Drawing ----

void PlayerHuman::prePaint() {
    setScreenPos();
    drawFollowMarker(CommonHeroRow::MARKER_BELOW, lowerMarkerTicker);
}

void PlayerHuman::postPaint() { drawFollowMarker(CommonHeroRow::MARKER_ABOVE, upperMarkerTicker); }

void PlayerHuman::drawFollowMarker(int row, KSTicker& clock) {
    if (following) drawMarker(row, clock, 0x00FF00);
}

void PlayerHuman::drawMotion() {
    switch (motion) {
        case MOTION_IDLE:
        case MOTION_VICTORY: drawMotionIdle(); break;
        case MOTION_STUN: drawMotionStun(); break;
        case MOTION_DIE: drawMotionDie(); break;
        default: drawMotionWalk();
    }
    if (following) calFollow();
    // A rescued one leaves the map this way, as his own step in setMove doesn't stop at its edge.
    if (pos.x < goneX) removed = true;
}

void PlayerHuman::drawMotionWalk() {
    drawLoop(ROW_WALKS);
    setMove();
    drawHelp();
}

void PlayerHuman::drawMotionStun() {
    drawRow(ROW_WAITS);
    checkHero();
    drawHelp();
}

void PlayerHuman::drawMotionDie() {
    if (!drawRow(ROW_DIES)) return;

    removed = true;
    // Losing a civilian in the hero's care loses the battle. The death of others doesn't.
    if (following) Battle::manager().setState(BATTLE_LOST);
}

void PlayerHuman::drawHelp() { bubble.drawHelp(screenPos, unitScale, !isSetNamed("human_00")); }

void PlayerHuman::drawMapPos() {
    if (!following || !isDying()) drawMapDot(DOT_CIVILIAN);
}

// ---- Following ----

void PlayerHuman::calFollow() {
    drawProtectedMark();
    Player* const hero = Battle::units().mainHero;
    const bool stays = motion == MOTION_STUN || motion == MOTION_VICTORY || isDying();
    if (!hero || stays || graphics->getAniPause()) return;

    // The place is on the side the hero turns his back to. At a scale of 1, a hero at 1000 who
    // isn't flipped gives 850, and a civilian at 300 is 550 away from it and starts to wait.
    const float place =
        hero->pos.x + Battle::scaled(hero->facingFlipped ? placeBehindHero : -placeBehindHero);
    if (std::abs(place - pos.x) > Battle::scaled(leftBehindDistance)) startWaiting(*hero);
    // Comes last, so that reaching safety wins when both happen in one frame.
    if (pos.x < Battle::scaled(safeX)) reachSafety();
}

void PlayerHuman::startWaiting(Player& hero) {
    setMotion(MOTION_STUN);
    // From 5 to 9 seconds.
    waitTime = waitTotal = 5 + randomBelow(5);
    endTutorialRow(UNTIL_LEFT_BEHIND);
    hero.showEmoticon(EMOTICON_WORRIED);
}

void PlayerHuman::checkHero() {
    Player* const hero = Battle::units().mainHero;
    if (!hero) return;

    // Runs only while the hero is near, and keeps its rest when he goes away again.
    if (std::abs(hero->pos.x - pos.x) < Battle::scaled(fetchDistance)) waitTime -= graphics->frameTime;
    drawWaitTime();
    if (waitTime >= 0 || graphics->getAniPause()) return;

    waitTime = waitTotal = 0;  // stunned by a hit, he waits only for the hero to come near
    hero->showEmoticon(EMOTICON_HAPPY);
    setMotion(MOTION_WALK);
    endTutorialRow(UNTIL_FETCHED);
}

void PlayerHuman::reachSafety() {
    rescued = true;
    // With following off, calFollow is no longer called, so the rescue is counted once.
    following = minimapMarked = facingFlipped = false;
    setMotion(MOTION_WALK);

    StageInfo& stage = Battle::stage();
    ++stage.rescued;
    Battle::manager().setMissionMessage(MISSION_RESCUE);
    if (graphics->tutorialMode) return endTutorialRow(UNTIL_RESCUED);
    if (stage.rescued == stage.rescueTotal) Battle::manager().setState(BATTLE_WON);
}
