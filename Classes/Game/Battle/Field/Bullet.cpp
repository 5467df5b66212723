/*
 * Flies what units fire and finds out whom it meets. A shooter calls init, then setHitEffect and
 * setTargetPos, because init resets the effect and the heading that those two set. From then on
 * paint runs each frame: it moves the bullet, tests for hits, checks for arrival and draws. Damage
 * is done either by the bullet or by the effect that it leaves, as dealsDamage says. Once finish
 * has set ending, the bullet stays just for its particles.
 */
#include "Classes/Game/Battle/Field/Bullet.h"

#include <algorithm>
#include <cmath>

#include "Classes/Game/Battle/Battle.h"
#include "engine/KSMath.h"
#include "engine/KSRandomUtility.h"

namespace {

constexpr double damageAfterHit = 0.9;
constexpr int blockingHero = 3;  // his first skill stops what rolls

// The zone of this row rains its effects on a stretch ahead.
constexpr int barrageRow = 19;
constexpr int barrageFirstFrame = 10;
constexpr float barrageDistance = 360;

bool stopsRolling(const Player& unit) {
    return unit.getShieldBuffLive() || (unit.id() == blockingHero && unit.motion == MOTION_SKILL_1);
}

// Whether two stretches of this length, from these two places on, overlap in whole pixels.
bool overlap(float a, float b, float length) {
    // Two stretches overlap when together they cover less than both lengths. With length 10,
    // starts at 10 and 14 cover 14, which is under 20; starts at 10 and 20 cover exactly 20 and
    // merely touch.
    const int span = static_cast<int>(std::max(a, b) + length) - static_cast<int>(std::min(a, b));
    return static_cast<float>(span) < 2 * length;
}

}  // namespace

// ---- Firing ----

void Bullet::init(int attackType, KSAnimationInfo* set, int setRow, Vec2 position, Player& shooter) {
    // Reads attackType because the member type still holds the value from the slot's previous use.
    start(set ? set : Battle::bullets().sharedAni, setRow, position, attackType != ATTACK_BULLET_ZONE);
    type = attackType;
    owner = &shooter;
    hitsOwnSide = shooter.enemySide;
    flip = isZone();
    // A shell ends at its first hit with this value. A rolling bullet needs a budget of its own
    // after init, since below 1 it ends at the first unit it considers.
    hitBudget = -1;
    speed = 1;
    angle = 0;
    turnSpeed = 0.1f;
    steered = ending = false;
    // Slots are reused, so victims of an earlier shot would otherwise be spared by this one.
    victims = {};
    effectAni = Battle::effects().sharedAni;
    effectRow = 0;
    effectScale = 1;
}

void Bullet::setHitEffect(KSAnimationInfo* set, int setRow, float size) {
    if (set) effectAni = set;
    effectRow = setRow;
    effectScale = size;

    const KSSubAnimation* const found = effectAni ? effectAni->row(effectRow) : nullptr;
    // One area in any frame hands the damage over to the effect. A row that isn't found leaves it
    // with the bullet.
    dealsDamage = !found || std::ranges::all_of(found->frames,
                                                [](const FRAMEINFO& frame) { return frame.areas.empty(); });
}

void Bullet::setTargetPos(Vec2 place) {
    targetPos = place;
    setCurrentRadian();
    setTurnSpeed();
}

void Bullet::setCurrentRadian() {
    angle = std::atan2(targetPos.y - pos.y, targetPos.x - pos.x);
    if (!isRolling()) return;

    const int degrees = static_cast<int>(angle * 180 / pi);
    const int level = targetPos.x < pos.x ? 180 : 0;
    const int kept = std::clamp(degrees, level - 5, level + 10);
    // Keeps what rolls nearly level. Toward the right the limits are -5 and 10 degrees, so a slope
    // of 30 becomes 10, while one of 7.5 stays exactly as it was.
    if (kept != degrees) angle = static_cast<float>(kept) * pi / 180;
}

void Bullet::setTurnSpeed() {
    const float distance = std::hypot(targetPos.x - pos.x, targetPos.y - pos.y);
    // The nearer the target, the faster the turn: at 200 scaled pixels it is 0.1 radians a second.
    // At distance 0 the previous value stays, which avoids a division by zero.
    if (distance > 0) turnSpeed = Battle::scaled(20) / distance;
}

// Clears pointers to a unit that goes away. Its place among the victims becomes free for another.
void Bullet::forget(const Player* unit) {
    if (owner == unit) owner = nullptr;
    std::ranges::replace(victims, unit, nullptr);
}

// ---- A frame ----

bool Bullet::paint() {
    const bool acts = !ending && !isPaused();
    if (acts && !isZone()) move();
    screenPos = Battle::map().toScreen(pos);

    if (acts && isZone()) procZone();
    if (acts && !isZone()) {
        // The area is fetched just when a new animation frame begins, so units are tested once per
        // frame of the animation and not once per painted frame.
        const _HitRectF* const rect = isNewFrame() ? getRectForAttack(row, ticker.main.frame) : nullptr;
        if (rect) hitUnits(*rect);
        // hitUnits may have finished the bullet already; without this second look at ending, it
        // would leave another effect here.
        if (!ending && !isRolling() && hasArrived(rect)) {
            addHitEffect(effectAni, pos);
            finish();
        }
    }

    if (!ending) draw();
    if (ending && !playOutParticles(screenPos)) return true;
    return pos.x < 0 || pos.x > Battle::map().mapWidth;
}

