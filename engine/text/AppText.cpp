/*
 * Formats texts in the manner of printf, trims blanks from them and compares them without regard
 * to the case of ASCII letters.
 */
#include "engine/text/AppText.h"

#include <algorithm>
#include <cstdarg>
#include <cstdio>

namespace app {

std::string Format(const char* format, ...) {
    va_list arguments;
    va_start(arguments, format);
    va_list measured;
    // The first vsnprintf uses up the list it is given, so the measuring pass gets a copy and the
    // printing pass the original.
    va_copy(measured, arguments);
    const int length = std::vsnprintf(nullptr, 0, format, measured);
    va_end(measured);

    // A failed measurement is negative and becomes an empty text here.
    std::string text(std::max(length, 0), '\0');
    std::vsnprintf(text.data(), text.size() + 1, format, arguments);
    va_end(arguments);
    return text;
}

std::string TrimStr(std::string_view text) {
    constexpr std::string_view blanks = " \a\b\f\n\r\t\v";
    const size_t first = text.find_first_not_of(blanks);
    if (first == text.npos) return {};
    return std::string(text.substr(first, text.find_last_not_of(blanks) - first + 1));
}

std::string TrimLeftStr(std::string_view text) {
    const size_t first = text.find_first_not_of(" \t\v\n");
    return std::string(first == text.npos ? text : text.substr(first));
}

std::string TrimRightStr(std::string_view text) {
    const size_t last = text.find_last_not_of(" \t\v\n");
    return std::string(last == text.npos ? text : text.substr(0, last + 1));
}

int CompareNoCase(std::string_view a, std::string_view b) {
    // Length decides before any letter is looked at: "b" comes before "aa".
    if (a.size() != b.size()) return a.size() < b.size() ? -1 : 1;

    const auto folded = [](char c) {
        // As signed values, bytes from 0x80 on sort before all ASCII characters.
        return static_cast<signed char>(c >= 'A' && c <= 'Z' ? c - 'A' + 'a' : c);
    };
    for (size_t i = 0; i < a.size(); ++i) {
        if (folded(a[i]) != folded(b[i])) return folded(a[i]) < folded(b[i]) ? -1 : 1;
    }
    return 0;
}

}  // namespace app
