// The gear tab: the list, its keys and its order.

#include <algorithm>
#include <utility>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Heroes/GearArt.h"
#include "Classes/Game/Heroes/LobbyHeroManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/drawing/KSGraphics.h"

using namespace GearArt;

namespace {

// Of ROW_TAB. Filters and arrangements have two frames each, the second for the current one.
enum TabFrame {
    FRAME_FILTERS = 20,
    FRAME_INVENTORY = 28,  // its area is the list's window
    FRAME_ARRANGE_KEY = 29,
    FRAME_AUTO_KEY = 30,
    FRAME_SALE_KEY = 31,
    FRAME_SHOP_KEY = 32,
    FRAME_COUNT = 46,
    FRAME_ARRANGE_POPUP = 47,
    FRAME_ARRANGEMENTS = 48,
    FRAME_EXPAND_KEY = 57,
    FRAME_CELL = 58,
    FRAME_ENTRY_BUTTON = 59,
};
constexpr int countText = 1;

constexpr int filters = 4;
constexpr int arrangements = 3;
constexpr int sameArrangement = -1;

constexpr int columns = 5;
constexpr float iconSize = 1.1f;
constexpr int listMargin = 60;

}  // namespace

// ---- The list ----

void LobbyHeroManager::openGearTab() {
    // The popup and the upgrade kind go first, because buildGearList() derives its query from them
    // and would otherwise list materials for an upgrade.
    popupIndex = POPUP_NONE;
    upgradeKind = GEAR_UPGRADE_NONE;
    selectedGear = comparedGear = nullptr;
    setScrollForGear(GearList::allTypes, nullptr);
}

// Drops the pointers to gear that this screen holds, for when the gear itself may go away. The
// wearer in gearBefore is one of them, though the rest of that copy can stay. A running upgrade
// animation is ended first, since it draws the target.
void LobbyHeroManager::forgetGear() {
    if (state == STATE_GEAR_UPGRADE) endGearAnimation();
    popupIndex = POPUP_NONE;
    gearInfoShown = comparedGearShown = sellMode = false;
    selectedGear = comparedGear = nullptr;
    gearBefore.wearer = nullptr;
    materials.clear();
    chosenStone.reset();
    awaitedGear.clear();
    gearList.clear();
}

// Has to be called for a piece that leaves the inventory, or the selection, the picks and the list
// would keep a dangling pointer. When the piece is the target of the open upgrade, the whole popup
// loses its sense and forgetGear() clears everything. Otherwise just the references to this piece
// go, and the panels that showed it close.
void LobbyHeroManager::forgetGearItem(const ItemInfo* gear) {
    forgetCostumeGear();
    if (gear == selectedGear) {
        if (isUpgrading(upgradeKind)) return forgetGear();
        selectedGear = nullptr;
        gearInfoShown = false;
    }
    if (gear == comparedGear) {
        comparedGear = nullptr;
        comparedGearShown = false;
    }
    materials.remove(gear);
    std::erase(awaitedGear, gear);
    gearList.clear();
}

void LobbyHeroManager::setScrollForGear(int filter, const ItemInfo* slotGear) {
    gearQuery.filter = filter;
    // Without a piece of gear the list isn't narrowed to a slot, so a tap on a filter also lifts
    // an earlier narrowing.
    gearQuery.slot = slotGear ? slotGear->get(GEAR_SLOT) : GearList::anySlot;
    buildGearList();
}

// Fills the query from the present state of the screen, so the selection, the sale mode and the
// upgrade kind must be set before the call. The filter, slot and arrangement stay as they were
// last chosen.
void LobbyHeroManager::buildGearList() {
    gearQuery.hero = selectedRecord ? selectedRecord->get(PLAYER_ID) : 0;
    gearQuery.forSale = sellMode;
    gearQuery.upgrade = isUpgrading(upgradeKind) ? upgradeKind : GEAR_UPGRADE_NONE;
    gearQuery.target = selectedGear;
    gearList.build(gearQuery);
    setGearInvenInfo();

    const Rect window = windowOf(ROW_TAB, FRAME_INVENTORY);
    // Rounds up to whole rows: 11 entries make (11 + 4) / 5 = 3 rows, 10 make 2 and none make 0.
    const int rows = (gearList.count() + columns - 1) / columns;
    graphics->setScroll(gearScroll, rows, static_cast<int>(window.y),
                        static_cast<int>(windowOf(ROW_TAB, FRAME_CELL).height), 0, listMargin,
                        static_cast<int>(window.height), SCROLL::flingDivisor, false, 1);
    gearScroll.clip = window;
    // Shows the list at its new position at once instead of letting it glide there.
    gearScroll.displayed = gearScroll.target;
}

// Puts the row of the gear at the top of the window, as far as the scroll range allows. Index 12
// is in row 2; with rows of 100 and a range of 150 the offset is 150, not 200. Gear that the
// filter has left out isn't found, and the scroll stays.
void LobbyHeroManager::scrollToGear(const ItemInfo* gear) {
    const auto found = std::ranges::find(gearList.gear(), gear);
    if (found == gearList.gear().end()) return;

    const int row = static_cast<int>(found - gearList.gear().begin()) / columns;
    gearScroll.target = gearScroll.displayed = gearScroll.lastTarget =
        gearScroll.start - std::min(row * gearScroll.itemSize, gearScroll.range);
}

