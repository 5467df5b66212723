/*
 * Checks how events and mail are built from server packets, and how purchase events and step
 * events take rewards from tables on disk. A test writes bytes in the order the record reads them,
 * takes the leading sixteen bits off the packet and hands the rest to the constructor. Table files
 * must be written before the event is built or loaded. Three of the event tests go through helpers
 * that also check that nothing of the message is left over.
 */
#include "Classes/Game/Data/EventInfo.h"

#include "Classes/Game/Data/MailInfo.h"
#include "net/Messages.h"
#include "tests/fixtures/GameFolders.h"
#include "tests/fixtures/ServerMessage.h"
#include "tests/fixtures/TableFile.h"

class Events : public GameFolders {
protected:
    // One without conditions and triggers.
    static EventInfo eventOf(int type, std::string_view extra) {
        // The two zeros after the times are the counts of conditions and windows, the last zero
        // that of triggers.
        ServerMessage message(Message::None);
        message.u32(7).u8(1).u8(2).u64(100).u64(200).u8(0).u8(0).text("Title").text(extra).u8(type).u8(0);
        return read(message);
    }

    // All of the message must be the event's.
    static EventInfo read(const ServerMessage& message) {
        BInPacket packet = message.received();
        packet.Get<uint16_t>();
        EventInfo event(packet);
        EXPECT_EQ(packet.remaining(), 0);
        return event;
    }
};

