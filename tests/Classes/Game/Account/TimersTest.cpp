/*
 * Checks the account's timers against a clock that the tests set by hand. A timer is stamped at
 * one moment, the clock is moved to another, and the seconds left or their effects are compared:
 * chests that are free again, charges that come back, shops that close. Stamping moves the clock
 * too, so the time to be examined has to be set after the last stamp.
 */
#include "tests/fixtures/AccountTest.h"

class TimersTest : public AccountTest {
protected:
    struct Moment {
        int hour;
        int minute = 0;
        int second = 0;
        int day = 0;  // after 2026-03-02
    };

    static void setNow(Moment now) { setTime(now.hour, now.minute, now.second, now.day); }
    void stamp(int timer, Moment moment) {
        setNow(moment);
        account->setRemainTime(timer);
    }
};

TEST_F(TimersTest, TellTheSecondsLeft) {
    constexpr Moment yesterday{23, 59, 59, -1};
    // The groups differ in what ends the wait. The guild action is stamped at 23:59:59 and read at
    // 1:00, so 3601 of its 86400 seconds are gone and 82799 remain. The infinity timer ignores its
    // stamp and counts to the next of 0:00, 8:00 and 16:00. Attendance runs twelve hours from its
    // stamp: 1:00 read at 12:00 leaves 3600.
    const struct {
        Moment now;
        Moment stamp;
        int timer;
        int expected;
    } cases[] = {
        // Once in each half of the day.
        {{11, 59, 59}, {8}, TIMER_UNIT_CHEST, 1},
        {{12}, {8}, TIMER_UNIT_CHEST, 43200},
        {{0}, yesterday, TIMER_GEAR_CHEST, -1},

        // Once a day.
        {{0}, yesterday, TIMER_HERO_BATTLE, -1},
        {{1}, {0}, TIMER_HERO_BATTLE, 82800},
        {{23, 59, 59}, {23}, TIMER_DAILY_QUEST, 1},
        {{1}, {0}, TIMER_DAILY_CHARGES, 82800},
        {{1}, {0}, TIMER_BOSS_DUNGEON, 82800},
        {{1}, {0}, TIMER_DAILY_COUNT, 82800},
        {{1}, {0}, TIMER_WARIGARI, 82800},
        {{1}, {0}, TIMER_CAMP_BATTLE, 82800},
        {{1}, {0}, TIMER_GUILD_SUPPORT, 82800},

        // Since the stamp.
        {{12, 30}, {12}, TIMER_SUPPLY_SHOP, 0},
        {{12, 30, 1}, {12}, TIMER_JEWEL_EVENT_SHOP, -1},
        {{13}, {12}, TIMER_BATTLE_COIN_SHOP, 18000},
        {{13}, {12}, TIMER_WORLD_BOSS_SHOP, 18000},
        {{13}, {12}, TIMER_GUILD_SHOP, 18000},
        {{13}, {12}, TIMER_GOLD_HARVEST, 18000},
        {{1}, yesterday, TIMER_GUILD_ACTION, 82799},

        // By the clock alone.
        {{2, 30}, yesterday, TIMER_WORLD_BOSS, 0},
        {{2, 30, 1}, yesterday, TIMER_WORLD_BOSS, 86399},
        {{7, 59, 59}, yesterday, TIMER_INFINITY, 1},
        {{8}, yesterday, TIMER_INFINITY, 28800},
        {{23}, yesterday, TIMER_INFINITY, 3600},

        {{12}, {1}, TIMER_ATTENDANCE, 3600},
        {{12}, yesterday, TIMER_ATTENDANCE, -1},
        {{12}, {12}, TIMER_GOLD_STORAGE, 0},
    };
    for (const auto& c : cases) {
        stamp(c.timer, c.stamp);
        setNow(c.now);
        EXPECT_EQ(account->getRemainTime(c.timer), c.expected)
            << "timer " << c.timer << " at " << c.now.hour << ":" << c.now.minute << ":" << c.now.second;
    }
    EXPECT_EQ(account->getRemainTime(TIMERS), 0);
    EXPECT_EQ(account->getRemainTime(-1), 0);
}

