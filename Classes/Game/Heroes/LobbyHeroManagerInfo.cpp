// The hero's info panel, and what both screens show of a record's stats.

#include <cstdlib>

#include "Classes/Game/Battle/GameManager.h"
#include "Classes/Game/Heroes/LobbyHeroManager.h"
#include "Classes/Game/Heroes/RosterArt.h"
#include "Classes/Game/Heroes/StatLines.h"
#include "Classes/Game/Lobby/CommonUiRows.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/AppText.h"

namespace {

using roster::numberText;
using roster::ROW_SCREEN;
using roster::ROW_STATS;

// "mode".
enum InfoArt {
    FRAME_HERO = 44,  // its first objects are the places of the gear
    OBJECT_FIGURE = 8,
    FRAME_POWER = 60,
    OBJECT_POWER = 1,

    FRAME_DETAIL = 30,
    FRAME_CLOSE_DETAIL = 31,
    FRAME_DETAIL_LINES = 32,
    OBJECT_NAME = 2,

    ROW_COMPARISON = 77,
    FRAME_COMPARISON = 0,
    OBJECT_LEVEL_NOW = 3,
    OBJECT_LEVEL_NEXT = 4,
    FRAME_CLOSE_COMPARISON = 1,
    FRAME_COMPARISON_LINES = 2,

    ROW_STAT_GAIN = 95,
    ROW_STAT_LOSS = 96,
    OBJECT_CHANGED_STAT = 1,
    OBJECT_NEW_VALUE = 2,
    OBJECT_CHANGE = 3,
};

constexpr float figureSize = 1.3f;
constexpr int wideHero = 2;  // whose weapon reaches far to the right
constexpr float gearSize = 0.8f;

// Lengths of the layout.
constexpr float wideHeroShift = 30;
// Distance between the middles of the two columns of the comparison: one lies 150 left of the
// centre and the other 150 right, both times the layout's scale.
constexpr float columnDistance = 300;

// The text scrolls in 20 equal steps whatever its length; layOutStats works out how long one step
// has to be.
constexpr int statScrollSteps = 20;
constexpr int statScrollMargin = 60;

}  // namespace

// ---- The info panel ----

void LobbyHeroManager::drawHeroInfo(bool enabled) {
    // The order of these tests decides which view wins. Costume info suppresses everything here,
    // the stat detail comes next and is drawn even while the list is a grid, and the panel is left
    // for when neither the grid nor the gear info is open.
    if (costumeInfoShown) return;
    if (detailShown) return drawHeroDetailInfo(selectedRecord, enabled);
    if (listType == LIST_GRID || gearInfoShown) return;

    drawInfoBack();
    graphics->drawAniOneFrameCenter(mainAni, ROW_SCREEN, FRAME_HERO, nullptr);
    if (isOwned()) {
        const std::string power = graphics->getStrData(roster::textPower) + " " + numberText(currentPower);
        graphics->setObjStr(mainAni, ROW_SCREEN, FRAME_POWER, OBJECT_POWER, power);
        graphics->drawAniOneFrameCenter(mainAni, ROW_SCREEN, FRAME_POWER, nullptr);
    }

    Vec2 figure = graphics->getObjPos(mainAni, ROW_SCREEN, FRAME_HERO, OBJECT_FIGURE);
    // The shift is given in layout units, so it is scaled before it is taken from a place on the
    // screen: at a scale of 1.5 the figure moves 45 to the left.
    if (selectedRecord->get(PLAYER_ID) == wideHero) figure.x -= wideHeroShift * layoutScale();
    drawFigure(figure, figureSize);

    // The slot number is also the object's number in FRAME_HERO and the frame's number in the row
    // of empty slots, so the order of the slots has to match the art.
    for (int slot = 0; slot < ItemInfo::slots; ++slot) drawGearSlot(slot, enabled);
    drawInfoFront(enabled);
    drawPortraitBurst(0);
}

