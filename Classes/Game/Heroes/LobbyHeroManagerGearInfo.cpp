// The panels that describe a piece of gear, and putting gear on and off.

#include <utility>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Data/DesignTables.h"
#include "Classes/Game/Heroes/GearArt.h"
#include "Classes/Game/Heroes/LobbyHeroManager.h"
#include "Classes/Game/Heroes/StatLines.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/TextFormat.h"
#include "engine/ui/PopupManager.h"
#include "net/NetworkManager.h"

using namespace GearArt;

namespace {

// Draws a gear panel in one of two places, with its keys, and runs the server round trips that put
// gear on or take it off. A key press sends a change request and leaves the affected pieces in
// awaitedGear; the heroes are altered later, in the doNet callbacks that read that list back.
// Equipping one piece and equipping automatically both end in showGearChange, which needs the
// costume and the power as they were before the change.
enum InfoText { TEXT_TAKE_OFF = 87, TEXT_EQUIP = 107, TEXT_OTHER_HERO = 709 };

// Of ROW_INFO.
enum InfoFrame {
    FRAME_HALVES = 19,  // the places of the main panel and the comparison
    FRAME_PANEL = 20,
    FRAME_GAUGE = 21,
    FRAME_OPTIONS = 22,  // two texts for each: its name and its value
    FRAME_LEVELUP_KEY = 23,
    FRAME_ENCHANT_KEY = 24,
    FRAME_GRADE_KEY = 25,
    FRAME_SELL_KEY = 26,
    FRAME_EQUIP_KEY = 27,
    FRAME_CLOSE_KEY = 28,
};
// Of FRAME_PANEL. The icon's object just gives a place to draw at, while the others take texts.
enum PanelObject {
    OBJECT_ICON = 10,
    OBJECT_NAME = 11,
    OBJECT_HERO = 12,
    OBJECT_OPTION_NAME = 13,
    OBJECT_OPTION_VALUE = 14,
    OBJECT_LEVEL = 15,
    OBJECT_MAX_LEVEL = 16,
};

constexpr float iconSize = 1.2f;
constexpr int costumeQuest = 30;

// The object number advances by two for an option that exists and not at all for an empty one, so
// gaps close up. With the options none, A, B, A takes objects 0 and 1 and B takes 2 and 3.
void drawOptions(KSAnimationInfo* ani, Vec2 panel, const ItemInfo& gear) {
    KSGraphics& graphics = *KSGraphics::Instance();
    int object = 0;
    for (const BuffInfo& option : gear.options) {
        const int type = option.get(BUFF_STAT_TYPE);
        if (type == BUFF_NONE) continue;
        for (const std::string& text : {option.text, StatLines::buffText(type, option.get(BUFF_STAT_VALUE))})
            graphics.drawAniOneObjStr(ani, panel, ROW_INFO, FRAME_OPTIONS, object++, text, nullptr);
    }
}

// The texts are written into the animation's objects and the frame is drawn afterwards. Both
// panels use the same animation, so a panel has to set its texts and draw itself before the next
// one begins.
void drawPanel(KSAnimationInfo* ani, Vec2 panel, const ItemInfo& gear) {
    KSGraphics& graphics = *KSGraphics::Instance();
    const auto setText = [&](int object, const std::string& text) {
        graphics.setObjStr(ani, ROW_INFO, FRAME_PANEL, object, text);
    };
    const int type = gear.get(GEAR_OPTION_TYPE);
    const int level = gear.get(GEAR_LEVEL);
    const int maxLevel = gear.get(GEAR_MAX_LEVEL);
    setText(OBJECT_NAME, gear.text);
    setText(OBJECT_HERO, DesignTables::getName(gear.get(GEAR_HERO)));
    setText(OBJECT_OPTION_NAME, DesignTables::getBuffName(type));
    setText(OBJECT_OPTION_VALUE, StatLines::buffText(type, gear.get(GEAR_OPTION_VALUE)));
    setText(OBJECT_LEVEL, std::to_string(level));
    setText(OBJECT_MAX_LEVEL, "/" + std::to_string(maxLevel));
    graphics.drawAniOneFrame(ani, panel, ROW_INFO, FRAME_PANEL, nullptr);
    drawOptions(ani, panel, gear);

    // Level 15 of 60 fills a quarter of the gauge. A maximum of 0 gives an empty gauge instead of
    // a division by zero.
    graphics.setGaugeClip(ani, ROW_INFO, FRAME_GAUGE, panel,
                          maxLevel > 0 ? static_cast<float>(level) / static_cast<float>(maxLevel) : 0);
    graphics.drawAniOneFrame(ani, panel, ROW_INFO, FRAME_GAUGE, nullptr);
    // The clip has to be lifted before the icon, or the icon would be cut to the filled part of
    // the gauge.
    graphics.reSetClip();

    LobbyManager::Instance()->drawGearItem(
        graphics.getObjPos(ani, ROW_INFO, FRAME_PANEL, OBJECT_ICON, &panel), &gear, iconSize,
        {.border = true, .owner = true});
}

// Among equals the first of the inventory. Null when nothing beats what he wears.
ItemInfo* findBetterGear(const PlayerInfo& hero, int slot) {
    ItemInfo* best = nullptr;
    // An empty slot counts as -1, so that even a piece with an option value of 0 beats it.
    int value = hero.gear[slot] ? hero.gear[slot]->get(GEAR_OPTION_VALUE) : -1;
    for (const auto& gear : UserDataManager::Instance()->gear) {
        // Worn pieces are passed over, so this does not strip another hero. The piece must also be
        // made for this hero and this slot.
        const bool fits =
            !gear->wearer && gear->get(GEAR_HERO) == hero.get(PLAYER_ID) && gear->get(GEAR_SLOT) == slot;
        // The bar rises with each find. With 10 worn and 12, 15, 15 in the inventory, the 12 is
        // taken, then the first 15, and the second 15 fails because it is not greater.
        if (!fits || gear->get(GEAR_OPTION_VALUE) <= value) continue;
        best = gear.get();
        value = gear->get(GEAR_OPTION_VALUE);
    }
    return best;
}

}  // namespace

