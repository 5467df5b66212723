/*
 * Converts between the clock's microseconds, 100-nanosecond ticks and calendar parts. Ticks from
 * FTGetNow already hold the nine hours and the server's correction in RelTime, so FTSeperate and
 * the text functions break them down as UTC; applying a zone there would shift them twice.
 * Arithmetic goes through FT2ULL and ULL2FT as unsigned 64-bit counts, where negative differences
 * wrap around and come out right when added again.
 */
#include "engine/FileTime.h"

#include <ctime>

#include "engine/text/AppText.h"
#include "platform/services/Clock.h"

namespace app {
namespace {

// 369 years with 89 leap days are 134,774 days of 86,400 seconds.
constexpr int64_t secondsTo1970 = 11'644'473'600;  // from 1601
constexpr int64_t gameTimeZone = 9 * 3600;

_FILETIME fromUnixSeconds(int64_t seconds) {
    return ULL2FT(static_cast<uint64_t>(seconds + secondsTo1970) * ticksPerSecond);
}

// The division is unsigned and drops fractions of a second; only then is the number made signed,
// so that times before 1970 come out negative. A zero _FILETIME gives -11,644,473,600.
time_t toUnixSeconds(_FILETIME time) {
    return static_cast<int64_t>(FT2ULL(time) / ticksPerSecond) - secondsTo1970;
}

// A phone's may have only 32 bits.
timeval toTimeVal(int64_t microseconds) {
    return {static_cast<time_t>(microseconds / 1'000'000),
            static_cast<suseconds_t>(microseconds % 1'000'000)};
}

tm inUtc(time_t seconds) {
    tm parts{};
    gmtime_r(&seconds, &parts);
    return parts;
}

tm inDeviceZone(time_t seconds) {
    tm parts{};
    localtime_r(&seconds, &parts);
    return parts;
}

}  // namespace

std::optional<_FILETIME> RelTime;

void SetRelTime(_FILETIME serverNow, _FILETIME localNow) { RelTime = FileTimeSubtract(serverNow, localNow); }

_FILETIME FTGetNow() {
    // Dividing first drops the fraction, so the local part moves in whole seconds.
    const _FILETIME now = fromUnixSeconds(platform::Clock::now() / 1'000'000 + gameTimeZone);
    return FileTimeAdd(now, RelTime.value_or(_FILETIME()));
}

_SYSTEMTIME STGetNow() {
    // A server behind the device leaves a wrapped difference in RelTime, and the cast makes it
    // negative again: 2 s behind is -20,000,000 ticks, or -2,000,000 microseconds after the
    // division by 10.
    const auto offset = static_cast<int64_t>(FT2ULL(RelTime.value_or(_FILETIME())));
    const int64_t microseconds = platform::Clock::now() + offset / 10;
    const tm parts = inDeviceZone(microseconds / 1'000'000);

    _SYSTEMTIME now;
    now.wYear = static_cast<uint16_t>(parts.tm_year + 1900);
    now.wMonth = static_cast<uint16_t>(parts.tm_mon + 1);
    now.wDayOfWeek = static_cast<uint16_t>(parts.tm_wday);
    now.wDay = static_cast<uint16_t>(parts.tm_mday);
    now.wHour = static_cast<uint16_t>(parts.tm_hour);
    now.wMinute = static_cast<uint16_t>(parts.tm_min);
    now.wSecond = static_cast<uint16_t>(parts.tm_sec);
    // For 1,234,567 microseconds this is 1,234 % 1,000 = 234.
    now.wMilliseconds = static_cast<uint16_t>(microseconds / 1'000 % 1'000);
    return now;
}

void GetTimeLocal(TimeInfo& info) {
    const tm parts = inDeviceZone(platform::Clock::now() / 1'000'000);
    info = {parts.tm_year + 1900, parts.tm_mon + 1, parts.tm_mday, parts.tm_hour,
            parts.tm_min,         parts.tm_sec,     parts.tm_wday};
}

int64_t GetMSec() { return platform::Clock::now() / 1'000; }

double GetTime() {
    static const int64_t first = GetMSec();
    return static_cast<double>(GetMSec() - first) / 1'000;
}

int gettimeofday(timeval* time) {
    *time = toTimeVal(platform::Clock::now());
    return 0;
}

// The high half is widened before the shift, since shifting a 32-bit value by 32 is undefined.
uint64_t FT2ULL(_FILETIME time) { return uint64_t{time.dwHighDateTime} << 32 | time.dwLowDateTime; }

_FILETIME ULL2FT(uint64_t ticks) {
    return {static_cast<uint32_t>(ticks), static_cast<uint32_t>(ticks >> 32)};
}

// Ticks divided by 10 are microseconds since 1601, so the fraction of a second survives. The nine
// hours, if the time holds them, stay in the result.
void FileTimeToTimeVal(_FILETIME time, timeval& result) {
    result = toTimeVal(static_cast<int64_t>(FT2ULL(time) / 10) - secondsTo1970 * 1'000'000);
}

// Only whole seconds are carried over; tv_usec is ignored.
void TimeValToFileTime(_FILETIME& result, const timeval& time) { result = fromUnixSeconds(time.tv_sec); }

void SystemTimeToFileTime(const _SYSTEMTIME& time, _FILETIME& result) {
    tm parts{};
    parts.tm_year = time.wYear - 1900;
    parts.tm_mon = time.wMonth - 1;
    parts.tm_mday = time.wDay;
    parts.tm_hour = time.wHour;
    parts.tm_min = time.wMinute;
    parts.tm_sec = time.wSecond;
    // A negative value lets mktime find out whether daylight saving time applies.
    parts.tm_isdst = -1;
    // mktime reads the parts in the device's zone and gives UTC seconds; the nine hours then bring
    // them to the same count as FTGetNow. Milliseconds are dropped.
    result = fromUnixSeconds(mktime(&parts) + gameTimeZone);
}

uint64_t FT2DAY(uint64_t ticks) { return ticks / ticksPerDay; }
uint64_t FT2HOUR(uint64_t ticks) { return ticks / ticksPerHour; }
uint64_t FT2MIN(uint64_t ticks) { return ticks / ticksPerMinute; }
uint64_t FT2SEC(uint64_t ticks) { return ticks / ticksPerSecond; }

_FILETIME FileTimeAdd(_FILETIME a, _FILETIME b) { return ULL2FT(FT2ULL(a) + FT2ULL(b)); }
_FILETIME FileTimeSubtract(_FILETIME a, _FILETIME b) { return ULL2FT(FileTimeSubtract2ULL(a, b)); }
_FILETIME LocalFileTimeSubtract(_FILETIME a, _FILETIME b) { return FileTimeSubtract(a, b); }
// Unsigned: when b is later than a, the result wraps to a huge number.
uint64_t FileTimeSubtract2ULL(_FILETIME a, _FILETIME b) { return FT2ULL(a) - FT2ULL(b); }

// The amounts may be negative: an int of -1 wraps when multiplied by an unsigned constant, and the
// sum wraps back, so -1 day takes off exactly ticksPerDay.
_FILETIME FTAdd(_FILETIME time, int days, int hours, int minutes, int seconds) {
    return ULL2FT(FT2ULL(time) + days * ticksPerDay + hours * ticksPerHour + minutes * ticksPerMinute +
                  seconds * ticksPerSecond);
}

_FILETIME FTAddDay(_FILETIME time, int days) { return FTAdd(time, days, 0, 0, 0); }
_FILETIME FTAddHour(_FILETIME time, int hours) { return FTAdd(time, 0, hours, 0, 0); }
_FILETIME FTAddMin(_FILETIME time, int minutes) { return FTAdd(time, 0, 0, minutes, 0); }
_FILETIME FTAddSec(_FILETIME time, int seconds) { return FTAdd(time, 0, 0, 0, seconds); }

int CompareFileTime(_FILETIME a, _FILETIME b) { return (FT2ULL(a) > FT2ULL(b)) - (FT2ULL(a) < FT2ULL(b)); }

uint64_t FTSubtract(_FILETIME a, _FILETIME b, int& days, int& hours, int& minutes, int& seconds, bool clamp) {
    const uint64_t span = clamp && CompareFileTime(a, b) <= 0 ? 0 : FileTimeSubtract2ULL(a, b);
    // A span of 93,784 s splits into 1 day, 2 hours, 3 minutes and 4 seconds, and the return value
    // is the whole span, 1,563 minutes.
    days = static_cast<int>(FT2DAY(span));
    hours = static_cast<int>(FT2HOUR(span) % 24);
    minutes = static_cast<int>(FT2MIN(span) % 60);
    seconds = static_cast<int>(FT2SEC(span) % 60);
    return FT2MIN(span);
}

void FTSeperate(_FILETIME time, int& year, int& month, int& day, int& hour, int& minute, int& second) {
    const tm parts = inUtc(toUnixSeconds(time));
    year = parts.tm_year + 1900;
    month = parts.tm_mon + 1;
    day = parts.tm_mday;
    hour = parts.tm_hour;
    minute = parts.tm_min;
    second = parts.tm_sec;
}

void FTSeperateHour(_FILETIME time, int& hour) { hour = static_cast<int>(FT2HOUR(FT2ULL(time)) % 24); }

// The count starts at a midnight and includes the nine hours, so the remainder is the time since
// midnight in UTC+9.
_FILETIME FTDefaultDayTime(_FILETIME time) {
    const uint64_t ticks = FT2ULL(time);
    return ULL2FT(ticks - ticks % ticksPerDay);
}

std::string FTDateTimeToStr(_FILETIME time, bool withYear) {
    const tm parts = inUtc(toUnixSeconds(time));
    const std::string year = withYear ? Format("%04d/", parts.tm_year + 1900) : "";
    // Gives, for example, "2024/03/05 07:08:09", or the same without "2024/".
    return year + FTDateTimeToStr2(time) + Format(":%02d", parts.tm_sec);
}

std::string FTDateTimeToStr2(_FILETIME time) {
    const tm parts = inUtc(toUnixSeconds(time));
    return Format("%02d/%02d %02d:%02d", parts.tm_mon + 1, parts.tm_mday, parts.tm_hour, parts.tm_min);
}

void FTDateTimeToLongDetail(_FILETIME time, int& year, int& month, int& day) {
    const tm parts = inDeviceZone(toUnixSeconds(time));
    year = parts.tm_year + 1900;
    month = parts.tm_mon + 1;
    day = parts.tm_mday;
}

}  // namespace app
