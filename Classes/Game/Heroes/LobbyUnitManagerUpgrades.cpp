/*
 * Draws the enchant and evolution tabs of the selected unit and carries out its upgrades and its
 * unlocking. For the tabs, the record is copied into before and after, and only after is upgraded,
 * so both can be compared without touching the account. A key's action checks that the step is
 * possible, keeps the unit's code in upgradedCode and sends a request. The matching doNet function
 * runs as the post action, finds the unit again by that code and changes the record itself. In
 * their tutorials, enchanting and evolving skip the request and call that function directly.
 */
#include <algorithm>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Data/DesignTables.h"
#include "Classes/Game/Dialogue/DialogueManager.h"
#include "Classes/Game/Heroes/LobbyHeroManager.h"
#include "Classes/Game/Heroes/LobbyUnitManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/KSUtil.h"
#include "net/NetworkManager.h"

namespace {

enum GuideQuest { GUIDE_ENCHANT = 9, GUIDE_EVOLUTION = 27 };

// "mode".
enum EnchantArt {
    ROW_ENCHANT = 72,
    FRAME_MATERIALS = 0,
    OBJECT_FIRST_MATERIAL = 3,
    FRAME_AMOUNT = 5,  // below a material, with the area of its place
    FRAME_ENCHANT_KEY = 6,
    FRAME_GOLD = 7,
    OBJECT_TEXT = 1,  // of these three and the other keys

    // The unit as it is and as it will be; the evolution shows these too.
    FRAME_ICONS = 1,
    OBJECT_AFTER_ICON = 0,
    OBJECT_BEFORE_ICON = 1,
    OBJECT_NAME = 5,
    FRAME_STATS = 3,
    // The first of four in a row, for power, HP, attack and defence: 4 to 7 here, 8 to 11 for the
    // unit as it is. drawComparison() counts up from it, so its values must keep this order.
    OBJECT_AFTER_STATS = 4,
    OBJECT_BEFORE_STATS = 8,
    ROW_ARROW = 88,
};
enum EvolutionArt {
    ROW_EVOLUTION = 73,
    FRAME_TAB = 0,
    FRAME_AT_MOST = 1,
    OBJECT_ONLY_ICON = 1,
    OBJECT_AT_MOST = 2,
    FRAME_STARS = 3,
    FRAME_GAUGE_BACK = 4,
    OBJECT_PIECE = 1,
    FRAME_GAUGE = 5,
    FRAME_PIECES = 6,
    FRAME_EVOLUTION_KEY = 7,
    FRAME_UNLOCK = 8,
    OBJECT_UNLOCK_NAME = 0,
    OBJECT_DESCRIPTION = 4,
    FRAME_UNLOCK_KEY = 15,
    FRAME_SHOP_KEY = 18,
    FRAME_UNLOCK_GAUGE = 20,
};

constexpr float materialSize = 0.9f;
constexpr float pieceSize = 0.8f;
constexpr float lineWidth = 800;  // at the font's own size

// Only the held part is coloured, and only while it falls short: 3 of 10 puts the 3 inside the tag
// and leaves /10 plain, while a met 12 of 10 is plain throughout.
std::string amountText(const UpgradeItem& material) {
    const std::string held = std::to_string(material.held());
    return (material.isMet() ? held : "<cFF5E00>" + held + "</c>") + "/" + std::to_string(material.required);
}

}  // namespace

// ---- Skills: the rows are those of the heroes ----

void LobbyUnitManager::setScrollForSkill() { heroScreen().listSkills(*selectedRecord); }

void LobbyUnitManager::drawSkill(bool enabled) { heroScreen().drawSkill(enabled); }

// ---- What enchanting and evolving share ----

void LobbyUnitManager::copySelectedUnit() {
    // Comes first, so that both copies start from the same freshly computed stats; the callers
    // then upgrade after alone.
    selectedRecord->calBaseStat(1);
    before.paste(*selectedRecord);
    after.paste(*selectedRecord);
}

// A new login on the way brings new records, and may have selected another.
bool LobbyUnitManager::selectUpgradedUnit() {
    PlayerInfo* const unit = UserDataManager::Instance()->findUnit(upgradedCode);
    // Compares the records themselves, not their codes, because a new login can bring another
    // object with the same code. The callers stop on false, so no other unit gets the upgrade.
    if (unit != selectedRecord) showOpenedRecord(unit);
    return unit && unit == selectedRecord;
}

