/*
 * Shows gains as banners in the middle of the screen and as flying coins. The doShow methods write
 * the text into the shared banner art and restart a ticker, and drawEffects plays whatever is
 * pending until its animation reports its end. Coins come from the layer's scheduler one after
 * another and stay in a list until they have finished.
 */
#include <string>
#include <utility>

#include "Classes/Game/Data/PlayerInfo.h"
#include "Classes/Game/Home/LobbyMain.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/KSSound.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/KSUtil.h"

// What the home base has just given: banners in the middle of the screen, and flying coins.

namespace {

// "mode".
enum BannerArt {
    ROW_HARVEST = 100,
    ROW_STATS = 102,
    ROW_GOLD = 103,
    OBJECT_TEXT = 1,
    // Of the harvest.
    OBJECT_MATERIAL1 = 9,
    OBJECT_MATERIAL2 = 10,
    OBJECT_OTHER = 11,
};

constexpr float secondsBetweenCoins = 0.02f;

// The first and the last frame show none of the three.
void showHarvestIcon(KSAnimationInfo& ani, int icon) {
    for (int frame = 0; ani.frameAt(ROW_HARVEST, frame); ++frame) {
        const bool isInner = frame > 0 && ani.frameAt(ROW_HARVEST, frame + 1);
        for (const int each : {OBJECT_MATERIAL1, OBJECT_MATERIAL2, OBJECT_OTHER}) {
            if (KSAniObjInfo* const object = ani.objectAt(ROW_HARVEST, frame, each))
                object->visible = isInner && each == icon;
        }
    }
}

}  // namespace

void LobbyMain::initEffects() {
    showsHarvest = showsStats = false;
    upgradeGold = 0;
    removeAllMoneyEffect();
}

void LobbyMain::drawEffects() {
    drawMoneyEffect();
    drawHarvestInfo();
    drawUpgradeStatInfo();
}

// ---- Banners ----

void LobbyMain::doShowHarvestInfo(int code, int amount) {
    harvest = {code, amount};
    showsHarvest = true;
    // A harvest during a running banner replaces it and starts again; banners do not queue.
    harvestTicker.reset(1);
    graphics->setObjStrAllFrame(modeAni, ROW_HARVEST, OBJECT_TEXT, KSUtil::addComma(std::to_string(amount)));

    int icon = OBJECT_OTHER;
    if (code == ITEM_MATERIAL1 || code == ITEM_MATERIAL2) {
        icon = code == ITEM_MATERIAL1 ? OBJECT_MATERIAL1 : OBJECT_MATERIAL2;
        KSSound::Instance()->playEffect(code == ITEM_MATERIAL1 ? "5027.mp3" : "5028.mp3");
    }
    if (modeAni) showHarvestIcon(*modeAni, icon);
}

void LobbyMain::drawHarvestInfo() {
    if (showsHarvest && graphics->drawAniCenter(modeAni, ROW_HARVEST, &harvestTicker)) showsHarvest = false;
}

void LobbyMain::doShowUpgradeStatInfo(const PlayerInfo& record) {
    graphics->setObjStrAllFrame(modeAni, ROW_STATS, OBJECT_TEXT, BuildingTexts(record).summary);
    statTicker.reset(1);
    showsStats = true;
}

// The gold follows the stats, if the upgrade has brought more than it cost.
void LobbyMain::drawUpgradeStatInfo() {
    // Stats and gold take turns on one ticker. Say the stats are shown and upgradeGold is 500:
    // when the stats end, showsStats is cleared, the gold is kept and its text is written. When
    // the gold banner ends, showsStats is already false, so upgradeGold becomes 0 and the drawing
    // stops.
    if (!showsStats && upgradeGold <= 0) return;
    if (!graphics->drawAniCenter(modeAni, showsStats ? ROW_STATS : ROW_GOLD, &statTicker)) return;

    statTicker.reset(1);
    if (!std::exchange(showsStats, false)) upgradeGold = 0;
    if (upgradeGold > 0)
        graphics->setObjStrAllFrame(modeAni, ROW_GOLD, OBJECT_TEXT,
                                    KSUtil::addComma(std::to_string(upgradeGold)));
}

// ---- Coins ----

void LobbyMain::addMoneyEffect(MoneyEffect::Kind kind, Vec2 pos, int count) {
    // The scheduler gets the repeats after the first run, so 5 coins pass 4. A count of 0 has to
    // be turned away, as it would pass -1.
    if (count < 1) return;
    graphics->layer->scheduler.repeat(
        this, [this, kind, pos](float) { addMoneyEffectScheduleGen(kind, pos); }, secondsBetweenCoins,
        count - 1);
}

void LobbyMain::addMoneyEffectScheduleGen(MoneyEffect::Kind kind, Vec2 pos) {
    // Checked when the coin is due and not when it was ordered, so coins still to come are dropped
    // if the player has left the home base.
    if (LobbyManager::Instance()->state == LOBBY_HOME) moneyEffects.emplace_back(kind, pos);
}

void LobbyMain::drawMoneyEffect() {
    // Drawing happens inside the test: each coin is drawn once per frame and removed when draw
    // returns true.
    moneyEffects.remove_if([](MoneyEffect& coin) { return coin.draw(); });
}

void LobbyMain::removeAllMoneyEffect() {
    // Stopped before the list is cleared, and needed besides it, for the scheduled calls hold this
    // object and would go on adding coins.
    if (graphics->layer) graphics->layer->scheduler.stopAll(this);
    moneyEffects.clear();
}