TEST_F(TimersTest, AStampThatNeverWasIsLongAgo) {
    // With cleared stamps the two kinds part: a daily timer answers a flat -1, while one that runs
    // from its stamp goes on counting below zero. Code that asks whether the time is up must test
    // the sign, not compare with -1.
    account->timers = {};
    EXPECT_EQ(account->getRemainTime(TIMER_HERO_BATTLE), -1);
    EXPECT_LT(account->getRemainTime(TIMER_SUPPLY_SHOP), -1'000'000);
}

TEST_F(TimersTest, StaminaGrowsUntilItIsFull) {
    stamp(TIMER_STAMINA, {12});
    // A point takes five minutes, so one second is left here. The value is set one below the
    // maximum because a full one has no wait and gives 0.
    setNow({12, 4, 59});
    account->set(ACCOUNT_STAMINA, account->get(ACCOUNT_MAX_STAMINA) - 1);
    EXPECT_EQ(account->checkStaminaTime(), 1);

    account->add(ACCOUNT_STAMINA, 1);
    EXPECT_EQ(account->checkStaminaTime(), 0);
}

TEST_F(TimersTest, AChestIsFreeInEachHalfOfTheDay) {
    const struct {
        Moment opened;
        Moment now;
        bool free;
    } cases[] = {
        {{11}, {11, 59, 59}, false}, {{11}, {12}, true}, {{12}, {23, 59, 59}, false},
        {{23}, {0, 0, 0, 1}, true},  {{0}, {11}, false},
    };
    for (const auto& c : cases) {
        stamp(TIMER_UNIT_CHEST, c.opened);
        stamp(TIMER_GEAR_CHEST, c.opened);
        setNow(c.now);
        EXPECT_EQ(account->canFreeChest(0), c.free) << c.opened.hour << " to " << c.now.hour;
        EXPECT_EQ(account->canFreeChest(1), c.free) << c.opened.hour << " to " << c.now.hour;
    }
}

TEST_F(TimersTest, ANewDayBringsBackWhatWasUsed) {
    SubChapterInfo& stage = *account->eliteChapters[9].getSubChapter(19);
    const auto useUp = [&] {
        account->set(ACCOUNT_WORLD_BOSS_LEFT, 0);
        account->set(ACCOUNT_FINISH_USED, 4);
        account->set(ACCOUNT_INVASIONS_LEFT, 0);
        stage.set(STAGE_PLAYS, 3);
    };

    stamp(TIMER_DAILY_CHARGES, {12});
    useUp();
    EXPECT_GT(account->checkResetChargeContentsTime(), 0);
    EXPECT_EQ(stage.get(STAGE_PLAYS), 3);

    setNow({0, 0, 0, 1});
    EXPECT_EQ(account->checkResetChargeContentsTime(), -1);
    EXPECT_EQ(account->get(ACCOUNT_WORLD_BOSS_LEFT), 3);
    EXPECT_EQ(account->get(ACCOUNT_FINISH_USED), 0);
    EXPECT_EQ(account->get(ACCOUNT_INVASIONS_LEFT), 10);
    EXPECT_EQ(stage.get(STAGE_PLAYS), 0);
    // The call that found the new day restored the charges and also stamped the timer anew, so a
    // second one at the same midnight gets a whole day instead of -1.
    EXPECT_EQ(account->checkResetChargeContentsTime(), 86400);

    EXPECT_EQ(account->attendance.month, "3");
    // Thirty days after March 2 is April 1, so the month has to change with the daily reset.
    setNow({0, 0, 0, 30});
    account->checkResetChargeContentsTime();
    EXPECT_EQ(account->attendance.month, "4");
}

TEST_F(TimersTest, ShopsWithAShortListCloseByThemselves) {
    stamp(TIMER_SUPPLY_SHOP, {12});
    stamp(TIMER_BATTLE_COIN_SHOP, {12});
    setNow({12, 30});
    account->setEventShopOpen(SHOP_SUPPLY, true);
    EXPECT_TRUE(account->shops[SHOP_SUPPLY].open);

    // At exactly 30 minutes the supply shop was still open; one second later it closes although it
    // is asked to open. The battle coin shop has the same stamp but six hours to run.
    setNow({12, 30, 1});
    account->setEventShopOpen(SHOP_SUPPLY, true);
    account->setEventShopOpen(SHOP_BATTLE_COIN, true);
    EXPECT_FALSE(account->shops[SHOP_SUPPLY].open);
    EXPECT_TRUE(account->shops[SHOP_BATTLE_COIN].open);
}
