/*
 * Runs the main shop's window: each frame it draws the panel, the tabs and the strip of cards,
 * then whatever popup subState calls for. A press on a tab other than the packages first asks the
 * server for its prices, and only the reply makes that tab current through setTap. cards() lists
 * the current tab's cards, and both the measuring in setScroll and the drawing in drawStrip walk
 * that list, so their lengths agree. fillCard joins the strip to the goods: it writes a card's
 * texts and returns the action of its button. subState also decides whether the shop's own buttons
 * react.
 */
#include "Classes/Game/Shop/LobbyNewShopManager.h"

#include <algorithm>
#include <functional>

#include "Classes/Game/Data/EventInfo.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/drawing/KSGraphics.h"
#include "net/NetworkManager.h"

namespace {

enum WindowFrame {
    FRAME_PANEL = 0,
    FRAME_FIRST_TAB = 2,  // two for each: as it waits, and as the current one
    FRAME_TERMS = 14,
    FRAME_CLOSE = 15,
    FRAME_CLOSE_PRESSED = 16,
};

// x aniScale
constexpr float firstSummonGap = 20;
constexpr float summonGap = 10;

// The packages bring their own art, and are known since the login.
struct TabInfo {
    int row = 0;
    int cards = 0;
    void (NetworkManagerBase::*requestPrices)() = nullptr;
};
// Indexed by eShopTab. The packages' entry stays empty: its zero cards add nothing in cards(), and
// its null requestPrices must never be invoked, so doButtonTapChange handles that tab before it
// looks here.
constexpr std::array<TabInfo, SHOP_TABS> tabs = {{
    {},
    {37, 3, &NetworkManagerBase::SendCellShopInfoRequest},
    {36, 3, &NetworkManagerBase::SendGearShopInfoRequest},
    {34, 6, &NetworkManagerBase::SendJewelShopInfoRequest},
    {33, 5, &NetworkManagerBase::SendChargeGoldShopInfoRequest},
    {35, 6, &NetworkManagerBase::SendChargeStaminaShopInfoRequest},
}};

enum GuideQuestMove { MOVE_UNIT_SUMMONS = 11, MOVE_GEAR_SUMMONS = 12, MOVE_MILEAGE = 31 };

bool isSummonTab(int tab) { return tab == SHOP_TAB_UNIT || tab == SHOP_TAB_GEAR; }

}  // namespace

// ---- The window ----

void LobbyNewShopManager::init() {
    // Must come before setTap, since setScroll measures the cards and the panel in mainAni.
    mainAni = graphics->findAnimation("store");
    openPopup();
    setTap(SHOP_TAB_PACKAGES);
}

void LobbyNewShopManager::paint() {
    LobbyManager& lobby = *LobbyManager::Instance();
    // An opened chest takes the whole screen, so neither the screen beneath nor the shop is drawn,
    // and the window can't finish closing until the chest is left.
    if (subState != SHOP_UNIT_CHEST && subState != SHOP_GEAR_CHEST) {
        lobby.paintScreenBeneath();
        drawShop();
        // True once the closing that hidePopup began has run out. The return skips the popup and
        // the guide move for a window that is gone.
        if (getPopupScale()) {
            strip.close();
            return lobby.closeOverlay();
        }
    }
    drawPopup();
    procGuideQuestMove();
}

// Tutorials know the buttons by their order.
void LobbyNewShopManager::drawShop() {
    // With anything over the shop its buttons are still drawn, but take no presses.
    const bool active = subState == SHOP_IDLE;
    const Vec2 centre = graphics->screenCentre;
    const auto hide = [this](int) { doButtonHide(); };
    const KSDrawGuard guard(*graphics);
    startPopup(graphics->panelScale());

    graphics->drawAniOneFrameCenter(mainAni, rowWindow, FRAME_PANEL, nullptr);
    drawTabs(active);
    drawStrip(active);
    graphics->drawButton(
        mainAni, rowWindow, FRAME_TERMS, FRAME_TERMS, centre, [this](int) { doButtonShowTerms(); }, active);
    graphics->drawButton(mainAni, rowWindow, FRAME_CLOSE, FRAME_CLOSE_PRESSED, centre, hide, active);
    drawMileageGauge(active);
    // Set again on each draw. The mileage popup is drawn later in the same frame and sets its own
    // action after this one.
    graphics->setBackButtonAction(hide);
}

void LobbyNewShopManager::drawPopup() {
    switch (subState) {
        case SHOP_REWARDS: return LobbyManager::Instance()->drawRewadCanvas();
        case SHOP_UNIT_CHEST:
        case SHOP_GEAR_CHEST: return LobbyManager::Instance()->drawChestRewardCanvas();
        case SHOP_MILEAGE: return drawMileagePopup();
        case SHOP_TERMS:
            if (terms.draw()) subState = SHOP_IDLE;
    }
}

void LobbyNewShopManager::procGuideQuestMove() {
    // A move that comes while a request is under way stays in guideQuestMove and is tried again on
    // a later frame.
    if (NetworkManager::Instance()->isWaiting()) return;

    int& move = LobbyManager::Instance()->guideQuestMove;
    switch (move) {
        case MOVE_UNIT_SUMMONS: doButtonTapChange(SHOP_TAB_UNIT); break;
        case MOVE_GEAR_SUMMONS: doButtonTapChange(SHOP_TAB_GEAR); break;
        case MOVE_MILEAGE: {
            // Opens the highest grade reached: with 3 reached it is grade 2, shown as reached.
            // With none it is grade 0, shown as not reached.
            const int reached = mileageGradesReached();
            doShowMileagePopup(std::max(reached - 1, 0), reached > 0);
            break;
        }
        default: return;
    }
    // Spends the move, which would otherwise be carried out again on each frame. Values that the
    // switch doesn't know return earlier and stay as they are.
    move = LobbyManager::noMove;
}

