// The popup that upgrades a piece of gear: what its three kinds share, and the level-up.

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Dialogue/DialogueManager.h"
#include "Classes/Game/Heroes/GearArt.h"
#include "Classes/Game/Heroes/LobbyHeroManager.h"
#include "Classes/Game/Heroes/RosterArt.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/TextFormat.h"
#include "engine/ui/PopupManager.h"
#include "net/NetworkManager.h"

using namespace GearArt;

namespace {

// Runs the popup that upgrades a piece of gear, sharing its frame and its animation among
// level-up, enchanting and grade-up by switching on upgradeKind. Opening it makes the target the
// selected gear and clears the materials; for a level-up, gearPreview then follows the experience
// of what is put in. When the level-up is confirmed, the old piece is copied to gearBefore and the
// target is changed at once. STATE_GEAR_UPGRADE then plays the turn from one to the other, and
// endGearAnimation returns to normal.
enum UpgradeText { TEXT_EXP_LEFT = 678, TEXT_NEEDS_MAX_LEVEL = 689 };

// Of ROW_UPGRADE.
enum UpgradeFrame {
    FRAME_POPUP = 0,
    FRAME_LEVELUP = 1,
    FRAME_GAUGE_BACK = 2,
    FRAME_GAUGE = 3,
    FRAME_GAUGE_TEXTS = 4,
    FRAME_CLOSE_KEY = 5,
    FRAME_LEVELUP_KEY = 6,
    FRAME_AUTO_KEY = 7,
};
constexpr int popupTitle = 2;
constexpr int materialCount = 2;  // of FRAME_LEVELUP
enum GaugeText { OBJECT_EXP = 0, OBJECT_LEVEL = 1, OBJECT_NEXT_LEVEL = 2, OBJECT_EXP_LEFT = 3 };

// Of ROW_UPGRADING.
enum UpgradingObject { OBJECT_BEFORE = 6, OBJECT_AFTER = 7 };

constexpr float iconSize = 1.2f;
constexpr int levelUpQuest = 14;

std::string levelText(int level) { return "<cff9600>Lv.</c><cffffff>" + std::to_string(level) + "</c>"; }

// Levels start at 1, so this is a piece nothing has been invested in. The automatic choice takes
// no others: a piece of level 2 is left for the player to pick by hand.
bool isPlain(const ItemInfo& gear) {
    return gear.get(GEAR_ENCHANT) == 0 && gear.get(GEAR_LEVEL) == 1 && gear.get(GEAR_SPECIAL) == 0;
}

}  // namespace

// ---- Opening and closing ----

bool LobbyHeroManager::isUpgrading(int kind) const {
    return tab == TAB_GEAR && popupIndex == POPUP_GEAR_UPGRADE && upgradeKind == kind;
}

void LobbyHeroManager::doButtonOneGearLevelup(bool mainPanel) {
    openGearUpgrade(GEAR_UPGRADE_LEVEL, mainPanel);
}

void LobbyHeroManager::doButtonOneGearEnchant(bool mainPanel) {
    openGearUpgrade(GEAR_UPGRADE_ENCHANT, mainPanel);
}

void LobbyHeroManager::doButtonOneGearGradeup(bool mainPanel) {
    const ItemInfo* const gear = mainPanel ? selectedGear : comparedGear;
    if (!gear) return;

    const int maxLevel = gear->get(GEAR_MAX_LEVEL);
    // With a maximum of 30, level 30 opens the popup and level 29 gets a message naming the 30.
    if (gear->get(GEAR_LEVEL) >= maxLevel) return openGearUpgrade(GEAR_UPGRADE_GRADE, mainPanel);
    PopupManager::tell(formatText(graphics->getStrData(TEXT_NEEDS_MAX_LEVEL), {maxLevel}));
}

void LobbyHeroManager::openGearUpgrade(int kind, bool mainPanel) {
    ItemInfo* const target = mainPanel ? selectedGear : comparedGear;
    if (!target) return;

    // From here on the upgrade code works on selectedGear, so a piece from the comparison panel
    // takes over the selection. This must come before setScrollGearUpgrade, which starts the
    // preview from the selected piece.
    selectedGear = target;
    comparedGear = nullptr;
    comparedGearShown = false;
    gearInfoShown = true;
    sellMode = false;  // both need the material slots
    popupIndex = POPUP_GEAR_UPGRADE;
    setScrollGearUpgrade(kind);
    rebuildGearList();
}

