/*
 * Runs the event popup from opening to closing: init() loads the art and starts at the first
 * event, paint() draws the current event's page, and finishClosing() restores the screen beneath.
 * subState decides what lies on top of the page and whether its buttons respond. Outside the hyper
 * quests, tab is an index into the account's eventPopups, and currentEvent() checks it against the
 * list at each use. After a login there are no tabs; each closing names the next event through
 * setCurrEventPopupIdx(), until none is left to show.
 */
#include "Classes/Game/Shop/LobbyEventManager.h"

#include <utility>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Home/LobbyMain.h"
#include "Classes/Game/Lobby/LobbyManager.h"

namespace {

// "event". Each event has a row of its own.
enum EventArt {
    FRAME_TAB = 0,
    FRAME_CURRENT_TAB = 1,
    FRAME_BANNER = 3,

    ROW_CLOSE = 20,
    FRAME_CLOSE = 0,
    FRAME_CLOSE_PRESSED = 1,
};

// Lengths of the layout, x aniScale.
constexpr float firstTab = -450;
// The first five places lie at -450, -225, 0, 225 and 450 from the centre, before scaling.
constexpr float tabStep = 225;
constexpr float riseWithoutTabs = 38;

// These share one row of tabs, and all others another.
bool isGift(const EventInfo& event) {
    return event.type == EVENT_LEVEL_UP || event.type == EVENT_DAILY_PRESENT ||
           event.type == EVENT_CHAPTER_CLEAR;
}

}  // namespace

LobbyEventManager::LobbyEventManager() : account(UserDataManager::Instance()) {}

// ---- Opening and closing ----

void LobbyEventManager::init(bool asLoginPopup) {
    dragAreaBeneath = graphics->getDragArea();
    mainAni = graphics->loadAniData("event", graphics->aniScale, true, false, true);
    tab = 0;
    loginPopup = asLoginPopup;
    openPopup();
    if (const EventInfo* const event = currentEvent()) setEventInfo(*event);
}

// In hyper quest mode currentEvent() is null, so a tap there just changes the tab. After a login
// the event is marked as shown, which makes setCurrEventPopupIdx() pass over it next time.
void LobbyEventManager::doButtonTap(int index) {
    tab = index;
    EventInfo* const event = currentEvent();
    if (!event) return;
    setEventInfo(*event);
    if (loginPopup) event->shown = true;
}

EventInfo* LobbyEventManager::currentEvent() const {
    const bool isListed = !hyperQuestMode && tab >= 0 && tab < std::ssize(account->eventPopups);
    return isListed ? account->eventPopups[tab] : nullptr;
}

void LobbyEventManager::setEventInfo(const EventInfo& event) {
    if (event.type == EVENT_SHOP) return;
    subState = EVENT_PAGE;
    resetTicker();
    if (const auto* const steps = dynamic_cast<const RewardEventInfo*>(&event)) setEventLevelup(*steps);
}

void LobbyEventManager::doButtonHide() { hidePopup(-1, true); }

// Called at the very end of paint(), after the last use of the art, since mainAni may be freed
// here. setCurrEventPopupIdx() has to run before the test below, which reads the nextEventPopup it
// sets. The exchange leaves mainAni null, so it doesn't point at the freed set.
void LobbyEventManager::finishClosing() {
    graphics->setDragArea(dragAreaBeneath);
    LobbyManager::Instance()->closeOverlay();
    if (loginPopup) setCurrEventPopupIdx();
    // The next page has its art from the same set.
    if (!loginPopup || account->nextEventPopup < 0)
        graphics->freeAniData(std::exchange(mainAni, nullptr), false);
}

// ---- After the login ----

void LobbyEventManager::setCurrEventPopupIdx() {
    // Events with nothing to offer are marked as shown on the way, so later calls skip them too.
    // With event 0 shown, 1 a bought package and 2 unseen, 1 gets marked and nextEventPopup
    // becomes 2.
    for (int index = 0; index < std::ssize(account->eventPopups); ++index) {
        EventInfo& event = *account->eventPopups[index];
        event.shown = event.shown || !offersSomething(event);
        if (event.shown) continue;
        account->nextEventPopup = index;
        return;
    }
    // -1 tells finishClosing() that the art is no longer needed.
    account->nextEventPopup = -1;
    if (auto* const home = LobbyManager::Instance()->screen<LobbyMain>()) home->endEventPopups(loginPopup);
}

bool LobbyEventManager::isSoldOut(const EventInfo& event) {
    return event.type == EVENT_SHOP && UserDataManager::Instance()->findUserEvent(event.id);
}

