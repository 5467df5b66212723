/*
 * Moves the battle's camera one step per call: it picks a goal from the stage's rules or a target
 * unit, eases zoom and position towards it, adds a random shake and derives the offsets for
 * drawing. setMapPos() with a hero finds the goal and hands it to setMapPos() with a point, which
 * runs zoom, shake, position and offsets in that order. Some goal methods also write zoomTarget,
 * which they share with setZoom(). Timers and easing count in graphics->frameTime.
 */
#include <algorithm>
#include <cmath>

#include "Classes/Game/Battle/Battle.h"
#include "engine/KSRandomUtility.h"

namespace {

constexpr float targetSeconds = 2;
constexpr float targetFollowRate = 2;
constexpr float heroFollowRate = 5;
// After 2.5 time constants about 92% of the way is done (1 - e^-2.5); getZoom() jumps over the
// rest when the zoom has no return.
constexpr float zoomEasings = 2.5f;  // time constants within a zoom's time

// From the leftmost of some units to the rightmost.
struct Span {
    void add(float x) {
        left = std::min(left, x);
        right = std::max(right, x);
    }
    bool isEmpty() const { return left > right; }

    // The ends start crossed, so that a span without units reads as empty. The right end never
    // falls below 0.
    float left = 9999999;
    float right = 0;
};

// Elsewhere the camera looks ahead of its goal.
bool centresGoal() {
    const StageInfo& stage = Battle::stage();
    return stage.type == BATTLE_HERO || stage.type == BATTLE_WARIGARI || stage.type == BATTLE_GUILD_BOSS ||
           stage.isMode(STAGE_MODE_ESCAPE);
}

float shakeBy(float strength) {
    const int distance = randomBelow(static_cast<int>(strength));
    return static_cast<float>(randomBelow(100) <= 49 ? -distance : distance);
}

}  // namespace

// ---- Where it goes ----

void MapManager::setMapPos(const Player* hero) {
    // Without a goal nothing moves in this call: zoom, shake and the target's clock rest too, as
    // the other overload drives them.
    if (const std::optional<Vec2> goal = goalOfMode(hero)) setMapPos(*goal);
}

std::optional<Vec2> MapManager::goalOfMode(const Player* hero) {
    const StageInfo& stage = Battle::stage();
    if (stage.type == BATTLE_HERO) return getHeroModePos();
    if (stage.type == BATTLE_GUILD_BOSS) {
        // Taken anew on each call, so the boss is followed again even after setMapPos() has
        // dropped it because its time was up.
        target = Battle::units().boss;
        if (!target) return {};
    }

    if (target) return target->pos;
    if (stage.type == BATTLE_WORLD_BOSS) return getHeroModePos();
    if (stage.isMode(STAGE_MODE_ARMY_ONLY)) return getOnlyUnitModePos();
    if (stage.isMode(STAGE_MODE_ESCAPE)) return getEscapeModePos();
    if (hero) return hero->pos;
    return {};
}

Vec2 MapManager::getHeroModePos() {
    Span fighters;
    for (const Player* unit : Battle::units().all()) {
        if (!unit->isDying() && !unit->invisible) fighters.add(unit->pos.x);
    }
    if (fighters.isEmpty()) return cameraPos;

    // Overrides the scale that setZoom() chose, whenever the goal comes from here.
    zoomTarget = Battle::stage().type == BATTLE_WORLD_BOSS ? 0.75f : 1;
    return {(fighters.left + fighters.right) / 2, groundLine};
}

Vec2 MapManager::getEscapeModePos() {
    const PlayerManager& units = Battle::units();
    if (!units.mainHero) return cameraPos;

    const float distance = units.boss ? std::abs(units.boss->pos.x - units.mainHero->pos.x) : 0;
    // On a screen 1280 wide, a boss 800 away gives 1280 / 800 * 0.5 = 0.8; from 640 down it stays
    // 1, and beyond about 1067 it stays 0.6. The test for 0 also covers a missing boss.
    zoomTarget = distance > 0 ? std::clamp(graphics->screenWidth / distance * 0.5f, 0.6f, 1.0f) : 1;
    return units.mainHero->pos;
}

Vec2 MapManager::getOnlyUnitModePos() {
    if (scrollHold) {
        scrollTime -= graphics->frameTime;
        // The call that uses up the time still returns scrollPos; the next one follows the army
        // again.
        scrollHold = scrollTime >= 0;
        return scrollPos;
    }

    Span army;
    for (const Player* unit : Battle::units().heroes()) {
        if (unit->kind() != KIND_BASE_UNIT) army.add(unit->pos.x);
    }
    // The foremost unit leads. With no unit this is 0, which draws the camera to the map's left
    // end.
    return {army.right, groundLine};
}

void MapManager::setTarget(Player* unit, bool snap) {
    target = unit;
    followRate = unit ? targetFollowRate : heroFollowRate;
    if (!unit) return;

    targetTime = targetSeconds;
    if (snap) cameraPos = unit->pos;
}