void LobbyUnitManager::drawComparison() {
    LobbyManager* const lobby = LobbyManager::Instance();
    graphics->setObjStr(mainAni, ROW_ENCHANT, FRAME_ICONS, OBJECT_NAME, selectedRecord->text);
    graphics->drawAniOneFrameCenter(mainAni, ROW_ENCHANT, FRAME_ICONS, nullptr);
    graphics->drawAniCenter(mainAni, ROW_ARROW, &arrowTicker);

    const auto drawSide = [&](PlayerInfo& unit, int icon, int statObject) {
        lobby->drawPlayerIcon(graphics->getObjPos(mainAni, ROW_ENCHANT, FRAME_ICONS, icon), &unit, 1, true,
                              false, false);
        for (const int value :
             {unit.getPower(), unit.get(PLAYER_HP), unit.get(PLAYER_ATT), unit.get(PLAYER_DEF)})
            graphics->setObjStr(mainAni, ROW_ENCHANT, FRAME_STATS, statObject++, std::to_string(value));
    };
    drawSide(before, OBJECT_BEFORE_ICON, OBJECT_BEFORE_STATS);
    drawSide(after, OBJECT_AFTER_ICON, OBJECT_AFTER_STATS);
    graphics->drawAniOneFrameCenter(mainAni, ROW_ENCHANT, FRAME_STATS, nullptr);
}

// Writes the key's text but leaves the key itself to the caller, who draws it afterwards.
void LobbyUnitManager::drawAtMost(int keyRow, int keyFrame) {
    const Vec2 icon = graphics->getObjPos(mainAni, ROW_EVOLUTION, FRAME_AT_MOST, OBJECT_ONLY_ICON);
    graphics->setObjStr(mainAni, ROW_EVOLUTION, FRAME_AT_MOST, OBJECT_AT_MOST, "MAX LEVEL");
    graphics->drawAniOneFrameCenter(mainAni, ROW_EVOLUTION, FRAME_AT_MOST, nullptr);
    LobbyManager::Instance()->drawPlayerIcon(icon, &before, 1, true, false, false);
    graphics->drawAniOneFrameCenter(mainAni, ROW_EVOLUTION, FRAME_STARS, nullptr);
    graphics->setObjStr(mainAni, keyRow, keyFrame, OBJECT_TEXT, "MAX");
}

// A grey one works too: it tells what is short.
void LobbyUnitManager::drawUpgradeKey(int row, int frame, bool affordable, bool enabled,
                                      void (LobbyUnitManager::*action)()) {
    // Ends the grey with this key, so that what is drawn next keeps its colours.
    const KSDrawGuard guard(*graphics);
    if (!affordable) graphics->setAniShader(AniShader::Gray);
    graphics->drawButton(
        mainAni, row, frame, frame, graphics->screenCentre,
        [this, action](int) {
            // Asked at the press, when the record may no longer be selected; the upgrade actions
            // use it unchecked.
            if (selectedRecord) (this->*action)();
        },
        enabled);
}

// ---- Enchanting ----

void LobbyUnitManager::setEnchantUnitInfo() {
    copySelectedUnit();
    // False for the copy; doNetEnChantOk() passes true for the account's own record.
    after.doEnchant(false);
}

void LobbyUnitManager::drawEnchant(bool enabled) {
    graphics->drawAniOneFrameCenter(mainAni, ROW_ENCHANT, FRAME_MATERIALS, nullptr);
    drawBox();
    if (selectedRecord->enchant.isEmpty()) {
        drawAtMost(ROW_ENCHANT, FRAME_ENCHANT_KEY);
    } else {
        drawComparison();
        drawEnchantCosts(enabled);
    }
    drawUpgradeKey(ROW_ENCHANT, FRAME_ENCHANT_KEY, selectedRecord->enchantBadge, enabled,
                   &LobbyUnitManager::doButtonEnChant);
}

