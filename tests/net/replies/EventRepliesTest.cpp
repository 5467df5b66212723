/*
 * Covers event lists, rewards, tickets, the roulette, push events and broadcasts as the server
 * sends them. Most messages are written byte by byte, with runs of zeros for empty fields, so a
 * reader that takes one byte too many or too few ends up with wrong values in what follows. The
 * tests often send a message twice or name an id that is already known, to tell replacing,
 * updating and appending apart. Lists, account and reward queue are checked after each message.
 */
#include "tests/fixtures/ReplyTest.h"

class EventReplies : public ReplyTest {
protected:
    // With one trigger of 50, and one window a day.
    static void putEvent(ServerMessage& message, int id, int type, std::string_view extra = "{}") {
        // The daily window is the run 9, 0, 10, 30, which the lobby shows as "(09:00~10:30)".
        message.u32(id).u8(2).u8(0).u64(0).u64(0).u8(0).u8(1).u8(9).u8(0).u8(10).u8(30);
        message.text("Event").text(extra).u8(type).u8(1).u32(50).u8(0);
    }
};

TEST_F(EventReplies, NewEventsJoinTheListWhileShopsAndBoostsStartAnew) {
    ServerMessage message(Message::GetEventInfoResult);
    message.u16(6);
    // The first two events share the id 1 and differ in their type. Both have to enter the list,
    // so the id alone does not make an event a duplicate.
    putEvent(message, 1, EVENT_EXP_BOOST);
    putEvent(message, 1, EVENT_GOLD_BOOST);
    putEvent(message, 3, EVENT_SPECIAL_SHOP, R"({"SPECIAL": 1})");
    putEvent(message, 4, EVENT_SPECIAL_SHOP);
    putEvent(message, 5, EVENT_SPECIAL_SHOP, R"({"SPECIAL": 2})");
    putEvent(message, 6, EVENT_SHOP);
    reply(message);

    ASSERT_EQ(account->events.size(), 6u);
    // The number in the extra text sorts the special shops: 1 makes a special shop, none a
    // package, and 2 neither. The event of type EVENT_SHOP is in neither list.
    EXPECT_EQ(account->specialShops, (std::vector{account->events[2].get()}));
    EXPECT_EQ(account->packages, (std::vector{account->events[3].get()}));
    EXPECT_EQ(lobby->expEvent, account->events[0].get());
    EXPECT_EQ(lobby->goldEvent, account->events[1].get());
    EXPECT_NE(lobby->goldEventLine.text.find("50%"), std::string::npos) << lobby->goldEventLine.text;
    EXPECT_TRUE(lobby->goldEventLine.text.ends_with(" (09:00~10:30)")) << lobby->goldEventLine.text;

    // Both boosts of an id have their state in the notice, other events none.
    notice(ServerMessage(Message::EventStatusChangedNotify).u16(3).u32(6).u32(1).u8(0).u8(1).u32(3));
    // The notice names 6, 1 and 3. Two states follow the 1, for its two boosts in list order, and
    // none follow the others. Reading one for 6 would take bytes of the next id.
    EXPECT_EQ(account->events[0]->active, 0);
    EXPECT_EQ(account->events[1]->active, 1);

    // An empty list removes no event, but the shops and boosts are worked out from the new list
    // alone and so disappear.
    reply(ServerMessage(Message::GetEventInfoResult).u16(0));
    EXPECT_EQ(account->events.size(), 6u);
    EXPECT_TRUE(account->specialShops.empty() && account->packages.empty());
    EXPECT_FALSE(lobby->expEvent || lobby->goldEvent);
}

