/*
 * Applies the server's messages about events, purchases, the roulette, push events and broadcasts
 * to the account and the lobby manager. Reward answers mostly run through RewardBlocks: start()
 * first, then the blocks in the order of the packet, and finish() where a handler closes them. The
 * account owns the events, while its lists of special shops and packages merely point at them.
 * Lists in the packets carry their count in front, and several loops also stop when the packet
 * runs out.
 */
#include <algorithm>
#include <utility>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "Classes/Game/Shop/IAPManager.h"
#include "net/replies/GameReply.h"
#include "net/replies/RewardBlocks.h"
#include "net/transport/BInPacket.h"

namespace {

// ---- The list of events ----

void announceBoost(const EventInfo& event) {
    // event.active is not looked at here, so a boost that was just switched off is passed on as
    // well.
    if (event.type == EVENT_EXP_BOOST) LobbyManager::Instance()->setEventIncExp(&event);
    if (event.type == EVENT_GOLD_BOOST) LobbyManager::Instance()->setEventIncGold(&event);
}

// They join the events that came with the account.
void OnGetEventInfoResult(BInPacket& packet) {
    UserDataManager& account = *UserDataManager::Instance();
    // These two lists are rebuilt from this packet alone, while account.events keeps what it has.
    // The boosts are taken back too, so that one missing from the new list doesn't go on.
    account.specialShops.clear();
    account.packages.clear();
    LobbyManager::Instance()->setEventIncExp(nullptr);
    LobbyManager::Instance()->setEventIncGold(nullptr);

    // The count is signed: zero or less reads nothing. If it says 5 but the packet ends after
    // three events, the loop stops after three.
    for (int left = packet.Get<int16_t>(); left > 0 && packet.remaining() > 0; --left) {
        // The list holds pointers, so an event keeps its address when the list grows, and the
        // pointers taken below stay valid.
        EventInfo& event = *account.events.emplace_back(std::make_unique<EventInfo>(packet));
        announceBoost(event);
        if (event.type != EVENT_SPECIAL_SHOP) continue;
        // 1 puts the event among the special shops and 0 among the packages; with another value it
        // is in neither list.
        if (event.special == 1) account.specialShops.push_back(&event);
        if (event.special == 0) account.packages.push_back(&event);
    }
}

// The new state follows an id only for the boosts that have it: for both, for one or for none.
void OnEventStatusChangedNotify(BInPacket& packet) {
    for (int left = packet.Get<int16_t>(); left > 0 && packet.remaining() > 0; --left) {
        const int id = packet.Get<int>();
        // How much is read depends on what the account knows. An id known as both boosts takes two
        // state bytes, first that of the experience boost; an unknown id takes none. A change to
        // this order or to the lookup would shift the reading of the ids that follow.
        for (const int boost : {EVENT_EXP_BOOST, EVENT_GOLD_BOOST}) {
            EventInfo* const event = UserDataManager::Instance()->findEventInfo(boost, id);
            if (!event) continue;
            event->active = packet.Get<uint8_t>();
            announceBoost(*event);
        }
    }
}

// ---- What the player did in events ----

// Its mark stays as it is; a new one is marked.
UserEvent& takeUserEvent(BInPacket& packet) {
    // An entry counts as known when key and eventId both match. The reference returned points into
    // userEvents and may not outlive the next addition, which can move the elements.
    UserEvent event(packet);
    std::vector<UserEvent>& events = UserDataManager::Instance()->userEvents;
    const auto known = std::ranges::find_if(events, [&event](const UserEvent& each) {
        return each.key == event.key && each.eventId == event.eventId;
    });
    if (known == events.end()) {
        event.changed = true;
        return events.emplace_back(event);
    }
    // The old mark is saved before the assignment below overwrites the whole entry.
    event.changed = known->changed;
    return *known = event;
}

void OnEventCompleteNotify(BInPacket& packet) {
    // Completed events are marked even if they were known, which takeUserEvent() alone would not
    // do.
    for (int left = packet.Get<int16_t>(); left > 0 && packet.remaining() > 0; --left)
        takeUserEvent(packet).changed = true;
}

// Leaves finish() to the caller, since OnEventRecvRewardResult() still has heroes to read after
// these blocks.
void takeEventRewards(BInPacket& packet) {
    RewardBlocks::start();
    RewardBlocks::currencies(packet, {ITEM_GOLD, ITEM_JEWEL, ITEM_BATTLE_COIN, ITEM_WORLD_BOSS_COIN,
                                      ITEM_GUILD_COIN, ITEM_STAMINA});
    RewardBlocks::experience(packet);
    RewardBlocks::items(packet);
    UserDataManager::Instance()->setObjcetDataForNet(packet);
}

void OnEventRecvRewardResult(BInPacket& packet) {
    takeEventRewards(packet);
    for (int left = packet.Get<uint8_t>(); left > 0; --left) {
        // Called for each hero even if no result is wanted, because it also moves the packet on.
        // Of several heroes the last one that isn't null stays in pendingSummonRecord.
        PlayerInfo* const hero = UserDataManager::Instance()->setHeroInfoForNet(packet);
        if (hero) LobbyManager::Instance()->pendingSummonRecord = hero;
    }
    RewardBlocks::finish();
}

void OnRewardEventRecvRewardResult(BInPacket& packet) {
    RewardBlocks::start();
    RewardBlocks::currencies(packet, {ITEM_GOLD, ITEM_JEWEL});
    RewardBlocks::items(packet);
}

// ---- Purchases ----

void OnEventBuyShopResult(BInPacket& packet) {
    // The purchase's entry stands before the rewards. A known entry keeps its mark here, unlike in
    // OnEventCompleteNotify().
    takeUserEvent(packet);
    takeEventRewards(packet);
    RewardBlocks::finish();
}

void OnBuyMonthlyTicketResult(BInPacket& packet) {
    UserDataManager& account = *UserDataManager::Instance();
    account.addMail(packet);
    // No screen is left to note it when the purchase took until after a new login.
    account.monthlyTicket.owned = true;
    // The packet is read for the mail alone; the state of the ticket is set here without it.
    account.monthlyTicket.value = 0;
    account.monthlyTicket.time = app::FTGetNow();
}

void OnBuyRewardEventResult(BInPacket& packet) {
    const int jewels = packet.Get<int>();
    LobbyManager::Instance()->resetReward();
    // The packet brings the new total, and gainBy() has to be asked while the account still holds
    // the old one. Once ACCOUNT_JEWEL is set, the amount to compare with is gone.
    LobbyManager::Instance()->addReward(ITEM_JEWEL, RewardBlocks::gainBy(ITEM_JEWEL, jewels), 0);
    UserDataManager& account = *UserDataManager::Instance();
    account.set(ACCOUNT_JEWEL, jewels);

    // Here, since no screen hears of a purchase that had to be asked for again.
    if (RewardEventInfo* const event = account.findRewardEvent(IAPManager::Instance()->answeredEvent))
        event->specialBought = true;
    account.checkUpgrade();
}

void OnBuyChainPayShopResult(BInPacket& packet) {
    UserDataManager::Instance()->setMailInfo(packet);
    RewardBlocks::start();
    RewardBlocks::currencies(packet, {ITEM_JEWEL});
}

// ---- The roulette ----

void OnRouletteInfoNotify(BInPacket& packet) { UserDataManager::Instance()->roulette.load(packet); }

void OnRunRouletteResult(BInPacket& packet) {
    packet.Get<uint8_t>();  // the slot where it stops
    // The server's number replaces the local one; nothing is counted down here.
    UserDataManager::Instance()->roulette.spinsLeft = packet.Get<int16_t>();

    RewardBlocks::start();
    RewardBlocks::currencies(packet, {ITEM_GOLD, ITEM_JEWEL, ITEM_STAMINA});
    RewardBlocks::items(packet);
    RewardBlocks::finish();
}

// ---- Push events ----

// The login can leave two entries of one id: at most one of them may be on.
void switchPushEvent(int id, bool on) {
    std::vector<PushEventInfo>& events = UserDataManager::Instance()->pushEvents;
    // Switches off each entry with this id and leaves the others alone; the first match then takes
    // the new state. Two entries of id 4 that are both on become one on and one off when 4 is
    // switched on.
    for (PushEventInfo& event : events) event.on = event.on && event.id != id;
    const auto found = std::ranges::find(events, id, &PushEventInfo::id);
    if (found == events.end()) {
        // An unknown id is added even when it is off.
        events.push_back({id, on});
    } else {
        found->on = on;
    }
}

void OnPushEventInvokedNotify(BInPacket& packet) {
    const bool on = packet.Get<bool>();
    // One flag holds for all ids in the packet.
    for (int left = packet.Get<uint8_t>(); left > 0; --left) switchPushEvent(packet.Get<int>(), on);
}

void OnPushEventRecvRewardResult(BInPacket& packet) {
    RewardBlocks::start();
    RewardBlocks::allCurrencies(packet);
    RewardBlocks::items(packet);
}

// ---- Broadcasts ----

void OnBroadCastMessageNotify(BInPacket& packet) {
    for (int left = packet.Get<int16_t>(); left > 0 && packet.remaining() > 0; --left) {
        auto message = std::make_unique<BROADCAST_MSG>();
        message->type = packet.Get<uint8_t>();
        message->repeat = packet.Get<bool>();
        // Interval and number of repeats are sent for repeated messages only; reading them for
        // others would eat into the text.
        if (message->repeat) {
            message->interval = packet.Get<int16_t>();
            message->repeatsLeft = packet.Get<uint8_t>();
        }
        message->text = packet.GetString();
        // The message is given away here, so each round makes a new one.
        LobbyManager::Instance()->setBroadCastMessage(std::move(message));
    }
}

}  // namespace

