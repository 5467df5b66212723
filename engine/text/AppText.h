#pragma once

#include <string>
#include <string_view>

// Small helpers for the game's own texts.
namespace app {

// Its format stands in the code. One that a table or a text list holds is for formatText.
std::string Format(const char* format, ...) __attribute__((format(printf, 1, 2)));
std::string TrimStr(std::string_view text);
// These two return a text of blanks only as it is.
std::string TrimLeftStr(std::string_view text);
std::string TrimRightStr(std::string_view text);
// -1, 0 or 1; the shorter text is the smaller one.
int CompareNoCase(std::string_view a, std::string_view b);

}  // namespace app