TEST_F(EventReplies, WhatThePlayerDidIsKnownByKeyAndEvent) {
    // Takes the message by value and returns it, so that calls can be nested to put several
    // entries behind one count.
    const auto use = [](ServerMessage message, int event, int claimed) {
        return message.u64(1).u32(event).u16(claimed).u16(0).u64(50);
    };
    const auto marks = [this] {
        std::string marks;
        for (const UserEvent& event : account->userEvents)
            marks += std::to_string(event.eventId) + (event.changed ? "! " : " ");
        return marks;
    };

    notice(use(use(ServerMessage(Message::EventCompleteNotify).u16(2), 7, 1), 8, 1));
    EXPECT_EQ(marks(), "7! 8! ");
    // Cleared by hand, so that the next mark can come from nowhere but the next notice. Event 8 is
    // already in the list and is updated in place, not added again.
    for (UserEvent& event : account->userEvents) event.changed = false;
    notice(use(ServerMessage(Message::EventCompleteNotify).u16(1), 8, 5));
    EXPECT_EQ(marks(), "7 8! ");
    EXPECT_EQ(account->userEvents[1].claimed, 5);

    // A purchase marks only what is new.
    for (const int event : {7, 9}) {
        // Event 7 is known, so its claimed count becomes 2 without a mark. Event 9 is new and gets
        // one. The mark on 8 is left from the notice before.
        ServerMessage purchase = use(success(Message::EventBuyShopResult), event, 2);
        reply(purchase.zeros(28));
    }
    EXPECT_EQ(marks(), "7 8! 9! ");
    EXPECT_EQ(account->userEvents[0].claimed, 2);
}

TEST_F(EventReplies, RewardsAreCreditedAndQueued) {
    // The cases run on one account and their totals continue each other. Jewels go from 30 to 50
    // and then to 60, gold from 100 to 107 and then to 110. Changing the order of the cases breaks
    // the sums.
    account->set(ACCOUNT_GOLD, 100);
    account->set(ACCOUNT_JEWEL, 30);

    // The empty fields are currencies and experience (4 bytes each), stamina (2) and lists (1).
    const struct {
        ServerMessage message;
        std::vector<Reward> queue;
        std::function<bool()> isDone;
    } cases[] = {
        {success(Message::EventRecvRewardResult).zeros(16).u32(6).u32(60).u16(5).u16(25).zeros(7),
         {{ITEM_GUILD_COIN, 6}, {ITEM_STAMINA, 5}},
         [&] { return account->get(ACCOUNT_GUILD_COIN) == 60 && account->get(ACCOUNT_STAMINA) == 25; }},
        {success(Message::RewardEventRecvRewardResult).zeros(8).u8(1).u32(69001).u64(9).u32(2),
         {{69001, 2}},
         [&] { return account->getItemAmount(69001) == 2; }},
        {success(Message::BuyRewardEventResult).u32(50),
         {{ITEM_JEWEL, 20}},
         [&] { return account->get(ACCOUNT_JEWEL) == 50; }},
        {success(Message::BuyChainPayShopResult).u16(1).zeros(22).u16(0).u32(10).u32(60),
         {{ITEM_JEWEL, 10}},
         [&] { return account->mails.size() == 1 && account->get(ACCOUNT_JEWEL) == 60; }},
        {success(Message::RunRouletteResult).u8(4).u16(2).u32(7).u32(107).zeros(7),
         {{ITEM_GOLD, 7}},
         [&] { return account->roulette.spinsLeft == 2; }},
        {success(Message::CouponRecvRewardResult).zeros(24).u32(7).u32(70).zeros(9),
         {{ITEM_MATERIAL2, 7}},
         [&] { return account->get(ACCOUNT_MATERIAL2) == 70; }},
        {success(Message::PushEventRecvRewardResult).u32(3).u32(110).zeros(27),
         {{ITEM_GOLD, 3}},
         [] { return reports() == std::vector<std::string>{"retention PUSH EVENT"}; }},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        reply(c.message);
        EXPECT_EQ(queue(), c.queue);
        // Runs after the reply, so it sees the account as this case has left it. The queue shows
        // the gain, and this shows the total.
        EXPECT_TRUE(c.isDone());
    }
}

TEST_F(EventReplies, AHeroAmongTheRewardsIsRevealed) {
    const int hero = account->heroes[1]->get(PLAYER_ID);
    // One hero is announced, by a uid of his own and by his code. The code has to lead to the
    // record that the account already holds, which becomes owned and is the one that is revealed.
    reply(success(Message::EventRecvRewardResult).zeros(28).u8(1).u64(77).u32(hero).zeros(93));
    EXPECT_EQ(lobby->pendingSummonRecord, account->heroes[1].get());
    EXPECT_TRUE(account->heroes[1]->get(PLAYER_OWNED));
}

