/*
 * Covers the main quests, the guide quests and what is reported about them to the lobby and the
 * game service. A main quest's step selects its code, target and texts from the "main_quest"
 * table, and checkClearMainQuest() compares the target with what the account has, optionally
 * announcing the quest. Guide quests are a single chain, moved on by index when their reward
 * comes. Most tests set the counted values directly and then ask for the result.
 */
#include "net/NetworkManager.h"
#include "platform/sdk/PlayGames.h"
#include "tests/fixtures/AccountTest.h"

// The sample's main quests have three steps each; that of the account's level asks for
// level 5, then 10 and 20.
class QuestsTest : public AccountTest {
protected:
    // Gives a reference into the account's list, so changes reach the account. A missing type
    // fails the test but still returns the first quest, which lets the test go on.
    MainQuestInfo& quest(eAchieveType type) {
        for (MainQuestInfo& quest : account->mainQuests) {
            if (quest.number == type) return quest;
        }
        ADD_FAILURE() << "no quest of type " << type;
        return account->mainQuests.at(0);
    }

    // Changing the step alone would leave the code, target and texts of the former one;
    // setMainQuestData() fills them in anew.
    void setStep(eAchieveType type, int step) {
        quest(type).step = step;
        account->setMainQuestData(KSExcel("main_quest"), quest(type));
    }
};

TEST_F(QuestsTest, AChainShowsItsStepAndStaysAtItsLast) {
    ASSERT_EQ(account->mainQuests.size(), 19u);
    const struct {
        int step;
        int code;
        int target;
        const char* title;
    } cases[] = {
        {0, 80301, 5, " Step 1"},
        {1, 80302, 10, " Step 2"},
        {2, 80303, 20, " Step 3"},
        {3, 80303, 20, " Step 3"},
    };
    // Above all three targets, so in the loop only the step decides whether the quest is
    // fulfilled.
    account->set(ACCOUNT_LEVEL, 50);
    for (const auto& c : cases) {
        setStep(ACHIEVE_ACCOUNT_LEVEL, c.step);
        const MainQuestInfo& level = quest(ACHIEVE_ACCOUNT_LEVEL);
        EXPECT_EQ(level.code, c.code);
        EXPECT_EQ(level.target, c.target);
        EXPECT_TRUE(level.title.ends_with(c.title)) << level.title;
        EXPECT_NE(level.goalText.find(std::to_string(c.target)), std::string::npos) << level.goalText;
        // Step 3 is one past the last. It still shows code 80303 and target 20, but is no longer
        // fulfilled, although level 50 would be enough.
        EXPECT_EQ(account->checkClearMainQuest(level), c.step < 3);
    }
}

TEST_F(QuestsTest, AStepNeedsItsAccountLevelAndItsTarget) {
    setStep(ACHIEVE_STAGE_NORMAL, 1);  // 20 stages, from level 5
    // Meets the target exactly, so that at level 4 only the account's level stands in the way.
    account->addHistories(HISTORY_NORMAL_CLEARED, 20);
    account->set(ACCOUNT_LEVEL, 4);
    EXPECT_FALSE(account->checkClearMainQuest(ACHIEVE_STAGE_NORMAL, false));
    account->set(ACCOUNT_LEVEL, 5);
    EXPECT_TRUE(account->checkClearMainQuest(ACHIEVE_STAGE_NORMAL, false));
    // Takes one back, which leaves 19 of the 20 stages.
    account->addHistories(HISTORY_NORMAL_CLEARED, -1);
    EXPECT_FALSE(account->checkClearMainQuest(ACHIEVE_STAGE_NORMAL, false));
}

TEST_F(QuestsTest, ProgressIsCountedByTheGoal) {
    for (auto& unit : account->units) unit->set(PLAYER_OWNED, 0);
    for (int i = 0; i < 3; i++) {
        // Two units are owned at level 3. The third has level 10 but isn't owned, so it must not
        // count.
        account->units[i]->set(PLAYER_OWNED, i < 2);
        account->units[i]->set(PLAYER_LEVEL, i < 2 ? 3 : 10);
    }
    account->findUnit(OBJECT_OWN_BASE)->set(PLAYER_OWNED, 1);  // no army unit
    account->set(ACCOUNT_GEAR_EXPANSIONS, 2);
    account->guildPresentCount = 7;

    // Levels count from the first one up: two units at level 3 make 2 * (3 - 1) = 4.
    EXPECT_EQ(account->getAddDescMainQuest(quest(ACHIEVE_UNIT_LEVELS)), "(4/10)");
    EXPECT_EQ(account->getAddDescMainQuest(quest(ACHIEVE_UNITS)), "(2/5)");
    // Two expansions of five slots each.
    EXPECT_EQ(account->getAddDescMainQuest(quest(ACHIEVE_INVENTORY)), "(10/5)");  // in slots
    EXPECT_EQ(account->getAddDescMainQuest(quest(ACHIEVE_GUILD_PRESENTS)), "(7/3)");

    MainQuestInfo unknown;
    // A number without a goal to count gives an empty text.
    unknown.number = 20;
    EXPECT_EQ(account->getAddDescMainQuest(unknown), "");
}

