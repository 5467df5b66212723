/*
 * Runs the battle's short animations and lets them strike, pull or hatch units. After init an
 * effect merely shows; arm or setCanHitCheck makes it strike at the times read from its frames.
 * Each frame paint pulls first, then hands over to the function for its type, whose true means
 * that the effect has ended. For a normal one that function places it, deals the hits that are due
 * and draws. Whoever fired it may be gone by then, so the owner is tested before use.
 */
#include "Classes/Game/Battle/Field/FX.h"

#include "Classes/Game/Battle/Battle.h"
#include "engine/KSRandomUtility.h"

namespace {

// So far beyond the screen's sides one that only shows is given up.
constexpr float sightMargin = 200;

// The effect of this row of these sets ends in a zombie.
constexpr int hatchRow = 11;
constexpr int hatchedZombie = 10118;
constexpr float hatchDistance = 900;

bool hatches(const KSAnimationInfo* set, int row) {
    return row == hatchRow && set && (set->name == "zombie_63" || set->name == "zombie_63_1");
}

}  // namespace

void FX::init(int effectType, KSAnimationInfo* set, int setRow, float seconds, Vec2 position, float size,
              bool onScreen) {
    // With a real duration the row repeats until the time is up; playOnce lets it end with its
    // last frame.
    start(set, setRow, position, seconds != playOnce);
    type = effectType;
    duration = seconds;
    elapsed = 0;
    // A size of 0 stands for the normal size, so tables may leave it out.
    scale = size != 0 ? size : 1;
    screenSpace = onScreen;
    downLayer = uiLayer = canHit = false;
    showsDamage = true;
    genUnit = nullptr;
    step = 0;
    // Read once, from the first frame: an effect either pulls for its whole life or not at all. It
    // needs the row that start has set.
    pullRect = getRect(row, 0, HIT_PULL);

    amount = 0;
    flyTarget = {};
    flySpeed = angle = maxTurn = 0;
}

// ---- A frame ----

bool FX::paint() {
    if (pullRect) pull(*pullRect);

    switch (type) {
        case FX_NORMAL: return drawNormalFX();
        case FX_SKILL_2003: return drawFXSkill2003();
        case FX_SKILL_2009: return drawFXSKill2009();
        case FX_GOLD:
        case FX_STORAGE: return drawFXItem();
        case FX_GEN_ON_SCREEN: return drawFXGenOnScreen();
        case FX_SKILL_2035: return drawFXSkill2035();
        case FX_CANNON_JOHN: return drawFXCannonJohn();
        case FX_CANNON_MINE: return drawFXCannonMine();
        default: return true;
    }
}

bool FX::drawNormalFX() {
    if (screenSpace) {
        screenPos = owner ? owner->screenPos : pos;
    } else {
        // The map may have scrolled since the last frame, so the place on the screen is worked out
        // anew.
        screenPos = Battle::map().toScreen(pos);
    }
    if (!isPaused()) elapsed += graphics->frameTime;

    if (canHit) procHits();
    const bool inSight = screenPos.x >= -sightMargin && screenPos.x <= graphics->screenWidth + sightMargin;
    // procHits clears canHit after the last hit, so an effect out of sight stays until its hits
    // are dealt and is dropped afterwards.
    if (!canHit && !inSight) return true;

    const bool played = drawAni(row, scale);
    if (played && hatches(ani, row)) hatch();
    // A duration of 2.5 ends the effect once more than 2.5 unpaused seconds have passed, even in
    // the middle of a row.
    return (played && duration == playOnce) || elapsed > duration;
}

bool FX::drawAni(int setRow, float size) {
    // Sounds and lower effects belong to the start of an animation frame. Without this test they
    // would be repeated for as long as the frame stays on the screen.
    if (isNewFrame()) {
        const int frame = ticker.main.frame;
        if (const int lowerRow = getFrameOption(setRow, frame, FRAME_LOWER_EFFECT_ROW)) {
            const _HitRectF* const origin = getRect(setRow, frame, HIT_ORIGIN);
            if (FX* const lower =
                    Battle::effects().addOnce(lowerRow, ani, origin ? placeOf(*origin) : pos, scale)) {
                lower->downLayer = true;
                lower->flip = flip;
            }
        }
        Battle::map().playFrameEvent(ani, setRow, frame);
    }

    const KSDrawGuard guard(*graphics);
    graphics->setAniSize(size * Battle::map().zoom);
    graphics->setAniFlip(flip);
    graphics->setAniCostume(costume);
    return playRow(ani, screenPos, setRow);
}

// The area is relative to the effect and grows with it: a middle of (10, -4) at scale 2 and
// position (100, 50) gives (120, 42).
Vec2 FX::placeOf(const _HitRectF& area) const { return pos + Vec2{area.centerX, area.centerY} * scale; }

