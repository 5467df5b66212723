// The effects that move, or play more than one row.

#include <cmath>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Battle/Field/FX.h"

// Starts the new step's row from its beginning. A step that does not loop plays once, after which
// drawAni returns true and the caller moves on.
void FX::setStep(int newStep, bool loops) {
    step = newStep;
    ticker.reset(loops ? -1 : 1);
}

// By the frame, whatever its length.
void FX::moveBy(float x, float y) {
    // The distance grows with the set's scale: 5 at a scale of 2 moves the effect 10 units of the
    // map.
    if (ani && !isPaused()) pos = pos + Vec2{x, y} * ani->scale;
}

void FX::addBlast(int sharedRow, const _HitRectF* area) {
    if (!area) return;

    const Vec2 place = pos + Vec2{area->centerX, area->centerY};
    // With the pool full there is no blast, and this effect goes on without it.
    if (FX* const blast = Battle::effects().addFX(FX_NORMAL, nullptr, sharedRow, playOnce, place, 1)) {
        passOn(*blast);
        blast->flip = flip;
    }
}

// ---- Skills ----

// A wave that rolls forward and leaves blasts behind.
bool FX::drawFXSkill2003() {
    enum Step { RISES, ROLLS, SINKS };
    constexpr int firstRow = 7;  // one for each step

    screenPos = Battle::map().toScreen(pos);
    // Steps 0, 1 and 2 show rows 7, 8 and 9.
    const int shown = firstRow + step;
    if (step == ROLLS) {
        moveBy(flip ? -5 : 5, 0);
        // Several draws may show the same frame, so blasts are left only when it is new. The areas
        // are asked for by index until one is missing.
        for (int i = 0; isNewFrame() && getRectByIdx(shown, ticker.main.frame, i); ++i) {
            addBlast(FXManager::ROW_WAVE_BLAST, getRectByIdx(shown, ticker.main.frame, i));
        }
    }

    if (drawAni(shown)) setStep(step + 1);
    // Once the last row has played, step is 3, past SINKS, and the effect is over.
    return step > SINKS;
}

// An aircraft that flies in, fires from its goal, and leaves toward its enemies.
bool FX::drawFXSKill2009() {
    enum Step { COMES, FIRES, LEAVES };
    enum Row { ROW_FLIES = 4, ROW_FIRES = 5 };

    screenPos = Battle::map().toScreen(pos) - Vec2{0, Battle::scaled(100)};
    if (step == COMES) {
        drawAni(ROW_FLIES, scale);
        moveBy(flip ? -5 : 5, 0);
        // When flipped it flies to the left, so it has passed its goal once its x is the smaller
        // one.
        if (flip ? pos.x < targetPos.x : pos.x > targetPos.x) setStep(FIRES);
        return false;
    }

    if (step == FIRES) {
        const int frame = ticker.main.frame;
        // The frame itself says whether it fires and which shared row its blasts have. It may have
        // fewer than two areas, since addBlast ignores a null one.
        if (isNewFrame() && getFrameOption(ROW_FIRES, frame, FRAME_ATTACK_TYPE) == ATTACK_NORMAL) {
            const int blastRow = getFrameOption(ROW_FIRES, frame, FRAME_EFFECT_ROW);
            for (const int area : {0, 1}) addBlast(blastRow, getRectByIdx(ROW_FIRES, frame, area));
        }
        if (drawAni(ROW_FIRES, scale)) setStep(LEAVES, true);
        return false;
    }

    drawAni(ROW_FLIES, scale);
    // The way out depends on the side it strikes, not on flip: to the left against its own side,
    // otherwise to the right, rising by 2 for every 8.
    moveBy(hitsOwnSide ? -8 : 8, -2);
    // It ends only this far beyond the screen's side, so that it does not vanish while part of it
    // still shows.
    const float margin = 200 * ani->scale;
    return hitsOwnSide ? screenPos.x < -margin : screenPos.x > graphics->screenWidth + margin;
}

// A vortex that draws units in and strikes them with each of its frames.
bool FX::drawFXSkill2035() {
    constexpr int calmFrame = 18;

    const int frame = ticker.main.frame;
    // Up to frame 17 it pulls and strikes. From 18 on it only plays to its end.
    if (frame >= calmFrame) return drawNormalFX();

    // The reach is taken from the row's first frame, whichever frame is showing, so it stays the
    // same while the vortex turns.
    if (const AREAINFO* const reach = graphics->getArea(ani, row, 0, 0)) pull(reach->rect);
    // Without the check for a new frame a unit would be struck again at every draw of the same
    // one.
    if (const _HitRectF* const area = isNewFrame() ? getRect(row, frame, HIT_PLAIN) : nullptr) {
        for (Player* const unit : struckSide()) strike(*unit, *area);
    }
    return drawNormalFX();
}

// ---- The cannon's attacks ----

bool FX::drawFXCannonJohn() {
    enum Step { FALLS, LANDS };
    constexpr int firstRow = 13;  // one for each step

    screenPos = Battle::map().toScreen(pos);
    // Only the height eases toward the target; x stays as it was when the effect was added.
    if (!isPaused()) Battle::ease(pos.y, targetPos.y, 1);
    if (drawAni(firstRow + step)) setStep(step + 1);
    return step > LANDS;
}

