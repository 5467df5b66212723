// The account anew in the middle of the game, and the lists that the game makes of it after a login.

#include <algorithm>

#include "Classes/Game/Account/UserDataManagerBase.h"

void UserDataManagerBase::reload(BInPacket& packet) {
    // What the player has chosen and seen on this phone stays, and so does the camp that he fights.
    saveForNet();
    const bool wasElite = eliteMode;
    const int foughtCamp = campBattle.currentLog;
    load(packet);
    eliteMode = wasElite;
    noticesScanned = true;

    campBattle.loadBattleLog();
    campBattle.currentLog = foughtCamp;
    setAutoCampBattleDeck();
}

void UserDataManagerBase::listEventPopups(bool shown) {
    constexpr int withoutPopup[] = {EVENT_EXP_BOOST, EVENT_GOLD_BOOST, EVENT_SPECIAL_SHOP, EVENT_NOTICE};
    constexpr int shownInLists = 2;
    const auto hasPopup = [&](const EventInfo& event) {
        return event.display == shownInLists &&
               std::ranges::find(withoutPopup, event.type) == std::end(withoutPopup);
    };

    eventPopups = {&monthlyTicketEvent};
    for (const auto& event : events) {
        if (hasPopup(*event)) eventPopups.push_back(event.get());
    }
    if (!specialShops.empty()) eventPopups.push_back(&specialShopEvent);
    for (EventInfo* const event : eventPopups) event->shown = shown;
}
