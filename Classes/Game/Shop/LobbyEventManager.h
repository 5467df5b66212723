#pragma once

#include "Classes/Game/Data/EventInfo.h"
#include "Classes/Game/Lobby/LobbyState.h"
#include "Classes/Game/Lobby/TermsPage.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/ui/KSUICanvas.h"

class UserDataManager;

// The events, a page at a time over the current screen: with tabs when the player asks for them,
// one after the other after a login, or the hyper quests in their place. What waits for the server
// or the store keeps an event's id, since the account's lists may move meanwhile.
class LobbyEventManager : public KSUICanvas {
public:
    static constexpr eLobbyState lobbyState = LOBBY_EVENT;

    LobbyEventManager();
    using KSUICanvas::init;
    void init(bool asLoginPopup);
    void paint() override;

    void doButtonTap(int index);  // in the account's eventPopups, or in its hyperQuests
    void doButtonHide();
    // Names the next event that opens by itself, or frees the home base when none is left.
    void setCurrEventPopupIdx();
    static bool isSoldOut(const EventInfo& event);  // a package that has been bought

    // ---- Rewards to be taken ----
    static constexpr int presentDays = 7;
    static bool hasPresent(const UserEvent& status);
    void doButtonDailyPresentReward(int eventId, int day);
    void doButtonGetNormalReward(const RewardEventInfo& event, int row);
    void doButtonGetSpecialReward(const RewardEventInfo& event, int row);
    void doButtonGetHyperQuestEvent(const HyperQuestEventInfo& event, int quest);

    // ---- What money buys ----
    void doButtonBuySpecialShop(const EventInfo& event);  // a package, or one of the special shop
    void doButtonBuyMonthlyTicket();
    void doButtonBuySpecialReward(const RewardEventInfo& event);
    void doButtonShowTerms();

    enum SubState { EVENT_PAGE = 0, EVENT_REWARDS = 1, EVENT_TERMS = 4 };

    bool hyperQuestMode = false;  // set before init()

private:
    // ---- The frame ----
    EventInfo* currentEvent() const;  // null for a tab outside the list
    Vec2 pageOrigin() const;
    bool isActive() const { return subState == EVENT_PAGE; }
    bool offersSomething(const EventInfo& event) const;
    void setEventInfo(const EventInfo& event);
    void drawTabs(const EventInfo& current);
    void drawTab(int place, int index, int row, int frame, bool badge);
    void drawEventInfo(const EventInfo& event);
    void drawPageButton(int row, int frame, ButtonAction action, bool badge = false);
    void drawCloseButton();
    void finishClosing();
    void showRewards();
    void doButtonConfirm();

    // ---- The daily present ----
    void drawEventDailyPresent(const EventInfo& event);
    void doNetDaliyPresentRewardOk(int eventId);

    // ---- Rewards for levels and chapters ----
    void setEventLevelup(const RewardEventInfo& event);
    void drawEventLevelup(const RewardEventInfo& event);
    void drawRewardRow(const RewardEventInfo& event, int row, Vec2 pos);
    void drawRowReward(const RewardEventInfo& event, int row, bool special, Vec2 pos);
    void requestRowReward(int eventId, int row, bool special);
    void doNetGetRewardEventRewardOk(int eventId, bool special);

    // ---- Hyper quests ----
    void drawHyperQuests();
    void drawHyperQuestEventInfo(const HyperQuestEventInfo& event);
    void doNetHyperQuestEventOk(int eventId, int quest);

    // ---- What money buys: the check, the store, and the request for the goods ----
    void drawEventShop(const EventInfo& event);
    void drawEventSpecialShop(const EventInfo& shop);
    void drawEventMonthlyTicket(const EventInfo& event);
    void drawSpecialRewardOffer(const RewardEventInfo& event);
    void drawBuyButton(const EventInfo& event, int frame, ButtonAction action);
    void drawTermsButton(int row, int frame);

    void doIAPBuySpecialShopOk(eEventTrigger type, int eventId);
    void doNetIAPBuySpecialShopOk(int eventId);
    void doNetBuySpecialShopOk();
    void doIAPBuyMonthlyTicketOk();
    void doNetIAPBuyMonthlyTicketOk();
    void doNetBuyMonthlyTicketOk();
    void doIAPBuyRewardEventRequest(int eventId);
    void doNetIAPBuyRewardEventRequest(int eventId);
    void doNetBuySpecialRewardOK(int eventId);

    UserDataManager* const account;
    int tab = 0;
    bool loginPopup = false;
    KSGraphics::DragArea dragAreaBeneath;
    TermsPage terms;
};
