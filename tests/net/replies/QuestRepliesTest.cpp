/*
 * Checks the replies and notices about daily, main, hyper and guide quests and about attendance.
 * They change progress, rewards taken, timers and badges in the account, put rewards into the
 * queue and, when a daily quest reaches its target, a message into the lobby. Daily quests are
 * numbered from 1 in messages but from 0 in the account's list and in the bits of
 * dailyRewardsTaken. The last daily quest gets its progress from those bits.
 */
#include "tests/fixtures/ReplyTest.h"

// The sample has eleven daily quests; the last one is to take the rewards of the others.
class QuestReplies : public ReplyTest {
protected:
    // Without rewards.
    void takeDailyRewards(std::initializer_list<int> numbers) {
        // Writes the list of quest numbers with its count; the zeros behind it stand for empty
        // reward fields.
        ServerMessage message = success(Message::RecvDailyQuestRewardResult);
        message.u32(0).u8(numbers.size());
        for (const int number : numbers) message.u8(number);
        reply(message.zeros(15));
    }
};

TEST_F(QuestReplies, ADailyQuestIsAnnouncedAtItsTarget) {
    const auto notify = [this](int number, int progress) {
        notice(ServerMessage(Message::DailyQuestNotify).u8(0).u8(number).u8(progress));
    };
    // Number 3 in the notice is index 2 here. One short of the target nothing may be announced; at
    // the target both the badge and the message appear.
    const int target = account->dailyQuests[2].target;
    notify(3, target - 1);
    EXPECT_TRUE(lobby->questMessages.empty());
    EXPECT_FALSE(account->badges.dailyQuest);
    notify(3, target);
    EXPECT_TRUE(account->badges.dailyQuest);
    ASSERT_EQ(lobby->questMessages.size(), 1u);
    EXPECT_EQ(lobby->questMessages[0]->text, account->dailyQuests[2].title + " " + graphics->getStrData(227));
    EXPECT_EQ(lobby->questMessages[0]->type, MESSAGE_DAILY_QUEST);
    // Numbers run from 1 to 11, so these lie just outside on either side and must not reach the
    // list.
    for (const int unknown : {0, 12}) notify(unknown, 1);

    // A new day: only the quest of the notice has progress.
    account->dailyRewardsTaken = 1 << 2;
    // The first byte, 1, marks the new day and puts a time before the number and progress.
    // Progress, rewards taken and badge of the old day all go, and the time goes to the timer.
    notice(ServerMessage(Message::DailyQuestNotify).u8(1).u64(5000).u8(1).u8(0));
    EXPECT_EQ(account->dailyQuests[2].progress, 0);
    EXPECT_EQ(account->dailyRewardsTaken, 0u);
    EXPECT_FALSE(account->badges.dailyQuest);
    EXPECT_EQ(app::FT2ULL(account->timers[TIMER_DAILY_QUEST]), 5000u);
}

TEST_F(QuestReplies, TheLastDailyQuestCountsTheRewardsOfTheOthers) {
    // This fills the last quest too, so the 9 below must have been counted afresh from the rewards
    // taken.
    for (QuestInfo& quest : account->dailyQuests) quest.progress = quest.target;
    account->setRemainTime(TIMER_DAILY_QUEST);

    takeDailyRewards({0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 33, 255});  // three numbers that no quest can have
    // Numbers 1 to 9 set bits 0 to 8, which is 0x1FF. 0, 33 and 255 would shift outside the 32
    // bits.
    EXPECT_EQ(account->dailyRewardsTaken, 0x1FFu);
    EXPECT_EQ(account->dailyQuests.back().progress, 9);
    EXPECT_TRUE(lobby->questMessages.empty());

    // The tenth reward completes the last quest, which is announced now and not at nine.
    takeDailyRewards({10});
    EXPECT_EQ(account->dailyQuests.back().progress, 10);
    ASSERT_EQ(lobby->questMessages.size(), 1u);
    EXPECT_TRUE(lobby->questMessages[0]->text.starts_with(account->dailyQuests.back().title));

    // Taking the last quest's own reward must not count towards itself or announce it again.
    takeDailyRewards({11});
    EXPECT_EQ(lobby->questMessages.size(), 1u);
}

TEST_F(QuestReplies, DailyExperienceBringsTheStamina) {
    ServerMessage message = success(Message::RecvDailyQuestRewardResult);
    // The first five zeros are the leading number and an empty list of quests. Gold follows as a
    // gain of 10 and a total of 500.
    message.zeros(5).u32(10).u32(500).zeros(6);
    reply(message.u32(1).zeros(5).u16(77).u8(0));
    // The stamina of 77 is set as a new total and gets no entry in the queue.
    EXPECT_EQ(queue(), (std::vector<Reward>{{ITEM_GOLD, 10}, {ITEM_ACCOUNT_EXP, 1}}));
    EXPECT_EQ(account->get(ACCOUNT_GOLD), 500);
    EXPECT_EQ(account->get(ACCOUNT_STAMINA), 77);
}

