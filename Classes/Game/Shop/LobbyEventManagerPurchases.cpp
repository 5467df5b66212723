/*
 * Draws the offers that cost money and takes each purchase through its steps. A buy button asks
 * IAPManager to confirm; the confirmed action sends the request to the store; the store's success
 * sends the receipt to the game server; the server's reply shows the result and leads to
 * sendTracking(). Each step registers the next as an action and passes the event's id along while
 * it is needed; the monthly ticket does without one. Packages and special shop entries share one
 * chain, and special rewards join its last step after a message.
 */
#include <string>
#include <utility>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "Classes/Game/Sdk/AdbrixAnalytics.h"
#include "Classes/Game/Shop/IAPManager.h"
#include "Classes/Game/Shop/LobbyEventManager.h"
#include "engine/text/TextFormat.h"
#include "engine/ui/PopupManager.h"
#include "net/NetworkManager.h"

// The pages that sell for money. The replies put the goods into the account, since a purchase
// that had to be asked for again reaches no screen: here they are only shown.

namespace {

// Of the event's row in "event".
enum OfferArt {
    FRAME_BUY = 5,
    OBJECT_PRICE = 3,
    FRAME_TERMS = 6,
    FRAME_ROWS_TERMS = 11,  // of the pages with reward rows

    // The special shop has only its terms; each of its entries has a row.
    FRAME_SHOP_TERMS = 5,
    FRAME_ENTRY = 0,
    FRAME_ENTRY_BUY = 1,
};

enum Text { TEXT_SPECIAL_REWARDS_BOUGHT = 672, TEXT_TICKET_BOUGHT = 818 };

std::string titleOf(int rewardEvent) {
    const RewardEventInfo* const event = UserDataManager::Instance()->findRewardEvent(rewardEvent);
    return event ? event->title : "";
}

}  // namespace

// ---- What all offers share ----

void LobbyEventManager::drawBuyButton(const EventInfo& event, int frame, ButtonAction action) {
    // The price is written into the art just before the button is drawn. Without a store item that
    // text isn't touched, and the button is drawn all the same.
    if (event.storeItem) {
        graphics->setObjStr(mainAni, event.animationId, frame, OBJECT_PRICE,
                            LobbyManager::getPrice(event.storeItem->priceText));
    }
    drawPageButton(event.animationId, frame, std::move(action));
}

void LobbyEventManager::drawTermsButton(int row, int frame) {
    drawPageButton(row, frame, [this](int) { doButtonShowTerms(); });
}

void LobbyEventManager::doButtonShowTerms() {
    // In this sub-state paint() draws the terms and the page's buttons are inactive, until
    // terms.draw() returns true.
    subState = EVENT_TERMS;
    terms.open(TERMS_WITHDRAWAL);
}

// ---- Packages and the special shop ----

void LobbyEventManager::drawEventShop(const EventInfo& event) {
    if (!isSoldOut(event))
        drawBuyButton(event, FRAME_BUY, [this, &event](int) { doButtonBuySpecialShop(event); });
    drawTermsButton(event.animationId, FRAME_TERMS);
}

void LobbyEventManager::drawEventSpecialShop(const EventInfo& shop) {
    // The entries are all drawn from the same origin, so their places come from the art of their
    // own rows.
    for (const EventInfo* const entry : account->specialShops) {
        graphics->drawAniOneFrame(mainAni, pageOrigin(), entry->animationId, FRAME_ENTRY, nullptr);
        // entry is captured by value because the loop variable is gone when the button is tapped.
        drawBuyButton(*entry, FRAME_ENTRY_BUY, [this, entry](int) { doButtonBuySpecialShop(*entry); });
    }
    drawTermsButton(shop.animationId, FRAME_SHOP_TERMS);
}

void LobbyEventManager::doButtonBuySpecialShop(const EventInfo& event) {
    // The type is for the store's request; the server's request later needs just the id and the
    // receipt.
    IAPManager::confirmPurchase(LobbyManager::actionOf(&LobbyEventManager::doIAPBuySpecialShopOk,
                                                       static_cast<eEventTrigger>(event.type), event.id));
}

void LobbyEventManager::doIAPBuySpecialShopOk(eEventTrigger type, int eventId) {
    IAPManager* const store = IAPManager::Instance();
    store->SendEventBuyShopRequest(type, eventId);
    store->setOkAction(LobbyManager::actionOf(&LobbyEventManager::doNetIAPBuySpecialShopOk, eventId));
}

