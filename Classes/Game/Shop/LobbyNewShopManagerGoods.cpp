/*
 * Sells packages, jewels, gold and stamina: it fills their cards and carries each purchase from
 * the press to the message at its end. Packages and jewels go through the store in steps: the
 * player confirms, IAPManager makes the purchase, its receipt goes to the game server, and the
 * reply shows the result and sends the tracking. Gold and stamina cost jewels, so they need only a
 * question and one server request. Each step passes the next one an id or index rather than a
 * pointer, and sets the action that continues the chain.
 */
#include <algorithm>
#include <utility>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Data/DataKind.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "Classes/Game/Sdk/AdbrixAnalytics.h"
#include "Classes/Game/Shop/IAPManager.h"
#include "Classes/Game/Shop/LobbyNewShopManager.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/KSUtil.h"
#include "engine/text/TextFormat.h"
#include "engine/ui/PopupManager.h"
#include "net/NetworkManager.h"

namespace {

// Numbers of the text objects inside a card's frame, as setCardText takes them.
enum CardObject {
    OBJECT_PACKAGE_PRICE = 4,
    OBJECT_AMOUNT_SHADOW = 9,
    OBJECT_AMOUNT = 10,
    OBJECT_BONUS = 11,
    OBJECT_STORE_PRICE = 15,
    OBJECT_JEWEL_PRICE = 16,
};

enum GeneralText {
    TEXT_GOLD = 82,
    TEXT_JEWELS = 83,
    TEXT_STAMINA = 84,
    TEXT_STAMINA_BOUGHT = 369,
    TEXT_GOLD_BOUGHT = 370,
    TEXT_JEWELS_BOUGHT = 372,
    TEXT_ASK_TO_BUY = 819,
};

// The most jewels an account may hold after a purchase, checked in doButtonBuyJewel before the
// store is involved.
constexpr int64_t mostJewels = 999'998;

std::string withCommas(int value) { return KSUtil::addComma(std::to_string(value)); }

}  // namespace

// currency is an item's id, whose name goes into the question along with the price. The action in
// yes is handed on to the popup, and nothing is bought here.
void LobbyNewShopManager::askToBuy(int currency, int price, std::function<void()> yes) {
    const std::string question = KSGraphics::Instance()->getStrData(TEXT_ASK_TO_BUY);
    PopupManager::ask(formatText(question, {LobbyManager::getItemName(currency), price}), std::move(yes));
}

void LobbyNewShopManager::setAmountText(const Card& card, int name, int amount) {
    // The shadow is a text of its own, so both have to be written or the old amount would show
    // behind the new one.
    for (const int object : {OBJECT_AMOUNT_SHADOW, OBJECT_AMOUNT})
        setCardText(card, object, graphics->getStrData(name) + " " + withCommas(amount));
}

// ---- Packages ----

std::vector<const EventInfo*> LobbyNewShopManager::sortedPackages() {
    const std::vector<EventInfo*>& packages = UserDataManager::Instance()->packages;
    // Copies the pointers only: the account's list keeps its order, and the packages still belong
    // to it.
    std::vector<const EventInfo*> sorted(packages.begin(), packages.end());
    // Packages with equal buttonId keep the account's order. That makes the result the same on
    // each call, which matters because cards() and fillPackage sort separately and must mean the
    // same package by an index.
    std::ranges::stable_sort(sorted, {}, &EventInfo::buttonId);
    return sorted;
}

// A new login brings new events, so all steps know the package by its id.
ButtonAction LobbyNewShopManager::fillPackage(int index, const Card& card) {
    const EventInfo& package = *sortedPackages()[index];
    // Without a store item there is no price to write, and doButtonBuyPackage ignores the press.
    if (package.storeItem)
        setCardText(card, OBJECT_PACKAGE_PRICE, LobbyManager::getPrice(package.storeItem->priceText));
    // The package is looked up at the press, not when the card is drawn. If its id is no longer
    // found, the null is caught in doButtonBuyPackage.
    return [this, event = package.id](int) {
        doButtonBuyPackage(UserDataManager::Instance()->findEventInfo(EVENT_SPECIAL_SHOP, event));
    };
}

void LobbyNewShopManager::doButtonBuyPackage(const EventInfo* package) {
    if (!package || !package->storeItem) return;
    IAPManager::confirmPurchase(LobbyManager::actionOf(&LobbyNewShopManager::doIAPBuyPackageOk, package->id));
    // Reports the attempt, not a finished purchase; that is left to sendTracking at the end of the
    // chain.
    if (NetworkManager::Instance()->market != MARKET_OTHER)
        AdbrixAnalytics::Instance()->retention("BUY PACKAGE " + package->title);
}

void LobbyNewShopManager::doIAPBuyPackageOk(int event) {
    IAPManager& store = *IAPManager::Instance();
    // First of two requests with similar names: this one goes to the store, and the one in
    // doNetIAPBuyPackageOk to the game server.
    store.SendEventBuyShopRequest(EVENT_SPECIAL_SHOP, event);
    store.setOkAction(LobbyManager::actionOf(&LobbyNewShopManager::doNetIAPBuyPackageOk, event));
}

void LobbyNewShopManager::doNetIAPBuyPackageOk(int event) {
    NetworkManager* const network = NetworkManager::Instance();
    // The receipt is read only here, in the store's ok action, since the purchase has to be made
    // before there is one to send.
    network->SendEventBuyShopRequest(event, IAPManager::Instance()->receipt);
    network->setPostAction(LobbyManager::actionOf(&LobbyNewShopManager::doNetBuyPackageShopOk));
}

void LobbyNewShopManager::doNetBuyPackageShopOk() {
    // Runs on the server's reply, so the rewards canvas opens only after the receipt has been
    // dealt with.
    showRewards();
    IAPManager::Instance()->sendTracking();
}

