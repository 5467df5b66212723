/*
 * Shows the account's items in a grid of five columns, with details of the selected one, and lets
 * the player sell or use them. setScroll() fills the account's displayList with indices into its
 * items, and the grid and the selection reach items through positions in that list, so it has to
 * be rebuilt after each change to the items. To sell or use, the selected item is copied into
 * chosenItem, a count is chosen, and a request is sent. The reply's handler then removes that
 * count from the account and lays out the grid again. subState tells whether the grid, the count
 * popup, the rewards or the chest is in front.
 */
#include "Classes/Game/Shop/LobbyInven.h"

#include <algorithm>
#include <string>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Data/DesignTables.h"
#include "Classes/Game/Data/Grades.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/KSUtil.h"
#include "engine/text/TextFormat.h"
#include "engine/ui/PopupManager.h"
#include "net/NetworkManager.h"

namespace {

// "mode". A key's next frame is its pressed look, a tab's its look while current.
enum WindowArt {
    // Some frames exist twice, narrow and wide: the narrow sell key leaves room for the use key,
    // the wide one stands alone.
    ROW_SELECTION = 7,
    ROW_WINDOW = 40,

    FRAME_INFO = 1,
    OBJECT_ICON = 0,
    OBJECT_NAME = 1,
    OBJECT_OWNED = 2,
    OBJECT_DESC = 3,
    OBJECT_PRICE = 4,
    OBJECT_CAPACITY = 5,
    OBJECT_STACKS = 6,

    FRAME_CLOSE = 10,
    FRAME_WIDE_SELL = 12,
    FRAME_WIDE_NO_SELL = 14,
    FRAME_NO_ITEM = 17,
    FRAME_CELL = 19,
    FRAME_SELL = 22,
    FRAME_NO_SELL = 24,
    FRAME_USE = 25,
};
// In the order of Tab, as the index is the tab. The current tab adds 1, so TAB_MATERIALS is drawn
// with frame 8, or 9 while it is open.
constexpr int tabFrames[] = {4, 6, 8, 20};

// "popup".
enum CountArt {
    ROW_SELL = 3,
    ROW_USE = 10,

    FRAME_COUNT_PANEL = 0,
    OBJECT_SOLD_ITEM = 13,
    OBJECT_USED_ITEM = 10,
    FRAME_COUNT_TEXTS = 1,
    OBJECT_COUNT_NAME = 0,
    OBJECT_COUNT_OWNED = 1,
    OBJECT_COUNT = 2,
    OBJECT_TOTAL = 3,
    FRAME_LESS = 2,
    FRAME_MORE = 3,
    FRAME_CONFIRM = 4,
    FRAME_CANCEL = 5,
};

enum Text { TEXT_SOLD_TITLE = 26, TEXT_SOLD = 27, TEXT_NO_GEAR_SPACE = 848 };
enum Ticket { UNIT_TICKET = 69049, GEAR_TICKET = 69050 };

constexpr int columns = 5;
constexpr int fewestRows = 3;
// Only printed behind the number of stacks; nothing here holds the player to it.
constexpr int shownCapacity = 150;
// Bulk boxes are exempt from this, see doButtonAdd().
constexpr int mostUsedAtOnce = 10;
constexpr int gearOfTicket = 10;

constexpr float largeIcon = 1.15f;
constexpr float nameSize = 0.7f;

// Lengths of the layout, x aniScale.
constexpr float firstColumn = 60;
constexpr float columnStep = 105;
constexpr float nameWidth = 240;

// Where a description wraps. The size of its letters counts twice in that, hence / aniScale.
constexpr float descWidth = 1000;

bool belongsTo(int tab, const EtcItemInfo& item) {
    const int type = item.get(ETC_ITEM_TYPE);
    switch (tab) {
        case LobbyInven::TAB_CELLS: return type == ETC_TYPE_CELL;
        // Cells are left out by name, since they have a tab of their own. TAB_ALL takes the
        // default below.
        case LobbyInven::TAB_MATERIALS: return type < ETC_TYPE_FIRST_BOX && type != ETC_TYPE_CELL;
        case LobbyInven::TAB_BOXES: return type >= ETC_TYPE_FIRST_BOX;
        default: return true;
    }
}

bool isTicket(int code) { return code == UNIT_TICKET || code == GEAR_TICKET; }

// The pieces of gear in one of this item.
int gearIn(int code) {
    // Both ends of a range belong to it. UNIT_TICKET, 69049, lies just outside the second range
    // and so counts as holding no gear.
    constexpr struct {
        int first;
        int last;
    } gearBoxes[] = {{69019, 69038}, {69047, 69048}, {69059, 69061}};
    if (code == GEAR_TICKET) return gearOfTicket;
    // The bool turns into 1 or 0, so a box counts as one piece and any other item as none.
    return std::ranges::any_of(gearBoxes, [code](auto box) { return code >= box.first && code <= box.last; });
}

std::string priceText(const EtcItemInfo& item, int count) {
    // Widened before multiplying: a price of 50000 times 50000 pieces is 2.5 billion, more than an
    // int holds.
    return KSUtil::shortNumber(int64_t{item.get(ETC_ITEM_SALE_PRICE)} * count);
}

}  // namespace