// ---- The panels ----

void LobbyHeroManager::drawGearInfo(ItemInfo* gear, bool mainPanel, bool enabled) {
    if (!gear) return;

    const Vec2 panel = graphics->getObjPos(mainAni, ROW_INFO, FRAME_HALVES, mainPanel ? 0 : 1);
    drawPanel(mainAni, panel, *gear);
    drawGearInfoKeys(gear, panel, mainPanel, enabled);
}

// The upgrade and close keys pass on which panel they belong to, and their handlers look up the
// piece when pressed. The sale and equip keys carry the piece itself, as it was when the key was
// drawn.
void LobbyHeroManager::drawGearInfoKeys(ItemInfo* gear, Vec2 panel, bool mainPanel, bool enabled) {
    const auto drawKey = [&](int frame, auto operation, auto argument, bool badge) {
        graphics->drawButton(
            mainAni, ROW_INFO, frame, frame, panel, [=, this](int) { (this->*operation)(argument); }, enabled,
            nullptr, badge);
    };

    // On other tabs the panel keeps just the equip and close keys.
    if (tab == TAB_GEAR) {
        drawKey(FRAME_LEVELUP_KEY, &LobbyHeroManager::doButtonOneGearLevelup, mainPanel, gear->levelUpBadge);
        drawKey(FRAME_ENCHANT_KEY, &LobbyHeroManager::doButtonOneGearEnchant, mainPanel, gear->enchantBadge);
        if (gear->get(GEAR_GRADE) <= lastRaisedGrade)
            drawKey(FRAME_GRADE_KEY, &LobbyHeroManager::doButtonOneGearGradeup, mainPanel,
                    gear->evolutionBadge);

        // The guard ends with this block, so the gray of a worn piece does not spread to the equip
        // and close keys. Gray is a sign and nothing more: the press is refused in
        // doButtonOneGearSell.
        const KSDrawGuard guard(*graphics);
        if (gear->wearer) graphics->setAniShader(AniShader::Gray);
        drawKey(FRAME_SELL_KEY, &LobbyHeroManager::doButtonOneGearSell, gear, false);
    }
    graphics->setObjStr(mainAni, ROW_INFO, FRAME_EQUIP_KEY, keyCaption,
                        graphics->getStrData(gear->wearer ? TEXT_TAKE_OFF : TEXT_EQUIP));
    drawKey(FRAME_EQUIP_KEY, &LobbyHeroManager::doButtonOneGearAddToHero, gear, gear->betterThanWorn);
    drawKey(FRAME_CLOSE_KEY, &LobbyHeroManager::doButtonCloseGearInfo, mainPanel, false);
}

void LobbyHeroManager::doButtonShowGearInfo(ItemInfo* gear) {
    selectedGear = gear;
    popupIndex = POPUP_COSTUME_GEAR;
    gearInfoShown = true;
    detailShown = false;
}

// On the costume tab the argument does not matter, as both infos close together and the popup
// index is freed. Elsewhere the main panel also gives up the selection and rebuilds the list,
// while closing the comparison leaves the list alone.
void LobbyHeroManager::doButtonCloseGearInfo(bool mainPanel) {
    if (isCostumeTab()) {
        gearInfoShown = costumeInfoShown = false;
        selectedGear = nullptr;
        popupIndex = POPUP_NONE;
        return;
    }

    resetTicker();
    if (mainPanel) {
        gearInfoShown = false;
        selectedGear = nullptr;
        rebuildGearList();
    } else {
        comparedGearShown = false;
        comparedGear = nullptr;
    }
}

