/*
 * Checks the game's clock, its calendar conversions and its time spans. The clock is stopped at a
 * known instant and the device set to a time zone other than the game's, so a mix-up of the two
 * shows as a wrong hour.
 */
#include "engine/FileTime.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <ctime>

#include "platform/services/Clock.h"

namespace {

using namespace app;

// 2024-03-01 12:34:56 in the game, nine hours ahead of UTC.
constexpr int64_t someInstant = 1'709'264'096;

class FileTime : public ::testing::Test {
protected:
    FileTime() {
        // In TZ the sign is what must be added to reach UTC, so -2 lies to the east. The C library
        // takes it over with tzset().
        setenv("TZ", "UTC-2", 1);  // a device two hours east of UTC
        tzset();
        platform::Clock::stopAt(someInstant * 1'000'000 + 789'000);
    }
};

TEST_F(FileTime, NowIsUtcPlusNineHoursAndTheServersOffset) {
    EXPECT_EQ(FTDateTimeToStr(FTGetNow(), true), "2024/03/01 12:34:56");
    EXPECT_EQ(FTDateTimeToStr2(FTGetNow()), "03/01 12:34");

    const _FILETIME now = FTGetNow();
    // The server is five minutes behind, which moves every later reading of the clock.
    SetRelTime(FTAddMin(now, -5), now);
    EXPECT_EQ(FTDateTimeToStr(FTGetNow(), false), "03/01 12:29:56");
    // 12:29 in the game is 03:29 UTC and 05:29 on the device.
    EXPECT_EQ(STGetNow().wHour, 5);
    EXPECT_EQ(STGetNow().wMinute, 29);
    EXPECT_EQ(STGetNow().wMilliseconds, 789);

    platform::Clock::stopAt(0);
    RelTime.reset();
    // The first number is 1970 counted from 1601 in steps of 100 ns; nine hours are 32,400
    // seconds.
    EXPECT_EQ(FT2ULL(FTGetNow()), 116'444'736'000'000'000 + 32'400 * ticksPerSecond);
}

TEST_F(FileTime, ConvertsToCalendarTimes) {
    const _FILETIME now = FTGetNow();
    timeval time{};
    FileTimeToTimeVal(now, time);
    EXPECT_EQ(time.tv_sec, someInstant + 32'400);
    _FILETIME back;
    TimeValToFileTime(back, time);
    EXPECT_EQ(CompareFileTime(back, now), 0);

    SystemTimeToFileTime(STGetNow(), back);
    EXPECT_EQ(CompareFileTime(back, now), 0);

    TimeInfo local;
    GetTimeLocal(local);
    EXPECT_EQ(local.hour, 5);
    // A Friday, with Sunday as 0.
    EXPECT_EQ(local.dayOfWeek, 5);

    int year = 0, month = 0, day = 0;
    FTDateTimeToLongDetail(FTAddHour(now, 10), year, month, day);  // 22:34, already tomorrow on the device
    EXPECT_EQ(day, 2);
}

TEST_F(FileTime, SplitsSpans) {
    const _FILETIME now = FTGetNow();
    int days = 0, hours = 0, minutes = 0, seconds = 0;
    // 90,061 seconds are a day, an hour, a minute and a second; the result counts whole minutes,
    // 90,061 / 60 = 1501.
    EXPECT_EQ(FTSubtract(FTAddSec(now, 90'061), now, days, hours, minutes, seconds, true), 1501u);
    EXPECT_EQ(std::tuple(days, hours, minutes, seconds), std::tuple(1, 1, 1, 1));
    // A span that would be negative comes out as zero.
    EXPECT_EQ(FTSubtract(now, FTAdd(now, 1, 2, 3, 4), days, hours, minutes, seconds, true), 0u);
    EXPECT_EQ(std::tuple(days, hours, minutes, seconds), std::tuple(0, 0, 0, 0));
    EXPECT_EQ(FTDateTimeToStr(FTDefaultDayTime(now), true), "2024/03/01 00:00:00");
}

}  // namespace
