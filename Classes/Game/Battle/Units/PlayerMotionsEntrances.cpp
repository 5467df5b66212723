// The motions in which a unit comes onto the field.

#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Battle/Units/MotionRows.h"
#include "Classes/Game/Battle/Units/Player.h"
#include "engine/KSRandomUtility.h"

namespace {

constexpr int rowFromAbove = 11;  // of zombies that dive or drop off the screen's glass

enum DescentPhase { DESCENT_FALLS = 0, DESCENT_LANDS = 1 };

// Most just walk in.
int bossEntranceRow(const Player& boss) {
    if (boss.isSetNamed("zombie9")) return 11;
    if (boss.isSetNamed("boss03")) return 17;
    return UnitRow::WALK;
}

}  // namespace

// A hero plays row 13 and army units and zombies their idle row. Other kinds play whatever row
// aniIndex already holds. drawRow answers true once the row has ended, and only then does the
// motion change.
void Player::drawMotionGen() {
    constexpr int heroRow = 13;

    if (isHero()) aniIndex = heroRow;
    if (kind() == KIND_UNIT || kind() == KIND_ZOMBIE) aniIndex = UnitRow::IDLE;
    if (drawRow(aniIndex)) setMotion(Battle::manager().isPlaying() ? restingMotion() : MOTION_IDLE);
}

void Player::drawMotionGenUnderGround() {
    if (!drawRow(UnitRow::ZOMBIE_RISE)) return;
    // A mutating zombie never walks. When its rise ends, the next id takes its place at the same
    // spot and level, and the old unit is marked as removed.
    if (id() != ZOMBIE_MUTATING) return setMotion(MOTION_WALK);

    Battle::units().addEnemy(ZOMBIE_MUTATING + 1, get(PLAYER_LEVEL), 1, pos);
    removed = true;
}

void Player::drawMotionGetOff() {
    if (drawRow(aniIndex)) setMotion(MOTION_WALK);
}

void Player::drawMotionBossGen() {
    if (drawRow(bossEntranceRow(*this))) setMotion(MOTION_IDLE);
    // The step comes after the draw and is taken in each frame of the entrance, the last one
    // included.
    setMove();
}

// ---- From the sky ----

void Player::drawMotionGenAirGenAirborne() {
    if (id() == ZOMBIE_AIRBORNE) return drawDescent(8, 9);
    if (id() == UNIT_PARATROOPER) return drawDescent(13, 14);
    drawDive();
}

// It floats down from savedY, ever more slowly.
void Player::drawDescent(int fallRow, int landingRow) {
    if (motionPhase == DESCENT_LANDS) {
        if (drawRow(landingRow)) setMotion(MOTION_WALK);
        return;
    }

    aniIndex = fallRow;
    // pos is the landing place from the start. Only the drawn height changes, which is why savedY
    // stands in for pos.y here.
    drawAni(ani, Battle::map().toScreen({pos.x, savedY}), fallRow, ticker);
    // The slack of ten units, at the unit's scale, ends the slow tail of the descent. With pos.y
    // 300 and scale 1 it falls while savedY is below 290, and at 290 the landing row is due.
    invisible = static_cast<int>(savedY + unitScale * 10) < static_cast<int>(pos.y);
    if (!invisible) setPhase(DESCENT_LANDS);
    if (!graphics->getAniPause()) Battle::ease(savedY, pos.y, 1);
}

void Player::drawDive() {
    constexpr int impactFrame = 5;

    invisible = true;
    const bool ended = drawRow(rowFromAbove);
    // A slow frame can skip frame 5, so any later one counts too. The phase makes sure that the
    // ground is struck once only.
    if (motionPhase == DESCENT_FALLS && ticker.main.frame >= impactFrame) {
        motionPhase = DESCENT_LANDS;
        strikeGround(impactFrame);
    }
    // If something has given the unit another motion meanwhile, that one stands.
    if (ended && motion == MOTION_GEN_AIRBORNE) setMotion(MOTION_WALK);
}

// Hits every opponent within the area of the given frame and knocks it down. As in checkHit,
// hitFrame and damageInfo are filled before the first hit goes out.
void Player::strikeGround(int frame) {
    hitFrame = frame;
    damageInfo = getDamage(nullptr);
    const _HitRectF* const area = graphics->getHitRect(ani, aniIndex, frame, HIT_PLAIN, facingFlipped);
    for (Player* const unit : opponents()) {
        if (!canReach(area, *unit)) continue;

        setHit(unit, nullptr);
        unit->knockDown(HIT_KNOCK_DOWN);
    }
}

// ---- Over the screen's glass: an effect stands in for it until it lands ----

void Player::drawMotionGenOnScreen() {
    // Between the start and the landing nothing is drawn for the unit itself.
    if (motionPhase == GEN_ON_SCREEN_STARTS) return flyOverScreen();
    if (motionPhase != GEN_ON_SCREEN_LANDED) return;

    aniIndex = rowFromAbove;
    if (graphics->drawAni(ani, screenPos, aniIndex, &ticker)) setMotion(MOTION_WALK);
}

void Player::flyOverScreen() {
    constexpr int firstRow = 30;

    const int row = firstRow + randomBelow(2);
    FX* const effect = Battle::effects().addFX(FX_GEN_ON_SCREEN, ani, row, FX::playOnce, pos, 1, true);
    // Without an effect there would be nothing to wait for, so the unit walks at once.
    if (!effect) return setMotion(MOTION_WALK);

    const bool fromLeft = randomBelow(10) < 5;
    // The effect starts 0, 50 or 100 units, at the unit's scale, to the left or right of the
    // screen's middle.
    const float offset = randomBelow(3) * 50 * setScale();
    effect->flip = fromLeft;
    effect->screenPos = {graphics->screenWidth / 2 + (fromLeft ? -offset : offset), graphics->screenHeight};
    effect->genUnit = this;
    effect->elapsed = static_cast<float>(2 + randomBelow(5));
    // Leaves the starting phase, or the next frame would launch a second effect.
    setPhase(GEN_ON_SCREEN_WAITS);
}