void LobbyUnitManager::drawEnchantCosts(bool enabled) {
    const auto placeOf = [this](int material) {
        return graphics->getObjPos(mainAni, ROW_ENCHANT, FRAME_MATERIALS, OBJECT_FIRST_MATERIAL + material);
    };
    const std::vector<UpgradeItem>& costs = selectedRecord->enchant.items;
    // Counts the places taken, which gold doesn't use although costs.size() includes it. With a
    // capacity of 5 and costs of gold and two materials, the last loop runs for 3 and 4 and fills
    // places 2 and 3.
    int materials = 0;
    for (const UpgradeItem& cost : costs) {
        if (cost.itemId == ITEM_GOLD) {
            // The amount comes from getEnchantCost(), not from the item as with the materials.
            graphics->setObjStr(mainAni, ROW_ENCHANT, FRAME_GOLD, OBJECT_TEXT,
                                KSUtil::addComma(std::to_string(selectedRecord->getEnchantCost())));
            graphics->drawAniOneFrameCenter(mainAni, ROW_ENCHANT, FRAME_GOLD, nullptr);
            continue;
        }
        const Vec2 place = placeOf(materials++);
        LobbyManager::Instance()->drawMaterialItem(place, &cost, materialSize, false, false, enabled);
        graphics->setObjStr(mainAni, ROW_ENCHANT, FRAME_AMOUNT, OBJECT_TEXT, amountText(cost));
        graphics->drawAniOneFrame(mainAni, place, ROW_ENCHANT, FRAME_AMOUNT, nullptr);
    }
    // Tutorials know the key by its number, so the unused places count as buttons.
    for (size_t unused = costs.size(); unused < UpgradeItems::capacity; ++unused)
        graphics->drawEmptyButton(mainAni, ROW_ENCHANT, FRAME_AMOUNT, placeOf(materials++), nullptr, enabled);
}

void LobbyUnitManager::doButtonEnChant() {
    if (!selectedRecord->canEnchant()) return;
    // The answer comes later, when another unit may be selected, so the code is kept for finding
    // this one again.
    upgradedCode = selectedRecord->get(PLAYER_ID);
    if (DialogueManager::Instance()->isTutorialRunning(TUTORIAL_ENCHANT)) return doNetEnChantOk();

    NetworkManager* const network = NetworkManager::Instance();
    network->SendUnitEnchantRequest(selectedRecord->uid);
    network->setPostAction(LobbyManager::actionOf(&LobbyUnitManager::doNetEnChantOk));
}

void LobbyUnitManager::doNetEnChantOk() {
    if (!selectUpgradedUnit()) return;
    // Read before the upgrade, which may raise it; the popup appears only when it has changed.
    const int grade = selectedRecord->get(PLAYER_GRADE);
    selectedRecord->doEnchant(true);
    showEnchantResult(selectedRecord->get(PLAYER_GRADE) != grade);
    // After the upgrade, so that the tab compares the new state with the one after it.
    setEnchantUnitInfo();
    heroScreen().setTotalPower(selectedRecord);
    UserDataManager::Instance()->doGuideQuestComplete(GUIDE_ENCHANT);
}

// ---- Evolving and unlocking ----

const UpgradeItem* LobbyUnitManager::firstEvolutionMaterial(const PlayerInfo& record) {
    const auto& costs = record.evolution.items;
    const auto found = std::ranges::find_if(costs, [](const auto& cost) { return cost.itemId != ITEM_GOLD; });
    // The pointer leads into the record's own list, so it holds only while that list is unchanged.
    // Costs of gold alone give null too, which drawEvolution() takes for the highest evolution.
    return found == costs.end() ? nullptr : &*found;
}

void LobbyUnitManager::setEvolutionUnitInfo() {
    copySelectedUnit();
    after.doEvolution(false);
}

void LobbyUnitManager::drawEvolution(bool enabled) {
    graphics->drawAniOneFrameCenter(mainAni, ROW_EVOLUTION, FRAME_TAB, nullptr);
    drawBox();
    if (!isOwned()) return drawUnlockTab(enabled);

    if (const UpgradeItem* const material = firstEvolutionMaterial(*selectedRecord)) {
        drawComparison();
        drawPieces(*material, FRAME_GAUGE, enabled);
    } else {
        drawAtMost(ROW_EVOLUTION, FRAME_EVOLUTION_KEY);
    }
    drawUpgradeKey(ROW_EVOLUTION, FRAME_EVOLUTION_KEY, selectedRecord->evolutionBadge, enabled,
                   &LobbyUnitManager::doButtonEvolution);
    drawUpgradeKey(ROW_EVOLUTION, FRAME_SHOP_KEY, true, enabled,
                   &LobbyUnitManager::doButtonGoItemEvolutionShop);
}