// A refused request changes nothing, although this reply reads its own result code.
TEST_F(QuestReplies, ARefusedDailyRewardStaysOpen) {
    // Quest 1 is named in full behind the refusal, so reading on despite the code would set bit 0.
    ServerMessage(Message::RecvDailyQuestRewardResult).u16(1).u32(0).u8(1).u8(1).arrive();
    EXPECT_EQ(account->dailyRewardsTaken, 0u);
}

TEST_F(QuestReplies, OnlyTheReplyOfAllMainQuestsTakesThemOn) {
    account->mainQuests[0].announced = true;
    const int type = account->mainQuests[0].number;
    reply(success(Message::AchievementCompleteResult).u32(20).u32(120));
    EXPECT_EQ(queue(), (std::vector<Reward>{{ITEM_JEWEL, 20}}));
    // The reply for one quest pays out, but leaves the step to other messages.
    EXPECT_EQ(account->mainQuests[0].step, 0);

    account->openContents = {CONTENT_HERO_BATTLE};  // shown with former rewards
    // Two pairs follow the count. No quest has the number 200, so its pair is read and skipped.
    // Then come the jewels, 30 gained and 150 in total.
    reply(success(Message::AchievementCompleteAllResult).u8(2).u8(type).u8(0).u8(200).u8(0).u32(30).u32(150));
    EXPECT_EQ(queue(), (std::vector<Reward>{{ITEM_JEWEL, 30}}));
    EXPECT_TRUE(account->openContents.empty());
    EXPECT_EQ(account->get(ACCOUNT_JEWEL), 150);
    // Steps count from 0, so step 1 is shown as "Step 2" in the title. The announced flag is
    // cleared along with the change, or the new step would pass for one already announced.
    EXPECT_EQ(account->mainQuests[0].step, 1);
    EXPECT_FALSE(account->mainQuests[0].announced);
    EXPECT_TRUE(account->mainQuests[0].title.ends_with(" Step 2")) << account->mainQuests[0].title;
}

TEST_F(QuestReplies, AttendanceQueuesWhatTheTotalsHaveGrownBy) {
    // The reply has totals only: 150 - 100 = 50 gold, while the jewels stay at 30 and queue
    // nothing.
    account->set(ACCOUNT_GOLD, 100);
    account->set(ACCOUNT_JEWEL, 30);
    reply(
        success(Message::PresentEventResult).u8(5).u64(7000).u32(150).u32(30).u8(1).u32(69001).u64(9).u32(2));
    EXPECT_EQ(queue(), (std::vector<Reward>{{ITEM_GOLD, 50}, {69001, 2}}));
    EXPECT_EQ(account->attendance.daysAttended, 5);
    EXPECT_EQ(app::FT2ULL(account->timers[TIMER_ATTENDANCE]), 7000u);
}

TEST_F(QuestReplies, HyperQuestsReplaceTheFormerOnes) {
    account->hyperQuests.resize(3);
    ServerMessage message(Message::GetHyperQuestInfoResult);
    // This message has no result code; the 2 is already the number of quests.
    message.u16(2);
    message.u32(7).text("First").u8(4).u8(2);
    // A goal has a type, a code, another number and its own list of rewards. The second goal has
    // none.
    message.u8(HyperQuestEventInfo::OWNS_UNIT).u32(1014).u32(0).u8(1).u32(ITEM_GOLD).u32(500);
    message.u8(HyperQuestEventInfo::ALL_OTHERS).u32(0).u32(0).u8(0).u64(0);
    // A quest without goals goes straight from its count to the closing u64. Its name comes out
    // right only if the first quest was read to its exact end.
    message.u32(8).text("Second").u8(5).u8(0).u64(0);
    reply(message);

    ASSERT_EQ(account->hyperQuests.size(), 2u);
    const HyperQuestEventInfo& quest = account->hyperQuests[0];
    EXPECT_EQ(quest.animationId, 4);
    ASSERT_EQ(quest.goals.size(), 2u);
    EXPECT_EQ(quest.goals[0].code, 1014);
    EXPECT_EQ(quest.goals[0].rewards, (std::vector<Reward>{{ITEM_GOLD, 500}}));
    EXPECT_EQ(account->hyperQuests[1].name, "Second");
}

TEST_F(QuestReplies, TheRewardOfAGuideQuestBringsTheNext) {
    account->guideQuestPending = true;
    // 10 gained and 110 in total, and nothing but zeros behind. The next index isn't sent: the
    // client moves on by itself.
    reply(success(Message::GuildQuestRecvRewardResult).u32(10).u32(110).zeros(27));
    EXPECT_EQ(queue(), (std::vector<Reward>{{ITEM_GOLD, 10}}));
    EXPECT_EQ(account->guideQuestIndex, 1);
    EXPECT_FALSE(account->guideQuestPending);
}
