/*
 * Checks what the answers about stages, sweeps, decks and stamina change in the account, the
 * reward queue and the battle result. play() puts the account into a known stage, withRewards()
 * appends the blocks that a won stage and a sweep have in common, and reply() or notice() delivers
 * the message. Refusals go in through arrive() instead, with a post action that fails the test if
 * it runs.
 */
#include "Classes/Game/Battle/GameManager.h"
#include "engine/ui/PopupManager.h"
#include "tests/fixtures/ReplyTest.h"

class StageReplies : public ReplyTest {
protected:
    static constexpr int cells = 60013;  // an item
    static constexpr int sword = 701101;

    // The sixth stage of the second chapter is played.
    void play(bool elite) {
        account->eliteMode = elite;
        // Chapters and stages count from 0. The chapter is chosen before getNowChapter() is asked
        // for it, so that the values below land where the tests look later.
        account->set(ACCOUNT_CHAPTER, 1);
        account->getNowChapter()->currentStage = 5;
        account->getNowChapter()->set(CHAPTER_STAGES, 20);
        // What the leader earns by a win. It passes the 6 of his first level, so he must reach
        // level 2.
        account->getNowChapter()->set(CHAPTER_DECK_EXP, 7);
        account->stageDeck.setLeader(account->heroes[0].get());
    }

    // Of both blocks one, and a building.
    static ServerMessage withRewards(ServerMessage message) {
        // An item has its id before its uid, while gear and buildings have the uid first.
        message.u8(1).u32(cells).u64(31).u32(2);
        message.u8(1).u64(32).u32(sword).u8(1).u32(0).u8(0);
        return message.u8(1).u64(33).u32(FIRST_BASE_BUILDING).u8(4).u8(0).u64(0);
    }

    // queue() compares id and amount only, so the bonus mark is taken from the lobby's own list.
    static std::vector<int> bonuses() {
        std::vector<int> amounts;
        for (const auto& reward : LobbyManager::Instance()->rewardQueue) {
            if (reward->bonus) amounts.push_back(reward->amount);
        }
        return amounts;
    }
};

TEST_F(StageReplies, AWonStageGivesItsRewardsAndOpensTheNext) {
    play(true);
    reply(success(Message::StageStartResult).u32(40).u8(2));
    EXPECT_EQ(account->getNowSubChapter()->get(STAGE_PLAYS), 2);
    EXPECT_EQ(account->histories[HISTORY_ELITE_STARTED], 1);
    // Counted during the battle. The win has to add them to the elite total.
    account->histories[HISTORY_STAGE_ZOMBIES] = 12;

    LobbyManager::Instance()->addReward(ITEM_JEWEL, 1, 0);  // of something before
    // Each stage has three bits, so the sixth begins at bit 5 * 3 = 15. Its 0b101 makes two stars,
    // and the three of the seventh stage must not be counted with them.
    const uint64_t stars = 0b101 << 15 | 0b111 << 18;
    // 0 stands for won. Then come the stars, gold, bonus gold, the totals of gold and jewels,
    // experience, bonus experience, level, experience within the level, and stamina. Level 3 and
    // 15 are taken over as sent, unlike in a sweep.
    reply(withRewards(success(Message::StageEndResult)
                          .u8(0)
                          .u64(stars)
                          .u32(300)
                          .u32(30)
                          .u32(5330)
                          .u32(60)
                          .u32(20)
                          .u32(4)
                          .u8(3)
                          .u32(15)
                          .u32(38)));

    EXPECT_EQ(queue(),
              (std::vector<Reward>{
                  {cells, 2}, {sword, 1}, {ITEM_GOLD, 30}, {ITEM_ACCOUNT_EXP, 4}, {ITEM_GOLD, 300}}));
    EXPECT_EQ(bonuses(), (std::vector{30, 4}));
    EXPECT_EQ(GameManager::Instance()->resultReward, (Reward{ITEM_GOLD, 300}));
    EXPECT_EQ(GameManager::Instance()->stars, 2);
    EXPECT_EQ(account->stars[1].elite, stars);
    EXPECT_EQ(account->stars[1].normal, 0);
    EXPECT_EQ(account->histories[HISTORY_ELITE_CLEARED], 1);
    EXPECT_EQ(account->histories[HISTORY_ELITE_ZOMBIES], 12);

    EXPECT_EQ(account->get(ACCOUNT_GOLD), 5330);
    EXPECT_EQ(account->get(ACCOUNT_JEWEL), 60);
    EXPECT_EQ(account->get(ACCOUNT_LEVEL), 3);
    EXPECT_EQ(account->get(ACCOUNT_EXP), 15);
    EXPECT_EQ(account->get(ACCOUNT_STAMINA), 38);
    EXPECT_EQ(account->heroes[0]->get(PLAYER_LEVEL), 2);  // the first level takes 6
    EXPECT_EQ(account->findBase(FIRST_BASE_BUILDING)->get(PLAYER_LEVEL), 4);
    EXPECT_EQ(account->getNowChapter()->currentStage, 6);
}

