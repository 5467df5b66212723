// How a unit moves along the map, and what stops it.

#include <algorithm>
#include <cmath>

#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Battle/Units/Player.h"
#include "app/GameCanvas.h"

namespace {

// Puts x on the near edge of a body when the wanted place lies beyond that edge.
bool stopAtBody(float& x, float wanted, float bodyX, const _HitRectF* body, bool fromLeft) {
    // A blocker without a body stops nothing.
    if (!body) return false;

    // The body's x counts from its owner's position. With bodyX 500, x -30 and width 60, a mover
    // from the left is held at 470 and one from the right at 530. Exactly on the edge is still
    // free.
    const float edge = bodyX + body->x + (fromLeft ? 0 : body->width);
    if (fromLeft ? wanted <= edge : wanted >= edge) return false;
    x = edge;
    return true;
}

// The limits of the battle's type.
void keepWithinArena(Player& unit) {
    const Player* const boss = Battle::units().boss;
    const float mapWidth = Battle::map().mapWidth;
    const float screenWidth = KSGraphics::Instance()->screenWidth;
    float& x = unit.pos.x;
    // The left bound wins if the two ever cross, as they can on a map narrower than both margins.
    // std::clamp would be undefined there.
    const auto limit = [&x](float left, float right) { x = std::max(left, std::min(x, right)); };

    switch (Battle::stage().type) {
        case BATTLE_HERO: return limit(0, mapWidth);
        case BATTLE_WORLD_BOSS:
            if (&unit == boss) x = std::max(x, screenWidth / 4);
            return;
        case BATTLE_INFINITY:
            if (GameCanvas::Instance()->isInBattle())
                limit(Battle::scaled(200), mapWidth - Battle::scaled(200));
            return;
        case BATTLE_GUILD_BOSS:
            // Everyone stays within half a screen of the boss: with the boss at 1000 and a screen
            // 800 wide, between 600 and 1400.
            if (boss) limit(boss->pos.x - screenWidth / 2, boss->pos.x + screenWidth / 2);
            return;
        default: return;
    }
}

// Each side is held at its own end of the map, and leaves by the other.
void checkEdges(Player& unit, bool movesLeft) {
    constexpr float enemyExit = -100;

    const float mapWidth = Battle::map().mapWidth;
    float& x = unit.pos.x;
    // The main hero is held at the right end as well, so the removal at the bottom never applies
    // to him.
    if (unit.enemySide || unit.isMainHero()) x = std::min(x, mapWidth);
    if (unit.enemySide) {
        // Only an enemy on its way left is removed, so one that comes in from beyond the left edge
        // survives its first steps.
        if (movesLeft && x < enemyExit) unit.removed = true;
        return;
    }
    x = std::max(x, 0.0f);
    if (x > mapWidth && Battle::stage().type != BATTLE_INFINITY) unit.removed = true;
}

}  // namespace

void Player::setScreenPos() { screenPos = Battle::map().toScreen(pos); }

// ---- Steps ----

void Player::setMove() {
    // Moves the unit by one frame: along its walk, or toward knockTargetX while a knock lasts. A
    // pause stops both, and the knock's clock with them.
    if (graphics->getAniPause()) return;
    if (!knockActive) {
        setAddPos(walkStep());
        return;
    }

    float x = pos.x;
    Battle::ease(x, knockTargetX, knockSpeed);
    // A knocked unit goes through setPos too, so walls and map limits hold for it as well.
    setPos(x);
    knockTime -= graphics->frameTime;
    // The knock ends within one scaled unit of its target or when its time is up. The time is
    // needed for a unit that a wall keeps from ever getting there.
    knockActive = knockTime >= 0 && std::abs(pos.x - knockTargetX) >= Battle::scaled(1);
}

float Player::walkStep() const {
    // The step length belongs to the frame being shown, so a frame with a step of 0 keeps the unit
    // on its spot.
    return walkStep(graphics->getFrameInfo(ani, aniIndex, ticker.main.frame, FRAME_STEP));
}

float Player::walkStep(int stepLength) const {
    const float speed = moveSpeed * buffFactor[BUFF_MV_SPEED] * setScale() * stepLength * 1.5f;
    // The direction comes from the flip of the shared graphics object, not from facingFlipped.
    return (graphics->draw.flip ? -speed : speed) * graphics->frameTime;
}

void Player::checkBackMove() {
    const eBattleType type = Battle::stage().type;
    if (type == BATTLE_HERO || type == BATTLE_INFINITY) retreatFromFront(1.2f);
}

