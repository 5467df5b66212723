/*
 * Holds the battle's messages in a fixed pool and paints them in two passes, one below the HUD and
 * one over it. Adding picks a free slot and runs init on it, then adjusts size, speed or pass,
 * which init would otherwise reset. Some kinds are shown one at a time: these look for a living
 * message of their kind first, and then end it, update it or take over its slot.
 */
#include "Classes/Game/Battle/Field/GameMessageManager.h"

#include <algorithm>

#include "Classes/Game/Battle/Battle.h"

namespace {

// So far beyond the screen's sides a number is still worth a place.
constexpr float sightMargin = 200;

// The sign decides before the critical flag, so a critical heal is still a heal. Damage without a
// unit counts as the player's own.
int damageType(int value, bool critical, const Player* unit) {
    if (value > 0) return MSG_HEAL;
    if (value == 0) return MSG_MISS;
    if (critical) return MSG_CRITICAL;
    return unit && unit->enemySide ? MSG_ENEMY_DAMAGE : MSG_OWN_DAMAGE;
}

// x is measured leftward from the right edge, so the place keeps its distance to that edge on
// screens of any width.
Vec2 fromTopRight(float x, float y) {
    return {KSGraphics::Instance()->screenWidth - Battle::scaled(x), Battle::scaled(y)};
}

}  // namespace

void GameMessageManager::init() {
    removeAll();
    digitsAni = Battle::findOrLoad("ui_ani");
}

void GameMessageManager::release() {
    removeAll();
    digitsAni = nullptr;
}

void GameMessageManager::removeAll() {
    for (GameMessage& message : slots) {
        if (message.alive) message.end();
    }
}

GameMessage* GameMessageManager::findEmtpy() {
    const auto free = std::ranges::find(slots, false, &GameMessage::alive);
    return free == slots.end() ? nullptr : &*free;
}

// Takes a range of types because the three combo messages have adjoining numbers and share a
// place.
GameMessage* GameMessageManager::findShown(int firstType, int lastType) {
    const auto shown = std::ranges::find_if(slots, [=](const GameMessage& message) {
        return message.alive && message.type >= firstType && message.type <= lastType;
    });
    return shown == slots.end() ? nullptr : &*shown;
}

// ---- Adding ----

GameMessage* GameMessageManager::add(int type, int value, int row, std::optional<Vec2> place) {
    GameMessage* const message = findEmtpy();
    if (message) message->init(type, value, nullptr, row, place);
    return message;
}

GameMessage* GameMessageManager::addDamageMessage(int value, bool critical, const Player* unit, Vec2 place) {
    // Only the sides are checked, not the height. On a screen 1000 wide, a number at x 1250 is
    // left out.
    if (place.x < -sightMargin || place.x > KSGraphics::Instance()->screenWidth + sightMargin) return nullptr;
    return add(damageType(value, critical, unit), value, 0, place);
}

GameMessage* GameMessageManager::addBanner(int row, std::optional<Vec2> place) {
    return add(MSG_BANNER, 0, row, place);
}

GameMessage* GameMessageManager::addWarning(int row) {
    GameMessage* const banner =
        addBanner(row, KSGraphics::Instance()->screenCentre - Vec2{0, Battle::scaled(150)});
    if (banner) banner->postPaint = true;
    return banner;
}

// One at a time: the first to end frees their set.
void GameMessageManager::addReadyMessage() {
    // Ended before the new one is added, so the old set is given back before the new message loads
    // its own, and at least this slot is free.
    if (GameMessage* const shown = findShown(MSG_READY, MSG_READY)) shown->end();
    add(MSG_READY, 0, 0, {});
}

void GameMessageManager::addHeroLowHpMessage(int percent) {
    if (GameMessage* const shown = findShown(MSG_LOW_HP, MSG_LOW_HP)) {
        // Only the number changes; the warning plays on and does not start again with each hit.
        shown->value = percent;
        return;
    }

    GameMessage* const message = add(MSG_LOW_HP, percent, 0, fromTopRight(200, 300));
    if (!message) return;
    message->size = 0.8f;
    message->ticker.setSpeed(0.8f);
    message->postPaint = true;
}

void GameMessageManager::addComboMessage(int count) { showCombo(MSG_COMBO, std::max(count, 0)); }

void GameMessageManager::showCombo(int type, int count) {
    if (!Battle::manager().isPlaying()) return;

    GameMessage* message = findShown(MSG_COMBO, MSG_COMBO_ATTACK);
    // The same message again leaves the running one alone. A count that goes from 5 to 6 starts
    // the row anew in the same slot.
    if (message && message->type == type && message->value == count) return;
    if (!message) message = findEmtpy();
    if (!message) return;

    // A combo message still showing is overwritten without end, which is possible because it has
    // no set of its own to give back.
    message->init(type, count, nullptr, 0, fromTopRight(270, 180));
    message->size = 0.9f;
    message->postPaint = true;
}

// ---- Drawing ----

void GameMessageManager::paint() { paintPass(false); }

void GameMessageManager::postPaint() { paintPass(true); }

void GameMessageManager::paintPass(bool overHud) {
    for (GameMessage& message : slots) {
        // Each message belongs to just one of the two passes, so its ticker is not drawn twice in
        // a frame.
        if (message.alive && message.postPaint == overHud && message.paint(digitsAni)) message.end();
    }
}
