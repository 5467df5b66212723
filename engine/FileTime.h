#pragma once

#include <sys/time.h>

#include <cstdint>
#include <optional>
#include <string>

// An instant in 100-nanosecond ticks since 1601-01-01, as two halves.
struct _FILETIME {
    uint32_t dwLowDateTime = 0;
    uint32_t dwHighDateTime = 0;
};

struct _SYSTEMTIME {
    uint16_t wYear = 0;
    uint16_t wMonth = 0;      // 1 to 12
    uint16_t wDayOfWeek = 0;  // 0 is Sunday
    uint16_t wDay = 0;
    uint16_t wHour = 0;
    uint16_t wMinute = 0;
    uint16_t wSecond = 0;
    uint16_t wMilliseconds = 0;
};

// The game's time: the device clock moved to UTC+9 and corrected by the server's.
// Because the nine hours are part of the count, dates are broken down as UTC.
namespace app {

constexpr uint64_t ticksPerSecond = 10'000'000;
constexpr uint64_t ticksPerMinute = 60 * ticksPerSecond;
constexpr uint64_t ticksPerHour = 60 * ticksPerMinute;
constexpr uint64_t ticksPerDay = 24 * ticksPerHour;

struct TimeInfo {
    int year = 0;
    int month = 0;  // 1 to 12
    int day = 0;
    int hour = 0;
    int minute = 0;
    int second = 0;
    int dayOfWeek = 0;
};

// Server time minus local time; none until the account has arrived.
extern std::optional<_FILETIME> RelTime;
void SetRelTime(_FILETIME serverNow, _FILETIME localNow);

_FILETIME FTGetNow();
_SYSTEMTIME STGetNow();             // in the device's time zone
void GetTimeLocal(TimeInfo& info);  // likewise, without the server's correction
int64_t GetMSec();
double GetTime();  // seconds since its first call
int gettimeofday(timeval* time);

uint64_t FT2ULL(_FILETIME time);
_FILETIME ULL2FT(uint64_t ticks);
void FileTimeToTimeVal(_FILETIME time, timeval& result);
void TimeValToFileTime(_FILETIME& result, const timeval& time);
void SystemTimeToFileTime(const _SYSTEMTIME& time, _FILETIME& result);

uint64_t FT2DAY(uint64_t ticks);
uint64_t FT2HOUR(uint64_t ticks);
uint64_t FT2MIN(uint64_t ticks);
uint64_t FT2SEC(uint64_t ticks);

_FILETIME FileTimeAdd(_FILETIME a, _FILETIME b);
_FILETIME FileTimeSubtract(_FILETIME a, _FILETIME b);
_FILETIME LocalFileTimeSubtract(_FILETIME a, _FILETIME b);
uint64_t FileTimeSubtract2ULL(_FILETIME a, _FILETIME b);
_FILETIME FTAdd(_FILETIME time, int days, int hours, int minutes, int seconds);
_FILETIME FTAddDay(_FILETIME time, int days);
_FILETIME FTAddHour(_FILETIME time, int hours);
_FILETIME FTAddMin(_FILETIME time, int minutes);
_FILETIME FTAddSec(_FILETIME time, int seconds);
int CompareFileTime(_FILETIME a, _FILETIME b);

// Splits a - b and returns it in minutes. Clamped, a later b counts as no time left;
// otherwise it gives a huge span.
uint64_t FTSubtract(_FILETIME a, _FILETIME b, int& days, int& hours, int& minutes, int& seconds, bool clamp);

void FTSeperate(_FILETIME time, int& year, int& month, int& day, int& hour, int& minute, int& second);
void FTSeperateHour(_FILETIME time, int& hour);
_FILETIME FTDefaultDayTime(_FILETIME time);  // 00:00:00 of its day
std::string FTDateTimeToStr(_FILETIME time, bool withYear);
std::string FTDateTimeToStr2(_FILETIME time);                                  // without seconds
void FTDateTimeToLongDetail(_FILETIME time, int& year, int& month, int& day);  // in the device's time zone

}  // namespace app