GameReplies eventReplies() {
    // The answer to a coupon needs no handler of its own: RewardBlocks::takeAll has the right
    // signature and stands in the table directly.
    static constexpr GameReply replies[] = {
        {Message::GetEventInfoResult, GameReply::UNCODED, OnGetEventInfoResult},
        {Message::EventStatusChangedNotify, GameReply::NOTICE, OnEventStatusChangedNotify},
        {Message::EventCompleteNotify, GameReply::NOTICE, OnEventCompleteNotify},
        {Message::EventRecvRewardResult, GameReply::CODED, OnEventRecvRewardResult},
        {Message::RewardEventRecvRewardResult, GameReply::CODED, OnRewardEventRecvRewardResult},
        {Message::EventBuyShopCheckResult},
        {Message::EventBuyShopResult, GameReply::CODED, OnEventBuyShopResult},
        {Message::BuyMonthlyTicketCheckResult},
        {Message::BuyMonthlyTicketResult, GameReply::CODED, OnBuyMonthlyTicketResult, "BUY MONTHLY TICKET"},
        {Message::BuyRewardEventCheckResult},
        {Message::BuyRewardEventResult, GameReply::CODED, OnBuyRewardEventResult},
        {Message::BuyChainPayShopResult, GameReply::CODED, OnBuyChainPayShopResult},
        {Message::RouletteInfoNotify, GameReply::NOTICE, OnRouletteInfoNotify},
        {Message::RunRouletteResult, GameReply::CODED, OnRunRouletteResult},
        {Message::CouponRecvRewardResult, GameReply::CODED, RewardBlocks::takeAll},
        {Message::PushEventInvokedNotify, GameReply::NOTICE, OnPushEventInvokedNotify},
        {Message::PushEventRecvRewardResult, GameReply::CODED, OnPushEventRecvRewardResult, "PUSH EVENT"},
        {Message::BroadCastMessageNotify, GameReply::NOTICE, OnBroadCastMessageNotify},
    };
    return replies;
}
