/*
 * Turns stored progress and won stages into the states of chapters and stages, and checks them.
 * loadChapters() hands a made-up login packet to setChapterDataForNet(), and lastCleared and stars
 * must be filled before it because the states are derived from them. win() goes the other way and
 * plays one stage through setNextStage(). statesOf() shows the result as digits, where 0 is
 * closed, 1 open and 2 cleared.
 */
#include "net/Messages.h"
#include "tests/fixtures/AccountTest.h"
#include "tests/fixtures/ServerMessage.h"

// The sample has 20 stages in each set of its first two chapters.
class ChaptersTest : public AccountTest {
protected:
    // The account's chapters as the login brings them: each stage played three times
    // today and reset once.
    void loadChapters() {
        ServerMessage message(Message::MigrateInResult);
        // Each pair is the plays and then the resets of one stage, which come back as STAGE_PLAYS
        // 3 and STAGE_RESETS 1.
        for (int stage = 0; stage < 400; stage++) message.u8(3).u8(1);
        BInPacket packet = message.received();
        for (int chapter = 0; chapter < account->chapters; chapter++)
            account->setChapterDataForNet(packet, chapter);
    }

    // "22221000" and so on.
    static std::string statesOf(ChapterInfo& chapter, int first, int count) {
        std::string states;
        for (int stage = first; stage < first + count; stage++)
            states += std::to_string(chapter.getSubChapter(stage)->get(STAGE_STATE));
        return states;
    }

    // The chapter has to be set first, because getNowChapter() picks by it, and by eliteMode too.
    // No check is made that the stage is open, so tests can win any stage directly.
    void win(int chapter, int stage) {
        account->set(ACCOUNT_CHAPTER, chapter);
        account->getNowChapter()->currentStage = stage;
        account->setNextStage();
    }
};

TEST_F(ChaptersTest, TheLastClearedStageTellsWhatIsOpen) {
    // One number covers both sets of a chapter: -1 is nothing, 0 to 19 are the normal stages, and
    // from 20 on come the elite ones. So 21 is the elite stage at index 1, which gives "2210"
    // there. Clearing 19 opens the first elite stage and the next chapter together.
    const struct {
        int lastCleared;
        const char* firstStages;
        const char* lastStages;
        const char* eliteStages;
        bool nextChapter;
    } cases[] = {
        {-1, "1000", "0000", "0000", false}, {1, "2210", "0000", "0000", false},
        {18, "2222", "2221", "0000", false}, {19, "2222", "2222", "1000", true},
        {21, "2222", "2222", "2210", true},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.lastCleared);
        // Drops what the former case left behind, so it must come before lastCleared is set.
        account->init();
        account->lastCleared[0] = c.lastCleared;
        loadChapters();
        EXPECT_EQ(statesOf(account->normalChapters[0], 0, 4), c.firstStages);
        EXPECT_EQ(statesOf(account->normalChapters[0], 16, 4), c.lastStages);
        EXPECT_EQ(statesOf(account->eliteChapters[0], 0, 4), c.eliteStages);
        EXPECT_EQ(account->normalChapters[1].get(CHAPTER_OPEN), c.nextChapter);
        EXPECT_EQ(statesOf(account->normalChapters[1], 0, 2), c.nextChapter ? "10" : "00");
    }
    EXPECT_EQ(account->eliteChapters[1].getSubChapter(19)->get(STAGE_PLAYS), 3);
    EXPECT_EQ(account->eliteChapters[1].getSubChapter(19)->get(STAGE_RESETS), 1);
}

