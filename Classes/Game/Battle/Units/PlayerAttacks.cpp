// What a hit frame does, by its attack type.

#include <algorithm>
#include <cstdlib>
#include <numbers>

#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Battle/Units/Player.h"
#include "Classes/Game/Data/DesignTables.h"
#include "engine/KSMath.h"
#include "engine/KSRandomUtility.h"

namespace {

// Turns one hit frame of a unit's attack into its result: a direct strike, a bullet, an effect
// loaded with damage, a buff, a heal, a push or pull, or new units. execute picks the handler by
// the hit's type, and most handlers test opponents against the hit's rectangle. Bullets and
// effects are given their damage data here and carry it on by themselves. Spawning outlasts the
// frame: doTYPE_ATT_GEN fills an entry of spawnRuns, and procSpawns counts it down on later calls.
// Both end in doScheduleGen, which places a single unit.
constexpr int cloneSkill = 2019;
constexpr int diggingSpawn = 10127;    // rises from the ground
constexpr int appearingSpawn = 1809;   // has an entrance of its own
constexpr float arcSpeedFactor = 70;   // from a frame to a second
constexpr int randomStrikeTries = 51;  // to find a target

Vec2 anchorOf(const _HitRectF& rect) { return {rect.centerX, rect.centerY}; }

float secondsOf(const SkillInfo& skill) { return skill.get(SKILL_DURATION) / 1000.0f; }

// Resistance is no chance here: below 10000 it does not hinder a push or pull at all, and from
// 10000 on it stops both.
bool canBeMoved(const Player& unit) { return unit.get(PLAYER_RES_KNOCKBACK) < 10000; }

}  // namespace

// A type without a case does nothing.
void Player::execute(const FrameHit& hit) {
    switch (hit.type()) {
        case ATTACK_NORMAL:
        case ATTACK_EXPLODE: return doTYPE_ATT_NORMAL(hit);
        case ATTACK_BULLET_STRAIGHT:
        case ATTACK_BULLET_SHELL:
        case ATTACK_BULLET_ARC:
        case ATTACK_BULLET_PIERCING:
        case ATTACK_BULLET_ZONE: return doTYPE_ATT_ADD_BULLET(hit);
        case ATTACK_EFFECT: return doTYPE_ATT_ADD_EFFECT(hit);
        case ATTACK_CLONE: return doTYPE_ATT_ADD_PLAYER(hit);
        case ATTACK_TEAM_BUFF: return applyBuffToMyTeam(hit.skill, hit.rect);
        case ATTACK_SPAWN: return doTYPE_ATT_GEN(hit);
        // Goes to the stored target without testing the rectangle or looking for others in reach.
        case ATTACK_TARGET: return setHit(target, hit.skill);
        case ATTACK_HEAL: return healTarget(hit);
        case ATTACK_PUSH: return doTYPE_ATT_ENEMY_MOVE(hit);
        case ATTACK_RANDOM_STRIKES: return doTYPE_ATT_ENEMY_TARGET_ANI_ATTACK(hit);
        case ATTACK_PULL: return doTYPE_ATT_ENEMY_FORCED_MOVE(hit);
    }
}

void Player::gainCombo() {
    // Skills and other motions do not feed the combo, nor do units that are not heroes.
    if (motion != MOTION_ATTACK_1 || !isHero()) return;

    // The gauge is a float, so it is brought to a whole number before one is added. With comboMax
    // at 10, a full gauge goes to 11 and is cut back to 10.
    comboGauge = std::min(static_cast<float>(KSMath::round(comboGauge, 0)) + 1, comboMax);
    // Restarts with every gain, even when the gauge was already full.
    comboTimer = comboTime;
    // The gauge has grown for any hero by now; from here on it is about display, which is for the
    // main hero while autoAdvance is off.
    if (!isMainHero() || autoAdvance) return;

    if (comboGauge < comboMax) {
        Battle::messages().addComboMessage(static_cast<int>(comboGauge));
    } else {
        Battle::messages().addMaxComboMessage();
    }
    Battle::hud().showHeroComboGaugeEffect();
}

// Gives an effect that belongs to this unit but holds no damage until the caller arms it. The
// result is null when none could be added, so callers check it.
FX* Player::addHitEffect(const FrameHit& hit, Vec2 place) {
    FX* const effect = Battle::effects().addOnce(hit.value(FRAME_EFFECT_ROW), ani, place, hit.effectScale());
    if (!effect) return nullptr;

    effect->owner = this;
    // "Own" means the player's side, not the owner's: an effect of an enemy unit gets true and so
    // strikes the player's units.
    effect->hitsOwnSide = enemySide;
    effect->flip = facingFlipped;
    return effect;
}