// Sets retreating when the unit stands too close to its foremost opponent or beyond it. On the
// player's side, with a body 60 wide, a factor of 1.2 and the nearest opponent at 1000, that is
// from beyond 928. With no opponents the flag keeps its last value.
void Player::retreatFromFront(float bodyWidths) {
    if (opponents().empty()) return;

    // The start value lies at the far end, so that the first living opponent replaces it.
    float front = enemySide ? 0 : Battle::map().mapWidth * 10;
    for (const Player* const unit : opponents()) {
        if (unit == this || unit->isDying()) continue;
        front = enemySide ? std::max(front, unit->pos.x) : std::min(front, unit->pos.x);
    }
    const _HitRectF* const body = getHitRect();
    const float margin = body ? body->width * bodyWidths : 0;
    retreating = enemySide ? pos.x < front + margin : pos.x > front - margin;
}

// An enemy that the hero has left behind comes after him, faster and stronger.
void Player::checkTurn() {
    constexpr int rage = 15000;
    constexpr int rageMs = 70000;

    const Player* const hero = Battle::units().mainHero;
    if (!turnsToHero || !enemySide || !hero) return;
    turnTimer -= graphics->frameTime;
    if (turnTimer >= 0) return;

    // Sets with "hero" in their name are drawn facing right, all others facing left. The unit thus
    // faces left when a right-facing set is flipped or a left-facing one is not.
    const bool artFacesRight = ani && ani->name.find("hero") != std::string::npos;
    const bool facesLeft = facingFlipped == artFacesRight;
    // Positive when the hero is at its back: facing left at 400 with the hero at 600 gives 200.
    const float heroBehind = facesLeft ? hero->pos.x - pos.x : pos.x - hero->pos.x;
    if (heroBehind <= Battle::scaled(150)) return;

    facingFlipped = !facingFlipped;
    // Three seconds must pass before it can turn again, so it does not flip to and fro around the
    // hero.
    turnTimer = 3;
    // The buffs come with a turn from left to right only, not with the turn back.
    if (!facesLeft) return;
    addBuff(BUFF_SPEED, rage, rageMs, true);
    addBuff(BUFF_ATT, rage, rageMs, true);
}

// ---- What stops it ----

bool Player::setPos(float x) {
    // True means blocked. isBlocked has then already put the unit on the blocker's edge, and the
    // limits below are skipped.
    if (isBlocked(x)) return true;

    // The hero is shoved before pos.x changes, because the side he is on is judged from the unit's
    // old position.
    if (enemySide) {
        canChangePosCheckHero(Battle::units().chaseTarget, x);
        canChangePosCheckHero(Battle::units().boss, x);
    }
    // Must be read before pos.x is overwritten.
    const bool movesLeft = x < pos.x;
    pos.x = enemySide ? x : std::max(x, 0.0f);
    keepWithinArena(*this);
    // In a hero battle the arena has already clamped the unit to the map, so nobody leaves by an
    // edge.
    if (Battle::stage().type != BATTLE_HERO) checkEdges(*this, movesLeft);
    return false;
}

// The test itself moves the unit to the edge of what stops it. The search ends at the first
// blocker, so the order of the lists decides where it comes to stand.
bool Player::isBlocked(float x) {
    const PlayerManager& units = Battle::units();
    const auto blocks = [&](const Player* other) { return canChangePos(other, x); };
    const auto anyBlocks = [&](const auto& others) { return std::ranges::any_of(others, blocks); };

    if (!enemySide && anyBlocks(std::array{units.chaseTarget, units.boss, units.enemyBase, units.subGate})) {
        return true;
    }
    if (anyBlocks(enemySide ? units.myWalls : units.enemyWalls)) return true;
    // A confused unit is stopped by the walls of its own side too.
    return isConfused() && anyBlocks(enemySide ? units.enemyWalls : units.myWalls);
}

// True when the unit is stopped, with pos.x on the blocker's near edge. A step away from the
// blocker is free. Dying units and base units pass through everything.
bool Player::canChangePos(const Player* blocker, float x) {
    if (!blocker || blocker == this || isDying() || kind() == KIND_BASE_UNIT) return false;
    return stopAtBody(pos.x, x, blocker->pos.x, blocker->getHitRect(), blocker->pos.x > pos.x);
}

// What is chased or pursues shoves the hero along.
bool Player::canChangePosCheckHero(const Player* unit, float x) {
    Player* const hero = Battle::units().mainHero;
    // The caller offers the chase target and the boss in turn, and only the unit that is one of
    // them goes on.
    if (unit != this || !hero || hero == this) return false;
    // The hero's own place serves as the wanted one, so he moves only if the body at x would cover
    // him. With the hero at 300 and a body that starts 50 left of its unit, a step from 360 to 340
    // puts him at 290.
    return stopAtBody(hero->pos.x, hero->pos.x, x, getHitRect(), hero->pos.x < pos.x);
}
