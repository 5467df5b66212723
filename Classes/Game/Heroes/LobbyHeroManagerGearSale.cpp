// Selling gear, and buying room for more of it.

#include <algorithm>
#include <utility>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Heroes/GearArt.h"
#include "Classes/Game/Heroes/LobbyHeroManager.h"
#include "Classes/Game/Heroes/RosterArt.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/ui/PopupManager.h"
#include "net/NetworkManager.h"

using namespace GearArt;

namespace {

// Sells gear, either several pieces gathered in the material slots or the single piece of a panel,
// and sells more inventory room. A sale asks the player, sends the request, and changes the local
// inventory in the reply's callback; both ways end in finishSale. The slots are the ones gear
// upgrades use, so entering and leaving sale mode empties them. Opening the expansion popup leaves
// sale mode first.
enum SaleText { TEXT_ASK_SALE = 42, TEXT_PROCEEDS = 130, TEXT_LARGEST_INVEN = 820 };

enum SaleArt {
    FRAME_SALE = 0,
    FRAME_SALE_CLOSE_KEY = 1,
    FRAME_SALE_KEY = 2,
    OBJECT_TOTAL = 11,
    OBJECT_SLOTS = 12,
};
enum ExpansionArt {
    FRAME_EXPANSION = 0,
    FRAME_EXPANSION_CANCEL_KEY = 1,
    FRAME_EXPANSION_KEY = 2,
    OBJECT_PRICE = 10,
    OBJECT_NEW_CAPACITY = 11,
    OBJECT_CAPACITY = 12,
};

constexpr float slotIconSize = 0.66f;
constexpr int expansionPrice = 50;  // jewels
constexpr int expansionPlaces = 5;
constexpr int expansionQuest = 18;
constexpr int saleQuest = 19;

int salePrice(const ItemInfo* gear) { return gear->get(GEAR_SALE_PRICE); }

// The popup is the one for payments, but here the gold is received, so its title and captions are
// replaced after it has been opened.
void askToSell(int gold, std::function<void()> yes) {
    const KSGraphics& graphics = *KSGraphics::Instance();
    PopupManager::askToPay(PopupKind::Gold, gold, graphics.getStrData(TEXT_ASK_SALE), std::move(yes));
    PopupManager::Instance()->setTitle(graphics.getStrData(TEXT_PROCEEDS));
    PopupManager::Instance()->setCaptions("YES", "NO");
}

}  // namespace

// ---- Several pieces ----

void LobbyHeroManager::doButtonSelectedGearSell() {
    // The same key enters and leaves sale mode.
    if (sellMode) return doButtonGearSellClose();

    selectedGear = comparedGear = nullptr;
    gearInfoShown = comparedGearShown = false;
    // The mode is set before the list is rebuilt, because the list depends on it: in sale mode it
    // holds just the pieces nobody wears.
    sellMode = true;
    materials.clear();
    rebuildGearList();
}

void LobbyHeroManager::doButtonGearSellClose() {
    sellMode = false;
    materials.clear();
    rebuildGearList();
}

void LobbyHeroManager::toggleForSale(ItemInfo* gear) {
    // A second tap takes the piece out again, as remove succeeds and add is skipped. The selected
    // piece cannot be put in.
    if (!materials.remove(gear) && gear != selectedGear) materials.add(gear);
}

void LobbyHeroManager::drawGearSell() {
    graphics->setObjStr(mainAni, ROW_SALE, FRAME_SALE, OBJECT_TOTAL,
                        roster::numberText(materials.sum(salePrice)));
    graphics->drawAniOneFrameCenter(mainAni, ROW_SALE, FRAME_SALE, nullptr);

    // The keys and the back button are dead while a request is pending or another state, such as
    // the expansion popup, is active.
    const bool enabled = state == STATE_NORMAL && !NetworkManager::Instance()->isWaiting();
    graphics->setBackButtonAction([this](int) { doButtonGearSellClose(); }, enabled);
    drawGearKey(ROW_SALE, FRAME_SALE_CLOSE_KEY, [this] { doButtonGearSellClose(); }, enabled);
    drawGearKey(ROW_SALE, FRAME_SALE_KEY, [this] { doButtonGearSell(); }, enabled);

    // The places are consecutive objects, so the third piece lies at object 14.
    int slot = OBJECT_SLOTS;
    for (const ItemInfo* const gear : materials.all()) {
        LobbyManager::Instance()->drawGearItem(graphics->getObjPos(mainAni, ROW_SALE, FRAME_SALE, slot++),
                                               gear, slotIconSize, {.border = true});
    }
}

void LobbyHeroManager::doButtonGearSell() {
    if (materials.isEmpty()) return;
    // The action carries no list. doNetGearSell reads the slots anew once the player agrees, which
    // is why it checks for emptiness again.
    askToSell(materials.sum(salePrice), LobbyManager::actionOf(&LobbyHeroManager::doNetGearSell));
}

