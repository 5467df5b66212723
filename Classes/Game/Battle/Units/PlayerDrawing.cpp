// A unit's areas, and how it plays the rows of its set with the events of their frames.

#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Battle/Units/Player.h"

namespace {

// Draws a strip three high at the unit's own y, so only the area's reach to left and right can be
// read from it, not its height.
void showRect(const Player& unit, eUnitArea area) {
    const _HitRectF* const rect = unit.getRect(unit.areas[area]);
    if (!rect) return;

    KSGraphics& graphics = *KSGraphics::Instance();
    const KSDrawGuard guard(graphics);
    graphics.setColor(0xff0000);
    graphics.fillRect(unit.screenPos.x + rect->x, unit.screenPos.y, rect->width, 3);
}

}  // namespace

// ---- Areas ----

const _HitRectF* Player::getRect(const AREAINFO* area) const {
    if (!area) return nullptr;
    // The result points into the area itself, so it lasts no longer than the set and must not be
    // freed.
    return facingFlipped ? &area->mirrored : &area->rect;
}

const _HitRectF* Player::getHitRectByIdx(const KSAnimationInfo* set, int row, int frame, int index) const {
    return getRect(graphics->getArea(set, row, frame, index));
}

// A missing rect reaches nobody, and a unit never reaches itself.
bool Player::reaches(const _HitRectF* rect, const Player& other) const {
    return rect && &other != this && other.liesIn(*rect, pos, unitScale);
}

// Both edges are excluded: a body from -20 with a width of 40, at x 100, spans what lies between
// 80 and 120. Without a body the answer is false.
bool Player::spans(float x) const {
    const _HitRectF* const body = getHitRect();
    return body && x > pos.x + body->x && x < pos.x + body->x + body->width;
}

void Player::showHitRect() const { showRect(*this, AREA_BODY); }

void Player::showAttackRect1() const { showRect(*this, AREA_ATTACK_1); }

void Player::showAttackRect2() const { showRect(*this, AREA_ATTACK_2); }

// ---- Rows ----

void Player::setLook(float scale, bool mirrored) {
    graphics->setAniSize(Battle::map().zoom * scale);
    graphics->setAniFlip(mirrored);
    graphics->setAniCostume(get(PLAYER_COSTUME));
}

bool Player::drawAni(KSAnimationInfo* set, Vec2 place, int row, KSTicker& clock, bool visible) {
    // Read before the row is drawn, since drawing may advance the clock and clear the mark.
    const bool eventsDue = clock.main.newFrame;
    const bool paused = graphics->getAniPause();
    // Events belong to the frame about to be shown and play once, when it is new. During a pause
    // they are held back, and the mark is set again below.
    if (eventsDue && !paused) playFrameEvents(set, row, clock.main.frame);

    const bool ended = graphics->drawAni(set, place, row, &clock, visible);
    if (eventsDue && paused) clock.main.newFrame = true;  // they wait for the pause's end
    return ended;
}

bool Player::drawRow(int row, KSTicker& clock) {
    aniIndex = row;
    return drawAni(ani, screenPos, row, clock);
}

// A clock started for one play is switched to endless at its first end. The result still tells the
// caller that a play has ended.
bool Player::drawLoop(int row) {
    const bool ended = drawRow(row);
    if (ended && ticker.playLimit != -1) ticker.reset(-1);
    return ended;
}

// The caller sets fadeAlpha first, usually to 1, and it falls by 1 a second. A strength of 2
// delays the visible fade, as the alpha drops below 1 only when fadeAlpha is under 0.5. True means
// the fade is over.
bool Player::drawFadingRow(int row, float strength) {
    const KSDrawGuard guard(*graphics);
    fadeAlpha -= graphics->frameTime;
    graphics->setAlphaF(fadeAlpha * strength);
    drawRow(row);
    return fadeAlpha < 0;
}

void Player::setPhase(int phase) {
    motionPhase = phase;
    // Without the reset the new phase would begin at the frame where the last one stopped.
    ticker.reset(1);
}

void Player::drawMarker(int row, KSTicker& clock, int rgb) {
    KSAnimationInfo* const set = Battle::units().commonHeroAni;
    if (!set || isDying()) return;

    const KSDrawGuard guard(*graphics);
    setLook(unitScale, facingFlipped);
    // Comes after setLook, which chose the unit's own costume; the marker is from the common set.
    graphics->setAniCostume(0);
    graphics->setAniColor(rgb);
    graphics->drawAni(set, screenPos, row, &clock);
}

// ---- Frame events ----

void Player::playFrameEvents(KSAnimationInfo* set, int row, int frame) {
    Battle::playSound(graphics->getFrameInfo(set, row, frame, FRAME_SOUND));

    FX* const effect = addFrameEffect(set, row, frame, FRAME_EFFECT_ROW);
    // A frame with an anchor but no origin asks for an effect fixed to the middle of the screen,
    // instead of one standing in the battle.
    if (effect && !graphics->getAreaByType(set, row, frame, HIT_ORIGIN) &&
        graphics->getAreaByType(set, row, frame, HIT_ANCHOR)) {
        effect->screenSpace = true;
        effect->pos = graphics->screenCentre;
    }
    addFrameEffect(set, row, frame, FRAME_LOWER_EFFECT_ROW);
    Battle::map().playFrameEvent(set, row, frame);
}

FX* Player::addFrameEffect(KSAnimationInfo* set, int row, int frame, eFrameValue value) {
    // A value of 0 means that the frame has no effect of this kind.
    const int effectRow = graphics->getFrameInfo(set, row, frame, value);
    if (effectRow == 0) return nullptr;
    // That of a frame that hits belongs to the hit.
    if (value == FRAME_EFFECT_ROW && graphics->getFrameInfo(set, row, frame, FRAME_ATTACK_TYPE) != 0) {
        return nullptr;
    }

    const _HitRectF* const origin = graphics->getHitRect(set, row, frame, HIT_ORIGIN, facingFlipped);
    // The origin is given at the unit's natural size: a centre 30 ahead becomes 45 at a scale of
    // 1.5. Without an origin the effect stands at the unit's position.
    const Vec2 place = origin ? pos + Vec2{origin->centerX, origin->centerY} * unitScale : pos;
    FX* const effect = Battle::effects().addOnce(effectRow, ani, place, unitScale);
    // addOnce may give nothing, and callers have to expect a null as well.
    if (!effect) return nullptr;

    effect->flip = facingFlipped;
    effect->costume = get(PLAYER_COSTUME);
    effect->hitsOwnSide = enemySide;
    effect->downLayer = value == FRAME_LOWER_EFFECT_ROW;
    return effect;
}