void LobbyHeroManager::setGearInvenInfo() {
    const UserDataManager& account = *UserDataManager::Instance();
    gearCountText = "<c00C800>" + std::to_string(account.gear.size()) + "</c><c969696>/" +
                    std::to_string(account.getMaxGearInven()) + "</c>";
}

// The meaning of a tap depends on the mode, and the order of the checks matters. A grade-up comes
// first because it also accepts stones, for which getGear() returns null. Sale and level-up then
// toggle a pick, and another open popup ignores the tap.
void LobbyHeroManager::doButtonSelectGearItem(int position) {
    if (isUpgrading(GEAR_UPGRADE_GRADE)) return chooseGradeMaterial(position);

    ItemInfo* const gear = getGear(position);
    if (!gear) return;
    if (sellMode) return toggleForSale(gear);
    if (isUpgrading(GEAR_UPGRADE_LEVEL))
        return isAddedMaterial(gear) ? removeMaterial(gear) : addMaterial(gear);
    if (popupIndex != POPUP_NONE) return;

    resetTicker();
    // With the panel of a worn piece open, the tapped one goes beside it for comparison. Otherwise
    // it becomes the selection itself.
    if (gearInfoShown && selectedGear && selectedGear->wearer) {
        comparedGear = gear;
        comparedGearShown = true;
    } else {
        selectedGear = gear;
        gearInfoShown = true;
        detailShown = false;
    }
}

void LobbyHeroManager::doButtonHeroGear(int slot) {
    ItemInfo* const worn = selectedRecord ? selectedRecord->gear.at(slot) : nullptr;
    if (!worn) return;

    detailShown = false;
    resetTicker();
    selectedGear = worn;
    gearInfoShown = true;
    // From another tab this drops the selection again, and the whole list shows.
    setScrollForTap(TAB_GEAR);
    // Reads selectedGear again instead of using worn, as the change of tab may have cleared it. A
    // null then means no narrowing to the slot.
    setScrollForGear(gearQuery.filter, selectedGear);
    scrollToGear(worn);
}

void LobbyHeroManager::doButtonGoGearShop() { LobbyManager::Instance()->doShowGearShop(); }

// ---- Drawing ----

// Tutorials press the buttons by their number, so the order of all that follows is fixed.
void LobbyHeroManager::drawGear(bool enabled) {
    // The list has to be current before anything is drawn, since the entries and their buttons
    // look up gear by position.
    if (gearList.isOutdated()) buildGearList();
    if (!isUpgrading(GEAR_UPGRADE_ENCHANT) && !comparedGearShown) drawGearList(enabled);
    if (popupIndex == POPUP_GEAR_UPGRADE) return drawGearUpgrade(enabled);

    if (!comparedGearShown) drawGearKeys(enabled);
    if (gearInfoShown) drawGearInfo(selectedGear, true, enabled);
    if (comparedGearShown) drawGearInfo(comparedGear, false, enabled);
}

void LobbyHeroManager::drawGearList(bool enabled) {
    graphics->drawAniOneFrameCenter(mainAni, ROW_TAB, FRAME_INVENTORY, nullptr);
    for (int filter = 0; filter < filters; ++filter) {
        // The second frame of a pair marks the current filter: filter 2 has frame 24, or 25 when
        // it is chosen.
        const int frame = FRAME_FILTERS + 2 * filter + (filter == gearQuery.filter);
        drawGearKey(ROW_TAB, frame, [this, filter] { doButtonGearTap(filter); }, enabled);
    }

    const Rect& window = gearScroll.clip;
    if (enabled && !graphics->areButtonsHeld())
        graphics->setScrollRect(window.x, window.y, window.width, window.height);
    const float top = graphics->getScrollPos(gearScroll, enabled);
    // The height is at least 1, because rowAt() divides by it.
    const Size cell{graphics->getAreaW(mainAni, ROW_TAB, FRAME_CELL, 0),
                    static_cast<float>(std::max(gearScroll.itemSize, 1))};
    const auto rowAt = [&](float y) { return static_cast<int>((y - top) / cell.height); };
    // Limits the drawing to rows that touch the window. With the window from 100 to 400, rows of
    // 100 and top at -50, the rows 1 to 4 remain, so positions 5 up to 25, or fewer if the list
    // ends before.
    const int first = std::max(rowAt(window.y), 0) * columns;
    const int end = std::min((rowAt(window.y + window.height) + 1) * columns, gearList.count());
    const auto placeOf = [&](int position) {
        // The middle column lies on the centre of the window, which needs an odd number of
        // columns. Position 7 is column 2 of row 1: centred, and 1.5 cells below the top.
        return Vec2{window.x + window.width / 2 + (position % columns - columns / 2) * cell.width,
                    top + (position / columns + 0.5f) * cell.height};
    };

    // The badges come with the buttons, and lie over the neighbouring icons.
    graphics->setClip(window.x, window.y, window.width, window.height, true);
    for (int position = first; position < end; ++position) drawGearEntry(position, placeOf(position));
    for (int position = first; position < end; ++position)
        drawGearEntryButton(position, placeOf(position), enabled);
    graphics->reSetClip();
}