// ---- At close range ----

void Player::doTYPE_ATT_NORMAL(const FrameHit& hit) {
    // Comes before the search for targets, so a swing that meets nobody counts too.
    gainCombo();

    const int knockBack = getKnockBack(nullptr);
    // Tested after each strike, so a count of 0 still lets one opponent be hit, and a count of 3
    // ends the loop after the third.
    int left = hit.targets();
    for (Player* const unit : opponents()) {
        if (!canReach(&hit.rect, *unit) || !mayAttack(*unit)) continue;
        // One opponent in reach sets it off, and the loop must end there, as explode changes this
        // unit's own place and motion. With nobody in reach there is no explosion.
        if (hit.type() == ATTACK_EXPLODE) return explode(hit);

        setHit(unit, hit.skill);
        unit->knockDown(hit.rect.type, knockBack);
        addHitEffect(hit, unit->randomBodyPoint());
        if (--left <= 0) return;
    }
}

void Player::explode(const FrameHit& hit) {
    // Moves the unit itself, so the blast and the motion that follows share the new place.
    pos.x += hit.rect.x;
    const int row = hit.value(FRAME_EFFECT_ROW);
    // Without an effect no damage is dealt, yet the unit still recovers or dies below.
    if (FX* const blast = Battle::effects().addOnce(row, nullptr, pos, hit.effectScale())) {
        blast->owner = this;
        blast->hitsOwnSide = enemySide;
        blast->arm(getDamage(nullptr));
    }

    // The bombers end with their recovery.
    if (id() == ZOMBIE_BOMBER || id() == ZOMBIE_HEAVY_BOMBER) return setPhase(PHASE_RECOVERY);
    setMotion(MOTION_DIE);
}

void Player::healTarget(const FrameHit& hit) {
    if (!target) return;

    // The spread is taken off the attack value: with 100 and a spread of 20, the amount lies
    // between 81 and 100.
    int amount = get(PLAYER_ATT) - randomBelow(get(PLAYER_ATT_SPREAD));
    // A ratio of 0 means none is set and leaves the amount whole. Otherwise 10000 is the full
    // amount, so 80 at a ratio of 5000 becomes 40.
    if (const int ratio = hit.value(FRAME_DAMAGE_RATIO)) amount = scaleAmount(amount, ratio / 10000.0);
    target->heal(amount, 1, hit.value(FRAME_EFFECT_ROW));
    if (!enemySide) target->showEmoticon(EMOTICON_HAPPY);
}

// ---- Bullets ----

void Player::doTYPE_ATT_ADD_BULLET(const FrameHit& hit) {
    gainCombo();

    const auto& frameAreas = hit.frame.areas;
    const auto first =
        std::ranges::find_if(frameAreas, [](const AREAINFO& area) { return area.type <= HIT_ANCHOR; });
    // The first area up to HIT_ANCHOR serves as the range in which all bullets of this frame look
    // for a target. It is null when the frame has no such area.
    const _HitRectF* const range = first == frameAreas.end() ? nullptr : getRect(&*first);
    for (const AREAINFO& area : frameAreas) {
        // An area of this type also satisfies the search above, so range cannot be null here.
        if (area.type == HIT_ANCHOR) addTargetEffect(hit, *range);
        // Each origin is a muzzle of its own: a frame with three of them fires three bullets.
        if (area.type == HIT_ORIGIN) fireBullet(hit, *getRect(&area), range);
    }
}

void Player::addTargetEffect(const FrameHit& hit, const _HitRectF& range) {
    const Player* const victim = findOpponent(&range);
    // Centres on the victim's body. With no victim, aimWithin finds none either and gives the far
    // end of the range.
    const Vec2 place = victim ? victim->pos + anchorOf(*victim->getHitRect()) : aimWithin(range);
    if (FX* const effect = addHitEffect(hit, place)) effect->arm(damageInfo, hit.skill);
}

// The ground below the first opponent in there, or else at the range's far end.
Vec2 Player::aimWithin(const _HitRectF& range) const {
    if (const Player* const victim = findOpponent(&range)) {
        return victim->pos + Vec2{victim->getHitRect()->centerX, 0};
    }
    // The sign of the centre tells which way the range points. One from 100 to 300 ends at 300,
    // while one from -300 to -100 ends at -300.
    return pos + Vec2{range.centerX < 0 ? range.x : range.x + range.width, 0};
}

