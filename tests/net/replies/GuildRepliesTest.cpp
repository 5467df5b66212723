/*
 * Sends hand-built server replies about guilds through the client's message handling and checks
 * what they leave in the lobby screens, the guild, the account, the reward queue and the reports.
 * A test chains the fields of a message in the order the client reads them, hands it to reply and
 * then looks at the changed state. Steps within a test build on each other: totals, applications
 * and ids left by one reply are the starting point of the next. The last test repeats many of the
 * messages with the guild and its screens gone.
 */
#include "tests/fixtures/GuildTest.h"

class GuildReplies : public GuildReplyTest {
protected:
    // Appends one guild entry behind whatever the message already holds, so nested calls write the
    // inner guild first. That is why id 6 is expected at index 1 of the pair below.
    static ServerMessage withGuild(ServerMessage message, uint64_t id) {
        return message.u64(id).text("Guild").u8(1).u8(2).u8(3).u8(1).u8(30);
    }
};

TEST_F(GuildReplies, ListGuilds) {
    LobbyGuildManager& screen = *lobby->screen<LobbyGuildManager>();
    const auto two = [](ServerMessage message) { return withGuild(withGuild(message, 5), 6); };

    reply(two(success(Message::GuildListResult).u8(2)));
    ASSERT_EQ(screen.guilds.size(), 2u);
    EXPECT_EQ(screen.guilds[1]->id, 6u);
    // One guild after two: a new list replaces the former one instead of growing it to three.
    reply(withGuild(success(Message::GuildListResult).u8(1), 7));
    ASSERT_EQ(screen.guilds.size(), 1u);

    // A count may promise more than there is, or less than nothing.
    reply(two(success(Message::SearchGuildResult).u16(0x7fff)));
    // 0x7fff promises 32767 guilds, but reading has to stop after the two that are there, without
    // adding empty entries.
    EXPECT_EQ(screen.searchResults.size(), 2u);
    // -1 goes out as 0xFFFF. The two results from before must disappear even though no entry
    // follows.
    reply(success(Message::SearchGuildResult).u16(-1));
    EXPECT_TRUE(screen.searchResults.empty());

    // An application is a guild entry followed by its time, here 900.
    reply(withGuild(success(Message::GuildWaiterInfoResult).u8(1), 8).u64(900));
    ASSERT_EQ(screen.applications.size(), 1u);
    EXPECT_EQ(app::FT2ULL(screen.applications[0]->time), 900u);
    reply(success(Message::GuildWaiterInfoResult).u8(0));
    EXPECT_TRUE(screen.applications.empty());
}

TEST_F(GuildReplies, LeadIntoAGuild) {
    LobbyGuildManager& screen = *lobby->screen<LobbyGuildManager>();
    reply(success(Message::CheckGuildNameExistResult).u8(1));
    EXPECT_TRUE(screen.nameExists);

    // Without a guild at the start, the id shows which reply brings one: APPLIED must leave it at
    // 0 and only add an application, while JOINED is followed by the guild's own data with id 77.
    guild->id = 0;
    reply(withGuild(success(Message::JoinGuildResult).u8(LobbyGuildManager::APPLIED), 8).u64(900));
    EXPECT_EQ(screen.joinResult, LobbyGuildManager::APPLIED);
    EXPECT_EQ(screen.applications.size(), 1u);
    EXPECT_EQ(guild->id, 0u);
    reply(message.behind(success(Message::JoinGuildResult).u8(LobbyGuildManager::JOINED)));
    EXPECT_EQ(screen.joinResult, LobbyGuildManager::JOINED);
    EXPECT_EQ(guild->id, 77u);

    // Back to no guild, so that 77 can't be left over from joining.
    guild->id = 0;
    // 40 is the gold that remains, not the price, and 900 is the time of the action. The
    // application from the APPLIED step must be gone once the player has a guild.
    reply(message.behind(success(Message::CreateGuildResult).u32(40).u64(900)));
    EXPECT_EQ(account->get(ACCOUNT_GOLD), 40);
    EXPECT_EQ(timeOfAction(), 900u);
    EXPECT_EQ(guild->id, 77u);
    EXPECT_TRUE(screen.applications.empty());
}

TEST_F(GuildReplies, AdministerTheGuild) {
    // The applicants have to be set before load, which hands the fixture's guild to the client.
    message.waiters = {8, 9};
    message.load();
    // Approval moves user 8 from the applicants to the members, which leaves 9 as the only one
    // waiting.
    reply(GuildMessage::withMember(success(Message::ApproveGuildWaiterResult), {.userId = 8}));
    EXPECT_TRUE(guild->findMember(8));
    ASSERT_EQ(guild->waiters.size(), 1u);
    EXPECT_EQ(guild->waiters[0]->user->userId, 9u);
    EXPECT_EQ(lobby->screen<LobbyGuildMain>()->memberList, LobbyGuildMain::LIST_APPLICANTS);

    reply(success(Message::WithDrawGuildResult).u64(900));
    EXPECT_EQ(timeOfAction(), 900u);
}

