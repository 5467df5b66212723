#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "engine/FileTime.h"

// Numbers, time spans and texts for display, with the unit words of the string table.
namespace KSUtil {

std::string IntToString(uint64_t value);
std::string addComma(std::string digits);
// Above the threshold a short form in thousands, ten thousands or hundred millions.
std::string addComma(uint64_t value, bool abbreviate, uint64_t threshold);
// The short form from 100,000 on, as most screens write their numbers.
std::string shortNumber(uint64_t value);

int StringToInt(std::string_view text);
float StringToFloat(const std::string& text);
int convertStringToHex(std::string_view text);

// Fields separated by "|"; past the last one the count starts again with the first.
int getDataInString(std::string_view text, int field);
int getDataCountInString(std::string_view text);

// Nothing for a text that is no UTF-8.
std::optional<std::u16string> utf8_to_utf16(std::string_view text);
std::optional<int> strLength(std::string_view text);  // UTF-16 units

// Spans in seconds; whole days are dropped by the first two.
std::string TimeToString2(int64_t seconds);  // "01:02:03"
std::string TimeToString(int64_t seconds, bool showMinutes, bool showSeconds);
std::string getRemainTime(int64_t seconds);  // in its largest unit
std::string getTimeAgo(_FILETIME time);

}  // namespace KSUtil