TEST_F(QuestsTest, TwoGoalsAreNeverFulfilled) {
    // Far more than a goal would ask for, so missing progress can't be the reason that these two
    // stay unfulfilled.
    account->addHistories(HISTORY_WARIGARI, 1000);
    account->guildSkillCount = 1000;
    EXPECT_FALSE(account->checkClearMainQuest(ACHIEVE_WARIGARI, false));
    EXPECT_FALSE(account->checkClearMainQuest(ACHIEVE_GUILD_SKILLS, false));
    EXPECT_NE(quest(ACHIEVE_WARIGARI).title, "");
}

TEST_F(QuestsTest, AFulfilledQuestIsAnnouncedOnce) {
    auto& messages = LobbyManager::Instance()->questMessages;
    account->set(ACCOUNT_LEVEL, 5);
    // With false the call only answers; with true it also puts a message into the lobby, and just
    // the first time.
    account->checkClearMainQuest(ACHIEVE_ACCOUNT_LEVEL, false);
    EXPECT_TRUE(messages.empty());
    account->checkClearMainQuest(ACHIEVE_ACCOUNT_LEVEL, true);
    account->checkClearMainQuest(ACHIEVE_ACCOUNT_LEVEL, true);
    ASSERT_EQ(messages.size(), 1u);
    EXPECT_EQ(messages[0]->text, quest(ACHIEVE_ACCOUNT_LEVEL).title + " " + graphics->getStrData(227));

    // It stays announced when the game starts again.
    quest(ACHIEVE_ACCOUNT_LEVEL).announced = false;
    // The flag was cleared in memory alone, so it can only come back from the progress file.
    // Announcing a quest therefore has to save it.
    account->loadForNet();
    EXPECT_TRUE(quest(ACHIEVE_ACCOUNT_LEVEL).announced);
}

TEST_F(QuestsTest, TheGameServiceGetsOnlyNewSteps) {
    // Two steps count as reported already. Asking for 2 sends nothing, and asking for 5 sends the
    // difference, 3.
    account->platformAchieves[ACHIEVE_ACCOUNT_LEVEL].steps = 2;
    account->requestAchievements(ACHIEVE_ACCOUNT_LEVEL, 2);
    account->requestAchievements(ACHIEVE_ACCOUNT_LEVEL, 5);
    // Nothing else was counted here, so of the two submissions below only one leaves a score.
    account->addHistories(HISTORY_ELITE_ZOMBIES, 40);
    account->submitLeaderBoardScore(1);
    account->submitLeaderBoardScore(2);

    const platform::PlayGames& service = platform::PlayGames::Instance();
    EXPECT_EQ(service.achievements, (std::map<std::string, int>{{"ACCOUNT_LEVELUP", 3}}));
    EXPECT_EQ(service.scores, (std::map<std::string, int64_t>{{"ZOMBIE_KILL_ELITE", 40}}));
}

TEST_F(QuestsTest, GuideQuestsComeOneAfterTheOther) {
    account->setGuideQuest();
    EXPECT_NE(account->guideQuest.name, "");
    EXPECT_GT(account->guideQuest.reward.amount, 0);

    // A copy, because the reward below replaces the guide quest with the next one.
    const std::string first = account->guideQuest.description;
    account->doNetGuideQuestCompleteOk();
    // The reward, not the completion, moves the index on, clears the pending mark and loads the
    // next quest.
    account->doNetGuideQuestRewardOk();
    EXPECT_EQ(account->guideQuestIndex, 1);
    EXPECT_FALSE(account->guideQuestPending);
    EXPECT_NE(account->guideQuest.description, first);

    // The last quest has index 31. Taking its reward leaves the index at 32, which means that the
    // chain is done.
    account->guideQuestIndex = 31;
    EXPECT_FALSE(account->isMaxGuideQuest());
    account->doNetGuideQuestRewardOk();
    EXPECT_TRUE(account->isMaxGuideQuest());
}

TEST_F(QuestsTest, OnlyTheCurrentGuideQuestIsReported) {
    // The continuation of a request that was sent marks the quest as done.
    const auto report = [this](int id) {
        // Drops any earlier continuation. When the call below ignores its id, doNextAction() then
        // has nothing to run and the quest stays as it was.
        NetworkManager::Instance()->setPostAction(nullptr);
        account->doGuideQuestComplete(id);
        NetworkManager::Instance()->doNextAction();
    };
    report(3);
    EXPECT_FALSE(account->guideQuestPending);
    report(0);
    EXPECT_TRUE(account->guideQuestPending);

    // Past the end of the chain even the id that matches the index is ignored.
    account->guideQuestIndex = 32;
    account->guideQuestPending = false;
    report(32);
    EXPECT_FALSE(account->guideQuestPending);
}