bool LobbyEventManager::offersSomething(const EventInfo& event) const {
    const UserEvent* const status = account->findUserEvent(event.id);
    switch (event.type) {
        case EVENT_MONTHLY_TICKET: return !account->monthlyTicket.owned;
        case EVENT_SHOP: return !isSoldOut(event);
        // Without a status the present still counts as on offer; it takes one for hasPresent() to
        // rule it out.
        case EVENT_DAILY_PRESENT: return !status || hasPresent(*status);
        default: return true;
    }
}

// ---- The frame ----

void LobbyEventManager::paint() {
    LobbyManager* const lobby = LobbyManager::Instance();
    lobby->paintScreenBeneath();
    {
        const KSDrawGuard guard(*graphics);
        startPopup(graphics->panelScale());
        if (hyperQuestMode) drawHyperQuests();
        if (const EventInfo* const event = currentEvent()) {
            if (!loginPopup) drawTabs(*event);
            drawEventInfo(*event);
        }
        drawCloseButton();
    }

    // These come after the guard's block, so that the popup's scale doesn't apply to them.
    if (subState == EVENT_REWARDS) lobby->drawRewadCanvas();
    if (subState == EVENT_TERMS && terms.draw()) subState = EVENT_PAGE;
    if (getPopupScale()) finishClosing();
}

Vec2 LobbyEventManager::pageOrigin() const {
    return graphics->screenCentre - Vec2{0, loginPopup ? riseWithoutTabs * graphics->aniScale : 0};
}

void LobbyEventManager::drawTabs(const EventInfo& current) {
    // place counts the tabs that are drawn, so skipped events leave no gap, while index stays the
    // position in eventPopups that a tap needs.
    int place = 0;
    for (int index = 0; index < std::ssize(account->eventPopups); ++index) {
        const EventInfo& event = *account->eventPopups[index];
        // The page of a package stays open after the purchase, and so does its tab.
        if (isGift(event) != isGift(current) || (isSoldOut(event) && index != tab)) continue;
        drawTab(place++, index, event.animationId, index == tab ? FRAME_CURRENT_TAB : FRAME_TAB, false);
    }
}

void LobbyEventManager::drawTab(int place, int index, int row, int frame, bool badge) {
    const float x = (firstTab + tabStep * static_cast<float>(place)) * graphics->aniScale;
    graphics->drawButton(
        mainAni, row, frame, frame, graphics->screenCentre + Vec2{x * graphics->panelScale(), 0},
        [=, this](int) { doButtonTap(index); }, isActive(), nullptr, badge);
}

void LobbyEventManager::drawEventInfo(const EventInfo& event) {
    graphics->drawAniOneFrame(mainAni, pageOrigin(), event.animationId, FRAME_BANNER, nullptr);
    // Reward events are told by their class, not their type. Of the others, a type without a case
    // below gets just the banner.
    if (const auto* const steps = dynamic_cast<const RewardEventInfo*>(&event))
        return drawEventLevelup(*steps);
    switch (event.type) {
        case EVENT_DAILY_PRESENT: return drawEventDailyPresent(event);
        case EVENT_SHOP: return drawEventShop(event);
        case EVENT_SPECIAL_SHOP: return drawEventSpecialShop(event);
        case EVENT_MONTHLY_TICKET: return drawEventMonthlyTicket(event);
    }
}

void LobbyEventManager::drawPageButton(int row, int frame, ButtonAction action, bool badge) {
    graphics->drawButton(mainAni, row, frame, frame, pageOrigin(), std::move(action), isActive(), nullptr,
                         badge);
}

void LobbyEventManager::drawCloseButton() {
    const auto hide = [this](int) { doButtonHide(); };
    graphics->setBackButtonAction(hide, isActive());
    // The page of a hyper quest has a picture of its own there.
    if (hyperQuestMode) {
        graphics->drawEmptyButton(mainAni, ROW_CLOSE, FRAME_CLOSE, pageOrigin(), hide, isActive());
    } else {
        graphics->drawButton(mainAni, ROW_CLOSE, FRAME_CLOSE, FRAME_CLOSE_PRESSED, pageOrigin(), hide,
                             isActive());
    }
}

// ---- What a reply has brought ----

void LobbyEventManager::showRewards() {
    LobbyManager* const lobby = LobbyManager::Instance();
    // From here paint() draws the reward canvas and the page's buttons are inactive, until the
    // canvas's close action runs doButtonConfirm().
    subState = EVENT_REWARDS;
    lobby->setRewardCanvas();
    lobby->rewardCloseAction = LobbyManager::actionOf(&LobbyEventManager::doButtonConfirm);
}

void LobbyEventManager::doButtonConfirm() { subState = EVENT_PAGE; }