// An empty slot has its button too: tutorials count them.
void LobbyHeroManager::drawGearSlot(int slot, bool enabled) {
    KSAnimationInfo* const common = GameManager::Instance()->mainAni;
    const Vec2 position = graphics->getObjPos(mainAni, ROW_SCREEN, FRAME_HERO, slot);
    const ItemInfo* const gear = selectedRecord->gear[slot];
    // Keeps the smaller size to this one slot; otherwise the factor of 0.8 would multiply from
    // slot to slot and reach what is drawn afterwards.
    const KSDrawGuard guard(*graphics);
    graphics->draw.size *= gearSize;

    if (gear) {
        LobbyManager::Instance()->drawGearItem(position, gear, 1, {.border = true});
    } else {
        graphics->drawAniOneFrame(common, position, COMMON_ROW_GEAR_SLOTS, slot, nullptr);
    }
    // For a hero who is not owned the slot is just a picture, without a button or a burst.
    if (!isOwned()) return;

    graphics->drawEmptyButton(
        mainAni, ROW_SCREEN, roster::FRAME_ENTRY, position, [this, slot](int) { doButtonHeroGear(slot); },
        enabled, nullptr, gear && gear->upgradeBadge);
    equipBursts[slot].draw(common, position, COMMON_ROW_BURST);
}

void LobbyHeroManager::clearEquipEffects() {
    for (Burst& burst : equipBursts) burst.stop();
}

void LobbyHeroManager::setTotalPower(const PlayerInfo* record) {
    // The preview is a copy one level higher: a record at level 10 is recalculated at level 11,
    // while currentPower comes from the record itself. drawHeroLevelupInfo reads this same copy
    // for its second column, so this has to run again whenever the record or its stats change, as
    // setScrollForTap and doNetSkillLevelUpOk do.
    previewRecord.paste(*record);
    previewRecord.add(PLAYER_LEVEL, 1);
    previewRecord.calBaseStat(1);
    previewRecord.resetGear();  // which may be sold before the next copy is made
    currentPower = record->getPower();
    nextPower = previewRecord.getPower();
}

// ---- All stats ----

void LobbyHeroManager::layOutStats(const PlayerInfo& record, const Rect& window) {
    // A length of 1000 makes 20 steps of 50. The cast drops the fraction, so 1015 also gives 50,
    // and less than 20 is lost over the whole text.
    const int step =
        static_cast<int>(StatLines(record).getHeroDetailInfoLen(layoutScale()) / statScrollSteps);
    graphics->setScroll(statScroll, statScrollSteps, 0, step, 0, statScrollMargin,
                        static_cast<int>(window.height), SCROLL::flingDivisor, false, 1);
    statScroll.clip = window;
}

// In place of the list of records, which takes no drags meanwhile.
Vec2 LobbyHeroManager::startStatWindow(bool enabled) {
    const Rect& window = statScroll.clip;
    // The touch area is left alone while buttons are held or the view is disabled, but the clip
    // below is set regardless. The caller has to take it back with reSetClip once the text is
    // drawn.
    if (enabled && !graphics->areButtonsHeld())
        graphics->setScrollRect2(window.x, window.y, window.width, window.height);
    graphics->setClip(window.x, window.y, window.width, window.height, false);
    return {window.x + window.width / 2, window.y + graphics->getScrollPos(statScroll, enabled, true)};
}

void LobbyHeroManager::doButtonShowHeroDetailInfo(const PlayerInfo* record) {
    detailShown = true;
    setHeroDetailInfo(record);
}

// Lays out the scroll without opening the view. The step depends on the record's stats, so another
// record needs a new call.
void LobbyHeroManager::setHeroDetailInfo(const PlayerInfo* record) {
    layOutStats(*record, windowOf(ROW_STATS, FRAME_DETAIL));
}

void LobbyHeroManager::drawHeroDetailInfo(const PlayerInfo* record, bool enabled) {
    graphics->setObjStr(mainAni, ROW_STATS, FRAME_DETAIL, OBJECT_NAME, record->text);
    graphics->drawAniOneFrameCenter(mainAni, ROW_STATS, FRAME_DETAIL, nullptr);
    const auto hide = [this](int) { doButtonHideHeroDetailInfo(); };
    graphics->setBackButtonAction(hide, enabled);
    graphics->drawButton(mainAni, ROW_STATS, FRAME_CLOSE_DETAIL, FRAME_CLOSE_DETAIL, graphics->screenCentre,
                         hide, enabled);

    // startStatWindow is an argument here, so it has run before draw begins and its clip already
    // holds for the first line of text.
    StatLines(*record).draw(mainAni, ROW_STATS, FRAME_DETAIL_LINES, startStatWindow(enabled), layoutScale());
    graphics->reSetClip();
}