void Player::fireBullet(const FrameHit& hit, const _HitRectF& muzzle, const _HitRectF* range) {
    Bullet* const bullet = Battle::bullets().findEmtpy();
    // With no free bullet the shot is dropped.
    if (!bullet) return;

    // Its muzzle may be beyond the edge of the map, where a bullet ends at once.
    Vec2 start = pos + anchorOf(muzzle);
    start.x = std::clamp(start.x, 0.0f, Battle::map().mapWidth);

    const int row = hit.value(FRAME_BULLET_ROW);
    const int effectRow = hit.value(FRAME_EFFECT_ROW);
    // The sign of the row picks the animation set: -3 is row 3 of this unit's own set, and 3 is
    // passed on with no set. The hit effect below follows the same rule.
    bullet->init(hit.type(), row < 0 ? ani : nullptr, std::abs(row), start, *this);
    bullet->setHitEffect(effectRow < 0 ? ani : nullptr, std::abs(effectRow), hit.effectScale());
    bullet->speed = setScale() * hit.value(FRAME_BULLET_SPEED);
    bullet->hitBudget = hit.targets();
    bullet->scale = unitScale;
    bullet->flip = facingFlipped;
    bullet->costume = get(PLAYER_COSTUME);

    bullet->carry(damageInfo, hit.skill);
    // Other hits keep what carry gave them; an active skill also marks the bullet with its slot
    // and this unit's knock back.
    if (hit.skill && hit.skill->get(SKILL_CLASS) == KIND_ACTIVE_SKILL) {
        bullet->damage.attackType = hit.slot;
        bullet->damage.knockBack = getKnockBack(nullptr);
    }

    // Must come before launch, which replaces the target for straight and piercing bullets.
    // Without a range the bullet aims at the unit's own position.
    bullet->setTargetPos(range ? aimWithin(*range) : pos);
    launch(*bullet, hit.value(FRAME_BULLET_ANGLE));
}

// Settles what differs by type, after fireBullet has set the rest. Shells need nothing more and
// pass through unchanged.
void Player::launch(Bullet& bullet, int degrees) const {
    switch (bullet.type) {
        case ATTACK_BULLET_ARC:
            bullet.steered = true;
            // Mirrors the angle when facing the other way: 60 degrees become 480, which is a full
            // turn plus 120.
            bullet.angle = (facingFlipped ? 540 - degrees : degrees) * std::numbers::pi_v<float> / 180;
            // Both rates are multiplied in place, so launching the same bullet twice would apply
            // the factor twice.
            bullet.speed *= arcSpeedFactor;
            bullet.turnSpeed *= arcSpeedFactor;
            break;
        case ATTACK_BULLET_STRAIGHT:
        case ATTACK_BULLET_PIERCING:
            // A point one step away, which gives a level direction and not a place to stop. It
            // lies to the left when the facing and shotDirection differ, and to the right when
            // they agree.
            bullet.setTargetPos(bullet.pos + Vec2{facingFlipped != shotDirection ? -1.0f : 1.0f, 0});
            break;
        // Takes the height of the unit's position in place of the muzzle's.
        case ATTACK_BULLET_ZONE: bullet.pos.y = pos.y; break;
    }
}

// ---- Effects that hit ----

void Player::doTYPE_ATT_ADD_EFFECT(const FrameHit& hit) {
    const Vec2 place = pos + anchorOf(hit.rect) * unitScale;
    if (id() == UNIT_BOMBARDIER || id() == ZOMBIE_BOMBARDIER) return bombard(hit, place);

    FX* const effect = addHitEffect(hit, place);
    if (!effect) return;

    // Multiplies the scale the effect already has, so the hit's own scale and the unit's both
    // count.
    effect->scale *= unitScale;
    effect->costume = get(PLAYER_COSTUME);
    // With an origin as its rectangle the effect is for show and stays without damage.
    if (hit.rect.type != HIT_ORIGIN) effect->arm(damageInfo, hit.skill);
}