// Has to run after the store's success, as it reads the receipt from IAPManager at that moment
// instead of getting it as an argument.
void LobbyEventManager::doNetIAPBuySpecialShopOk(int eventId) {
    NetworkManager* const network = NetworkManager::Instance();
    network->SendEventBuyShopRequest(eventId, IAPManager::Instance()->receipt);
    network->setPostAction(LobbyManager::actionOf(&LobbyEventManager::doNetBuySpecialShopOk));
}

void LobbyEventManager::doNetBuySpecialShopOk() {
    showRewards();
    IAPManager::Instance()->sendTracking();
}

// ---- The monthly ticket ----

void LobbyEventManager::drawEventMonthlyTicket(const EventInfo& event) {
    if (!account->monthlyTicket.owned)
        drawBuyButton(event, FRAME_BUY, [this](int) { doButtonBuyMonthlyTicket(); });
    drawTermsButton(event.animationId, FRAME_TERMS);
}

void LobbyEventManager::doButtonBuyMonthlyTicket() {
    IAPManager::confirmPurchase(LobbyManager::actionOf(&LobbyEventManager::doIAPBuyMonthlyTicketOk));
}

void LobbyEventManager::doIAPBuyMonthlyTicketOk() {
    IAPManager* const store = IAPManager::Instance();
    store->SendBuyMonthlyTicketRequest(account->monthlyTicketEvent.storeItem);
    store->setOkAction(LobbyManager::actionOf(&LobbyEventManager::doNetIAPBuyMonthlyTicketOk));
}

void LobbyEventManager::doNetIAPBuyMonthlyTicketOk() {
    NetworkManager* const network = NetworkManager::Instance();
    network->SendBuyMonthlyTicketRequest(IAPManager::Instance()->receipt);
    network->setPostAction(LobbyManager::actionOf(&LobbyEventManager::doNetBuyMonthlyTicketOk));
}

void LobbyEventManager::doNetBuyMonthlyTicketOk() {
    // A ticket opens no reward canvas, just this message; the page drops its buy button once
    // monthlyTicket.owned is set.
    PopupManager::tell(TEXT_TICKET_BOUGHT);
    IAPManager::Instance()->sendTracking();
}

// ---- The special rewards for levels and chapters ----

void LobbyEventManager::drawSpecialRewardOffer(const RewardEventInfo& event) {
    if (!event.specialBought)
        drawBuyButton(event, FRAME_BUY, [this, &event](int) { doButtonBuySpecialReward(event); });
    drawTermsButton(event.animationId, FRAME_ROWS_TERMS);
}

void LobbyEventManager::doButtonBuySpecialReward(const RewardEventInfo& event) {
    IAPManager::confirmPurchase(
        LobbyManager::actionOf(&LobbyEventManager::doIAPBuyRewardEventRequest, event.id));
}

void LobbyEventManager::doIAPBuyRewardEventRequest(int eventId) {
    const RewardEventInfo* const event = account->findRewardEvent(eventId);
    // An event that has gone from the account ends the purchase here, before the store is asked.
    if (!event) return;
    IAPManager* const store = IAPManager::Instance();
    store->SendBuyRewardEventRequest(eventId, event->storeItem);
    store->setOkAction(LobbyManager::actionOf(&LobbyEventManager::doNetIAPBuyRewardEventRequest, eventId));
}

void LobbyEventManager::doNetIAPBuyRewardEventRequest(int eventId) {
    // By now the store has succeeded, so a missing event doesn't stop the request: titleOf() gives
    // an empty title, and the receipt still goes to the server.
    AdbrixAnalytics::Instance()->retention("BUY" + titleOf(eventId));
    NetworkManager* const network = NetworkManager::Instance();
    network->SendBuyRewardEventRequest(eventId, IAPManager::Instance()->receipt);
    network->setPostAction(LobbyManager::actionOf(&LobbyEventManager::doNetBuySpecialRewardOK, eventId));
}

void LobbyEventManager::doNetBuySpecialRewardOK(int eventId) {
    // The message comes first and its action opens the rewards, so the two don't appear together.
    PopupManager::tell(formatText(graphics->getStrData(TEXT_SPECIAL_REWARDS_BOUGHT), {titleOf(eventId)}),
                       LobbyManager::actionOf(&LobbyEventManager::doNetBuySpecialShopOk));
}