TEST_F(StageReplies, ALostStageOnlyTellsTheJewels) {
    play(false);
    // 1 stands for lost, and nothing but the jewel total follows.
    reply(success(Message::StageEndResult).u8(1).u32(60));
    EXPECT_EQ(account->get(ACCOUNT_JEWEL), 60);
    EXPECT_EQ(account->getNowChapter()->currentStage, 5);
    EXPECT_TRUE(queue().empty());
}

TEST_F(StageReplies, ASweepCorrectsTheTicketsHeld) {
    play(false);
    // Five tickets are added before each sweep, so the count must go from 5 down to 3, from 8 up
    // to 10, stay at 15, and fall from 20 to none.
    for (const int tickets : {3, 10, 15, 0}) {
        account->addItem(ITEM_SWEEP_TICKET, 5, 1);
        ServerMessage sweep = success(Message::StageAutoClearResult).u32(30).u32(tickets).u8(4);
        sweep.u32(300).u32(0).u32(5300).u32(20).u32(4).u8(9).u32(99).u32(31);
        // After the common blocks come a list of two and a list of one, each entry with a uid, a
        // byte and a 32-bit number.
        reply(withRewards(sweep).u8(2).u64(1).u8(1).u32(1).u64(2).u8(1).u32(1).u8(1).u64(3).u8(1).u32(1));
        EXPECT_EQ(account->getItemAmount(ITEM_SWEEP_TICKET), tickets);
    }
    EXPECT_EQ(queue(),
              (std::vector<Reward>{
                  {cells, 2}, {sword, 1}, {ITEM_GOLD, 300}, {ITEM_ACCOUNT_EXP, 4}, {ITEM_GOLD, 300}}));
    // The bonus gold was 0 and is not queued, so only the experience is marked.
    EXPECT_EQ(bonuses(), (std::vector{4}));
    EXPECT_EQ(account->getNowSubChapter()->get(STAGE_PLAYS), 4);
    EXPECT_EQ(account->get(ACCOUNT_GOLD), 5300);
    EXPECT_EQ(account->get(ACCOUNT_STAMINA), 31);
    EXPECT_EQ(account->get(ACCOUNT_LEVEL), 2);  // four sweeps gave 80, and the first level takes 50
}

TEST_F(StageReplies, ADeckMayBeUnfitWithoutAnError) {
    reply(ServerMessage(Message::DeckChangedResult).u16(255));
    reply(ServerMessage(Message::DeckChangedResult).u16(55));

    // A refused deck must not set off what was to follow its change, while the codes 255 and 55
    // above pass without a message.
    network->setPostAction([] { FAIL(); });
    network->busy = true;
    ServerMessage(Message::DeckChangedResult).u16(56).arrive();
    network->doNextAction();
    EXPECT_FALSE(network->busy);
    EXPECT_TRUE(PopupManager::Instance()->isVisible());
}

