/*
 * Checks which lobby tutorial the account chooses next. With false, checkTutorial() only leaves
 * its choice in pendingTutorial of LobbyManager, which due() reads; with true it starts the
 * tutorial in DialogueManager. The tests move the choice on by clearing stages, marking tutorials
 * as finished or doing by hand what a tutorial would teach. This state piles up within a test, so
 * its steps can't be reordered.
 */
#include "Classes/Game/Dialogue/DialogueManager.h"
#include "tests/fixtures/AccountTest.h"

class LobbyTutorialsTest : public AccountTest {
protected:
    // -1 when none is due.
    int due() {
        // Emptied first, so that the choice of an earlier call can't pass for a new one.
        LobbyManager::Instance()->pendingTutorial = TUTORIAL_NONE;
        account->checkTutorial(false);
        return LobbyManager::Instance()->pendingTutorial;
    }

    // Clears the stages below count and opens the one at count, which therefore has to exist in
    // the chapter. Later stages are left as they are.
    void clearStages(int count) {
        for (int stage = 0; stage < count; stage++)
            account->normalChapters[0].getSubChapter(stage)->set(STAGE_STATE, STAGE_CLEARED);
        account->normalChapters[0].getSubChapter(count)->set(STAGE_STATE, STAGE_OPEN);
    }

    void finish(std::initializer_list<int> tutorials) {
        for (const int tutorial : tutorials) account->setTutorialFinish(tutorial, true);
    }
};

TEST_F(LobbyTutorialsTest, ComeInTheirOrder) {
    // The rows share one account and build on each other: finishing one row's tutorial is what
    // lets the next row's come up.
    const struct {
        int clearedStages;
        int expected;
    } cases[] = {
        {0, TUTORIAL_EVENTS},     {0, TUTORIAL_BASE},         {0, TUTORIAL_NEXT_STAGE},
        {1, TUTORIAL_SKILL},      {2, TUTORIAL_GEAR},         {3, TUTORIAL_ENCHANT},
        {3, TUTORIAL_NEXT_STAGE}, {4, TUTORIAL_HEADQUARTERS}, {5, TUTORIAL_GEAR_GRADE},
        {5, TUTORIAL_EVOLUTION},  {5, TUTORIAL_NONE},
    };
    // For the evolution near the end, which isn't offered without its price.
    account->set(ACCOUNT_GOLD, 10'000);
    for (const auto& c : cases) {
        clearStages(c.clearedStages);
        EXPECT_EQ(due(), c.expected);
        // The tutorial for the next stage is never marked as finished, because it has to return:
        // it comes with no stage cleared and again with three.
        if (c.expected != TUTORIAL_NEXT_STAGE && c.expected != TUTORIAL_NONE) finish({c.expected});
    }

    // The world boss is opened first and still comes second, so the order of opening doesn't
    // decide.
    account->setBattleContentsOpen(CONTENT_WORLD_BOSS, true);
    account->setBattleContentsOpen(CONTENT_INFINITY, true);
    EXPECT_EQ(due(), TUTORIAL_INFINITY);
    finish({TUTORIAL_INFINITY});
    EXPECT_EQ(due(), TUTORIAL_WORLD_BOSS);
}

TEST_F(LobbyTutorialsTest, TheNextStageBecomesTheCurrentOne) {
    finish({TUTORIAL_EVENTS, TUTORIAL_BASE, TUTORIAL_SKILL, TUTORIAL_GEAR});
    clearStages(2);
    EXPECT_EQ(due(), TUTORIAL_NEXT_STAGE);
    // Even the call that starts nothing moves the current stage to the open one, here index 2.
    EXPECT_EQ(account->normalChapters[0].currentStage, 2);
}

TEST_F(LobbyTutorialsTest, WhatThePlayerHasDoneNeedsNone) {
    finish({TUTORIAL_EVENTS});
    // A storage at level 2 makes the base tutorial needless, so with one stage cleared the choice
    // falls on the skill tutorial although finish() never named the base.
    account->findGoldStorge(600001)->set(PLAYER_LEVEL, 2);
    clearStages(1);
    EXPECT_EQ(due(), TUTORIAL_SKILL);

    account->heroes[0]->skills[0].set(SKILL_LEVEL, 2);
    clearStages(3);
    account->findUnit(1014)->set(PLAYER_ENCHANT, 1);
    finish({TUTORIAL_GEAR});
    EXPECT_EQ(due(), TUTORIAL_NEXT_STAGE);
    // finish() wasn't called for this one; the enchanted unit is enough for it to count as
    // finished.
    EXPECT_TRUE(account->getTutorialFinish(TUTORIAL_ENCHANT));

    clearStages(4);
    // An upgrade that is still running already stands for the headquarters tutorial.
    account->findPlayer(OBJECT_OWN_BASE)->upgrading = true;
    EXPECT_EQ(due(), TUTORIAL_NEXT_STAGE);
}

TEST_F(LobbyTutorialsTest, TheEvolutionWaitsForItsGold) {
    finish({TUTORIAL_EVENTS, TUTORIAL_BASE, TUTORIAL_SKILL, TUTORIAL_GEAR, TUTORIAL_ENCHANT,
            TUTORIAL_GEAR_GRADE});
    clearStages(5);
    finish({TUTORIAL_HEADQUARTERS});
    const int price = account->findUnit(1013)->getEvolutionCost();
    // One gold short gives no tutorial at all, since the others of this stage are finished. The
    // exact price is enough.
    account->set(ACCOUNT_GOLD, price - 1);
    EXPECT_EQ(due(), TUTORIAL_NONE);
    account->set(ACCOUNT_GOLD, price);
    EXPECT_EQ(due(), TUTORIAL_EVOLUTION);
}

TEST_F(LobbyTutorialsTest, SomeNeverRun) {
    // These read as finished on an account that has finished nothing, while their neighbours below
    // don't.
    for (const int tutorial : {14, 17, 24, 29}) EXPECT_TRUE(account->getTutorialFinish(tutorial));
    for (const int tutorial : {13, 18, 23, 30}) EXPECT_FALSE(account->getTutorialFinish(tutorial));
}

TEST_F(LobbyTutorialsTest, OnlyOneRunsAtATime) {
    finish({TUTORIAL_EVENTS});
    account->units[0]->set(PLAYER_OWNED, 1);
    // Fills the deck, so that starting the tutorial can be seen to empty slot 1.
    account->stageDeck.setSlot();
    ASSERT_NE(account->stageDeck.getSlot(1), nullptr);
    account->eliteMode = account->eliteChoice[0] = true;
    EXPECT_EQ(due(), TUTORIAL_NONE);  // waits for the normal set

    // Started directly, the tutorial runs despite the elite mode. It also empties the slot and
    // takes back the chapter's elite choice.
    account->checkTutorial(true);
    EXPECT_TRUE(DialogueManager::Instance()->isTutorialRunning());
    EXPECT_EQ(DialogueManager::Instance()->getDialogueId(), TUTORIAL_BASE);
    EXPECT_EQ(account->stageDeck.getSlot(1), nullptr);
    EXPECT_FALSE(account->eliteChoice[0]);

    account->eliteMode = false;
    // Now the running dialogue alone holds the next one back, until release() ends it.
    EXPECT_EQ(due(), TUTORIAL_NONE);
    DialogueManager::Instance()->release();
    EXPECT_EQ(due(), TUTORIAL_BASE);
}
