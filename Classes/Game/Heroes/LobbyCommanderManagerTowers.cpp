/*
 * Lets the player pick a tower and put it into a slot of the stage deck. Picking changes only the
 * selection; placing writes the record's pointer into account->stageDeck.towers and keeps a tower
 * from standing in two slots. fitsSlot decides for the drawing as well as for the placing, so the
 * slots that offer themselves are those that accept the tower. drawTowerEditor moves the pulse on
 * once a frame, before the slots use it.
 */
#include <algorithm>
#include <array>
#include <cmath>
#include <string>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Data/DesignTables.h"
#include "Classes/Game/Heroes/LobbyCommanderManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/TextFormat.h"

// The towers' editor: the player picks one, and then one of the three places before his base.

namespace {

// "raid".
enum TowerArt {
    ROW_EDITOR = 3,
    FRAME_DESCRIPTION = 0,
    OBJECT_DESCRIPTION = 8,
    FRAME_CHOICES = 1,  // their first objects are the places
    FRAME_SLOTS = 2,
    ROW_TOWERS = 4,  // from frame 1 on two for each: its preview, and itself
    ROW_FREE_SLOT = 5,
    ROW_SELECTED = 6,
};

// Places in tickers. Each slot has its own from 3 on, so slot 2 uses 5.
enum TowerTicker { TICKER_SELECTED = 2, TICKER_FIRST_SLOT = 3 };

constexpr int textUnlockLevel = 281;
constexpr int trapSlot = 2;  // the only one for what lies on the ground

constexpr float choiceSize = 0.95f;
constexpr float pulseSpeed = 2;  // shares of the way that is left, a second
constexpr float pulseEnd = 0.001f;
constexpr float previewAlpha = 0.5f;

}  // namespace

int LobbyCommanderManager::getTowerImageIdx(int code) {
    // The order is that of the frames in ROW_TOWERS. The third tower gets 2, which drawTowerSlot
    // turns into frame 5 for the preview and 6 for the tower itself.
    constexpr std::array towers{OBJECT_BASE_TOWER1, OBJECT_BASE_TOWER2, OBJECT_TURRET, OBJECT_ELECTRIC_ZONE,
                                OBJECT_GAS_ZONE};
    const auto found = std::ranges::find(towers, code);
    return found == towers.end() ? -1 : static_cast<int>(found - towers.begin());
}

void LobbyCommanderManager::doButtonSelectTower(int i) {
    if (!select(i)) return;
    // A new choice lets its preview fade in from nothing. With a place outside the list, the old
    // selection and its pulse go on.
    pulse = 0;
    pulseTarget = 1;
}

bool LobbyCommanderManager::fitsSlot(int slot) const {
    if (!selectedObject || selectedObject->get(PLAYER_OWNED) == 0) return false;
    const int code = selectedObject->get(PLAYER_ID);
    // The two zones fit the trap slot alone, while the other towers fit each slot, that one
    // included.
    return slot == trapSlot || (code != OBJECT_ELECTRIC_ZONE && code != OBJECT_GAS_ZONE);
}

void LobbyCommanderManager::doButtonSelectTowerPos(int slot) {
    auto& towers = account->stageDeck.towers;
    if (slot < 0 || slot >= std::ssize(towers) || !fitsSlot(slot)) return;
    // The tower leaves its old slot before it enters the new one; the other order would wipe it
    // from both. From A, B, empty, moving A to slot 2 gives empty, B, A. Moving B to slot 0
    // instead gives B, empty, empty: A loses its place.
    std::ranges::replace(towers, selectedObject, static_cast<PlayerInfo*>(nullptr));
    towers[slot] = selectedObject;
}

void LobbyCommanderManager::drawTowerEditor(bool active) {
    if (!selectedObject) return;
    const std::string description =
        selectedObject->get(PLAYER_OWNED) != 0
            ? DesignTables::getDesc(selectedObject->get(PLAYER_ID))
            : formatText(graphics->getStrData(textUnlockLevel), {selectedObject->unlockLevel});
    graphics->setObjStr(mainAni, ROW_EDITOR, FRAME_DESCRIPTION, OBJECT_DESCRIPTION, description);
    graphics->drawAniOneFrameCenter(mainAni, ROW_EDITOR, FRAME_DESCRIPTION, nullptr);

    graphics->drawAniOneFrameCenter(mainAni, ROW_EDITOR, FRAME_CHOICES, nullptr);
    // Choice i lies on object i of the frame, so the art needs a place for each row.
    for (int i = 0; i < std::ssize(rows); ++i) drawTowerChoice(i, active);

    graphics->drawAniOneFrameCenter(mainAni, ROW_EDITOR, FRAME_SLOTS, nullptr);
    procPulse();
    for (int slot = 0; slot < std::ssize(account->stageDeck.towers); ++slot) drawTowerSlot(slot, active);
}

void LobbyCommanderManager::drawTowerChoice(int i, bool active) {
    const Vec2 pos = graphics->getObjPos(mainAni, ROW_EDITOR, FRAME_CHOICES, i);
    LobbyManager::Instance()->drawPlayerIcon(pos, getPlayerInfo(i), choiceSize, true, false, false);
    if (i == selection) graphics->drawAni(mainAni, pos, ROW_SELECTED, &tickers[TICKER_SELECTED]);
    graphics->drawEmptyButton(
        mainAni, ROW_SELECTED, 0, pos, [this, i](int) { doButtonSelectTower(i); }, active);
}

void LobbyCommanderManager::drawTowerSlot(int slot, bool active) {
    const Vec2 pos = graphics->getObjPos(mainAni, ROW_EDITOR, FRAME_SLOTS, slot);
    const auto drawTower = [&](const PlayerInfo& tower, bool asPreview) {
        const int image = getTowerImageIdx(tower.get(PLAYER_ID));
        if (image >= 0)
            graphics->drawAniOneFrame(mainAni, pos, ROW_TOWERS, image * 2 + (asPreview ? 1 : 2), nullptr);
    };
    if (const PlayerInfo* const placed = account->stageDeck.towers[slot]) drawTower(*placed, false);
    // A slot that doesn't fit still shows its tower, but gets no button. fitsSlot is also false
    // without a selection, which is why selectedObject can be used below.
    if (!fitsSlot(slot)) return;

    graphics->drawAni(mainAni, pos, ROW_FREE_SLOT, &tickers[TICKER_FIRST_SLOT + slot]);
    graphics->drawEmptyButton(
        mainAni, ROW_FREE_SLOT, 0, pos, [this, slot](int) { doButtonSelectTowerPos(slot); }, active);
    const KSDrawGuard guard(*graphics);
    graphics->setAlphaF(pulse * previewAlpha);
    drawTower(*selectedObject, true);
}

void LobbyCommanderManager::procPulse() {
    // Goes a share of the way that is left: from 0 to 1 with a frame of 0.05 seconds, first 0.1,
    // then 0.09. Such steps only creep up on the goal, so the direction turns once less than
    // pulseEnd remains.
    pulse += (pulseTarget - pulse) * graphics->frameTime * pulseSpeed;
    if (std::abs(pulseTarget - pulse) < pulseEnd) pulseTarget = 1 - pulseTarget;
}