LobbyInven::LobbyInven() : ListOverlay(ROW_WINDOW) {}

// ---- The grid ----

void LobbyInven::setScroll(int newTab) {
    tab = newTab;
    // The list holds indices, not items, so those from before a removal may point at a different
    // item or past the end.
    account->displayList.clear();
    for (int index = 0; index < std::ssize(account->items); ++index) {
        if (belongsTo(tab, *account->items[index])) account->displayList.push_back(index);
    }
    account->arrangeItemInList();

    // Rounds up to whole rows: 16 items give (16 + 4) / 5 = 4. Fewer than three rows are filled up
    // with empty cells.
    const int rows = (static_cast<int>(account->displayList.size()) + columns - 1) / columns;
    layOutList(std::max(rows, fewestRows), FRAME_CELL);
}

const EtcItemInfo* LobbyInven::selectedItem() const { return account->getItemInList(selectedPosition); }

void LobbyInven::paint() {
    // The chest takes the place of the whole window, whereas ordinary rewards are drawn over it in
    // drawAbove().
    if (subState == STATE_CHEST) return LobbyManager::Instance()->drawChestRewardCanvas();
    if (account->displayList.empty()) setScroll(tab);  // by a new login
    ListOverlay::paint();
}

void LobbyInven::drawWindow() {
    drawTabs();
    drawCloseKey(FRAME_CLOSE, FRAME_CLOSE);
    drawItemInfo();
    drawActionKeys();
    drawRows([this](int row, Vec2 pos) { drawGridRow(row, pos); });
}

void LobbyInven::drawTabs() {
    for (int index = 0; index < std::ssize(tabFrames); ++index) {
        // The comparison adds 1 for the current tab, which moves on to its highlighted frame.
        const int frame = tabFrames[index] + (index == tab);
        drawKey(
            frame, frame, [this, index] { doButtonInvenTap(index); },
            index == TAB_BOXES && account->badges.item);
    }
}

void LobbyInven::drawItemInfo() {
    const EtcItemInfo* const item = selectedItem();
    const auto setText = [this](int object, const std::string& text) {
        graphics->setObjStr(mainAni, art, FRAME_INFO, object, text);
    };
    // Counts all stacks of the account, whichever tab is open.
    setText(OBJECT_STACKS, std::to_string(account->items.size()));
    setText(OBJECT_CAPACITY, "/ " + std::to_string(shownCapacity));
    // Blanked here because the name is drawn separately below, in the colour of its grade and
    // moving within nameWidth. The other texts become a blank without an item, or those of the
    // last one would stay.
    setText(OBJECT_NAME, " ");
    setText(OBJECT_OWNED, item ? std::to_string(item->get(ETC_ITEM_AMOUNT)) : " ");
    setText(OBJECT_DESC, item ? DesignTables::getDesc(item->get(ETC_ITEM_ID)) : " ");
    setText(OBJECT_PRICE, item ? priceText(*item, 1) : " ");

    const KSDrawGuard guard(*graphics);
    LobbyManager::Instance()->drawInvenItem(graphics->getObjPos(mainAni, art, FRAME_INFO, OBJECT_ICON), item,
                                            largeIcon, true, false);
    graphics->fntSetLineWidth(descWidth / graphics->aniScale);
    graphics->drawAniOneFrameCenter(mainAni, art, FRAME_INFO, nullptr);
    if (!item) return;

    const Vec2 name = graphics->getObjPos(mainAni, art, FRAME_INFO, OBJECT_NAME);
    graphics->setColor(Grades::getGradeColor(Grades::getItemGrade(item->get(ETC_ITEM_ID))));
    graphics->fntSetSize(nameSize * popupScale);
    graphics->drawMovingString(name.x, name.y, nameWidth * graphics->aniScale, item->text, nameMarquee,
                               ALIGN_CENTER);
}