void LobbyHeroManager::setHeroLevelupInfo(const PlayerInfo* record) {
    // The comparison shares statScroll with the detail view, so whichever was laid out last owns
    // it. That is why doButtonShowLevelupInfo clears detailShown before it calls this.
    layOutStats(*record, windowOf(ROW_COMPARISON, FRAME_COMPARISON));
}

void LobbyHeroManager::drawHeroLevelupInfo(LobbyRoster& screen) {
    // The record and the closing action come from the screen passed in, whereas the preview and
    // the scroll belong to this object.
    const PlayerInfo& now = *screen.selectedRecord;
    const auto setText = [this](int object, const std::string& text) {
        graphics->setObjStr(mainAni, ROW_COMPARISON, FRAME_COMPARISON, object, text);
    };
    setText(OBJECT_NAME, now.text);
    setText(OBJECT_LEVEL_NOW, "Lv." + std::to_string(now.get(PLAYER_LEVEL)));
    setText(OBJECT_LEVEL_NEXT, "Lv." + std::to_string(previewRecord.get(PLAYER_LEVEL)));
    graphics->drawAniOneFrameCenter(mainAni, ROW_COMPARISON, FRAME_COMPARISON, nullptr);
    const auto hide = [&screen](int) { screen.doButtonHideLevelupInfo(); };
    graphics->setBackButtonAction(hide);
    graphics->drawButton(mainAni, ROW_COMPARISON, FRAME_CLOSE_COMPARISON, FRAME_CLOSE_COMPARISON,
                         graphics->screenCentre, hide);

    // Both columns hang from the same top, so one drag moves them together and equal lines stay
    // side by side.
    const Vec2 top = startStatWindow(true);
    const Vec2 aside{columnDistance / 2 * layoutScale(), 0};
    StatLines(now).draw(mainAni, ROW_COMPARISON, FRAME_COMPARISON_LINES, top - aside, layoutScale());
    StatLines(previewRecord)
        .draw(mainAni, ROW_COMPARISON, FRAME_COMPARISON_LINES, top + aside, layoutScale());
    graphics->reSetClip();
}

// ---- A stat has changed ----

void LobbyHeroManager::doShowUpgradeStatInfo(int value, int delta) {
    // The change is passed without its sign, because the row chosen in showStatChange already
    // tells a gain from a loss.
    showStatChange(delta, graphics->getStrData(roster::textPower), numberText(value),
                   numberText(std::abs(delta)));
}

void LobbyHeroManager::doShowGearLevelUpStatInfo(int type, int value, int delta) {
    showStatChange(delta, LobbyManager::getBuffName(type), StatLines::buffText(type, value),
                   getBuffTypeAddValue(type, std::abs(delta)));
}

std::string LobbyHeroManager::getBuffTypeAddValue(int type, int value) {
    if (type == BUFF_NONE) return "";
    // Types in this range are plain numbers; the others count hundredths of a percent, so 1250
    // becomes "12.50%".
    if (type >= BUFF_I_ATT && type <= BUFF_I_DAMAGE) return std::to_string(value);
    return app::Format("%.2f%%", value / 100.0);
}

void LobbyHeroManager::showStatChange(int delta, const std::string& stat, const std::string& value,
                                      const std::string& change) {
    // Without a change nothing is touched, so an animation that is still running keeps its texts.
    if (delta == 0) return;

    // The row has to be chosen before the texts are set, since they are written into that row's
    // art and drawUpgradeStatInfo plays the same row later.
    statChangeRow = delta > 0 ? ROW_STAT_GAIN : ROW_STAT_LOSS;
    graphics->setObjStrAllFrame(mainAni, statChangeRow, OBJECT_CHANGED_STAT, stat);
    graphics->setObjStrAllFrame(mainAni, statChangeRow, OBJECT_NEW_VALUE, value);
    graphics->setObjStrAllFrame(mainAni, statChangeRow, OBJECT_CHANGE, change);
    statChange.start();
}

void LobbyHeroManager::drawUpgradeStatInfo() {
    statChange.draw(mainAni, graphics->screenCentre, statChangeRow);
}
