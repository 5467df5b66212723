/*
 * Checks how the guild's data in the client is built from the server's message and how it changes
 * when members leave, the master changes or records pile up. Tests fill a GuildMessage and load()
 * puts it into the shared guild; expected values that a test does not set, such as the name, come
 * from the message's defaults. The guild's master, its own member and the boss's list all point at
 * entries of guild.members, so they have to be cleared together with them. The last test needs no
 * guild and decodes a single entry of the guild list.
 */
#include "Classes/Game/Guild/Records/GuildListInfo.h"
#include "tests/fixtures/GuildTest.h"

class GuildMembers : public GuildTest {};

TEST_F(GuildMembers, ComeWithTheirGuild) {
    writeTable("guild_level", {{2, 200}, {3, 300}});
    const PlayerInfo* const unit = addUnit(1001, 501);
    GuildMessage message;
    // The members are sent out of order on purpose, with the player, user 1, at the end. Two of
    // them are present, which gives the presenceCount of 2.
    message.members = {{.userId = 2, .role = 0, .present = true},
                       {.userId = 3, .role = 4, .present = true},
                       {.userId = 4, .role = 3},
                       {.userId = 5, .role = 0},
                       {.userId = 1, .role = 1, .bossDecks = {0, 501, 0, 0, 0, 0, 0, 0, 999, 0, 0, 501}}};
    message.waiters = {6, 7};
    message.skillLevels = {0, 2, 0, 0, 0, 0, 0, 0, 1};
    message.chat = {{30, "chat"}, {20, "older chat"}};
    message.history = {{30, "history"}, {10, "oldest"}};
    message.load();

    EXPECT_EQ(guild.loadState, GUILD_LOADED);
    EXPECT_EQ(guild.name, "Guild");
    EXPECT_EQ(guild.notice, "Notice");
    EXPECT_EQ(guild.get(GUILD_EXP), 250);
    EXPECT_EQ(guild.get(GUILD_NEXT_EXP), 300);
    EXPECT_EQ(guild.joinLevelLimit, 20);
    EXPECT_EQ(guild.presenceCount, 2);

    std::vector<uint64_t> order;
    for (const auto& member : guild.members) order.push_back(member->user->userId);
    // Higher roles come first: 4, 3, 1. Users 2 and 5 both have role 0 and keep the order in which
    // they were sent.
    EXPECT_EQ(order, (std::vector<uint64_t>{3, 4, 1, 2, 5}));
    EXPECT_EQ(guild.master, guild.members[0].get());
    EXPECT_EQ(guild.ownMember, guild.members[2].get());
    // The points are signed, so a negative number has to come through as it is.
    EXPECT_EQ(guild.ownMember->supportPoints, -3);
    EXPECT_EQ(guild.ownMember->supportsToday, 7);
    EXPECT_EQ(guild.waiters[1]->user->userId, 7u);

    EXPECT_EQ(guild.boss->decks[0].getSlot(1), unit);
    EXPECT_EQ(guild.boss->decks[1].getSlot(1), unit);  // an unknown unit before it leaves no gap
    EXPECT_EQ(guild.boss->decks[1].getSlot(2), nullptr);
    EXPECT_EQ(app::FT2ULL(account->timers[TIMER_GUILD_SUPPORT]), 900u);

    EXPECT_EQ(guild.skills[1].exp, 200u);
    EXPECT_EQ(guild.skills[8].level, 1);
    std::string texts;
    for (const GuildRecord& record : guild.records) texts += record.text + ", ";
    // Chat and history arrive apart, each with the newest first, and end up in one list with the
    // oldest first: 10, 20, 30, 30. At the same time, 30, the chat comes before the history.
    EXPECT_EQ(texts, "oldest, older chat, chat, history, ");
}

TEST_F(GuildMembers, LeaveNothingBehind) {
    GuildMessage message;
    message.members = {{.userId = 1, .role = 4, .bossDamage = 10, .present = true},
                       {.userId = 2, .bossDamage = 20}};
    message.load();
    ASSERT_EQ(guild.boss->joinMembers.size(), 2u);
    EXPECT_FALSE(guild.removeMember(3));
    // User 1 is the player, the master and present, and he has damaged the boss. His removal
    // therefore touches every place that refers to a member, and each must let go of him.
    EXPECT_TRUE(guild.removeMember(1));
    EXPECT_EQ(guild.ownMember, nullptr);
    EXPECT_EQ(guild.master, nullptr);
    EXPECT_EQ(guild.presenceCount, 0);
    EXPECT_EQ(guild.boss->joinMembers, std::vector{guild.findMember(2)});

    // The same message is loaded again to have a full guild for the other two ways out,
    // removeMemberAll() and release().
    message.load();
    guild.removeMemberAll();
    EXPECT_EQ(guild.ownMember, nullptr);
    EXPECT_TRUE(guild.boss->joinMembers.empty());

    message.load();
    guild.release();
    EXPECT_EQ(guild.master, nullptr);
    EXPECT_EQ(guild.boss, nullptr);
    EXPECT_EQ(guild.loadState, GUILD_LOADING);
}

TEST_F(GuildMembers, HandTheGuildOnOnlyAmongThemselves) {
    GuildMessage message;
    message.members = {{.userId = 1, .role = 4}, {.userId = 2, .role = 3}};
    message.load();
    // User 3 is not a member. The call must change nothing, or the old master would lose his role
    // without anybody taking it over.
    guild.masterChange(3);
    EXPECT_EQ(guild.master->user->userId, 1u);
    EXPECT_EQ(guild.master->role, GUILD_MASTER);

    guild.masterChange(2);
    EXPECT_EQ(guild.master->user->userId, 2u);
    EXPECT_EQ(guild.master->role, GUILD_MASTER);
    // The old master does not take over role 3 from his successor but becomes a plain member.
    EXPECT_EQ(guild.ownMember->role, GUILD_MEMBER);
}

TEST_F(GuildMembers, KeepTheirNewestRecords) {
    // The loop adds 511 records, "0" to "510". Only 510 are kept, so the oldest one goes and "1"
    // is in front.
    for (int i = 0; i <= 510; ++i) {
        GuildRecord record;
        record.text = std::to_string(i);
        guild.addRecord(std::move(record));
    }
    EXPECT_EQ(guild.records.size(), 510u);
    EXPECT_EQ(guild.records.front().text, "1");
}

TEST(GuildList, KnowsWhenTheAccountApplied) {
    const ServerMessage message =
        ServerMessage(Message::None).u64(77).text("Guild").u8(1).u8(2).u8(3).u8(1).u8(30).u64(900);
    BInPacket packet = message.received();
    // The number of the message comes first in the packet and is not part of the entry, so it has
    // to be read before Decode().
    packet.Get<uint16_t>();
    GuildWaiterClientInfo guild;
    guild.Decode(packet);
    EXPECT_EQ(guild.memberCount, 30);
    EXPECT_EQ(app::FT2ULL(guild.time), 900u);
}