void LobbyInven::drawActionKeys() {
    const auto drawGrey = [this](int frame) {
        graphics->drawAniOneFrameCenter(mainAni, art, frame, nullptr);
    };
    const EtcItemInfo* const item = selectedItem();
    // Without a selection both keys are grey and can't be pressed. This happens when the selected
    // position lies past the end of the list.
    if (!item) {
        drawGrey(FRAME_WIDE_NO_SELL);
        return drawGrey(FRAME_NO_ITEM);
    }

    const bool usable = item->isUsable();
    // A price of 0 means the item can't be sold. Whether it is usable only decides between the
    // narrow and the wide frame.
    if (item->get(ETC_ITEM_SALE_PRICE) == 0) {
        drawGrey(usable ? FRAME_NO_SELL : FRAME_WIDE_NO_SELL);
    } else {
        const int frame = usable ? FRAME_SELL : FRAME_WIDE_SELL;
        drawKey(frame, frame + 1, [this] { doShowSellPopup(); });
    }
    if (usable) drawKey(FRAME_USE, FRAME_USE + 1, [this] { doShowUsePopup(); });
}

void LobbyInven::drawGridRow(int row, Vec2 pos) {
    for (int column = 0; column < columns; ++column) {
        // Before scaling, column 2 lies at 60 + 105 * 2 = 270 from the left edge of the clip.
        pos.x = scroll.clip.x + (firstColumn + columnStep * column) * graphics->aniScale * popupScale;
        // Drawn before the item is looked up, so that cells without one still show.
        graphics->drawAniOneFrame(mainAni, pos, art, FRAME_CELL, nullptr);

        // Row 2, column 3 is position 13. The button keeps this number and not the item, so a
        // press goes by the list as it is then.
        const int position = row * columns + column;
        const EtcItemInfo* const item = account->getItemInList(position);
        if (!item) continue;
        LobbyManager::Instance()->drawInvenItem(pos, item, 1, true, true);
        graphics->drawEmptyButton(
            mainAni, art, FRAME_CELL, pos, [this, position](int) { doButtonSelectItemInList(position); },
            isActive(), &scroll);
        if (position == selectedPosition) graphics->drawAni(mainAni, pos, ROW_SELECTION, &tickers[0]);
    }
}

// ---- How many ----

void LobbyInven::drawAbove() {
    if (subState == STATE_REWARDS) return LobbyManager::Instance()->drawRewadCanvas();
    if (subState != STATE_SELL && subState != STATE_USE) return;
    drawCountPopup();
    // The popup's own closing ends the state. Going back to STATE_GRID as soon as it is told to
    // hide would stop it from being drawn on the way out.
    if (countPopup.getPopupScale()) subState = STATE_GRID;
}

// One piece of it. False when nothing is selected.
bool LobbyInven::chooseSelectedItem() {
    const EtcItemInfo* const item = selectedItem();
    if (!item) return false;
    // Must come before any request, since the replies are handled by this copy and by count, not
    // by the selection.
    chosenItem.paste(*item);
    count = 1;
    return true;
}

void LobbyInven::showCountPopup(State purpose) {
    subState = purpose;
    countPopup.openPopup();
}

void LobbyInven::drawCountPopup() {
    KSAnimationInfo* const ani = PopupManager::Instance()->mainAni;
    // Selling and using share the numbers of their frames and texts, but not the row, nor the
    // object that marks the icon's place.
    const bool sells = subState == STATE_SELL;
    const int row = sells ? ROW_SELL : ROW_USE;
    const auto setText = [&](int object, const std::string& text) {
        graphics->setObjStr(ani, row, FRAME_COUNT_TEXTS, object, text);
    };
    const auto drawButton = [&](int frame, void (LobbyInven::*action)()) {
        graphics->drawButton(
            ani, row, frame, frame, graphics->screenCentre, [this, action](int) { (this->*action)(); },
            countPopup.popupShown);
    };

    const KSDrawGuard guard(*graphics);
    countPopup.startPopup();
    graphics->drawAniOneFrameCenter(ani, row, FRAME_COUNT_PANEL, nullptr);
    setText(OBJECT_COUNT_NAME, chosenItem.text);
    setText(OBJECT_COUNT_OWNED, std::to_string(chosenItem.get(ETC_ITEM_AMOUNT)));
    setText(OBJECT_COUNT, std::to_string(count));
    // Only a sale has a total. It is worked out anew at each paint and so follows the count.
    if (sells) setText(OBJECT_TOTAL, priceText(chosenItem, count));
    graphics->drawAniOneFrameCenter(ani, row, FRAME_COUNT_TEXTS, nullptr);
    const Vec2 icon =
        graphics->getObjPos(ani, row, FRAME_COUNT_PANEL, sells ? OBJECT_SOLD_ITEM : OBJECT_USED_ITEM);
    LobbyManager::Instance()->drawInvenItem(icon, &chosenItem, largeIcon, true, false);

    drawButton(FRAME_LESS, &LobbyInven::doButtonSub);
    drawButton(FRAME_MORE, &LobbyInven::doButtonAdd);
    drawButton(FRAME_CONFIRM, sells ? &LobbyInven::doButtonSell : &LobbyInven::doButtonUseItem);
    drawButton(FRAME_CANCEL, &LobbyInven::doButtonHide);
    graphics->setBackButtonAction([this](int) { doButtonHide(); });
}

