/*
 * Checks that the mailbox follows the server: a notice adds a mail, a refresh replaces them all,
 * and taking all rewards removes the mails that were paid out. The tests write mails with putMail
 * and compare the ids left in the account, in order.
 */
#include "tests/fixtures/ReplyTest.h"

class MailReplies : public ReplyTest {
protected:
    static constexpr int item = 60013;

    // Writes one mail: id, two texts, the number of rewards, a code and amount for each, and nine
    // closing bytes.
    static void putMail(ServerMessage& message, uint64_t id, int rewards = 0) {
        message.u64(id).text("Title").text("Message").u8(rewards);
        for (int i = 0; i < rewards; ++i) message.u32(item).u32(i);
        message.u8(0).u64(0);
    }

    std::vector<uint64_t> ids() const {
        std::vector<uint64_t> result;
        for (const auto& mail : account->mails) result.push_back(mail->id);
        return result;
    }
};

TEST_F(MailReplies, ARefreshReplacesTheMailbox) {
    ServerMessage arrival(Message::MailArriveNotify);
    putMail(arrival, 1);
    notice(arrival);
    notice(arrival);  // again after a lost connection, which may have taken the first
    EXPECT_EQ(ids(), (std::vector<uint64_t>{1}));
    EXPECT_TRUE(account->badges.mail);

    ServerMessage refresh = success(Message::MailRefreshResult).u16(300);  // more than there are
    // A mail keeps 20 rewards at most, but all 25 must be read. Stopping at 20 would leave the
    // reader inside this mail, and mail 3 would come out garbled.
    putMail(refresh, 2, 25);
    putMail(refresh, 3);
    reply(refresh);
    ASSERT_EQ(ids(), (std::vector<uint64_t>{2, 3}));
    EXPECT_EQ(account->mails[0]->rewards.size(), 20);
    EXPECT_EQ(account->mails[1]->message, "Message");

    reply(success(Message::MailRefreshResult).u16(-1));
    EXPECT_TRUE(account->mails.empty());
}

TEST_F(MailReplies, TheRewardsOfAllMailsComeAtOnce) {
    ServerMessage refresh = success(Message::MailRefreshResult).u16(4);
    for (const int id : {1, 2, 3, 4}) putMail(refresh, id);
    reply(refresh);

    // Three ids follow the count. They are in no order, and 9 is in no mail here, so it must be
    // passed over: 1 and 3 remain.
    ServerMessage rewards = success(Message::MailRecvRewardAllResult).u16(3).u64(4).u64(9).u64(2);
    rewards.u32(5).u32(105).zeros(6 * 4 + 2 + 4);  // gold, no other currency, no experience
    // One item follows: its code, a u64, and the amount 3. Gold was sent as both gain and total,
    // so 5 is queued and 105 stored.
    reply(rewards.u8(1).u32(item).u64(9).u32(3).zeros(2));
    EXPECT_EQ(ids(), (std::vector<uint64_t>{1, 3}));
    EXPECT_EQ(account->get(ACCOUNT_GOLD), 105);
    EXPECT_EQ(account->getItemAmount(item), 3);
    EXPECT_EQ(queue(), (std::vector<Reward>{{ITEM_GOLD, 5}, {item, 3}}));
}