TEST_F(StageReplies, StarRewardsReplaceTheFormerOnesAlsoWhenRefused) {
    LobbyManager::Instance()->addReward(ITEM_JEWEL, 1, 0);
    reply(success(Message::RecvChapterStarRewardResult)
              .u32(3000)
              .u32(4000)
              .u32(0)
              .u8(1)
              .u32(cells)
              .u64(1)
              .u32(10));
    EXPECT_EQ(queue(), (std::vector<Reward>{{ITEM_GOLD, 3000}, {cells, 10}}));

    // The queue is emptied before the code of the answer counts, so a refusal leaves nothing of
    // the last rewards to show.
    network->setPostAction([] { FAIL(); });
    ServerMessage(Message::RecvChapterStarRewardResult).u16(89).arrive();
    EXPECT_TRUE(queue().empty());
}

TEST_F(StageReplies, TheWaitForStaminaBeginsWhenSomeIsMissing) {
    play(false);
    const int full = account->get(ACCOUNT_MAX_STAMINA);
    const auto start = [](int stamina) { return success(Message::StageStartResult).u32(stamina).u8(1); };
    // A win that keeps the stamina number but raises the level. The old maximum is then no longer
    // full, so a wait begins. This case stands last, because it changes the maximum that the
    // others rely on.
    ServerMessage nextLevel = success(Message::StageEndResult).u8(0).u64(0).u32(0).u32(0).u32(0).u32(0);
    nextLevel.u32(account->getExp(1)).u32(0).u8(2).u32(0).u32(full).u8(0).u8(0).u8(0);
    const struct {
        const char* what;
        int before;
        ServerMessage message;
        int wait;
    } cases[] = {
        {"a cost", full, start(full - 6), 300},
        {"another one", full - 6, start(full - 12), 200},
        {"less than was bought", full + 9, start(full + 3), 0},
        {"a level that holds more", full, nextLevel, 300},
    };
    for (const auto& c : cases) {
        account->set(ACCOUNT_STAMINA, c.before);
        // The running wait is 100 seconds old. A cost while already below the maximum keeps it,
        // 300 - 100 = 200, and only the step from full to less starts a new 300.
        account->timers[TIMER_STAMINA] = app::FTAddSec(app::FTGetNow(), -100);
        reply(c.message);
        EXPECT_EQ(account->checkStaminaTime(), c.wait) << c.what;
    }
}

// Else the countdown would end too early each time with a server that waits from the last cost on.
TEST_F(StageReplies, APointOfStaminaBeginsTheNextWaitWheneverItComes) {
    for (const int seconds : {100, 300, 420}) {
        account->set(ACCOUNT_STAMINA, 20);
        // The new wait counts from the notice. Moving the old start on by 300 would leave 180
        // seconds after 420, and 500 after 100.
        account->timers[TIMER_STAMINA] = app::FTAddSec(app::FTGetNow(), -seconds);
        notice(ServerMessage(Message::StminaUpdateNotify).u32(21));
        EXPECT_EQ(account->get(ACCOUNT_STAMINA), 21);
        EXPECT_EQ(account->checkStaminaTime(), 300) << seconds;
    }
}

TEST_F(StageReplies, StaminaAndResetsReachTheirPlace) {
    play(false);
    notice(ServerMessage(Message::StminaUpdateNotify).u32(12));
    EXPECT_EQ(account->get(ACCOUNT_STAMINA), 12);
    EXPECT_EQ(app::FT2ULL(account->timers[TIMER_STAMINA]), app::FT2ULL(app::FTGetNow()));

    reply(success(Message::StageClearResetResult).u32(70).u8(2));
    EXPECT_EQ(account->get(ACCOUNT_JEWEL), 70);
    EXPECT_EQ(account->getNowSubChapter()->get(STAGE_RESETS), 2);
}
