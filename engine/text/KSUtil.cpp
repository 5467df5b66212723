/*
 * Turns numbers and time spans into display texts, and reads numbers back out of texts. Unit words
 * come from the string table by the indices in UnitText, while the digits are put together here.
 * The span functions share the helpers that reduce seconds to the hour of the day and the minute
 * of the hour. The UTF-16 conversion stands apart: it tells malformed input from a real question
 * mark, which the converter beneath it reports alike.
 */
#include "engine/text/KSUtil.h"

#include <algorithm>
#include <cstdlib>
#include <limits>

#include "engine/drawing/KSGraphics.h"
#include "engine/text/AppText.h"
#include "engine/text/TextConversion.h"

namespace {

// Unit words in the string table.
enum UnitText {
    Seconds = 31,
    Minutes = 32,
    DaysAgo = 43,
    HoursAgo = 44,
    DaysLeft = 72,
    HoursLeft = 73,
    MinutesLeft = 74,
    Hours = 381,
    Thousand = 870,
    TenThousand = 871,
    HundredMillion = 872,
};

std::string unit(UnitText text) { return KSGraphics::Instance()->getStrData(text); }

std::string twoDigits(int64_t value) { return app::Format("%02lld", static_cast<long long>(value)); }

// The remainder drops whole days: 90,000 seconds are 25 hours and give 1.
int64_t hoursOfDay(int64_t seconds) { return seconds / 3600 % 24; }
int64_t minutesOfHour(int64_t seconds) { return seconds / 60 % 60; }

int parseInt(std::string_view text, int base) {
    // strtol stops at the first character that doesn't fit the base and gives 0 when there is no
    // number at all.
    const long value = std::strtol(std::string(text).c_str(), nullptr, base);
    using Limits = std::numeric_limits<int>;
    // Where long is wider than int, a plain cast would wrap a large number; the clamp stops it at
    // the nearest limit.
    return static_cast<int>(std::clamp<long>(value, Limits::min(), Limits::max()));
}

}  // namespace

std::string KSUtil::IntToString(uint64_t value) { return std::to_string(value); }

std::string KSUtil::addComma(std::string digits) {
    const size_t sign = digits.starts_with('-');
    // Works from the right, so an insertion never shifts the places still to come. "-1234567" gets
    // its commas at 5 and then at 2, which gives "-1,234,567". Counting the sign keeps "-123" from
    // becoming "-,123".
    for (size_t left = digits.size(); left > 3 + sign;) digits.insert(left -= 3, ",");
    return digits;
}

std::string KSUtil::addComma(uint64_t value, bool abbreviate, uint64_t threshold) {
    // The threshold itself is still written in full.
    if (!abbreviate || value <= threshold) return addComma(IntToString(value));
    if (value >= 100'000'000) return IntToString(value / 100'000'000) + unit(HundredMillion);
    if (value < 10'000) return IntToString(value / 1'000) + unit(Thousand);

    // Digits below a thousand are cut, not rounded: 123,456 gives 12 with the ten thousand word,
    // then 3 with the thousand word.
    const std::string tenThousands = IntToString(value / 10'000) + unit(TenThousand);
    const uint64_t thousands = value % 10'000 / 1'000;
    return thousands > 0 ? tenThousands + IntToString(thousands) + unit(Thousand) : tenThousands;
}

std::string KSUtil::shortNumber(uint64_t value) { return addComma(value, true, 99'999); }

int KSUtil::StringToInt(std::string_view text) { return parseInt(text, 10); }

float KSUtil::StringToFloat(const std::string& text) {
    return static_cast<float>(std::strtod(text.c_str(), nullptr));
}

int KSUtil::convertStringToHex(std::string_view text) { return parseInt(text, 16); }

int KSUtil::getDataInString(std::string_view text, int field) {
    // At least 1, since an empty text has no fields and the remainder below would divide by zero.
    // In "5|6|7" field 4 becomes 4 % 3 = 1 and gives 6; a negative field counts as 0.
    const int count = std::max(getDataCountInString(text), 1);
    for (int skipped = std::max(field, 0) % count; skipped > 0; --skipped) {
        text.remove_prefix(text.find('|') + 1);
    }
    return StringToInt(text.substr(0, text.find('|')));
}

int KSUtil::getDataCountInString(std::string_view text) {
    return text.empty() ? 0 : 1 + static_cast<int>(std::count(text.begin(), text.end(), '|'));
}

std::optional<std::u16string> KSUtil::utf8_to_utf16(std::string_view text) {
    std::u16string result;
    while (!text.empty() && text.front() != '\0') {
        // Must be noted before the next call, which takes the letter off the text.
        const bool isQuestionMark = text.front() == '?';
        const char32_t letter = XUTF8ToUCS_Convert::utf8codepoint(text);
        if (letter == '?' && !isQuestionMark) return std::nullopt;  // stands for a malformed one

        if (letter > 0xFFFF) {
            // A surrogate pair: U+1F600 less 0x10000 is 0xF600, whose upper bits give 0xD83D and
            // whose lower ten give 0xDE00.
            result += static_cast<char16_t>(0xD800 + ((letter - 0x10000) >> 10));
            result += static_cast<char16_t>(0xDC00 + ((letter - 0x10000) & 0x3FF));
        } else {
            result += static_cast<char16_t>(letter);
        }
    }
    return result;
}

std::optional<int> KSUtil::strLength(std::string_view text) {
    const auto units = utf8_to_utf16(text);
    if (!units) return std::nullopt;
    return static_cast<int>(units->size());
}

std::string KSUtil::TimeToString2(int64_t seconds) {
    return twoDigits(hoursOfDay(seconds)) + ":" + twoDigits(minutesOfHour(seconds)) + ":" +
           twoDigits(seconds % 60);
}

std::string KSUtil::TimeToString(int64_t seconds, bool showMinutes, bool showSeconds) {
    // Minutes that aren't zero are shown even when not asked for; seconds appear on request only.
    showMinutes = showMinutes || minutesOfHour(seconds) != 0;

    std::string text;
    if (hoursOfDay(seconds) != 0) {
        text += twoDigits(hoursOfDay(seconds)) + unit(Hours);
        if (showMinutes) text += " ";
    }
    if (showMinutes) {
        text += twoDigits(minutesOfHour(seconds)) + unit(Minutes);
        if (showSeconds || seconds % 60 != 0) text += " ";
    }
    if (showSeconds) text += twoDigits(seconds % 60) + unit(Seconds);
    return text;
}

std::string KSUtil::getRemainTime(int64_t seconds) {
    const int64_t days = seconds / (24 * 3600);
    const int64_t hours = hoursOfDay(seconds);
    const int64_t minutes = minutesOfHour(seconds);
    const std::string blank = minutes != 0 ? " " : "";
    if (days != 0) return twoDigits(days) + unit(DaysLeft) + blank;
    if (hours != 0) return twoDigits(hours) + unit(HoursLeft) + blank;
    // Less than a minute gives an empty text.
    return minutes != 0 ? twoDigits(minutes) + unit(MinutesLeft) : "";
}

std::string KSUtil::getTimeAgo(_FILETIME time) {
    const _FILETIME now = app::FTGetNow();
    // The server's clock is often a moment ahead.
    const uint64_t passed = app::CompareFileTime(now, time) > 0 ? app::FileTimeSubtract2ULL(now, time) : 0;
    const uint64_t days = app::FT2DAY(passed);
    if (days > 0) return IntToString(days) + " " + unit(DaysAgo);
    return IntToString(app::FT2HOUR(passed)) + " " + unit(HoursAgo);
}
