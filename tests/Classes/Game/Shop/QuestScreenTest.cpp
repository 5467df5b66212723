/*
 * Takes rewards from the quest lists and the mailbox, singly and all at once, and checks what
 * stays listed afterwards. The screens draw from the account, so a test changes the account, the
 * clock or the server and lets a frame pass before it looks. Claims go to the server and are
 * waited for with takesRewards(), which also names the state the screen should end in.
 */
#include <algorithm>
#include <map>

#include "Classes/Game/Shop/LobbyMail.h"
#include "Classes/Game/Shop/LobbyQuestManager.h"
#include "engine/bridge/KS.h"
#include "tests/fixtures/RewardScreenTest.h"

namespace {

class QuestScreen : public RewardScreenTest {
protected:
    LobbyQuestManager& quests() const { return *lobby->screen<LobbyQuestManager>(); }
    void open() {
        lobby->doShowQuest();
        frames(1);
    }
    // The order holds indexes into the quests, not the quests themselves, and may leave some out.
    bool isListed(size_t index) const { return std::ranges::count(quests().order, index) > 0; }
};

class Mailbox : public RewardScreenTest {
protected:
    LobbyMail& mailbox() const { return *lobby->screen<LobbyMail>(); }
};

}  // namespace

TEST_F(QuestScreen, DailyRewardsLeadOnToTheNewLevelAndWhatItOpens) {
    // Starts near enough to level 13 for the daily rewards to reach it.
    server.order("level 12 1900");
    logIn();
    std::map<int, int> secondsToSupply;
    platform::Java::Instance().answer(KS::activityClass, "showLocalNotification", "(Ljava/lang/String;II)V",
                                      [&](const auto& call) {
                                          // Keyed by the notification's number, with its delay in
                                          // seconds as the value. A later call with the same
                                          // number replaces the earlier delay.
                                          secondsToSupply[std::get<int>(call[2])] = std::get<int>(call[1]);
                                          return platform::JavaValue();
                                      });
    open();
    EXPECT_EQ(quests().order, (std::vector<size_t>{0, 1, 4, 2, 5, 6, 7, 8, 9, 10, 3}));

    quests().doButtonQuestList(0);
    ASSERT_TRUE(takesRewards(quests(), ClaimOverlay::STATE_LIST));
    EXPECT_EQ(account->dailyQuests.back().progress, 2);

    tapText("모두 받기");
    ASSERT_TRUE(takesRewards(quests(), ClaimOverlay::STATE_LEVEL_UP));
    // Two more screens follow the rewards. Each round plays half a second and taps once, until the
    // next state shows.
    for (const int next : {ClaimOverlay::STATE_CONTENTS, ClaimOverlay::STATE_LIST}) {
        ASSERT_TRUE(until([&] {
            play(0.5f);
            tap(graphics->screenCentre);
            return quests().subState == next;
        }));
    }
    EXPECT_EQ(account->get(ACCOUNT_LEVEL), 13);
    constexpr int day = 86'400;
    // More than 86,400 seconds away means that the reminder is not for today. A supply without any
    // reminder would read as 0 and fail too.
    for (const int supply : {40002, 40003}) EXPECT_GT(secondsToSupply[supply], day) << "today's is taken";

    quests().doButtonReceiveAll();  // nothing is left
    // One request for the single quest and one for all the rest; the last press, with nothing left
    // to take, adds none.
    EXPECT_TRUE(hears("102 102"));
    frames(1);
    pressKey(platform::Key::Back);
    EXPECT_TRUE(reaches(LOBBY_HOME));
    expectSameAfterNewLogin();
}

