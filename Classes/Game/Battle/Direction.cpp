/*
 * Lets the battle's scenes halt, release and announce units without disturbing those that are
 * falling, leaving or being carried. The orders to units go through takesDirection, so callers can
 * pass a unit in whatever state it is. The other functions work on the HUD, the banner and the
 * screen as a whole.
 */
#include "Classes/Game/Battle/Direction.h"

bool Direction::takesDirection(const Player& unit) {
    const bool isLeaving = hasFallen(unit) || unit.motion == MOTION_REMOVE;
    // A range test, so it depends on the order of the motions in their enum: one inserted between
    // these two would count as held as well.
    const bool isHeld = unit.motion >= MOTION_TAKEN && unit.motion <= MOTION_VEHICLE_WAITS;
    return !isLeaving && !isHeld;
}

bool Direction::isFighter(const Player& unit) {
    return unit.kind() != KIND_BASE_UNIT && !isCivilian(unit.id());
}

void Direction::letAct(Player& unit) {
    if (!takesDirection(unit)) return;

    unit.canChangeMotion = true;
    if (unit.get(PLAYER_HP) < 1) unit.setMotion(MOTION_DIE);  // it was killed while it was held
}

void Direction::letWalk(Player& unit) {
    letAct(unit);
    // Asked again because letAct may just have set MOTION_DIE, which walking must not replace.
    if (takesDirection(unit) && unit.motion != MOTION_WALK) unit.setMotion(MOTION_WALK);
}

void Direction::letWalk(std::span<Player* const> units) {
    for (Player* unit : units) letWalk(*unit);
}

void Direction::stop(Player& unit) {
    if (takesDirection(unit) && unit.motion != MOTION_IDLE) unit.setMotion(MOTION_IDLE);
}

void Direction::showBars() {
    Battle::hud().showHeaderUI();
    Battle::hud().showFooterUI();
}

void Direction::hideBars() {
    Battle::hud().hideHeaderUI();
    Battle::hud().hideFooterUI();
}

GameMessage* Direction::addNameBanner(std::string_view name) {
    constexpr int nameObject = 8;
    // The name goes into the HUD's set before the banner that shows that row is added.
    KSGraphics::Instance()->setObjStrAllFrame(Battle::hud().gameUiAni, UI_ROW_BOSS_BANNER, nameObject, name);
    return Battle::messages().addBanner(UI_ROW_BOSS_BANNER);
}

void Direction::cover(int rgb, float alpha) {
    KSGraphics& graphics = *KSGraphics::Instance();
    const KSDrawGuard guard(graphics);
    graphics.setColor(rgb);
    graphics.setAlphaF(std::clamp(alpha, 0.0f, 1.0f));
    graphics.fillRect(0, 0, graphics.screenWidth, graphics.screenHeight);
}