void LobbyHeroManager::doNetGearSell() {
    if (materials.isEmpty()) return;

    NetworkManager* const network = NetworkManager::Instance();
    network->SendSellGearRequest(materials.uids());
    network->setPostAction(LobbyManager::actionOf(&LobbyHeroManager::doNetGearSellOk));
}

void LobbyHeroManager::doNetGearSellOk() {
    // The pieces are used up, hence discard, as after a level-up, and not the clear that merely
    // empties the slots when sale mode closes.
    materials.discard();
    finishSale();
}

void LobbyHeroManager::finishSale() {
    rebuildGearList();
    UserDataManager::Instance()->checkUpgrade();
    UserDataManager::Instance()->doGuideQuestComplete(saleQuest);
}

// ---- The piece of a panel ----

void LobbyHeroManager::doButtonOneGearSell(ItemInfo* gear) {
    // A worn piece is refused without a message. Otherwise the piece passes through actionOn
    // twice, first to await the player's answer and then the server's.
    if (!gear->wearer) askToSell(salePrice(gear), actionOn(gear, &LobbyHeroManager::doNetOneGearSell));
}

void LobbyHeroManager::doNetOneGearSell(ItemInfo* gear) {
    NetworkManager* const network = NetworkManager::Instance();
    network->SendSellGearRequest({gear->uid});
    network->setPostAction(actionOn(gear, &LobbyHeroManager::doNetOneGearSellOk));
}

// Its panel closes with it.
void LobbyHeroManager::doNetOneGearSellOk(ItemInfo* gear) {
    // The inventory owns the piece, so nothing after this line may use the pointer.
    UserDataManager::Instance()->removeGearItem(gear);
    finishSale();
}

// ---- More room ----

void LobbyHeroManager::doShowGearInvenExtend() {
    if (sellMode) doButtonGearSellClose();
    extendPopup.showPopup(0);
    setState(STATE_INVEN_EXTEND);
}

void LobbyHeroManager::drawGearInvenExtend() {
    extendPopup.drawFade();
    // True means the popup has finished closing, and the state has to return to normal here.
    // Otherwise popupScale is used below to draw this frame.
    if (extendPopup.getPopupScale()) return setState(STATE_NORMAL);

    const KSDrawGuard guard(*graphics);
    graphics->setAniSize(graphics->draw.size * extendPopup.popupScale);
    // At scale 0.5 the popup is half its size and half opaque. The limit matters if the scale
    // passes 1, where the size may grow but the opacity may not.
    graphics->setAlphaF(std::min(extendPopup.popupScale, 1.0f));

    // Read again for every frame, so a popup left open after a purchase shows the new numbers. A
    // capacity of 100 is offered as 105.
    const int capacity = UserDataManager::Instance()->getMaxGearInven();
    const auto setNumber = [this](int object, int value) {
        graphics->setObjStr(mainAni, ROW_EXPANSION, FRAME_EXPANSION, object, std::to_string(value));
    };
    setNumber(OBJECT_PRICE, expansionPrice);
    setNumber(OBJECT_NEW_CAPACITY, capacity + expansionPlaces);
    setNumber(OBJECT_CAPACITY, capacity);
    graphics->drawAniOneFrameCenter(mainAni, ROW_EXPANSION, FRAME_EXPANSION, nullptr);

    const bool enabled = extendPopup.popupShown && !NetworkManager::Instance()->isWaiting();
    graphics->setBackButtonAction([this](int) { doButtonGearInvenExtendCancel(); }, enabled);
    drawGearKey(
        ROW_EXPANSION, FRAME_EXPANSION_CANCEL_KEY, [this] { doButtonGearInvenExtendCancel(); }, enabled);
    drawGearKey(ROW_EXPANSION, FRAME_EXPANSION_KEY, [this] { doButtonGearInvenExtendOk(); }, enabled);
}

void LobbyHeroManager::doButtonGearInvenExtendOk() {
    NetworkManager* const network = NetworkManager::Instance();
    // The request names neither price nor places; the constants above serve the display.
    network->SendGearInvenExpandRequest();
    network->setPostAction(LobbyManager::actionOf(&LobbyHeroManager::doNetGearInvenExtendOk));
}

void LobbyHeroManager::doNetGearInvenExtendOk() {
    UserDataManager* const account = UserDataManager::Instance();
    setGearInvenInfo();
    account->doGuideQuestComplete(expansionQuest);
    // Below the limit the popup stays open for another purchase. On reaching it the player is
    // told, and the popup closes.
    if (account->getMaxGearInven() < largestGearInven) return;

    PopupManager::tell(TEXT_LARGEST_INVEN);
    doButtonGearInvenExtendCancel();
}