// Changing the kind drops the chosen materials and the stone.
void LobbyHeroManager::setScrollGearUpgrade(int kind) {
    upgradeKind = kind;
    resetMaterial();
    setGearEnchantItemInfo();
}

// The preview starts over from the target's present level and experience. After a level-up this
// must therefore run once the target has been changed.
void LobbyHeroManager::resetMaterial() {
    gearBurst.stop();
    if (selectedGear) gearPreview.reset(*selectedGear);
    materials.clear();
    chosenStone.reset();
    resetTicker();
}

// The target stays selected and gearInfoShown stays set, so closing the upgrade does not lose the
// piece.
void LobbyHeroManager::doButtonCloseGearUpgrade() {
    popupIndex = POPUP_NONE;
    resetMaterial();
    rebuildGearList();
}

// ---- What the kinds share ----

void LobbyHeroManager::drawGearUpgrade(bool enabled) {
    if (!selectedGear) return;

    graphics->setObjStr(mainAni, ROW_UPGRADE, FRAME_POPUP, popupTitle, selectedGear->text);
    graphics->drawAniOneFrameCenter(mainAni, ROW_UPGRADE, FRAME_POPUP, nullptr);
    drawGearKey(ROW_UPGRADE, FRAME_CLOSE_KEY, [this] { doButtonCloseGearUpgrade(); }, enabled);
    switch (upgradeKind) {
        case GEAR_UPGRADE_LEVEL: return drawGearUpgradeLevelup(enabled);
        case GEAR_UPGRADE_ENCHANT: return drawGearUpgradeEnchant(enabled);
        case GEAR_UPGRADE_GRADE: return drawGearUpgradeGradeup(enabled);
    }
}

// The kind's frame with the target and the material that was picked last.
void LobbyHeroManager::drawUpgradeIcons(int row, int frame) {
    LobbyManager* const lobby = LobbyManager::Instance();
    graphics->drawAniOneFrameCenter(mainAni, row, frame, nullptr);

    // It would tell the result before the animation does.
    if (state != STATE_GEAR_UPGRADE || upgradeKind == GEAR_UPGRADE_LEVEL) {
        lobby->drawGearItem(graphics->getObjPos(mainAni, row, frame, OBJECT_TARGET), selectedGear, iconSize,
                            {.border = true, .owner = true});
    }
    drawMaterial(graphics->getObjPos(mainAni, row, frame, OBJECT_MATERIAL), iconSize);
}

// A stone and a piece of gear share one place, and with neither chosen nothing is drawn.
void LobbyHeroManager::drawMaterial(Vec2 place, float size) {
    LobbyManager* const lobby = LobbyManager::Instance();
    if (chosenStone) lobby->drawInvenItem(place, &*chosenStone, size, true, false);
    if (!materials.isEmpty()) lobby->drawGearItem(place, materials.last(), size, {.border = true});
}

void LobbyHeroManager::startGearAnimation(float dim) {
    setState(STATE_GEAR_UPGRADE);
    gearUpgradeTicker.reset(1);
    setFade(FADE_DIM, dim, 2);
}

void LobbyHeroManager::endGearAnimation() {
    setState(STATE_NORMAL);
    gearUpgradeTicker.reset(-1);
    setFade(FADE_UNDIM, 0, 2);
}

void LobbyHeroManager::drawDoGearUpgrade() {
    // Without a target there is nothing to play, but the state still has to be left, or the screen
    // would stay in the animation.
    if (!selectedGear) return endGearAnimation();
    switch (upgradeKind) {
        case GEAR_UPGRADE_LEVEL: return drawDoGearLevelup();
        case GEAR_UPGRADE_ENCHANT: return drawDoGearEnchantLevleup();
        case GEAR_UPGRADE_GRADE: return drawDoGearGradeup();
    }
}

// The target turns from what it was into what it is. True at the end.
bool LobbyHeroManager::playGearUpgrading() {
    // This comes first because the two calls below read the positions, scale and opacity it leaves
    // in the row's objects.
    const bool ended = drawAni(mainAni, graphics->screenCentre, ROW_UPGRADING, &gearUpgradeTicker);
    drawAnimatedGear(ROW_UPGRADING, OBJECT_BEFORE, &gearBefore);
    drawAnimatedGear(ROW_UPGRADING, OBJECT_AFTER, selectedGear);
    return ended;
}