// ---- Equipping ----

std::function<void()> LobbyHeroManager::actionOn(ItemInfo* gear,
                                                 void (LobbyHeroManager::*operation)(ItemInfo*)) {
    // The piece waits in awaitedGear and not in the closure. When the action runs it looks the
    // screen up again, and does nothing if the screen is gone or the list has been emptied. One
    // such action can be pending at a time, since a second call replaces the piece.
    awaitedGear = {gear};
    return [operation] {
        auto* const screen = LobbyManager::Instance()->screen<LobbyHeroManager>();
        if (screen && !screen->awaitedGear.empty()) (screen->*operation)(screen->awaitedGear.front());
    };
}

void LobbyHeroManager::doButtonOneGearAddToHero(ItemInfo* gear) {
    if (!selectedRecord || !isOwned()) return;
    if (const int hero = gear->get(GEAR_HERO); hero != selectedRecord->get(PLAYER_ID)) {
        return PopupManager::tell(
            formatText(graphics->getStrData(TEXT_OTHER_HERO), {DesignTables::getName(hero)}));
    }

    NetworkManager* const network = NetworkManager::Instance();
    // Taking off is addressed to the wearer, who need not be the selected hero. Uid 0 stands for
    // an emptied slot: for slot 2, a worn piece sends {2, 0} and an unworn one with uid 57 sends
    // {2, 57}.
    const PlayerInfo* const hero = gear->wearer ? gear->wearer : selectedRecord;
    network->SendHeroGearChangeRequest(hero->uid, {{gear->get(GEAR_SLOT), gear->wearer ? 0 : gear->uid}});
    network->setPostAction(actionOn(gear, &LobbyHeroManager::doNetOneGearAddToHeroOk));
}

void LobbyHeroManager::doNetOneGearAddToHeroOk(ItemInfo* gear) {
    // Both are read before the gear changes hands, because showGearChange compares them with the
    // state afterwards.
    const int costume = selectedRecord->get(PLAYER_COSTUME);
    const int power = selectedRecord->getPower();
    if (gear->wearer) {
        gear->wearer->removeGear(gear);
    } else {
        selectedRecord->addGear(gear, true);
    }
    if (sellMode) rebuildGearList();  // it lists only what nobody wears
    showGearChange(costume, power);
}

void LobbyHeroManager::doButtonAutoGear() {
    if (sellMode) doButtonGearSellClose();
    if (!selectedRecord || !isOwned()) return;

    // Pieces left from an earlier request must go, since the callback equips whatever the list
    // holds. From here the list and the changes are filled side by side, so what is equipped is
    // what was requested.
    awaitedGear.clear();
    std::vector<GearChange> changes;
    for (int slot = 0; slot < ItemInfo::slots; ++slot) {
        ItemInfo* const gear = findBetterGear(*selectedRecord, slot);
        if (!gear) continue;
        awaitedGear.push_back(gear);
        changes.push_back({slot, gear->uid});
    }
    if (changes.empty()) return;

    NetworkManager* const network = NetworkManager::Instance();
    network->SendHeroGearChangeRequest(selectedRecord->uid, changes);
    network->setPostAction(LobbyManager::actionOf(&LobbyHeroManager::doNetAutoGearOk));
}

void LobbyHeroManager::doNetAutoGearOk() {
    if (awaitedGear.empty()) return;

    const int costume = selectedRecord->get(PLAYER_COSTUME);
    const int power = selectedRecord->getPower();
    clearEquipEffects();
    // The exchange empties awaitedGear before the first piece is put on, so a repeated callback
    // would stop at the check above.
    for (ItemInfo* const gear : std::exchange(awaitedGear, {})) {
        selectedRecord->addGear(gear, true);
        startEquipEffect(gear->get(GEAR_SLOT));
    }
    setHeroDetailInfo(selectedRecord);
    showGearChange(costume, power);
}

// Call it once the gear is on or off. If the power went from 1200 to 1350, it shows 1350 with a
// gain of 150; taking gear off can make the difference negative.
void LobbyHeroManager::showGearChange(int costumeBefore, int powerBefore) {
    UserDataManager* const account = UserDataManager::Instance();
    const int power = selectedRecord->getPower();
    doShowUpgradeStatInfo(power, power - powerBefore);
    setTotalPower(selectedRecord);
    account->checkUpgrade();
    // Gear can change the hero's costume, and the quest counts just when it did.
    if (selectedRecord->get(PLAYER_COSTUME) != costumeBefore) account->doGuideQuestComplete(costumeQuest);
}