TEST_F(ChaptersTest, EachSetHasItsOwnStars) {
    account->lastCleared[0] = 20;
    // The normal set comes first, then the elite one, with three bits for each stage from the
    // lowest up. 0b100'011 gives stage 0 its first two stars and stage 1 its third, three in all;
    // 0b110 gives elite stage 0 two.
    account->stars[0] = {0b100'011, 0b110};
    loadChapters();
    EXPECT_EQ(account->normalChapters[0].get(CHAPTER_STARS), 3);
    // 20 stages with three stars each.
    EXPECT_EQ(account->normalChapters[0].get(CHAPTER_MAX_STARS), 60);
    EXPECT_EQ(account->normalChapters[0].getSubChapter(1)->get(STAGE_STAR + 2), 1);
    EXPECT_EQ(account->eliteChapters[0].get(CHAPTER_STARS), 2);

    EXPECT_TRUE(account->GetStageClearGrade(0, 1, 2));
    EXPECT_FALSE(account->GetStageClearGrade(0, 0, 2));
    account->setChapterStarReward(2, 1, true);
    EXPECT_TRUE(account->IsRecvChapterStarReward(2, 1));
    EXPECT_FALSE(account->IsRecvChapterStarReward(2, 0));

    // The same questions now go to the elite set. Stage 0 has its third star there and stage 1 has
    // none, and the reward taken in the normal set doesn't count.
    account->eliteMode = true;
    EXPECT_FALSE(account->GetStageClearGrade(0, 1, 2));
    EXPECT_TRUE(account->GetStageClearGrade(0, 0, 2));
    EXPECT_FALSE(account->IsRecvChapterStarReward(2, 1));
}

TEST_F(ChaptersTest, AWinOpensWhatComesNext) {
    loadChapters();
    ChapterInfo& first = account->normalChapters[0];
    win(0, 0);
    EXPECT_TRUE(account->firstClear);
    EXPECT_EQ(statesOf(first, 0, 3), "210");
    EXPECT_EQ(first.currentStage, 1);

    win(0, 0);  // again
    EXPECT_FALSE(account->firstClear);
    EXPECT_EQ(statesOf(first, 0, 3), "210");
    // Only a first clear moves on to the next stage; a repeated one stays where it was played.
    EXPECT_EQ(first.currentStage, 0);

    win(0, 19);
    ChapterInfo& second = account->normalChapters[1];
    EXPECT_TRUE(LobbyManager::Instance()->newChapter);
    // The set has no stage after index 19, so the current one stays.
    EXPECT_EQ(first.currentStage, 19);
    EXPECT_EQ(statesOf(account->eliteChapters[0], 0, 2), "10");
    EXPECT_EQ(second.get(CHAPTER_OPEN), 1);
    EXPECT_FALSE(second.newChapterShown);
    EXPECT_EQ(statesOf(second, 0, 2), "10");

    account->eliteMode = true;
    win(0, 0);
    // The flag was still up from the win at stage 19, so this win has to take it down again.
    EXPECT_FALSE(LobbyManager::Instance()->newChapter);
    EXPECT_EQ(statesOf(account->eliteChapters[0], 0, 3), "210");
}

TEST_F(ChaptersTest, UnreleasedChaptersStayClosed) {
    loadChapters();
    // The index of the last chapter that may open. Winning its last stage still opens its elite
    // set, but not the chapter at index 2.
    ASSERT_EQ(account->lastReleasedChapter, 1);
    win(1, 19);
    EXPECT_FALSE(LobbyManager::Instance()->newChapter);
    EXPECT_EQ(account->normalChapters[2].get(CHAPTER_OPEN), 0);
    EXPECT_EQ(statesOf(account->eliteChapters[1], 0, 2), "10");
}

TEST_F(ChaptersTest, AStageCodeNamesItsSetChapterAndStage) {
    account->lastCleared[0] = 21;
    account->lastCleared[1] = 2;
    loadChapters();
    // Two digits each for the set, the chapter and the stage, the last two counted from 1. 170203
    // is normal, chapter 2, stage 3, which is index 2 and just cleared by lastCleared[1] = 2;
    // 180102 is the elite stage at index 1, cleared by 21. An unknown set, and chapters or stages
    // of 0 or beyond the end, read as not cleared.
    const struct {
        int code;
        bool clear;
    } cases[] = {
        {170120, true},  {170203, true},  {170204, false}, {180102, true},  {180103, false}, {190101, false},
        {170100, false}, {170121, false}, {170001, false}, {171101, false}, {0, false},
    };
    for (const auto& c : cases) EXPECT_EQ(account->isChapterStageClear(c.code), c.clear) << c.code;
}