// The count never falls below 1, so no request for nothing can be sent.
void LobbyInven::doButtonSub() { count = std::max(count - 1, 1); }

void LobbyInven::doButtonAdd() {
    // With 25 in the stack a sale can go up to 25, while using stops at 10 unless the item is a
    // bulk box.
    count = std::min(count + 1, chosenItem.get(ETC_ITEM_AMOUNT));
    if (subState == STATE_USE && chosenItem.get(ETC_ITEM_TYPE) != ETC_TYPE_BULK_BOX)
        count = std::min(count, mostUsedAtOnce);
}

void LobbyInven::doButtonHide() {
    // While a count is being chosen, closing concerns the popup alone and the bag stays open.
    if (subState == STATE_SELL || subState == STATE_USE) return countPopup.hidePopup(-1, true);
    ListOverlay::doButtonHide();
}

// ---- Selling ----

void LobbyInven::doShowSellPopup() {
    if (chooseSelectedItem()) showCountPopup(STATE_SELL);
}

void LobbyInven::doButtonSell() {
    NetworkManager* const network = NetworkManager::Instance();
    // Names the stack by its uid, unlike the request for using, which sends the item's code.
    network->SendSellItemRequest(chosenItem.uid, count);
    network->setPostAction(LobbyManager::actionOf(&LobbyInven::doNetSellOk));
}

// The reply has brought the gold.
void LobbyInven::doNetSellOk() {
    // Relies on chosenItem and count still being those that were sent, as the message and the
    // removal below do too.
    const long long gold = static_cast<long long>(chosenItem.get(ETC_ITEM_SALE_PRICE)) * count;
    PopupManager::tell(formatText(graphics->getStrData(TEXT_SOLD), {chosenItem.text, count, gold}));
    PopupManager::Instance()->setTitle(graphics->getStrData(TEXT_SOLD_TITLE));

    account->removeItem(chosenItem.get(ETC_ITEM_ID), count);
    // Follows the removal at once, since the indices in the list are out of date by then.
    setScroll(tab);
    account->checkUpgrade();
    countPopup.hidePopup(-1, true);
}

// ---- Using ----

void LobbyInven::doShowUsePopup() {
    if (!chooseSelectedItem()) return;
    // Tickets skip the popup, so exactly one is used, by the count that chooseSelectedItem() has
    // just set.
    if (isTicket(chosenItem.get(ETC_ITEM_ID))) return doButtonUseItem();
    showCountPopup(STATE_USE);
}

void LobbyInven::doButtonUseItem() {
    const int code = chosenItem.get(ETC_ITEM_ID);
    const int newGear = gearIn(code) * count;
    // Room is needed only for items that hold gear. With 195 of 200 places taken, three boxes fit,
    // but a gear ticket with its ten pieces is refused before anything is sent.
    if (newGear > 0 && std::ssize(account->gear) + newGear > account->getMaxGearInven())
        return PopupManager::tell(TEXT_NO_GEAR_SPACE);

    NetworkManager* const network = NetworkManager::Instance();
    network->SendUseSummonTicketRequest(code, count);
    network->setPostAction(LobbyManager::actionOf(&LobbyInven::doNetUseItemOk));
}

void LobbyInven::doNetUseItemOk() {
    LobbyManager* const lobby = LobbyManager::Instance();
    const int code = chosenItem.get(ETC_ITEM_ID);
    setFade(FADE_DIM, 0.7f, 1);
    lobby->setRewardCanvas();
    lobby->rewardCloseAction = [this] { doButtonRewardOk(); };
    // Leaving STATE_USE also ends the drawing of the count popup, so it needn't be hidden here.
    subState = isTicket(code) ? STATE_CHEST : STATE_REWARDS;
    // Tells the chest whether gear or units come out. Other items don't show the chest and leave
    // this alone.
    if (isTicket(code)) lobby->chestHoldsGear = code == GEAR_TICKET;

    account->removeItem(code, count);
    setScroll(tab);
}

// The screen beneath stays dim, since the bag is still open.
void LobbyInven::doButtonRewardOk() {
    subState = STATE_GRID;
    resetTicker();
    setScroll(tab);  // a unit that was unlocked meanwhile has used up its pieces
    account->checkUpgrade();
}
