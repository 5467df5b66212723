#pragma once

#include <optional>
#include <string_view>

// The letters of a UTF-8 text. It may come from others, and be damaged.
namespace platform::utf8 {

// Surrogates are none, nor is what lies past the last plane.
bool isCharacter(char32_t value);

// Or is the byte within a letter?
constexpr bool startsLetter(char byte) { return (byte & 0xC0) != 0x80; }

// Takes the first letter off a text that isn't empty, and returns its character. Nothing for a
// malformed one: a broken sequence takes only its first byte along, since what follows may be sound.
std::optional<char32_t> takeLetter(std::string_view& text);

}  // namespace platform::utf8