// The ticket is bought once, and its purchase may be answered when no screen waits any more.
TEST_F(EventReplies, AMonthlyTicketIsOwnedAndBringsAMail) {
    // The zeros make up one mail with empty texts. Written out as in the camp victory it has 8 + 1
    // + 1 + 8 = 18 bytes besides its two texts, which leaves 2 for the length of each.
    reply(success(Message::BuyMonthlyTicketResult).zeros(22));
    EXPECT_TRUE(account->monthlyTicket.owned);
    EXPECT_EQ(account->mails.size(), 1u);
    EXPECT_TRUE(account->badges.mail);
}

TEST_F(EventReplies, ANoticeReplacesTheRoulette) {
    for (const int last : {8, 9})
        notice(ServerMessage(Message::RouletteInfoNotify).u32(1).u16(3).zeros(5).u8(last));
    EXPECT_EQ(account->roulette.spinsLeft, 3);
    // Six slots and not twelve: the second notice has replaced those of the first, and its 9
    // stands where the 8 was.
    EXPECT_EQ(account->roulette.slots, (std::vector{0, 0, 0, 0, 0, 9}));
}

TEST_F(EventReplies, OnePushEventOfAnIdIsOn) {
    const auto switches = [this] {
        std::string switches;
        for (const PushEventInfo& event : account->pushEvents)
            switches += std::to_string(event.id) + (event.on ? "+ " : "- ");
        return switches;
    };
    account->pushEvents = {{91, false}, {91, true}, {92, true}};  // as the login leaves them
    // Switching off reaches both entries with the id 91, and the unknown 93 is added as off. 92 is
    // not named and stays on.
    notice(ServerMessage(Message::PushEventInvokedNotify).u8(0).u8(2).u32(91).u32(93));
    EXPECT_EQ(switches(), "91- 91- 92+ 93- ");
    // Switching on reaches the first entry of the id alone. Sending it twice makes sure that the
    // repetition does not turn on the second one.
    for (int i = 0; i < 2; ++i) notice(ServerMessage(Message::PushEventInvokedNotify).u8(1).u8(1).u32(91));
    EXPECT_EQ(switches(), "91+ 91- 92+ 93- ");
}

TEST_F(EventReplies, BroadcastsSayHowOftenTheyRepeat) {
    ServerMessage message(Message::BroadCastMessageNotify);
    // The second byte tells whether a message repeats. If it does, the interval and the number of
    // repeats stand before the text, otherwise the text follows at once.
    message.u16(2).u8(1).u8(0).text("Once");
    message.u8(0).u8(1).u16(300).u8(2).text("Again");
    notice(message);
    ASSERT_EQ(lobby->broadcasts.size(), 2u);
    EXPECT_EQ(lobby->broadcasts[0]->text, "Once");
    EXPECT_FALSE(lobby->broadcasts[0]->repeat);
    EXPECT_EQ(lobby->broadcasts[1]->text, "Again");
    EXPECT_EQ(lobby->broadcasts[1]->interval, 300);
    EXPECT_EQ(lobby->broadcasts[1]->repeatsLeft, 2);
}

// Nothing follows the counts that these messages announce.
TEST_F(EventReplies, ListsEndWithTheirMessage) {
    for (const Message::Id id :
         {Message::EventCompleteNotify, Message::EventStatusChangedNotify, Message::BroadCastMessageNotify}) {
        // 0x7FFF is the largest signed count of 16 bits, and 0xFFFF is -1 if read as signed.
        // Either way the reader has to stop at the end of the message and must not add empty
        // entries.
        for (const int count : {0x7FFF, 0xFFFF}) notice(ServerMessage(id).u16(count));
    }
    reply(ServerMessage(Message::GetEventInfoResult).u16(0x7FFF));
    EXPECT_TRUE(account->userEvents.empty() && account->events.empty() && lobby->broadcasts.empty());
}