void LobbyUnitManager::drawUnlockTab(bool enabled) {
    {
        const KSDrawGuard guard(*graphics);
        // With a layoutScale() of 0.8, 800 / 0.8 = 1000 is set. The block ends the guard before
        // the gauge and the key are drawn.
        graphics->fntSetLineWidth(lineWidth / layoutScale());  // it shrinks with the font once more
        graphics->setObjStr(mainAni, ROW_EVOLUTION, FRAME_UNLOCK, OBJECT_UNLOCK_NAME, selectedRecord->text);
        graphics->setObjStr(mainAni, ROW_EVOLUTION, FRAME_UNLOCK, OBJECT_DESCRIPTION,
                            DesignTables::getDesc(selectedRecord->get(PLAYER_ID)));
        graphics->drawAniOneFrameCenter(mainAni, ROW_EVOLUTION, FRAME_UNLOCK, nullptr);
    }
    // Only the first cost is shown, and front() needs one to be there.
    if (!selectedRecord->levelUp.isEmpty())
        drawPieces(selectedRecord->levelUp.items.front(), FRAME_UNLOCK_GAUGE, enabled);
    drawUpgradeKey(ROW_EVOLUTION, FRAME_UNLOCK_KEY, selectedRecord->levelUpBadge, enabled,
                   &LobbyUnitManager::doButtonEvolution);
}

void LobbyUnitManager::drawPieces(const UpgradeItem& pieces, int gaugeFrame, bool enabled) {
    const int held = pieces.held();
    graphics->drawAniOneFrameCenter(mainAni, ROW_EVOLUTION, FRAME_GAUGE_BACK, nullptr);
    if (held > 0) {
        // A met cost is held at 1, since 30 of 20 would give 1.5. The cast keeps the fraction: 5
        // of 20 gives 0.25, where whole numbers would give 0.
        const float share = pieces.isMet() ? 1 : static_cast<float>(held) / pieces.required;
        graphics->setGaugeClip(mainAni, ROW_EVOLUTION, gaugeFrame, graphics->screenCentre, share);
        graphics->drawAniOneFrameCenter(mainAni, ROW_EVOLUTION, gaugeFrame, nullptr);
        // Before the count and the icon, which the clip would otherwise cut as well.
        graphics->reSetClip();
    }
    graphics->drawAniOneObjStrCenter(mainAni, ROW_EVOLUTION, FRAME_PIECES, 0,
                                     std::to_string(held) + "/" + std::to_string(pieces.required), nullptr);
    const Vec2 icon = graphics->getObjPos(mainAni, ROW_EVOLUTION, FRAME_GAUGE_BACK, OBJECT_PIECE);
    LobbyManager::Instance()->drawMaterialItem(icon, &pieces, pieceSize, false, false, enabled);
}

void LobbyUnitManager::doButtonGoItemEvolutionShop() { LobbyManager::Instance()->doShowUnitShop(); }

void LobbyUnitManager::doButtonEvolution() {
    NetworkManager* const network = NetworkManager::Instance();
    upgradedCode = selectedRecord->get(PLAYER_ID);
    if (!isOwned()) {
        if (!selectedRecord->canOpen()) return;
        // An unowned unit is requested by its code, an owned one by its uid.
        network->SendUnitOpenRequest(upgradedCode);
        return network->setPostAction(LobbyManager::actionOf(&LobbyUnitManager::doNetUnitOpenOk));
    }

    if (!selectedRecord->canEvolution()) return;
    if (DialogueManager::Instance()->isTutorialRunning(TUTORIAL_EVOLUTION)) return doNetEvolutionOk();
    network->SendUnitEvolutionRequest(selectedRecord->uid);
    network->setPostAction(LobbyManager::actionOf(&LobbyUnitManager::doNetEvolutionOk));
}

void LobbyUnitManager::doNetEvolutionOk() {
    if (!selectUpgradedUnit()) return;
    // Before the popup, whose stars show the evolution that the record has by then.
    selectedRecord->doEvolution(true);
    showEvolutionResult();
    setEvolutionUnitInfo();
    heroScreen().setTotalPower(selectedRecord);
    UserDataManager::Instance()->doGuideQuestComplete(GUIDE_EVOLUTION);
}

void LobbyUnitManager::doNetUnitOpenOk() {
    // Unlike the upgrades, this doesn't ask whether the unit is still selected: it shows the
    // opened unit in either case.
    PlayerInfo* const unit = UserDataManager::Instance()->findUnit(upgradedCode);
    if (!unit) return;

    setState(STATE_UNLOCK);
    unit->doOpen(true);
    showOpenedRecord(unit);
    LobbyManager::Instance()->setSummonCanvas(unit);
    // The mark comes before checkNewObject(), so that the check can already find this unit new.
    unit->isNew = true;
    UserDataManager::Instance()->checkNewObject();
}

void LobbyUnitManager::drawUnlock() {
    // The state lasts until drawSummon() reports true, on the canvas that doNetUnitOpenOk() has
    // set.
    if (LobbyManager::Instance()->drawSummon()) setState(STATE_NORMAL);
}