void Player::bombard(const FrameHit& hit, Vec2 place) {
    enum Row { ROW_DECORATION = 1, ROW_BOMBS = 6 };

    KSAnimationInfo* const set = Battle::findOrLoad("hero6_FX");
    const auto add = [&](Row row, float scale) {
        FX* const effect = Battle::effects().addOnce(-row, set, place, scale);
        // Flips by side and not by facing, unlike addHitEffect.
        if (effect) effect->hitsOwnSide = effect->flip = enemySide;
        return effect;
    };

    // Gets no owner and no damage; the bombs below carry both.
    add(ROW_DECORATION, 1.5f);
    if (FX* const bombs = add(ROW_BOMBS, unitScale)) {
        bombs->owner = this;
        bombs->costume = get(PLAYER_COSTUME);
        bombs->arm(damageInfo, hit.skill);
    }
}

void Player::doTYPE_ATT_ENEMY_TARGET_ANI_ATTACK(const FrameHit& hit) {
    const std::span<Player* const> candidates = opponents();
    const auto pickPlace = [&] {
        // A pick out of reach uses up a try, so the search can fail although somebody is in reach.
        // With no candidates the loop is skipped, which also keeps randomBelow from being asked
        // for a number below 0.
        for (int i = 0; i < randomStrikeTries && !candidates.empty(); ++i) {
            const Player& unit = *candidates[randomBelow(static_cast<int>(candidates.size()))];
            if (canReach(&hit.rect, unit)) return unit.pos;
        }
        // With no target found, the strike lands on the ground line under the centre of the
        // rectangle.
        return Vec2{pos.x + hit.rect.centerX, Battle::map().groundLine};
    };

    for (int i = 0; i < hit.targets(); ++i) {
        // Each strike picks anew, so several may fall on the same opponent.
        FX* const strike = addHitEffect(hit, pickPlace());
        if (!strike) return;
        strike->arm(damageInfo);
    }
}

// ---- Moving opponents ----

void Player::doTYPE_ATT_ENEMY_MOVE(const FrameHit& hit) {
    for (Player* const unit : opponents()) {
        // There is no limit by targets() here: everyone in reach who can be moved is pushed.
        if (!canReach(&hit.rect, *unit) || !canBeMoved(*unit)) continue;
        if (!unit->knockable || unit->retreating) continue;

        // Between 0 and 45 in steps of 5, so that units pushed together do not all end on one
        // spot.
        const float beyond = 5.0f * randomBelow(10);
        // The far edge of the rectangle plus the extra. One from 50 to 150 with a roll of 3 ends
        // at 165; facing the other way, one from -150 to -50 ends at -165.
        const float end = facingFlipped ? hit.rect.x - beyond : hit.rect.x + hit.rect.width + beyond;
        unit->startKnockBack(pos.x + end + Battle::scaled(1), 1);
    }
}

void Player::doTYPE_ATT_ENEMY_FORCED_MOVE(const FrameHit& hit) {
    // Chosen by side, not by facing. For an enemy whose rectangle runs from -200 to -50 the edge
    // is -50, the one nearer to it.
    const float edge = enemySide ? hit.rect.x + hit.rect.width : hit.rect.x;
    int left = hit.targets();
    for (Player* const unit : opponents()) {
        if (unit == Battle::units().boss || !canReach(&hit.rect, *unit) || !canBeMoved(*unit)) continue;
        // The main hero can be pulled even while not knockable; the boss was ruled out above.
        if (!unit->knockable && !unit->isMainHero()) continue;

        // Sets the place at once, with no motion in between.
        unit->pos.x = pos.x + unitScale * edge;
        if (--left <= 0) return;
    }
}

// ---- Bringing units ----

void Player::doTYPE_ATT_ADD_PLAYER(const FrameHit& hit) {
    if (!isHero() || !isSetNamed("hero7") || !hit.skill || hit.skill->get(SKILL_ID) != cloneSkill) return;

    PlayerInfo record;
    // Copies just the Stat part, so buffs, timers and position of this unit stay behind.
    static_cast<Stat&>(record) = *this;
    record.calBaseStat(1);
    Player* const clone = Battle::units().addHero(record, {}, true, enemySide);
    if (!clone) return;

    const MapManager& map = Battle::map();
    // Either 0 or a fifth of the lane's height. In a lane 100 high the clone thus stands on the
    // ground line, or 20 to one side of it.
    const float aside = (map.laneBottom - map.laneTop) * 0.2f * randomBelow(2);
    clone->pos = {Battle::units().onField(pos.x + hit.rect.centerX),
                  map.groundLine + (randomBelow(2) == 0 ? aside : -aside)};
    clone->knockDirection = knockDirection;
    clone->shotDirection = shotDirection;
    clone->facingFlipped = facingFlipped;
    clone->lifeTime = secondsOf(*hit.skill);
    for (const int timer : {UNIT_TIMER_SKILL1, UNIT_TIMER_SKILL2, UNIT_TIMER_SKILL3})
        clone->setDelay(timer, 0, false);
}

