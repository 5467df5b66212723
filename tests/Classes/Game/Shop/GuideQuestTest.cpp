/*
 * Puts a quest number into the account, opens the guide panel and presses its action button, then
 * looks at where the player ends up. A completed quest pays its reward and moves the index on;
 * others lead to a stage, tab, building or shop, or leave the panel up. The account and lobby are
 * shared by the steps of a test, so a login has to come first.
 */
#include "Classes/Game/Heroes/LobbyHeroManager.h"
#include "Classes/Game/Heroes/LobbyUnitManager.h"
#include "Classes/Game/Home/LobbyMain.h"
#include "Classes/Game/Shop/LobbyGuideQuestManager.h"
#include "tests/fixtures/RewardScreenTest.h"

namespace {

class GuidePanel : public RewardScreenTest {
protected:
    LobbyGuideQuestManager& panel() const { return *lobby->screen<LobbyGuideQuestManager>(); }
    LobbyMain& home() const { return *lobby->screen<LobbyMain>(); }

    // Going home first gives every call the same start, whatever screen the last quest opened.
    void follow(int quest) {
        lobby->setState(LOBBY_HOME, false);
        account->guideQuestIndex = quest;
        lobby->doShowGuideQuest();
        panel().doButtonQuestAction();
    }
};

}  // namespace

TEST_F(GuidePanel, ADoneQuestPaysAndShowsTheNextOne) {
    logIn();
    account->doGuideQuestComplete(4);
    ASSERT_TRUE(settles());
    // Read after settling, so that the difference below holds the quest's reward alone.
    const int gold = account->get(ACCOUNT_GOLD);

    follow(4);
    ASSERT_TRUE(takesRewards(panel(), LobbyGuideQuestManager::STATE_SHOWN));
    EXPECT_EQ(account->get(ACCOUNT_GOLD), gold + 2000);
    EXPECT_EQ(account->guideQuestIndex, 5);
    EXPECT_EQ(lobby->state, LOBBY_GUIDE_QUEST);
    EXPECT_TRUE(label(account->guideQuest.description));

    frames(1);
    pressKey(platform::Key::Back);
    EXPECT_TRUE(reaches(LOBBY_HOME));
    expectSameAfterNewLogin();
}

TEST_F(GuidePanel, LeadsToStagesThatAreOpen) {
    server.order("cleared 1 12");
    logIn();
    const struct {
        int quest;
        int stage;  // -1: the panel stays
    } cases[] = {{1, 6}, {10, 9}, {17, 9}, {16, -1}, {28, -1}, {23, -1}, {0, -1}};
    for (const auto& c : cases) {
        follow(c.quest);
        EXPECT_EQ(lobby->state, c.stage < 0 ? LOBBY_GUIDE_QUEST : LOBBY_STAGE_SELECT) << c.quest;
        EXPECT_EQ(panel().subState, LobbyGuideQuestManager::STATE_SHOWN) << c.quest;
        // The checks below need a stage screen; for {16, -1} the panel is still up and no stage
        // was chosen.
        if (c.stage < 0) continue;
        EXPECT_EQ(account->getNowChapter()->currentStage, c.stage) << c.quest;
        EXPECT_EQ(lobby->currentScreen->returnState, LOBBY_HOME);
    }
}

TEST_F(GuidePanel, LeadsToTabsBuildingsAndTheShop) {
    logIn();
    follow(5);
    EXPECT_EQ(lobby->state, LOBBY_HEROES);
    EXPECT_EQ(lobby->screen<LobbyHeroManager>()->tab, LobbyHeroManager::TAB_SKILLS);

    follow(9);
    EXPECT_EQ(lobby->screen<LobbyUnitManager>()->tab, LobbyUnitManager::TAB_ENCHANT);
    EXPECT_TRUE(lobby->screen<LobbyUnitManager>()->selectedRecord->enchantBadge);

    // In the test above, after "cleared 1 12", the same quest leaves the panel up.
    follow(28);
    EXPECT_TRUE(account->eliteMode);

    follow(11);
    EXPECT_TRUE(reaches(LOBBY_SHOP));
    ASSERT_TRUE(settles());

    follow(2);
    EXPECT_EQ(lobby->state, LOBBY_HOME);
    ASSERT_TRUE(settles());
    EXPECT_EQ(account->findPlayer(600102)->workState, WORK_IDLE);

    follow(6);
    ASSERT_TRUE(home().selectedRecord());
    EXPECT_TRUE(home().selectedRecord()->upgradeBadge);
}
