/*
 * Checks what experience, levels and time open to the player. Most tests put the account at a
 * level with setLevel(), which also runs setAccount(), and then read the stats, flags and opened
 * contents that follow from it. Tests of daily limits move the stopped clock with setTime() and
 * ask canBattleContents(), which also refills entries when their time has come.
 */
#include "tests/fixtures/AccountTest.h"

// In the sample, level 1 takes 50 experience and level 2 120; level 6 has a new grade and
// level 50 is the last.
class AccountLevelTest : public AccountTest {
protected:
    // Writes both values as they are; setAccount() then works out what depends on them, and may
    // itself raise the level.
    void setLevel(int level, int exp) {
        account->set(ACCOUNT_LEVEL, level);
        account->set(ACCOUNT_EXP, exp);
        account->setAccount();
    }
};

TEST_F(AccountLevelTest, RisesByOneLevelAtATime) {
    setLevel(1, 250);
    // Level 1 takes 50 of the 250. The 200 left would pay the 120 of level 2 as well, but one call
    // rises only once.
    EXPECT_EQ(account->get(ACCOUNT_LEVEL), 2);
    EXPECT_EQ(account->get(ACCOUNT_EXP), 200);
    EXPECT_EQ(account->get(ACCOUNT_MAX_STAMINA), 62);

    setLevel(50, 1'000'000);
    EXPECT_EQ(account->get(ACCOUNT_LEVEL), 50);
    // The last level uses up no experience, however much there is.
    EXPECT_EQ(account->get(ACCOUNT_EXP), 1'000'000);
    EXPECT_EQ(account->get(ACCOUNT_GRADE), 9);

    setLevel(200, 0);  // the table doesn't know it
    EXPECT_EQ(account->get(ACCOUNT_LEVEL), 200);
    // Still the grade of level 50, set just before.
    EXPECT_EQ(account->get(ACCOUNT_GRADE), 9);
}

TEST_F(AccountLevelTest, TellsWhatTheExperienceDid) {
    setLevel(1, 10);
    EXPECT_FALSE(account->addAccountExp(20));
    EXPECT_EQ(account->expPerSecond, 20);
    EXPECT_FALSE(account->levelUp);

    // 30 + 25 is 55: 50 fill level 1 and 5 are carried into level 2. Only the 20 that were missing
    // count as gained up to the new level.
    EXPECT_TRUE(account->addAccountExp(25));
    EXPECT_TRUE(account->levelUp);
    EXPECT_EQ(account->expPerSecond, 20);  // up to the new level
    EXPECT_EQ(account->expBefore, 30);
    EXPECT_EQ(account->levelBefore, 1);
    EXPECT_EQ(account->get(ACCOUNT_EXP), 5);

    setLevel(5, 0);
    EXPECT_TRUE(account->addAccountExp(450));
    // Level 6 brings a new grade, which is reported in place of the level.
    EXPECT_TRUE(account->gradeUp);
    EXPECT_FALSE(account->levelUp);
}

TEST_F(AccountLevelTest, ALevelOpensBuildings) {
    PlayerInfo* const storage = account->findGoldStorge(600103);
    setLevel(11, 0);
    // Emptied, so that the time found below must come from the building's opening.
    account->timers[TIMER_GOLD_HARVEST] = {};
    ASSERT_EQ(storage->get(PLAYER_OWNED), 0);
    account->addAccountExp(1650);
    EXPECT_EQ(account->openContents, (std::vector{600103, 6007}));
    EXPECT_EQ(storage->get(PLAYER_OWNED), 1);
    EXPECT_TRUE(storage->isNew);
    EXPECT_EQ(account->getRemainTime(TIMER_GOLD_HARVEST), 21600);
}

TEST_F(AccountLevelTest, AnItemThatFreesAUnitIsShown) {
    PlayerInfo* const unit = account->findUnit(1014);
    ASSERT_EQ(unit->get(PLAYER_OWNED), 0);
    const auto [item, required] =
        std::pair(unit->levelUp.items.at(0).itemId, unit->levelUp.items[0].required);
    // One short of what the unit needs. The item goes both into the account and into the lobby's
    // rewards before checkRewardOpen() is asked.
    account->addItem(item, required - 1, 0);
    LobbyManager::Instance()->addReward(item, required - 1, 0);
    account->checkRewardOpen();
    EXPECT_TRUE(account->openContents.empty());

    account->addItem(item, 1, 0);
    LobbyManager::Instance()->addReward(item, 1, 0);
    account->checkRewardOpen();
    EXPECT_EQ(account->openContents, std::vector{1014});
}

