/*
 * Checks the data of a guild's boss without its screens: what it takes from the design table for
 * its level, how it ranks the members who hurt it, and how it gathers and reports damage. The
 * first fixture writes its own table and loads guild messages into the account; the second needs a
 * connection, as it watches what reaches the server.
 */
#include "Classes/Game/Data/DesignTables.h"
#include "tests/fixtures/GuildTest.h"
#include "tests/fixtures/ServerTest.h"

class GuildBoss : public GuildTest {
protected:
    void SetUp() override {
        GuildTest::SetUp();
        // The table must be written before loadExcelData() reads it. The lists split by bars
        // belong together in pairs: 300005 comes 3 times and 300006 comes 4 times.
        writeTable(
            "guild_boss",
            {{1, 500, 2001, 900000, 0, 300001, 10, 0, 300002, 20}, {2, 600, 2002, 1, 0, 0, 0, 0, 0, 0}},
            {{"", "300005|300006", "3|4"}, {"", "300005", "3"}});
        DesignTables::loadExcelData();
    }
};

TEST_F(GuildBoss, TakesItsStrengthFromItsLevel) {
    GuildMessage().load();
    // Both numbers need more than 32 bits. The 900000 of the table becomes ten thousand times as
    // much.
    EXPECT_EQ(guild.boss->value, 1ull << 33);
    EXPECT_EQ(guild.boss->maxHp, 9'000'000'000u);
    EXPECT_EQ(guild.boss->unitCode, 2001);
    EXPECT_EQ(guild.boss->supportGoal, 500);
    EXPECT_EQ(guild.boss->rewards,
              (std::array<Reward, 4>{{{300001, 10}, {300005, 3}, {300006, 4}, {300002, 20}}}));

    // Each reward has a fixed place. Level 2 lists a single item, so the places around it stay
    // empty instead of moving up or keeping what level 1 had.
    guild.boss->level = 2;
    guild.boss->loadGuildBossInfo();
    EXPECT_EQ(guild.boss->rewards, (std::array<Reward, 4>{{{}, {300005, 3}, {}, {}}}));

    // The table has no row for level 9, so everything from level 2 must be cleared.
    guild.boss->level = 9;
    guild.boss->loadGuildBossInfo();
    EXPECT_EQ(guild.boss->maxHp, 0u);
    EXPECT_EQ(guild.boss->unitCode, 0);
    EXPECT_EQ(guild.boss->rewards, (std::array<Reward, 4>()));
}

TEST_F(GuildBoss, ListsWhoHurtItMostFirst) {
    GuildMessage message;
    // Member 3 did no damage and is left out, while 2 and 5 are equal and keep their order. The
    // damage of member 4 would be 0 if cut to 32 bits.
    message.members = {{.userId = 2, .bossDamage = 5},
                       {.userId = 3},
                       {.userId = 4, .bossDamage = 1ull << 40},
                       {.userId = 5, .bossDamage = 5}};
    message.load();
    std::vector<uint64_t> order;
    for (const GuildMember* member : guild.boss->joinMembers) order.push_back(member->user->userId);
    EXPECT_EQ(order, (std::vector<uint64_t>{4, 2, 5}));
}

TEST_F(GuildBoss, GoesOnFightingWhenTheGuildComesAnew) {
    GuildMessage().load();
    guild.boss->resetDamage();
    guild.boss->addDamage(70);
    GuildMessage().load();
    EXPECT_EQ(guild.boss->battle.pendingDamage, 0);

    // Pending damage outlasts a new guild message only while a battle runs; before, the same 70
    // were dropped.
    guild.boss->battle.running = true;
    guild.boss->addDamage(70);
    GuildMessage().load();
    EXPECT_TRUE(guild.boss->battle.running);
    EXPECT_EQ(guild.boss->battle.pendingDamage, 70);
}

class GuildBossFight : public ServerTest {};

TEST_F(GuildBossFight, ReportsItsDamageOnceASecond) {
    startTitle();
    ASSERT_TRUE(entersGame());
    // Clears what the login sent, so that only the fight is heard below.
    server.order("received");
    GuildMessage().load();
    GuildBossInfo& boss = *account->guild.boss;
    // Each call is one frame of 0.4 seconds. The third brings the time to 1.2 seconds, so the 42
    // points gathered by then go out and nothing stays pending.
    const auto fight = [&](int damage) {
        graphics->rawFrameTime = 0.4f;
        boss.addDamage(damage);
        boss.procDamage();
        return boss.battle.pendingDamage;
    };

    boss.resetDamage();
    EXPECT_EQ(fight(30), 30);
    EXPECT_EQ(fight(12), 42);
    EXPECT_EQ(fight(0), 0);
    EXPECT_FALSE(network->busy);
    // Another 2.4 seconds without damage must not add a report.
    for (int frame = 0; frame < 6; ++frame) fight(0);
    EXPECT_TRUE(hears("153"));

    // Without a connection it waits for the next report.
    network->ShutDown();
    for (int frame = 0; frame < 6; ++frame) fight(1);
    EXPECT_EQ(boss.battle.pendingDamage, 6);
}