TEST_F(QuestScreen, MidnightBeginsTheDayOnAnyScreenAndPutsItsSuppliesFirst) {
    logIn(LOBBY_COMMANDER);
    // A used-up count, so that its return to 0 shows the new day.
    account->set(ACCOUNT_FINISH_USED, 1);
    quests().doButtonReceiveAll();
    ASSERT_TRUE(settles());
    open();
    // The supplies, 0 and 1, have been taken and no longer come first.
    EXPECT_EQ(quests().order.front(), 2u);

    const int64_t wait = account->getRemainTime(TIMER_DAILY_QUEST);
    // The clock counts in microseconds, the timer in seconds. The server's time stays behind for
    // now, so the client has to begin the day by itself.
    platform::Clock::advance(wait * 1'000'000);
    frames(1);
    EXPECT_EQ(account->get(ACCOUNT_FINISH_USED), 0);
    EXPECT_EQ(account->dailyRewardsTaken, 0u);

    // The server's clock now moves on by the same wait, after which the daily quests have
    // something to take again.
    server.order("time " + std::to_string(serverStart + wait));
    ASSERT_TRUE(until([this] { return account->badges.dailyQuest; }));
    frames(1);
    for (const size_t supply : {0, 1}) EXPECT_EQ(quests().order[supply], supply);
    expectSameAfterNewLogin();
}

TEST_F(QuestScreen, AMainQuestGoesOnUntilItsNextStepIsAboveTheLevel) {
    server.order("level 9");
    logIn();
    open();
    quests().doButtonTap(LobbyQuestManager::TAB_MAIN);
    const size_t stages = 0;  // its third step waits for level 10
    ASSERT_EQ(quests().order.front(), stages);

    quests().doButtonQuestList(stages);
    ASSERT_TRUE(takesRewards(quests(), ClaimOverlay::STATE_LIST));
    // Steps count from 0, so 2 is the third. At level 9 it can't begin yet, and the quest leaves
    // the list.
    EXPECT_EQ(account->mainQuests[stages].step, 2);
    EXPECT_FALSE(isListed(stages));

    quests().doButtonReceiveAll();
    ASSERT_TRUE(takesRewards(quests(), ClaimOverlay::STATE_LIST));
    EXPECT_TRUE(hears("103 104"));
    expectSameAfterNewLogin();
}

TEST_F(Mailbox, MailsGoOneByOneOrAllAtOnce) {
    logIn();
    lobby->doShowMail();
    frames(1);
    const uint64_t welcome = account->mails[0]->id;
    const uint64_t withoutRewards = account->mails[1]->id;
    const size_t mails = account->mails.size();

    // This mail has nothing to take and must stay, so the count falls by one, for the welcome
    // mail.
    mailbox().doButtonMailList(withoutRewards);
    mailbox().doButtonMailList(welcome);
    ASSERT_TRUE(takesRewards(mailbox(), ClaimOverlay::STATE_LIST));
    EXPECT_EQ(account->mails.size(), mails - 1);

    account->mails.back()->time = {};  // expired, and asked for all the same
    tapText("모두 받기");
    ASSERT_TRUE(takesRewards(mailbox(), ClaimOverlay::STATE_LIST));
    ASSERT_EQ(account->mails.size(), 1u);
    EXPECT_EQ(account->mails[0]->id, withoutRewards);
    EXPECT_FALSE(account->badges.mail);

    // What is left has no rewards, so this sends no second 78.
    mailbox().doButtonReceiveAll();
    EXPECT_TRUE(hears("77 78"));
    expectSameAfterNewLogin();
}

TEST_F(Mailbox, FollowsAMailboxThatChangesWhileItIsOpen) {
    logIn();
    lobby->doShowMail();
    frames(1);

    // Added behind the screen's back: one frame has to be enough for the list to notice. The
    // newest mail sits last in the vector but gets the greater y.
    account->mails.push_back(std::make_unique<MailInfo>());
    account->mails.back()->title = "Newest";
    frames(1);
    ASSERT_TRUE(label("Newest"));
    EXPECT_GT(label("Newest")->position.y, label(account->mails[1]->title)->position.y);

    account->mails.clear();
    frames(1);
    EXPECT_EQ(mailbox().scroll.itemCount, 0);
}
