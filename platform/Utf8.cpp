/*
 * Decodes UTF-8 one letter at a time. takeLetter reads the length from the lead byte, checks the
 * bytes after it before taking them, and rejects what isCharacter refuses.
 */
#include "platform/Utf8.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cstdint>

namespace platform::utf8 {

bool isCharacter(char32_t value) {
    const bool isSurrogate = value >= 0xD800 && value <= 0xDFFF;
    return value <= 0x10FFFF && !isSurrogate && value != 0xFFFE && value != 0xFFFF;
}

std::optional<char32_t> takeLetter(std::string_view& text) {
    constexpr std::array<char32_t, 7> smallest = {0, 0, 0x80, 0x800, 0x10000, 0x200000, 0x4000000};

    const auto lead = static_cast<uint8_t>(text.front());
    text.remove_prefix(1);
    const size_t length = std::countl_one(lead);
    if (length == 0) return lead;
    if (length == 1 || length >= smallest.size()) return std::nullopt;

    const std::string_view rest = text.substr(0, length - 1);
    if (rest.size() < length - 1 || std::ranges::any_of(rest, startsLetter)) return std::nullopt;
    text.remove_prefix(rest.size());

    // For C3 A9 the length 2 leaves 3 of the lead, and 3 << 6 | 0x29 is 0xE9.
    char32_t value = lead & (0x7F >> length);
    for (const char byte : rest) value = value << 6 | (byte & 0x3F);
    // Overlong forms fail here: C0 80 gives 0, which is below 0x80.
    if (value < smallest[length] || !isCharacter(value)) return std::nullopt;
    return value;
}

}  // namespace platform::utf8