// Where an object of the row has just been drawn, and as large and as opaque. Null: the material.
bool LobbyHeroManager::drawAnimatedGear(int row, int object, const ItemInfo* gear) {
    const KSAniObjInfo* const holder =
        mainAni ? mainAni->objectAt(row, gearUpgradeTicker.main.frame, object) : nullptr;
    if (!holder || !holder->liveVisible) return false;

    // The live position is relative to the centre, the same point the row itself is drawn at.
    const Vec2 place = graphics->screenCentre + holder->livePosition;
    const KSDrawGuard guard(*graphics);
    graphics->setAlphaF(holder->live.alpha);
    if (gear) {
        LobbyManager::Instance()->drawGearItem(place, gear, holder->live.scaleX, {.border = true});
    } else {
        drawMaterial(place, holder->live.scaleX);
    }
    return true;
}

// The target may be worn by another hero than the selected one.
void LobbyHeroManager::recalculateWearers() {
    for (PlayerInfo* const hero : {selectedGear->wearer, selectedRecord}) {
        if (!hero) continue;
        hero->calBaseStat(1);
        hero->doSetCostumeIdx();
    }
    if (selectedRecord) setTotalPower(selectedRecord);
    UserDataManager::Instance()->checkUpgrade();
}

// Relies on gearBefore having been copied before the change. An option value that went from 120 to
// 135 is shown as 135 with a gain of 15.
void LobbyHeroManager::showGearOptionChange() {
    const int value = selectedGear->get(GEAR_OPTION_VALUE);
    doShowGearLevelUpStatInfo(gearBefore.get(GEAR_OPTION_TYPE), value,
                              value - gearBefore.get(GEAR_OPTION_VALUE));
}

// ---- Level-up: the materials ----

int LobbyHeroManager::getLevelupExpOneMaterial(const ItemInfo* gear) {
    const int grade = gear->get(GEAR_GRADE);
    // Experience grows with the square of the grade, and levels above the first add to it. Grade 2
    // at level 5 gives 350 * 23 + 25 * 9 * 4 = 8950, and grade 0 at level 1 gives 350.
    return 350 * (5 * grade * grade + grade + 1) +
           25 * (grade + 1) * (grade + 1) * (gear->get(GEAR_LEVEL) - 1);
}

int LobbyHeroManager::getLevelupCostOneMaterial(const ItemInfo* gear) {
    // Grade 2 at level 5 costs 3 * (250 + 40) = 870 gold.
    return (gear->get(GEAR_GRADE) + 1) * (250 + 10 * (gear->get(GEAR_LEVEL) - 1));
}

// The target cannot feed itself, and nothing more goes in once the preview is at its maximum.
// Experience is added just when the slots accept the piece, which keeps the preview in step with
// them.
void LobbyHeroManager::addMaterial(ItemInfo* gear) {
    if (gear == selectedGear || gearPreview.isAtMaximum()) return;
    if (materials.add(gear)) gearPreview.addExp(getLevelupExpOneMaterial(gear));
}

void LobbyHeroManager::removeMaterial(const ItemInfo* gear) {
    // The amount is computed again and not remembered, so a piece must keep its grade and level
    // while it lies in a slot.
    if (materials.remove(gear)) gearPreview.addExp(-getLevelupExpOneMaterial(gear));
}

void LobbyHeroManager::doButtonAutoAddMaterial() {
    if (!selectedGear) return;
    // The loop needs no early end, since addMaterial turns down the target itself and whatever
    // comes after the maximum is reached. Pieces are taken in the order of the list.
    for (ItemInfo* const gear : gearList.gear()) {
        if (gear->get(GEAR_GRADE) <= selectedGear->get(GEAR_GRADE) && isPlain(*gear)) addMaterial(gear);
    }
}

// ---- Level-up: the panel ----

void LobbyHeroManager::drawGearUpgradeLevelup(bool enabled) {
    graphics->setObjStr(mainAni, ROW_UPGRADE, FRAME_LEVELUP, materialCount,
                        std::to_string(materials.all().size()) + "/" + std::to_string(GearSlots::capacity));
    drawUpgradeIcons(ROW_UPGRADE, FRAME_LEVELUP);

    // The gauge moves on by the time of the frame before it is drawn. The burst is drawn after it
    // and so lies on top.
    if (gearPreview.procGauge(graphics->frameTime)) gearBurst.start();
    drawGearGauge();
    gearBurst.draw(mainAni, graphics->getObjPos(mainAni, ROW_UPGRADE, FRAME_GAUGE, 0), ROW_LEVEL_BURST);

    {
        // With no materials the key is gray and dead. The guard ends with the block, so the
        // automatic key below keeps its colours.
        const KSDrawGuard guard(*graphics);
        if (materials.isEmpty()) graphics->setAniShader(AniShader::Gray);
        setGearPrice(ROW_UPGRADE, FRAME_LEVELUP_KEY, materials.sum(getLevelupCostOneMaterial));
        drawGearKey(
            ROW_UPGRADE, FRAME_LEVELUP_KEY, [this] { doButtonGearLevelup(); },
            enabled && !materials.isEmpty());
    }
    drawGearKey(ROW_UPGRADE, FRAME_AUTO_KEY, [this] { doButtonAutoAddMaterial(); }, enabled);
}

