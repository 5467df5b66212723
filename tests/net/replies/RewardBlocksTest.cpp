/*
 * Hands bare reward blocks to the readers of RewardBlocks and compares what they queue for display
 * and what they leave in the account. A test writes the fields with block(), and read() skips the
 * message id, runs one reader and demands that it used up the whole body. newTotal() takes no
 * packet and is called directly.
 */
#include "net/replies/RewardBlocks.h"

#include <climits>

#include "tests/fixtures/ReplyTest.h"

class RewardBlocksTest : public ReplyTest {
protected:
    void SetUp() override {
        ReplyTest::SetUp();
        RewardBlocks::start();
    }

    // The id is only a carrier: read() skips it, so the reader under test does not see which
    // message it came with.
    static ServerMessage block() { return ServerMessage(Message::MailRecvRewardResult); }

    template <class Taker>
    static void read(const ServerMessage& message, Taker taker) {
        BInPacket packet = message.received();
        packet.Get<uint16_t>();
        taker(packet);
        // A reader that stops short would leave the next block of a longer message shifted.
        EXPECT_EQ(packet.remaining(), 0);
    }
};

TEST_F(RewardBlocksTest, OnlyACurrencyThatGrewBringsItsTotal) {
    // The block sends 0 for jewels and no total after it, so these 5 must survive. For gold it
    // sends 10 and then 110, the gain before the total.
    account->set(ACCOUNT_JEWEL, 5);
    read(block()
             .u32(10)
             .u32(110)
             .u32(0)
             .u32(30)
             .u32(130)
             .u32(60)
             .u32(160)
             .u32(70)
             .u32(170)
             .u32(40)
             .u32(140)
             .u32(50)
             .u32(150)
             .u16(9)
             .u16(65),
         RewardBlocks::allCurrencies);
    EXPECT_EQ(queue(), (std::vector<Reward>{{ITEM_GOLD, 10},
                                            {ITEM_BATTLE_COIN, 30},
                                            {ITEM_WORLD_BOSS_COIN, 60},
                                            {ITEM_GUILD_COIN, 70},
                                            {ITEM_MATERIAL1, 40},
                                            {ITEM_MATERIAL2, 50},
                                            {ITEM_STAMINA, 9}}));
    constexpr std::pair<int, int> totals[] = {
        {ACCOUNT_GOLD, 110},       {ACCOUNT_JEWEL, 5},       {ACCOUNT_BATTLE_COIN, 130},
        {ACCOUNT_MATERIAL1, 140},  {ACCOUNT_MATERIAL2, 150}, {ACCOUNT_WORLD_BOSS_COIN, 160},
        {ACCOUNT_GUILD_COIN, 170}, {ACCOUNT_STAMINA, 65},
    };
    for (const auto& [slot, total] : totals) EXPECT_EQ(account->get(slot), total) << slot;
}

TEST_F(RewardBlocksTest, TheAccountCountsItsLevelByItself) {
    read(block().u32(0), RewardBlocks::experience);
    EXPECT_TRUE(queue().empty());

    account->set(ACCOUNT_EXP, 30);
    // 30 + 25 = 55 passes the 50 of the first level by 5. The level 9 and the 999 behind it are
    // read but not taken over.
    read(block().u32(25).u8(9).u32(999), RewardBlocks::experience);
    EXPECT_EQ(queue(), (std::vector<Reward>{{ITEM_ACCOUNT_EXP, 25}}));
    EXPECT_EQ(account->get(ACCOUNT_LEVEL), 2);  // the first level takes 50
    EXPECT_EQ(account->get(ACCOUNT_EXP), 5);
}

TEST_F(RewardBlocksTest, ItemsAndBaseUnitsReachTheAccount) {
    constexpr int tower = 6004;
    account->findUnit(tower)->set(PLAYER_OWNED, 0);
    read(block().u8(0), RewardBlocks::items);
    EXPECT_TRUE(queue().empty());

    read(block().u8(2).u32(ITEM_SWEEP_TICKET).u64(77).u32(3).u32(tower).u64(78).u32(1), RewardBlocks::items);
    EXPECT_EQ(queue(), (std::vector<Reward>{{ITEM_SWEEP_TICKET, 3}, {tower, 1}}));
    EXPECT_EQ(account->getItemAmount(ITEM_SWEEP_TICKET), 3);
    EXPECT_TRUE(account->findItemID(77));
    EXPECT_TRUE(account->findUnit(tower)->get(PLAYER_OWNED));
}

TEST_F(RewardBlocksTest, ANewTotalIsARewardWhenItHasGrown) {
    account->set(ACCOUNT_GOLD, 100);
    // 80 brings no reward but still becomes the total: the next call reports 130 - 80 = 50, not
    // 130 - 100 = 30.
    RewardBlocks::newTotal(ITEM_GOLD, 80);
    EXPECT_TRUE(queue().empty());
    RewardBlocks::newTotal(ITEM_GOLD, 130);
    EXPECT_EQ(queue(), (std::vector<Reward>{{ITEM_GOLD, 50}}));
    EXPECT_EQ(account->get(ACCOUNT_GOLD), 130);
}

TEST_F(RewardBlocksTest, WrongNumbersOfTheServerStayHarmless) {
    account->set(ACCOUNT_EXP, 30);
    read(block().u32(INT_MAX).u8(9).u32(999), RewardBlocks::experience);
    account->set(ACCOUNT_GOLD, -1);
    // INT_MAX - (-1) does not fit an int, yet the total must still be taken over.
    RewardBlocks::newTotal(ITEM_GOLD, INT_MAX);
    EXPECT_EQ(account->get(ACCOUNT_GOLD), INT_MAX);

    // A unit is no gear.
    read(block().u8(1).u64(1).u32(1013).u8(1).u32(0).u8(0),
         [this](BInPacket& packet) { account->setGearRewardForNet(packet, true); });
    EXPECT_EQ(account->gear.back()->get(GEAR_ID), 0);
}