void Bullet::move() {
    // Without steering the speed is a distance per frame; with it, a distance per second, hence
    // the frame time below.
    float step = speed;
    if (steered) {
        angle = turned(angle, targetPos - pos, turnSpeed * graphics->frameTime);
        step *= graphics->frameTime;
    }
    pos = pos + Vec2{std::cos(angle), std::sin(angle)} * step;
}

void Bullet::draw() {
    const KSDrawGuard guard(*graphics);
    graphics->setAniRotate(isZone() ? 0 : angle * 180 / pi);
    graphics->setAniFlip(isZone() && flip);
    graphics->setAniSize(Battle::map().zoom * scale);
    graphics->setAniCostume(costume);

    const bool played = playRow(ani, screenPos, row);
    // One without a speed would stay for the whole battle.
    if (played && (isZone() || speed == 0)) finish();
}

void Bullet::finish() {
    ending = true;
    ticker.stopParticle();
}

// ---- Hits ----

void Bullet::hitUnits(const _HitRectF& rect) {
    for (Player* const unit : struckSide()) {
        // A hit on one unit can finish the bullet, and the units after it must then be left alone.
        if (ending) return;
        if (!hitCheck(*unit, rect)) continue;

        const bool sparksOnVictim = type == ATTACK_BULLET_STRAIGHT;
        addHitEffect(effectAni, sparksOnVictim ? unit->randomBodyPoint() : pos);
        // One blast strikes everybody in its areas, so a single hit uses the bullet up. A straight
        // one puts an effect on each victim instead and keeps its budget.
        if (!dealsDamage && !sparksOnVictim) hitBudget = 0;
        if (hitBudget < 1 && type != ATTACK_BULLET_PIERCING) finish();
    }
}

bool Bullet::hitCheck(Player& unit, const _HitRectF& rect) {
    if (&unit == owner || unit.isDying() || !unit.getHitRect()) return false;
    if (std::ranges::find(victims, &unit) != victims.end()) return false;
    // Comes before the test of place, so a spent piercing bullet ends at the next living unit in
    // the list that it hasn't hit, near or far. With a budget of 2 it hits two units and then ends
    // here.
    if (isRolling() && hitBudget < 1) {
        finish();
        return false;
    }
    if (!unit.canHit() || !meets(unit, rect)) return false;

    if (isRolling()) --hitBudget;
    setHit(unit);
    return true;
}

bool Bullet::meets(const Player& unit, const _HitRectF& rect) const {
    const float left = pos.x + rect.x;
    // What rolls compares just the x of the unit's position, edges excluded: at x 100, an area
    // from -20 with width 40 reaches units between 80 and 120.
    if (isRolling()) return left < unit.pos.x && unit.pos.x < left + rect.width;
    // A shell must also have its target inside the area, so units it flies over on the way are not
    // hit.
    return pos.y > unit.pos.y && KSMath::isCollisionRect(targetPos - pos, rect, 1) &&
           unit.liesIn(rect, pos, 1);
}

bool Bullet::hasArrived(const _HitRectF* rect) const {
    // Needs no area, so it can end the flight between two animation frames as well.
    if (pos.y > targetPos.y) return true;
    return rect && overlap(pos.x + rect->x, targetPos.x + rect->x, rect->width) &&
           overlap(pos.y + rect->y, targetPos.y + rect->y, rect->height);
}

void Bullet::setHit(Player& unit) {
    if (dealsDamage) {
        if (unit.isOutOfReach()) return;
        hurt(unit);
    }

    // Done after the hit, so the first victim takes the full damage and later ones less.
    damage.scale(damageAfterHit);
    if (isRolling() && stopsRolling(unit)) finish();
    const auto free = std::ranges::find(victims, nullptr);
    // With all ten places taken the unit isn't noted, and a later frame may hit it again.
    if (free != victims.end()) *free = &unit;
}

void Bullet::hurt(Player& unit) {
    const Player::Damage taken = unit.getTotalDamage(damage);
    unit.showDamage(-taken.amount, taken.critical);
    if (!land(unit, taken.amount) && !damage.noEffects && owner) owner->stealLife(damage.damage);
}

void Bullet::procZone() {
    if (!isNewFrame()) return;

    if (row != barrageRow) {
        const _HitRectF* const rect = getRectForAttack(row, ticker.main.frame);
        if (rect) addHitEffect(effectAni, pos + Vec2{rect->centerX, 0});
        return;
    }
    if (!ani || ticker.main.frame < barrageFirstFrame) return;

    // The sideways offset is 100, 200 or 300 to either side and never 0; the other one is -50, 0
    // or 50. Both then grow with the set's scale.
    const int stride = randomBelow(2) == 0 ? 100 : -100;
    const int x = (randomBelow(3) + 1) * stride;
    const int y = (randomBelow(3) - 1) * 50;
    const Vec2 centre = pos + Vec2{hitsOwnSide ? -barrageDistance : barrageDistance, 0};
    FX* const effect = addHitEffect(nullptr, centre + Vec2{x * ani->scale, y * ani->scale});
    if (effect) effect->showsDamage = false;
}

FX* Bullet::addHitEffect(KSAnimationInfo* set, Vec2 place) {
    FX* const effect = Battle::effects().addFX(FX_NORMAL, set, effectRow, FX::playOnce, place, effectScale);
    if (!effect) return nullptr;

    passOn(*effect);
    // Either the bullet or its effect strikes, not both, so that a hit isn't counted twice.
    effect->setCanHitCheck(!dealsDamage);
    return effect;
}