TEST_F(AccountLevelTest, BattlesOpenAndStayOpen) {
    EXPECT_FALSE(account->getBattleContentsOpen(CONTENT_HERO_BATTLE));
    EXPECT_EQ(account->getBattleContentsOpenLevel(CONTENT_HERO_BATTLE), 5);
    // Reaching level 5 opens the battle, and falling back to 1 doesn't close it.
    setLevel(5, 0);
    setLevel(1, 0);
    EXPECT_TRUE(account->getBattleContentsOpen(CONTENT_HERO_BATTLE));
    EXPECT_FALSE(account->getBattleContentsOpen(CONTENT_INFINITY));

    // No such content: opening it has no effect, and its level reads 0.
    account->setBattleContentsOpen(123, true);
    EXPECT_FALSE(account->getBattleContentsOpen(123));
    EXPECT_EQ(account->getBattleContentsOpenLevel(123), 0);
}

TEST_F(AccountLevelTest, ABattleNeedsEntriesWhichADayBringsBack) {
    setLevel(50, 0);
    account->setTutorialFinish(TUTORIAL_HERO_BATTLE, true);
    const struct {
        BATTLE_CONTENTS content;
        eTimer timer;
        eAccountStat left;
        int perDay;
    } cases[] = {
        {CONTENT_HERO_BATTLE, TIMER_HERO_BATTLE, ACCOUNT_HERO_BATTLE_LEFT, 3},
        {CONTENT_BOSS_DUNGEON, TIMER_BOSS_DUNGEON, ACCOUNT_BOSS_DUNGEON_LEFT, 3},
        {CONTENT_WARIGARI, TIMER_WARIGARI, ACCOUNT_WARIGARI_LEFT, 3},
        {CONTENT_CAMP_BATTLE, TIMER_CAMP_BATTLE, ACCOUNT_CAMP_TICKETS, 10},
    };
    // Each round goes back to 23:00 of the first day, uses up the entries and crosses midnight.
    for (const auto& c : cases) {
        SCOPED_TRACE(c.content);
        setTime(23, 0);
        account->setRemainTime(c.timer);
        account->set(c.left, 0);
        EXPECT_FALSE(account->canBattleContents(c.content));

        setTime(0, 0, 0, 1);
        EXPECT_TRUE(account->canBattleContents(c.content));
        EXPECT_EQ(account->get(c.left), c.perDay);
        // Asked again on the same day, it must leave the 1 alone instead of refilling to the day's
        // number.
        account->set(c.left, 1);
        EXPECT_TRUE(account->canBattleContents(c.content));
        EXPECT_EQ(account->get(c.left), 1);
    }

    // Level and entries still suffice here, so only the unfinished tutorial can refuse.
    account->setTutorialFinish(TUTORIAL_HERO_BATTLE, false);
    EXPECT_FALSE(account->canBattleContents(CONTENT_HERO_BATTLE));
    EXPECT_FALSE(account->canBattleContents(CONTENT_OTHER));
}

TEST_F(AccountLevelTest, TheWorldBossComesBackAtHalfPastTwo) {
    setLevel(50, 0);
    account->set(ACCOUNT_WORLD_BOSS_LEFT, 0);
    setTime(2, 29, 59, 1);
    EXPECT_FALSE(account->canBattleContents(CONTENT_WORLD_BOSS));
    setTime(2, 30, 0, 1);
    EXPECT_TRUE(account->canBattleContents(CONTENT_WORLD_BOSS));
}

TEST_F(AccountLevelTest, InfinityNeedsAHeroWithUsesLeft) {
    setLevel(50, 0);
    // One hero with a use left would be enough, so all of them are used up.
    for (auto& hero : account->heroes) {
        hero->infinityUses = 5;
        hero->infinityLastUse = app::FTGetNow();
    }
    EXPECT_FALSE(account->canBattleContents(CONTENT_INFINITY));
    setTime(16, 0, 1);  // the next third of the day
    EXPECT_TRUE(account->canBattleContents(CONTENT_INFINITY));
}

TEST_F(AccountLevelTest, VipLevelsRaiseTheDaysLimits) {
    account->addVIPExp(99);
    EXPECT_EQ(account->get(ACCOUNT_VIP_LEVEL), 0);
    EXPECT_EQ(account->get(ACCOUNT_FINISH_MAX), 3);
    // 99 + 2 is 101: level 1 takes 100, and 1 is left over.
    account->addVIPExp(2);
    EXPECT_EQ(account->get(ACCOUNT_VIP_LEVEL), 1);
    EXPECT_EQ(account->get(ACCOUNT_VIP_EXP), 1);
    EXPECT_EQ(account->get(ACCOUNT_FINISH_MAX), 4);

    // A level beyond the table keeps the limit that was set last.
    account->set(ACCOUNT_VIP_LEVEL, 99);
    account->setVIP(false);
    EXPECT_EQ(account->get(ACCOUNT_FINISH_MAX), 4);
}
