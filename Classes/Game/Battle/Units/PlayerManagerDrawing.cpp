/*
 * Draws the units and their gauges from the list that calDrawOrder sorts. prePaint rebuilds that
 * list and so has to come first in a frame; the later passes walk it unchanged, the farthest unit
 * first. Marked units also get a gauge or panel at the right of the screen, and the HUD's count of
 * these sets how far left the next one goes.
 */
#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Battle/Units/PlayerManager.h"
#include "Classes/Game/Lobby/GameIcons.h"

using Battle::scaled;

namespace {

float hpShare(const Player& unit) {
    return Battle::share(static_cast<float>(unit.get(PLAYER_HP)), static_cast<float>(unit.get(PLAYER_MAXHP)));
}

}  // namespace

void PlayerManager::prePaint(const Player* leftOut) {
    calDrawOrder();
    for (Player* unit : drawList) {
        // The unit left out misses this pass alone; it stays in the list and is painted.
        if (unit != leftOut) unit->prePaint();
    }
}

void PlayerManager::paint() {
    for (Player* unit : drawList) unit->paint();
}

void PlayerManager::postPaint() {
    for (Player* unit : drawList) unit->postPaint();
}

void PlayerManager::drawPlayerMapPos() {
    for (Player* unit : drawList) unit->drawMapPos();
}

// ---- Gauges ----

void PlayerManager::drawPlayerHP() {
    if (Battle::stage().type == BATTLE_HERO) return;

    for (Player* unit : drawList) {
        if (unit->hpBarShown) unit->drawHP();
        if (!unit->minimapMarked) continue;

        unit->drawProtectedMark();
        unit == guardedUnit ? drawBusGauge(*unit) : drawProtectedPanel(*unit);
        // Raised after drawing, since drawProtectedPanel takes the count so far as its own index.
        ++Battle::hud().bossGaugeCount;
    }
}

// At the top right. It empties from its left.
void PlayerManager::drawBusGauge(const Player& bus) {
    constexpr int backFrame = 0;
    constexpr int barFrame = 1;

    KSAnimationInfo* const art = Battle::hud().gameUiAni;
    const Vec2 place = {graphics->screenWidth - scaled(20), Battle::hud().headerY + scaled(35)};
    graphics->drawAniOneFrame(art, place, UI_ROW_BUS_GAUGE, backFrame, nullptr);
    const _HitRectF* const bar = graphics->getHitRect(art, UI_ROW_BUS_GAUGE, barFrame, 0, false);
    // Without a rectangle in the art there is nothing to measure the bar by, and the back stays
    // alone.
    if (!bar) return;

    // With a bar 200 wide and half the HP left, filled is 100 and the clip starts 100 from the
    // bar's left edge, so the right half shows.
    const float filled = bar->width * hpShare(bus);
    graphics->setClip(place.x + bar->x + bar->width - filled, place.y + bar->y, filled, bar->height, false);
    graphics->drawAniOneFrame(art, place, UI_ROW_BUS_GAUGE, barFrame, nullptr);
    graphics->reSetClip();
}

// Side by side from the right edge, below the gauge of the enemy's base.
void PlayerManager::drawProtectedPanel(const Player& unit) {
    const InGameUI& hud = Battle::hud();
    const KSDrawGuard guard(*graphics);
    const float top = hud.headerY + scaled(enemyBase ? 250 : 25);
    // The backdrop is shared, so the first panel alone draws it.
    if (hud.bossGaugeCount == 0) {
        graphics->setAniSize(0.8f);
        graphics->drawAniOneFrame(hud.gameUiAni, graphics->screenWidth, top, UI_ROW_PROTECTED_PANEL, 0,
                                  nullptr);
        graphics->setAniSize(1);
    }

    // Before scaling, the icons sit 50, 120 and 190 from the right edge for counts 0, 1 and 2.
    const Vec2 icon = {graphics->screenWidth - scaled(50 + 70.0f * hud.bossGaugeCount), top + scaled(60)};
    GameIcons::drawItemIcon(icon, unit.id(), 0.7f, true);

    const float width = scaled(45);
    const auto fillBar = [&](int rgb, float share) {
        graphics->setColor(rgb);
        graphics->fillRect(icon.x - width / 2, icon.y + scaled(30), width * share, scaled(5));
    };
    // Black at full width goes first, and the red share covers its left part.
    fillBar(0x000000, 1);
    fillBar(0xff0000, hpShare(unit));
}
