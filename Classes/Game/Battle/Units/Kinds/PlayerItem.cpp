/*
 * Runs a dropped item from its appearance until it is taken or expires. While it lies there, it
 * drifts toward a leading hero nearby and looks for a picker in each frame; its time runs out
 * otherwise. Taking it gives the item's effect, by healing or by a picture that flies to the HUD,
 * and then plays the leaving row that removes it.
 */
#include "Classes/Game/Battle/Units/Kinds/PlayerItem.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Dialogue/DialogueManager.h"
#include "engine/KSRandomUtility.h"

using Battle::scaled;

namespace {

constexpr float lyingSeconds = 5;
constexpr int pickUpSound = 99;

// As it lies; the next one shows it leaving.
int pictureOf(int itemId) {
    switch (itemId) {
        case DROP_SUPPLY_PACK: return 13;
        case DROP_FIRST_AID_KIT: return 27;
        default: return 11;
    }
}

float radians(int degrees) { return degrees * std::numbers::pi_v<float> / 180; }

}  // namespace

void PlayerItem::init(int itemId) {
    set(PLAYER_ID, itemId);
    set(PLAYER_KIND, KIND_BOX);
    ani = Battle::hud().gameUiAni;
    pickUpArea = graphics->getHitRect(ani, UI_ROW_ITEM_LIES, 0, 0, false);
    timeLeft = lyingSeconds;
    setMotion(MOTION_GEN);
}

void PlayerItem::setMotion(int newMotion) {
    motion = newMotion;
    // Lying has no end of its own, so its clock runs without a limit. The other motions play once,
    // and their end leads on.
    ticker.reset(motion == MOTION_IDLE ? -1 : 1);
}

// ---- A frame ----

void PlayerItem::paint() {
    setScreenPos();
    const KSDrawGuard guard(*graphics);
    graphics->setAniSize(Battle::map().zoom);
    drawMotion();

    // In a tutorial the item stays where it is, with a pointer above it.
    if (!graphics->tutorialMode) return driftToHero();
    graphics->drawAni(ani, screenPos.x, screenPos.y - scaled(50), UI_ROW_POINTER, &secondTicker);
}

void PlayerItem::driftToHero() {
    constexpr float attraction = 250;  // how far it reaches
    constexpr float rate = 5;

    const Player* const hero = Battle::units().mainHero;
    if (!hero || std::abs(hero->pos.x - pos.x) >= scaled(attraction)) return;
    Battle::ease(pos.x, hero->pos.x, rate);
    Battle::ease(pos.y, hero->pos.y, rate);
}

void PlayerItem::drawMotion() {
    switch (motion) {
        case MOTION_GEN: return drawMotionGen();
        case MOTION_IDLE: return drawMotionIdle();
        case MOTION_REMOVE: return drawMotionRemove();
        case MOTION_DIE: return drawMotionDie();
    }
}

void PlayerItem::drawMotionGen() {
    if (drawAs(LOOK_LYING, UI_ROW_ITEM_APPEARS)) setMotion(MOTION_IDLE);
}

// In a tutorial it waits for the player.
void PlayerItem::drawMotionIdle() {
    drawAs(LOOK_LYING, UI_ROW_ITEM_LIES);
    timeLeft -= graphics->frameTime;
    checkGet();
    // The motion is asked again because checkGet may just have changed it: an item taken in its
    // last frame must not expire as well.
    if (timeLeft < 0 && motion == MOTION_IDLE && !graphics->tutorialMode) setMotion(MOTION_DIE);
}

void PlayerItem::drawMotionRemove() {
    if (drawAs(LOOK_LEAVING, UI_ROW_ITEM_TAKEN)) removed = true;
}

void PlayerItem::drawMotionDie() {
    if (drawAs(LOOK_LEAVING, UI_ROW_ITEM_EXPIRES)) removed = true;
}

// All items share these rows.
bool PlayerItem::drawAs(Look look, int row) {
    // Swapped in right before the draw, since another item may have left its own picture in the
    // row.
    setAni(row, pictureOf(id()) + look);
    return drawRow(row);
}

void PlayerItem::setAni(int row, int picture) {
    graphics->changeImageOneAnimationByObjIdx(ani, row, 0, picture);
}

// ---- Picking it up ----

void PlayerItem::checkGet() {
    Player* const picker = findPicker();
    if (!picker) return;

    // A tenth of the picker's full health: 125 for a maximum of 1250.
    if (id() == DROP_FIRST_AID_KIT) picker->heal(picker->get(PLAYER_MAXHP) / 10, 1);
    if (id() == DROP_SUPPLY_PACK) flyToHud(FX_STORAGE);
    if (id() == ITEM_GOLD) {
        flyToHud(FX_GOLD);
    } else {
        picker->showEmoticon(EMOTICON_HAPPY);
    }

    setMotion(MOTION_REMOVE);
    Battle::playSound(pickUpSound);
    if (graphics->tutorialMode) DialogueManager::Instance()->setNextStep();
}

// Where no hero leads, any hero of the player's will do.
Player* PlayerItem::findPicker() const {
    if (!pickUpArea) return nullptr;

    // Only the horizontal position counts, and the edges are outside. With an area that starts at
    // -40 and is 80 wide, an item at 500 is taken between 460 and 540.
    const float left = pos.x + pickUpArea->x;
    const auto picksUp = [&](const Player* unit) {
        return unit->pos.x > left && unit->pos.x < left + pickUpArea->width && !unit->isDying();
    };
    const PlayerManager& units = Battle::units();
    // Where a hero leads, he alone can take it, even if another hero stands on the item.
    if (units.mainHero) return picksUp(units.mainHero) ? units.mainHero : nullptr;

    const std::span<Player* const> side = units.heroes();
    const auto picker =
        std::ranges::find_if(side, [&](const Player* unit) { return unit->isHero() && picksUp(unit); });
    return picker == side.end() ? nullptr : *picker;
}

// The effect pays when it arrives.
void PlayerItem::flyToHud(int effectType) const {
    FX* const effect = Battle::effects().addFX(effectType, ani, UI_ROW_ITEM_FLIES, -1, screenPos, 1);
    if (!effect) return;

    const bool isGold = effectType == FX_GOLD;
    effect->uiLayer = true;
    effect->amount = static_cast<uint16_t>(value);
    // Gold sets off at a small random angle, other items at a fixed one. The random turn and speed
    // keep several pictures from flying as one.
    effect->angle = isGold ? KSRandomUtility::getRandomFloatValue(0, 1) : radians(200);
    effect->maxTurn = 0.08f + KSRandomUtility::getRandomFloatValue(0, 0.02f);
    effect->flySpeed = 700 + scaled(static_cast<float>(randomBelow(50)));
    effect->flyTarget = {scaled(20), isGold ? scaled(50) : graphics->screenHeight - scaled(150)};
    if (Battle::stage().type != BATTLE_WARIGARI) return;

    effect->flyTarget = {graphics->screenWidth - scaled(40), scaled(50)};
    // Overrides the angle for this type of battle, whose target is near the right edge: 0 to 89
    // degrees from the left half of the screen, 90 to 179 from the right half.
    effect->angle = radians(randomBelow(90) + (screenPos.x < graphics->screenCentre.x ? 0 : 90));
}