bool FX::drawFXCannonMine() {
    constexpr int shellRow = 7;

    screenPos = Battle::map().toScreen(pos);
    const _HitRectF* const area = isNewFrame() ? getRect(shellRow, ticker.main.frame, HIT_PLAIN) : nullptr;
    // Each frame with a plain hit area lays one mine, at the area's x but at the effect's own
    // height.
    if (area) layMine(pos + Vec2{area->centerX, 0});
    return drawAni(shellRow);
}

void FX::layMine(Vec2 place) {
    constexpr int mineRow = 1;

    KSAnimationInfo* const set = Battle::findOrLoad("hero2_FX");
    Player* const mine = Battle::units().addMine(damage.damage, nullptr, set, mineRow, place);
    if (!mine) return;

    mine->damageInfo = damage;
    // A mine that is to hit the player's side has to belong to the enemy.
    mine->enemySide = hitsOwnSide;
    mine->unitScale = scale;
}

// ---- A unit that comes over the screen's glass ----

bool FX::drawFXGenOnScreen() {
    enum Step { BEGINS, CLINGS, CLIMBS, DROPS };
    enum Row { ROW_CLINGS = 8, ROW_CLIMBS = 9, ROW_DROPS = 10 };

    // The unit may leave the field meanwhile. FXManager::checkPlayer then clears genUnit, and the
    // effect ends here.
    if (!genUnit || genUnit->motion != MOTION_GEN_ON_SCREEN) return true;

    const MapManager& map = Battle::map();
    const float onGlass = 1.5f / map.zoom;
    // elapsed has two uses: in CLINGS it counts the wait down to below 0, and from CLIMBS on it
    // holds the size.
    float& size = elapsed;  // once the wait is over
    switch (step) {
        case BEGINS: setStep(CLINGS, true); return false;
        case CLINGS:
            drawAni(ROW_CLINGS, onGlass);
            if (!isPaused()) elapsed -= graphics->frameTime;
            if (elapsed < 0) setStep(CLIMBS);
            return false;
        case CLIMBS:
            // Written at each draw of this step, so DROPS starts at 2 and eases down to 1 from
            // there.
            size = 2;
            if (drawAni(ROW_CLIMBS, onGlass)) setStep(DROPS);
            return false;
    }

    if (!isPaused()) Battle::ease(size, 1, 10);
    if (!drawAni(ROW_DROPS, size)) return false;

    // The place on the glass gives the unit its x on the map. Its height comes from the units'
    // entry line instead.
    genUnit->pos = {map.toMap(screenPos).x, Battle::units().getGenPosY()};
    genUnit->motionPhase = GEN_ON_SCREEN_LANDED;
    genUnit->facingFlipped = flip;
    return true;
}

// ---- Pickups ----

bool FX::drawFXItem() {
    enum Step { FLIES, ARRIVED };
    enum Picture { PICTURE_GOLD = 11, PICTURE_STORAGE = 13 };

    // After arriving, the effect stays alive only until its particles have played out.
    if (step == ARRIVED) return !playOutParticles(pos);

    const bool arrived = !isPaused() && flyToTarget();
    graphics->changeImageOneAnimationByObjIdx(ani, row, 1, type == FX_GOLD ? PICTURE_GOLD : PICTURE_STORAGE);
    // A pickup's pos is already on the screen, unlike that of the effects above, so it is not
    // converted.
    screenPos = pos;
    drawAni(row, 1 / Battle::map().zoom);
    if (!arrived) return false;

    ticker.stopParticle();
    // Set before paying, so later draws return at the top and the pickup pays once.
    step = ARRIVED;
    pay();
    return false;
}

// Turns the heading toward the target by at most maxTurn a frame, which bends the path. After two
// seconds the limit is pi, so any turn is allowed and it flies straight. Returns true once it is
// near.
bool FX::flyToTarget() {
    // A target within its turning circle would be circled for ever.
    constexpr float curveSeconds = 2;

    elapsed += graphics->frameTime;
    const bool straight = elapsed > curveSeconds;
    const Vec2 way = flyTarget - pos;
    const float stride = flySpeed * graphics->frameTime;
    if (graphics->frameTime > 0) angle = turned(angle, way, straight ? pi : maxTurn);

    // A stride of 30 with 20 left to go lands on the target instead of passing it.
    const bool reaches = stride >= std::hypot(way.x, way.y);
    pos = reaches ? flyTarget : pos + Vec2{std::cos(angle), std::sin(angle)} * stride;
    const float near = Battle::scaled(25);
    // Near is measured on each axis by itself, so the zone of arrival is a square.
    return std::abs(flyTarget.x - pos.x) < near && std::abs(flyTarget.y - pos.y) < near;
}

void FX::pay() {
    UserDataManager& account = *UserDataManager::Instance();
    // In a running BATTLE_WARIGARI both kinds of pickup add gold. Otherwise only storage adds
    // something here: in chapter 3 it is 3 * 5 + 10 = 25.
    if (Battle::stage().type == BATTLE_WARIGARI && Battle::manager().state == BATTLE_RUNNING) {
        account.warigari.addGold(amount);
    } else if (type == FX_STORAGE) {
        Battle::hud().addStorage(account.get(ACCOUNT_CHAPTER) * 5 + 10);
    }
}