void FX::hatch() {
    const StageInfo& stage = Battle::stage();
    const int level = owner ? owner->get(PLAYER_LEVEL) : stage.get(STAGE_INFO_ENEMY_LEVEL);
    const float distance = Battle::scaled(flip ? hatchDistance : -hatchDistance) * scale;
    const Vec2 place = {Battle::units().onField(pos.x + distance), pos.y};
    Player* const zombie = Battle::units().addEnemy(hatchedZombie, level, stage.enemyScale, place);
    if (!zombie) return;

    // The zombie joins the side that sent the effect: one that strikes the player's units brings
    // in an enemy, any other an ally.
    zombie->enemySide = zombie->knockDirection = hitsOwnSide;
    zombie->facingFlipped = !hitsOwnSide;
}

// ---- Hits ----

void FX::arm(const tagDAMAGEINFO& attack, const SkillInfo* attackSkill) {
    carry(attack, attackSkill);
    setCanHitCheck(true);
}

void FX::setCanHitCheck(bool on) {
    canHit = on;
    // The times are read again for the current row, so switching on once more starts the hits
    // afresh.
    if (on) setAttackInfo(row);
}

void FX::setAttackInfo(int setRow) {
    attackInfo.read(ani, setRow, [](const FRAMEINFO& frame) {
        // Judges a frame by its first area, the same one that procHits strikes with. One that
        // begins with an origin is no hit.
        return !frame.areas.empty() && frame.areas.front().type != HIT_ORIGIN;
    });
}

void FX::procHits() {
    if (!procAttackInfo()) return;

    const int frame = attackInfo.takeFrame(ticker);
    // Settled before the area is looked up, so a last frame without one still ends the hitting.
    canHit = !attackInfo.isDone();
    const _HitRectF* const area = getRectByIdx(row, frame, 0);
    if (!area) return;

    FXManager& effects = Battle::effects();
    const int sparkRow = getFrameOption(row, frame, FRAME_EFFECT_ROW);
    // The table counts in ten-thousandths: 15000 is one and a half times the size.
    const float sparkScale = getFrameOption(row, frame, FRAME_EFFECT_SCALE) / 10000.0f;
    for (Player* const unit : struckSide()) {
        if (!strike(*unit, *area) || sparkRow <= 0) continue;
        if (FX* const spark = effects.addOnce(sparkRow, ani, unit->randomBodyPoint(), sparkScale))
            spark->flip = flip;
    }

    // Zero asks for no effect. A row above zero has also put a spark on each unit struck, while
    // one below zero leaves those out.
    if (sparkRow == 0) return;
    if (FX* const burst = effects.addOnce(sparkRow, ani, placeOf(*area), scale)) {
        burst->hitsOwnSide = hitsOwnSide;
        burst->flip = flip;
    }
}

// One that pulls doesn't hit at its frames' times.
void FX::pull(const _HitRectF& area) {
    // Repeated every frame, which also undoes an arm that came after init.
    canHit = false;
    if (isPaused()) return;

    for (Player* const unit : struckSide()) {
        if (unit == owner || unit->isDying() || unit->kind() == KIND_BASE_UNIT) continue;
        if (unit->get(PLAYER_RES_KNOCKBACK) >= 10000 || !unit->liesIn(area, pos, scale)) continue;
        // Closes the gap by its own size per second: from 100 away, a frame of 0.05 seconds moves
        // the unit by 5. It slows as it nears the middle, and just x changes.
        Battle::ease(unit->pos.x, pos.x, 1);
    }
}

bool FX::strike(Player& unit, const _HitRectF& area) {
    if (&unit == owner || unit.isDying() || !unit.liesIn(area, pos, scale)) return false;

    setHit(unit);
    // Without an owner the struck unit's own knockback value stands in.
    unit.knockDown(area.type, (owner ? *owner : unit).getKnockBack(nullptr));
    return true;
}

void FX::setHit(Player& unit) {
    if (unit.isOutOfReach()) return;

    const Player::Damage taken = unit.getTotalDamage(damage);
    // Governs the number alone. Effects of a barrage switch it off, and their damage is still
    // dealt below.
    if (dealsDamage && showsDamage) {
        const _HitRectF& body = *unit.getHitRect();
        Vec2 place = unit.screenPos;
        place.x += body.x + randomBelow(static_cast<int>(body.width));
        place.y -= randomBelow(static_cast<int>(body.height));
        Battle::messages().addDamageMessage(-taken.amount, taken.critical, &unit, place);
    }
    if (land(unit, taken.amount) && owner) owner->stealLife(damage.damage);
}