void Player::doTYPE_ATT_GEN(const FrameHit& hit) {
    if (isHero() && isSetNamed("hero10")) return raiseWall(hit);

    // A frame whose spawns are still coming starts no more.
    const auto isOfThisFrame = [this](const SpawnRun& run) { return run.left > 0 && run.frame == hitFrame; };
    const auto free = std::ranges::find_if(spawnRuns, [](const SpawnRun& run) { return run.left <= 0; });
    // Gives up when all entries are busy or when this same frame still has units to bring, so a
    // repeated frame does not double its run.
    if (free == spawnRuns.end() || std::ranges::any_of(spawnRuns, isOfThisFrame)) return;

    const int intervalMs = hit.value(FRAME_SPAWN_INTERVAL);
    // An interval of 0 stands for one second.
    const float interval = intervalMs != 0 ? intervalMs / 1000.0f : 1;
    *free = {
        .frame = hitFrame,
        .left = hit.targets() - 1,
        .timer = interval,
        .interval = interval,
        .id = hit.value(FRAME_SPAWN_ID),
        .level = isHero() && hit.skill ? hit.skill->get(SKILL_LEVEL) : get(PLAYER_LEVEL),
        .offset = hit.rect.x,
        .width = hit.rect.width,
        .lifeTime = hit.skill ? secondsOf(*hit.skill) : 0,
        .enemySide = enemySide,
    };
    // The first unit comes at once, which is why left starts one lower. With 3 targets and 500 ms,
    // units come now, after 0.5 and after 1 second. With 1 target the entry is free again right
    // away.
    doScheduleGen(*free);
}

void Player::raiseWall(const FrameHit& hit) {
    Player* const wall = Battle::units().addBarricade(OBJECT_HERO_WALL, get(PLAYER_LEVEL), false);
    if (!wall) return;

    wall->pos = {Battle::units().onField(pos.x + hit.rect.centerX), pos.y};
    wall->enemySide = enemySide;
    wall->unitScale = unitScale * 0.7f;
    if (!hit.skill) return;

    for (const BuffInfo& buff : hit.skill->buffs) {
        if (buff.get(BUFF_STAT_TYPE) != BUFF_DAMAGE_REFLECT) continue;
        // 2500 becomes 0.25. If several buffs reflect, the last one counts.
        wall->reflectRatio = buff.get(BUFF_STAT_VALUE) / 10000.0f;
    }
}

void Player::procSpawns() {
    // Runs are held up here, not cancelled: their timers stand still while the condition lasts.
    if (isDying() || graphics->getAniPause() || Battle::manager().isDecided()) return;

    for (SpawnRun& run : spawnRuns) {
        if (run.left <= 0) continue;
        run.timer -= graphics->frameTime;
        if (run.timer > 0) continue;

        // Starts from the full interval, so a long frame brings one unit per run and does not
        // catch up.
        run.timer = run.interval;
        --run.left;
        doScheduleGen(run);
    }
}

void Player::doScheduleGen(const SpawnRun& run) {
    PlayerManager& units = Battle::units();
    // A zombie is added as an enemy whatever side the run has; other kinds take the side stored in
    // the run.
    Player* const unit = DesignTables::getDataKind(run.id) == KIND_ZOMBIE
                             ? units.addEnemy(run.id, run.level, Battle::stage().enemyScale, {})
                             : units.addArmy(run.id, run.level, {}, run.enemySide, 0);
    if (!unit) return;

    // Measured from where the spawner stands now, so later units follow it if it has moved. An
    // offset of 40 and a width of 100 give 40 to 139, before onField adjusts the place.
    unit->pos.x = units.onField(pos.x + run.offset + randomBelow(static_cast<int>(run.width)));
    unit->pos.y = units.getGenPosY2();
    if (run.id == diggingSpawn) unit->setMotion(MOTION_GEN_UNDERGROUND);
    if (run.id == appearingSpawn) unit->setMotion(MOTION_GEN);
    unit->lifeTime = run.lifeTime;
}
