// The account anew in the middle of the game, and the lists that the game makes of it after a login.

#include <algorithm>

#include "Classes/Game/Account/UserDataManagerBase.h"

void UserDataManagerBase::reload(BInPacket& packet) {
    // What the player has chosen and seen on this phone stays, and so does the battle that he fights.
    saveForNet();
    rememberUnshownPopups();
    const bool wasElite = eliteMode;
    const auto chosenSwitches = pushSwitches;
    const int nextPage = nextEventPopup;
    const bool knowsNotices = noticesScanned;
    const std::vector<int> unseenNotices = noticeIds;
    const bool wasAttacked = campBattle.newRecord;
    const int foughtCamp = campBattle.currentLog;
    const GuildBossInfo::Battle bossBattle = guild.boss ? guild.boss->battle : GuildBossInfo::Battle();
    // The message brings none of these decks.
    const std::pair<NormalBattleInfo*, Stat> ownDecks[] = {{&campBattle.deck, campBattle.deck},
                                                           {&warigari.deck, warigari.deck},
                                                           {&guildDungeon.deck, guildDungeon.deck}};
    campBattle.history.clear();
    readAccount(packet);
    eliteMode = wasElite;
    pushSwitches = chosenSwitches;
    setPushSupplies();  // by these
    noticesScanned = knowsNotices;
    noticeIds = unseenNotices;
    guild.bossBattle = bossBattle;

    campBattle.loadBattleLog();
    campBattle.currentLog = foughtCamp;
    campBattle.newRecord |= wasAttacked;
    if (wasAttacked) nextEventPopup = nextPage;  // it waits for the report of the attack
    for (const auto& [deck, choice] : ownDecks) {
        static_cast<Stat&>(*deck) = choice;
        deck->setSlot();
    }
}

// Without a list a reload is under way already.
void UserDataManagerBase::rememberUnshownPopups() {
    if (eventPopups.empty()) return;
    unshownPopups.clear();
    for (const EventInfo* const event : eventPopups) {
        if (!event->shown) unshownPopups.emplace_back(event->type, event->id);
    }
}

void UserDataManagerBase::listEventPopups() {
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
    for (EventInfo* const event : eventPopups) event->shown = false;
}

void UserDataManagerBase::relistEventPopups() {
    listEventPopups();
    for (EventInfo* const event : eventPopups) {
        const std::pair page(event->type, event->id);
        event->shown = std::ranges::find(unshownPopups, page) == unshownPopups.end();
    }
}