void LobbyHeroManager::drawGearEntry(int position, Vec2 place) {
    LobbyManager* const lobby = LobbyManager::Instance();
    const ItemInfo* const gear = getGear(position);
    if (!gear) return lobby->drawInvenItem(place, gearList.stoneAt(position), iconSize, true, true);

    // Marks belong to a sale or a level-up. The single pick of a grade-up is in materials too, but
    // gets no mark here.
    const bool showsPicks = sellMode || isUpgrading(GEAR_UPGRADE_LEVEL);
    lobby->drawGearItem(place, gear, iconSize,
                        {.border = true,
                         .highlight = gear == selectedGear,
                         .marked = showsPicks && isAddedMaterial(gear),
                         .owner = true,
                         .grey = gear->get(GEAR_HERO) != gearQuery.hero});
}

void LobbyHeroManager::drawGearEntryButton(int position, Vec2 place, bool enabled) {
    const ItemInfo* const gear = getGear(position);
    // Recommends gear to the hero it belongs to, and not while a popup gives the taps another
    // meaning.
    const bool badge =
        gear && gear->betterThanWorn && gear->get(GEAR_HERO) == gearQuery.hero && popupIndex == POPUP_NONE;
    // The action keeps the position and not the gear, so a tap looks it up in the list as it is
    // then.
    graphics->drawEmptyButton(
        mainAni, ROW_TAB, FRAME_ENTRY_BUTTON, place,
        [this, position](int) { doButtonSelectGearItem(position); }, enabled, &gearScroll, badge);
}

void LobbyHeroManager::drawGearKeys(bool enabled) {
    drawGearKey(ROW_TAB, FRAME_ARRANGE_KEY, [this] { doButtonShowArrange(); }, enabled);
    drawGearKey(
        ROW_TAB, FRAME_AUTO_KEY, [this] { doButtonAutoGear(); }, enabled,
        selectedRecord && selectedRecord->newGearBadge);
    drawGearKey(ROW_TAB, FRAME_SALE_KEY, [this] { doButtonSelectedGearSell(); }, enabled);
    drawGearKey(ROW_TAB, FRAME_SHOP_KEY, [this] { doButtonGoGearShop(); }, enabled);
    // The key disappears once the inventory has reached its largest size, 100.
    if (UserDataManager::Instance()->getMaxGearInven() < largestGearInven)
        drawGearKey(ROW_TAB, FRAME_EXPAND_KEY, [this] { doButtonExtendInven(); }, enabled);

    graphics->setObjStr(mainAni, ROW_TAB, FRAME_COUNT, countText, gearCountText);
    graphics->drawAniOneFrameCenter(mainAni, ROW_TAB, FRAME_COUNT, nullptr);
}

// Wraps an action without parameters for drawButton(), whose callback receives an int. The frame
// serves both as the picture and as the pressed one.
void LobbyHeroManager::drawGearKey(int row, int frame, std::function<void()> action, bool enabled,
                                   bool badge) {
    graphics->drawButton(
        mainAni, row, frame, frame, graphics->screenCentre, [action = std::move(action)](int) { action(); },
        enabled, nullptr, badge);
}

// ---- The order ----

void LobbyHeroManager::doButtonShowArrange() {
    // A second press on the key closes the popup and keeps the order.
    if (state == STATE_ARRANGE) return doButtonSetArrange(sameArrangement);
    setState(STATE_ARRANGE);
    setFade(FADE_DIM, 0.8f, 2);
}

void LobbyHeroManager::doButtonSetArrange(int arrangement) {
    // The popup closes in either case; a new order alone rebuilds the list. That rebuild keeps the
    // filter but drops the narrowing to a slot.
    setState(STATE_NORMAL);
    setFade(FADE_UNDIM, 0, 3);
    if (arrangement == sameArrangement) return;

    gearQuery.arrangement = arrangement;
    rebuildGearList();
}

void LobbyHeroManager::drawArrange(bool enabled) {
    const auto hide = [this](int) { doButtonSetArrange(sameArrangement); };
    graphics->setBackButtonAction(hide, enabled);
    // Covers the whole screen, so a tap beside the popup closes it. It is drawn before the keys of
    // the arrangements, which lie on top.
    graphics->drawEmptyButton(0, 0, graphics->screenWidth, graphics->screenHeight, hide, enabled);
    graphics->drawAniOneFrameCenter(mainAni, ROW_TAB, FRAME_ARRANGE_POPUP, nullptr);
    for (int arrangement = 0; arrangement < arrangements; ++arrangement) {
        const int frame = FRAME_ARRANGEMENTS + 2 * arrangement + (arrangement == gearQuery.arrangement);
        drawGearKey(ROW_TAB, frame, [this, arrangement] { doButtonSetArrange(arrangement); }, enabled);
    }
}