void LobbyNewShopManager::showRewards() {
    LobbyManager& lobby = *LobbyManager::Instance();
    subState = SHOP_REWARDS;
    lobby.setRewardCanvas();
    lobby.rewardCloseAction = LobbyManager::actionOf(&LobbyNewShopManager::doButtonConfirm);
}

void LobbyNewShopManager::doButtonShowTerms() {
    subState = SHOP_TERMS;
    terms.open(TERMS_WITHDRAWAL);
}

void LobbyNewShopManager::doButtonHide() {
    // The back button isn't bound by the active flag of the drawn buttons, so the state is checked
    // here too.
    if (subState == SHOP_IDLE) hidePopup(0, true);
}

// ---- Tabs ----

void LobbyNewShopManager::drawTabs(bool active) {
    for (int each = 0; each < SHOP_TABS; ++each) {
        // Tab 3 has frame 2 + 6 = 8 while it waits and 9 as the current one. The last tab ends at
        // 13, right before FRAME_TERMS.
        const int frame = FRAME_FIRST_TAB + 2 * each + (each == tab);
        graphics->drawButton(
            mainAni, rowWindow, frame, frame, graphics->screenCentre,
            [this, each](int) { doButtonTapChange(each); }, active, nullptr,
            isSummonTab(each) && isFreeSummon(each, SUMMON_FOR_GOLD));
    }
}

void LobbyNewShopManager::doButtonTapChange(int newTab) {
    // Pressing the current tab sends no request and leaves the strip's scroll alone.
    if (newTab == tab) return;
    if (newTab == SHOP_TAB_PACKAGES) return doNetTapChangeOk(newTab);

    NetworkManager* const network = NetworkManager::Instance();
    std::invoke(tabs[newTab].requestPrices, network);
    // The tab changes only with the reply, so its cards are never filled from prices that weren't
    // asked for.
    network->setPostAction(LobbyManager::actionOf(&LobbyNewShopManager::doNetTapChangeOk, newTab));
}

void LobbyNewShopManager::setTap(int newTab) {
    // Has to be set before setScroll, which measures the cards of the current tab.
    tab = newTab;
    subState = SHOP_IDLE;
    resetTicker();
    setScroll();
}

// ---- The strip of the current tab ----

std::vector<LobbyNewShopManager::Card> LobbyNewShopManager::cards() const {
    std::vector<Card> all;
    if (tab == SHOP_TAB_PACKAGES) {
        for (const EventInfo* package : sortedPackages())
            all.push_back({package->animationId, package->buttonId});
    }
    for (int frame = 0; frame < tabs[tab].cards; ++frame) {
        // The three summon cards are preceded by gaps of 20, 10 and 10; the cards of other tabs
        // touch each other.
        const float gap = frame == 0 ? firstSummonGap : summonGap;
        all.push_back({tabs[tab].row, frame, isSummonTab(tab) ? gap : 0});
    }
    return all;
}

void LobbyNewShopManager::setScroll() {
    const KSDrawGuard guard(*graphics);
    const float size = graphics->panelScale();
    // The widths below are read at this size, the same one that the gaps are multiplied by.
    graphics->setAniSize(size);
    float length = 0;
    for (const Card& card : cards())
        length += card.gap * graphics->aniScale * size + graphics->getAreaW(mainAni, card.row, card.frame, 0);

    const Rect window = graphics->placedArea(mainAni, rowWindow, FRAME_PANEL, graphics->screenCentre);
    strip.layOut(window, 1, length, window.width, size);
}

// Cards that are out of view are buttons too, so that the later ones keep their numbers.
void LobbyNewShopManager::drawStrip(bool active) {
    const Rect window = graphics->placedArea(mainAni, rowWindow, FRAME_PANEL, graphics->screenCentre);
    // The scroll is scaled by popupScale so that the cards keep to the panel while the window
    // grows or shrinks.
    float left = window.x + graphics->getScrollPosX(strip.scroll, active) * popupScale;
    ShopList::clipTo(window);

    for (int index = 0; const Card& card : cards()) {
        const Rect area = graphics->placedArea(mainAni, card.row, card.frame, {});
        left += card.gap * graphics->aniScale * graphics->draw.size;
        // area is the card's place when drawn at the origin, so its own offset is taken off. With
        // left at 300 and area.x at -120, the card is drawn at 420 and its left edge falls on 300.
        const Vec2 pos{left - area.x, window.y + window.height / 2};
        // On the summon tabs a card's place in the strip is also its summon kind.
        const bool isFree = isSummonTab(tab) && isFreeSummon(tab, index);
        // The texts are written while the arguments are evaluated, so right before this card is
        // drawn. Cards that share a row and frame can therefore show different texts.
        graphics->drawButton(mainAni, card.row, card.frame, card.frame, pos, fillCard(index, card), active,
                             &strip.scroll, isFree);
        left += area.width;
        ++index;
    }
    graphics->reSetClip();
}

ButtonAction LobbyNewShopManager::fillCard(int index, const Card& card) {
    // index means what the tab makes of it: a place among the sorted packages, a summon kind, or
    // an offer's place in the lobby's list. Gold and stamina share the default branch.
    switch (tab) {
        case SHOP_TAB_PACKAGES: return fillPackage(index, card);
        case SHOP_TAB_UNIT:
        case SHOP_TAB_GEAR: return fillSummon(index, card);
        case SHOP_TAB_JEWEL: return fillJewelOffer(index, card);
        default: return fillChargeOffer(index, card);
    }
}

void LobbyNewShopManager::setCardText(const Card& card, int object, const std::string& text) {
    graphics->setObjStr(mainAni, card.row, card.frame, object, text);
}