TEST_F(Events, ComeWithWindowsAndTriggers) {
    ServerMessage message(Message::None);
    message.u32(7).u8(2).u8(2).u64(100).u64(200);
    // Two conditions of a byte, then two windows of hour and minute for start and end. The second
    // runs from 18:00 to 20:15.
    message.u8(2).u8(5).u8(250);
    message.u8(2).u8(12).u8(30).u8(14).u8(0).u8(18).u8(0).u8(20).u8(15);
    message.text("Title").text(R"({"ANI_ID": 24, "BUTTON_ID": 3, "URL": "http://a", "DESC": "Text"})").u8(11);
    message.u8(2).u32(81).u8(0).u32(82).u8(2).u32(300001).u32(500).u32(300002).u32(10);
    const EventInfo event = read(message);

    EXPECT_EQ(event.active, 2);
    EXPECT_EQ(app::FT2ULL(event.end), 200u);
    ASSERT_EQ(event.windows.size(), 2u);
    EXPECT_EQ(event.windows[1].endMinute, 15);
    EXPECT_EQ(event.animationId, 24);
    EXPECT_EQ(event.buttonId, 3);
    EXPECT_EQ(event.link, "http://a");
    EXPECT_EQ(event.description, "Text");

    ASSERT_EQ(event.triggers.size(), 2u);
    EXPECT_TRUE(event.triggers[0].rewards.empty());
    EXPECT_EQ(event.triggers[1].id, 82);
    EXPECT_EQ(event.triggers[1].rewards, (std::vector<Reward>{{300001, 500}, {300002, 10}}));
}

TEST_F(Events, TakeWhatTheirTypeKnowsFromTheExtraText) {
    // Type 0 gives way to the name in TYPE if the event knows it: TRIGGER_NOTICE counts,
    // TRIGGER_LOGIN and the number 18 don't. SPECIAL works for type 13 but not for 3, and a value
    // of the wrong kind, such as the text "9", leaves 0. Extra text that is empty, no object or
    // cut short leaves the type of the message.
    const struct {
        int type;
        std::string_view extra;
        int newType, storeCode, special;
        std::string_view linkPage;
    } cases[] = {
        {3, R"({"IAP_CODE": 9, "SPECIAL": 1})", 3, 9, 0, ""},
        {13, R"({"IAP_CODE": 9, "SPECIAL": 1, "MAXCOUNT": 5})", 13, 9, 1, ""},
        {13, R"({"IAP_CODE": "9", "SPECIAL": 256, "MAXCOUNT": [5]})", 13, 0, 0, ""},
        {0, R"({"TYPE": "TRIGGER_NOTICE", "URLPAGE": "page"})", EVENT_NOTICE, 0, 0, "page"},
        {0, R"({"TYPE": "TRIGGER_LOGIN", "URLPAGE": "page"})", 0, 0, 0, ""},
        {0, R"({"TYPE": 18})", 0, 0, 0, ""},
        {3, "", 3, 0, 0, ""},
        {3, "[9]", 3, 0, 0, ""},
        {3, R"({"IAP_CODE": 9)", 3, 0, 0, ""},
    };
    for (const auto& c : cases) {
        const EventInfo event = eventOf(c.type, c.extra);
        EXPECT_EQ(event.title, "Title");
        EXPECT_EQ(event.type, c.newType) << c.extra;
        EXPECT_EQ(event.storeCode, c.storeCode) << c.extra;
        EXPECT_EQ(event.special, c.special) << c.extra;
        EXPECT_EQ(event.linkPage, c.linkPage) << c.extra;
    }
    // Nested too deeply to be read.
    EXPECT_EQ(eventOf(3, std::string(1020, '[')).type, 3);
}

TEST_F(Events, OfPurchasesTakeTheirRewardsFromTables) {
    // Ids and amounts are paired by their place between the bars: 1101 with 1, 300002 with 500.
    writePackage("res/Data/first_paid.dat", TableFile::grid({{0}}, {{"", "", "", "1101|300002", "1|500"}}));
    // Here a row makes a trigger, with item and amount in columns 6 and 7 and again in 9 and 10,
    // counted from 0.
    writePackage("res/Data/chain_paid.dat", TableFile::grid({{0, 0, 0, 0, 0, 0, 300001, 10, 0, 300002, 20},
                                                             {0, 0, 0, 0, 0, 0, 300003, 30, 0, 300005, 40}}));

    const EventInfo first = eventOf(0, R"({"TYPE": "TRIGGER_FIRST_PURCHASE"})");
    EXPECT_EQ(first.type, EVENT_FIRST_PURCHASE);
    ASSERT_EQ(first.triggers.size(), 1u);
    EXPECT_EQ(first.triggers[0].rewards, (std::vector<Reward>{{1101, 1}, {300002, 500}}));

    const EventInfo chain = eventOf(EVENT_CHAIN_PAY, "{}");
    ASSERT_EQ(chain.triggers.size(), 2u);
    EXPECT_EQ(chain.triggers[1].rewards, (std::vector<Reward>{{300003, 30}, {300005, 40}}));
}

TEST_F(Events, OfStepsHoldOneListOfRewardsForAllRows) {
    writePackage("res/Data/levelup_reward.dat",
                 TableFile::grid({{5}, {10}}, {{"1", "300001", "100", "1|1", "300002|300003", "1|2"},
                                               {"1", "300001", "200", "", "", ""}}));
    RewardEventInfo event;
    // The second load must replace the first, or the lists would double. Row 10 has no special
    // rewards and adds none, so a place in that list doesn't tell the row.
    for (int loads = 0; loads < 2; ++loads) event.load("levelup_reward");
    EXPECT_EQ(event.rowIds, (std::vector{5, 10}));
    EXPECT_EQ(event.normalRewards, (std::vector<Reward>{{300001, 100}, {300001, 200}}));
    EXPECT_EQ(event.specialRewards, (std::vector<Reward>{{300002, 1}, {300003, 2}}));
}

TEST(Mail, KeepsTwentyRewardsAndReadsAll) {
    ServerMessage message(Message::None);
    message.u64(1ull << 40).text("Title").text("Text").u8(21);
    // The 21st reward is dropped but still has to be read, because the received flag and the time
    // stand behind it.
    for (int i = 1; i <= 21; ++i) message.u32(300000 + i).u32(i);
    BInPacket packet = message.u8(1).u64(5000).received();
    packet.Get<uint16_t>();

    const MailInfo mail(packet);
    EXPECT_EQ(mail.id, 1ull << 40);
    EXPECT_EQ(mail.message, "Text");
    EXPECT_EQ(mail.rewards.size(), 20u);
    EXPECT_EQ(mail.rewards.back(), (Reward{300020, 20}));
    EXPECT_TRUE(mail.received);
    EXPECT_EQ(app::FT2ULL(mail.time), 5000u);
}