// ---- Jewels ----

ButtonAction LobbyNewShopManager::fillJewelOffer(int offer, const Card& card) {
    const LobbyManager::ChargeOffer& jewels = LobbyManager::Instance()->jewelOffers[offer];
    // An offer without an amount gets a button that does nothing, and its texts are left as they
    // were.
    if (jewels.amount <= 0) return [](int) {};

    setAmountText(card, TEXT_JEWELS, jewels.amount);
    setCardText(card, OBJECT_BONUS, "+" + withCommas(jewels.bonus));
    // offer is used for two lists, the lobby's jewelOffers and the store's items, so both have to
    // keep the same order.
    if (const IAP_ITEM* const item = IAPManager::Instance()->getIapItem(offer))
        setCardText(card, OBJECT_STORE_PRICE, LobbyManager::getPrice(item->priceText));
    return [this, offer](int) { doButtonBuyJewel(offer); };
}

void LobbyNewShopManager::doButtonBuyJewel(int offer) {
    // Held in 64 bits so that the sum below can't overflow an int.
    const int64_t amount = LobbyManager::Instance()->jewelOffers[offer].amount;
    if (!IAPManager::Instance()->getIapItem(offer)) return;
    // With 999,000 jewels held, 998 more come to exactly 999,998 and may be bought, while 999 more
    // end the purchase here without a message.
    if (UserDataManager::Instance()->get(ACCOUNT_JEWEL) + amount > mostJewels) return;
    IAPManager::confirmPurchase(LobbyManager::actionOf(&LobbyNewShopManager::doIAPBuyJewelOk, offer));
}

void LobbyNewShopManager::doIAPBuyJewelOk(int item) {
    IAPManager& store = *IAPManager::Instance();
    // item is still the offer's index from doButtonBuyJewel, and it goes on unchanged to the
    // server request.
    store.SendChargeJewel(store.getIapItem(item));
    store.setOkAction(LobbyManager::actionOf(&LobbyNewShopManager::doNetIAPBuyJewelOk, item));
}

void LobbyNewShopManager::doNetIAPBuyJewelOk(int item) {
    NetworkManager* const network = NetworkManager::Instance();
    network->SendChargeJewelRequest(item, IAPManager::Instance()->receipt);
    network->setPostAction(LobbyManager::actionOf(&LobbyNewShopManager::doNetBuyJewelOk));
}

void LobbyNewShopManager::doNetBuyJewelOk() {
    PopupManager::tell(TEXT_JEWELS_BOUGHT);
    // Sent after the server's reply, as for packages, so a purchase that stops earlier in the
    // chain isn't tracked.
    IAPManager::Instance()->sendTracking();
}

// ---- Gold and stamina ----

ButtonAction LobbyNewShopManager::fillChargeOffer(int offer, const Card& card) {
    const LobbyManager& lobby = *LobbyManager::Instance();
    // Captured in the button's action below, so a press buys the kind of goods that the card was
    // filled with.
    const bool isGold = tab == SHOP_TAB_GOLD;
    const LobbyManager::ChargeOffer& goods = (isGold ? lobby.goldOffers : lobby.staminaOffers)[offer];
    if (goods.amount <= 0) return [](int) {};

    setAmountText(card, isGold ? TEXT_GOLD : TEXT_STAMINA, goods.amount);
    // These offers have no bonus to show, so blanks take the place of the text.
    setCardText(card, OBJECT_BONUS, "  ");
    setCardText(card, OBJECT_JEWEL_PRICE, withCommas(goods.price));
    return [=, this](int) { isGold ? doButtonBuyCoinPopup(offer) : doButtonBuyStaminaPopup(offer); };
}

void LobbyNewShopManager::doButtonBuyCoinPopup(int offer) {
    // Both gold and stamina are paid in jewels. The price is read from the offer for the question,
    // but the request that follows carries only the offer's index.
    askToBuy(ITEM_JEWEL, LobbyManager::Instance()->goldOffers[offer].price,
             LobbyManager::actionOf(&LobbyNewShopManager::doButtonBuyCoin, offer));
}

void LobbyNewShopManager::doButtonBuyCoin(int offer) {
    AdbrixAnalytics::Instance()->retention("BUY COIN " + std::to_string(offer));
    NetworkManager* const network = NetworkManager::Instance();
    // Sends the offer's index alone. The message waits for the reply.
    network->SendChargeGoldRequest(offer);
    network->setPostAction(LobbyManager::actionOf(&LobbyNewShopManager::doNetBuyCoinOk));
}

void LobbyNewShopManager::doNetBuyCoinOk() {
    PopupManager::tell(TEXT_GOLD_BOUGHT);
    // Buying gold is followed by an upgrade check, unlike buying stamina.
    UserDataManager::Instance()->checkUpgrade();
}

void LobbyNewShopManager::doButtonBuyStaminaPopup(int offer) {
    askToBuy(ITEM_JEWEL, LobbyManager::Instance()->staminaOffers[offer].price,
             LobbyManager::actionOf(&LobbyNewShopManager::doButtonBuyStamina, offer));
}

void LobbyNewShopManager::doButtonBuyStamina(int offer) {
    AdbrixAnalytics::Instance()->retention("BUY STAMINA " + std::to_string(offer));
    NetworkManager* const network = NetworkManager::Instance();
    network->SendChargeStaminaRequest(offer);
    network->setPostAction(LobbyManager::actionOf(&LobbyNewShopManager::doNetBuyStaminaOk));
}

void LobbyNewShopManager::doNetBuyStaminaOk() { PopupManager::tell(TEXT_STAMINA_BOUGHT); }