// ---- How it moves ----

void MapManager::setMapPos(Vec2 goal) {
    if (target) {
        // The time runs on under targetHold, so a target whose hold is lifted late is dropped at
        // once. The goal passed in still serves for this frame.
        targetTime -= graphics->frameTime;
        if (targetTime < 0 && !targetHold) setTarget(nullptr, false);
    }
    getZoom();
    setMapScale(zoomCurrent);
    procShake();

    // Whatever height the goal came with is replaced, so a jumping or thrown unit does not lift
    // the camera.
    goal.y = groundLine + screenOffsetZoomed.y;
    if (!centresGoal()) goal.x += screenOffsetZoomed.x;
    // Covers a share of the remaining way: at rate 5 a frame of 0.02 s closes a tenth of the gap.
    cameraPos = cameraPos + (goal - cameraPos) * (followRate * graphics->frameTime);
    // A map narrower than the view keeps its left end at the screen's.
    cameraPos.x = std::max(std::min(cameraPos.x, mapWidth - halfViewW), halfViewW);
    setOffsets();
}

// Sets the position first, so there is hardly a gap left to ease. It is still a full camera step,
// which also moves the zoom, the shake and the target's time on.
void MapManager::placeCamera(float x) {
    cameraPos.x = x;
    setMapPos(Vec2{x, 0});
}

void MapManager::setOffsets() {
    // The shake stands outside the product, so the zoom does not scale it.
    worldOrigin = shakeOffset + (Vec2{halfViewW, halfViewH} - cameraPos) * zoom;
    mapDrawPos = toScreen(mapSize * 0.5f);
}

// ---- Zoom and shake ----

void MapManager::setZoom(int mode, float scale, float seconds, float hold) {
    if (scale <= 0) return;

    zoomOn = fadeOn = true;
    zoomMode = mode;
    zoomTime = seconds;
    zoomRate = seconds / zoomEasings;
    // A scale of exactly 1 means the stage's defaultZoom, whatever that is.
    zoomTarget = scale == 1 ? defaultZoom : scale;
    zoomHold = hold;
    zoomReturn = hold != noReturn;
}

bool MapManager::getZoom() {
    // The cap keeps a long frame from overshooting; a zoom of no length arrives at once.
    const float step = zoomRate > 0 ? std::min(graphics->frameTime / zoomRate, 1.0f) : 1;
    zoomCurrent += (zoomTarget - zoomCurrent) * step;
    if (!zoomOn) return false;

    zoomTime -= graphics->frameTime;
    if (zoomTime >= 0) return false;
    if (!zoomReturn) {
        zoomCurrent = zoomTarget;
        zoomOn = false;
        return true;
    }

    zoomHold -= graphics->frameTime;
    // The hold counts only once the zoom's time is up. The way back takes as long as the way
    // there, since zoomRate * zoomEasings gives back the seconds, and noReturn keeps it from
    // starting another.
    if (zoomHold < 0) setZoom(!zoomMode, defaultZoom, zoomRate * zoomEasings, noReturn);
    return false;
}

void MapManager::setShake(float strength, float seconds) {
    shaking = true;
    shakeStrength = strength;
    shakeTime = seconds;
}

void MapManager::procShake() {
    shakeOffset = {};
    // In a frame without time the field stands still and the shake keeps its remaining time.
    if (!shaking || graphics->frameTime == 0) return;

    shakeTime -= graphics->frameTime;
    shakeOffset = {shakeBy(shakeStrength), shakeBy(shakeStrength)};
    shaking = shakeTime >= 0;
}

void MapManager::playFrameEvent(const KSAnimationInfo* set, int row, int frame) {
    const auto value = [&](eFrameValue which) { return graphics->getFrameInfo(set, row, frame, which); };
    const auto thousandths = [&](eFrameValue which) { return value(which) / 1000.0f; };

    switch (value(FRAME_CAMERA)) {
        case CAMERA_ZOOM_AND_RETURN:
            // Size 1200 and time 500 zoom to 1.2 within half a second. The hold is compared before
            // it is divided, as -1 would otherwise become -0.001 s.
            return setZoom(1, thousandths(FRAME_CAMERA_SIZE), thousandths(FRAME_CAMERA_TIME),
                           value(FRAME_CAMERA_HOLD) == -1 ? noReturn : thousandths(FRAME_CAMERA_HOLD));
        case CAMERA_ZOOM:
            return setZoom(0, thousandths(FRAME_CAMERA_SIZE), thousandths(FRAME_CAMERA_TIME), noReturn);
        case CAMERA_SHAKE:
            // The strength is no thousandth: it is used as it is and grows with the set's scale.
            return setShake(value(FRAME_CAMERA_SIZE) * set->scale, thousandths(FRAME_CAMERA_TIME));
    }
}