void LobbyHeroManager::setGearPrice(int row, int frame, int gold) {
    graphics->setObjStr(mainAni, row, frame, keyCaption, roster::numberText(gold));
}

void LobbyHeroManager::drawGearGauge() {
    const int level = gearPreview.shownLevel();
    const bool atMaximum = level >= gearPreview.maxLevel();
    graphics->drawAniOneFrameCenter(mainAni, ROW_UPGRADE, FRAME_GAUGE_BACK, nullptr);
    // At the maximum the gauge is shown full, whatever share the preview reports.
    graphics->setGaugeClip(mainAni, ROW_UPGRADE, FRAME_GAUGE, graphics->screenCentre,
                           atMaximum ? 1 : gearPreview.shownShare());
    graphics->drawAniOneFrameCenter(mainAni, ROW_UPGRADE, FRAME_GAUGE, nullptr);
    graphics->reSetClip();

    const auto drawText = [this](int object, const std::string& text) {
        graphics->drawAniOneObjStrCenter(mainAni, ROW_UPGRADE, FRAME_GAUGE_TEXTS, object, text, nullptr);
    };
    drawText(OBJECT_LEVEL, levelText(level));
    drawText(OBJECT_NEXT_LEVEL, atMaximum ? "Max Lv" : levelText(level + 1));
    // There is no next level to count towards, so the experience texts are left out.
    if (atMaximum) return;

    const int exp = gearPreview.exp();
    const int needed = gearPreview.expOfLevel();
    // A share of 0.25 is printed as 25.00%, the doubled sign giving a single percent sign.
    drawText(OBJECT_EXP, formatText("%d/%d(%.2f%%)", {exp, needed, 100.0 * gearPreview.expShare()}));
    drawText(OBJECT_EXP_LEFT, graphics->getStrData(TEXT_EXP_LEFT) + " " + roster::numberText(needed - exp));
}

// ---- Level-up: doing it ----

void LobbyHeroManager::doButtonGearLevelup() {
    if (!selectedGear) return;
    // In the gear tutorial the result is applied at once and no request is sent.
    if (DialogueManager::Instance()->isTutorialRunning(TUTORIAL_GEAR)) return doNetGearLevelupOk();

    NetworkManager* const network = NetworkManager::Instance();
    network->SendGearLevelUpRequest(selectedGear->uid, materials.uids());
    network->setPostAction(LobbyManager::actionOf(&LobbyHeroManager::doNetGearLevelupOk));
}

void LobbyHeroManager::doNetGearLevelupOk() {
    if (!selectedGear) return;

    // The copy must be made before the experience is added, because the animation and the shown
    // gain compare the two.
    gearBefore.paste(*selectedGear);
    const int levels = selectedGear->addLevelExp(materials.sum(getLevelupExpOneMaterial));
    // The added experience can carry the piece past its maximum. A piece at 32 of 30 is set back
    // to 30, and its stats are calculated again to match the lower level.
    if (const int maxLevel = selectedGear->get(GEAR_MAX_LEVEL); selectedGear->get(GEAR_LEVEL) > maxLevel) {
        selectedGear->set(GEAR_LEVEL, maxLevel);
        selectedGear->calBaseStat();
    }
    // Discarding comes after the sum above, which needs the pieces, and before resetMaterial,
    // whose clear would lose track of which ones were used up.
    materials.discard();
    resetMaterial();
    rebuildGearList();

    startGearAnimation(0.8f);
    recalculateWearers();
    // The levels were counted before any cut to the maximum, so the number serves just to tell
    // whether there was a gain.
    if (levels >= 1) UserDataManager::Instance()->doGuideQuestComplete(levelUpQuest);
}

void LobbyHeroManager::drawDoGearLevelup() {
    if (!playGearUpgrading()) return;

    endGearAnimation();
    // The gain appears once the animation is over. If the experience did not reach the next level,
    // nothing is shown.
    if (gearBefore.get(GEAR_LEVEL) < selectedGear->get(GEAR_LEVEL)) showGearOptionChange();
}