TEST_F(GuildReplies, PrepareMissionsAndTheBoss) {
    // The reply sends the new total of coins, so the reward is a difference: 160 - 100 = 60.
    account->set(ACCOUNT_GUILD_COIN, 100);
    reply(success(Message::GuildMissionStartResult).u32(160));
    EXPECT_EQ(queue(), (std::vector<Reward>{{ITEM_GUILD_COIN, 60}}));
    // A total below the current 160 is no reward, but the account still takes it over. The queue
    // is empty because this reply also drops the 60 queued by the one before.
    reply(success(Message::GuildMissionStartResult).u32(150));
    EXPECT_TRUE(queue().empty());
    EXPECT_EQ(account->get(ACCOUNT_GUILD_COIN), 150);
    EXPECT_EQ(account->guildMissionCount, 2) << "towards a main quest";

    // The byte in the middle of the reply names the asset of the second offer, which has to be
    // turned into an item code for display. An asset without such an item gives 0.
    const struct {
        eAssetType asset;
        int item;
    } cases[] = {
        {ASSET_GOLD, ITEM_GOLD},
        {ASSET_MATERIAL1, ITEM_MATERIAL1},
        {ASSET_MATERIAL2, ITEM_MATERIAL2},
        {ASSET_BATTLE_COIN, 0},
    };
    for (const auto& c : cases) {
        reply(success(Message::GuildBossSupportInfoResult).u32(1).u32(2).u8(c.asset).u32(3).u32(4));
        EXPECT_EQ(guild->boss->otherOffer.code, c.item);
    }
    // The numbers are the same in all four replies, so checking them once after the loop is
    // enough. The jewel offer comes first and has no asset byte.
    EXPECT_EQ(guild->boss->jewelOffer.code, ITEM_JEWEL);
    EXPECT_EQ(guild->boss->jewelOffer.points, 2u);
    EXPECT_EQ(guild->boss->otherOffer.amount, 3u);

    // Four new totals in the order gold, jewels, material 1, material 2; the differing values
    // would reveal a swap. The time at the end belongs to the player's own member record.
    reply(success(Message::GuildBossSupportResult).u32(10).u32(20).u32(30).u32(40).u8(1).u64(950));
    EXPECT_EQ(account->get(ACCOUNT_GOLD), 10);
    EXPECT_EQ(account->get(ACCOUNT_JEWEL), 20);
    EXPECT_EQ(account->get(ACCOUNT_MATERIAL1), 30);
    EXPECT_EQ(account->get(ACCOUNT_MATERIAL2), 40);
    EXPECT_EQ(app::FT2ULL(guild->ownMember->supportDayTime), 950u);

    // The coins gained are again a difference, from the 150 that the second mission reply left:
    // 170 - 150 = 20.
    reply(success(Message::GuildBossBattleStartResult).u32(170));
    EXPECT_TRUE(guild->boss->battle.running);
    EXPECT_EQ(guild->boss->battle.coinsGained, 20);
    EXPECT_TRUE(guild->ownMember->fighting);
    EXPECT_EQ(account->get(ACCOUNT_GUILD_COIN), 170);
    EXPECT_EQ(reports(),
              (std::vector<std::string>{"retention GUILD BOSS SUPPORT", "retention GUILD BOSS START"}));
}

// The guild may still be on its way, and its screens come and go.
TEST_F(GuildReplies, AreReadWithoutAGuildAndItsScreens) {
    // Both must be gone before the first message arrives. The loop has no expectations about
    // state: it is enough that the handlers get through without a guild or a screen to write to.
    // CreateGuildResult carries guild data and stands last, so the others are read before any of
    // it arrives.
    guild->release();
    loseScreens();
    for (const ServerMessage& message : {
             success(Message::CheckGuildNameExistResult).u8(1),
             withGuild(success(Message::GuildListResult).u8(1), 5),
             withGuild(success(Message::JoinGuildResult).u8(LobbyGuildManager::APPLIED), 5).u64(900),
             GuildMessage::withMember(success(Message::ApproveGuildWaiterResult), {.userId = 8}),
             success(Message::GuildBossSupportInfoResult).u32(1).u32(2).u8(1).u32(3).u32(4),
             success(Message::GuildBossSupportResult).u32(1).u32(2).u32(3).u32(4).u8(5).u64(6),
             success(Message::GuildBossBattleStartResult).u32(170),
             message.behind(success(Message::CreateGuildResult).u32(40).u64(900)),
         })
        reply(message);
}
