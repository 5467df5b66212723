/*
 * Fills printf-like formats that come from data files, without ever handing such a format to
 * printf. formatText copies plain text and lets readConversion take each "%" apart; convert then
 * prints one argument with a conversion rebuilt from the checked pieces. The argument's own type
 * doesn't have to fit: toInteger, toDecimal and toText turn whatever it holds into what the
 * conversion needs.
 */
#include "engine/text/TextFormat.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstdlib>

#include "engine/text/KSUtil.h"

namespace {

// The conversion is put together here; no file's text gets this far unchecked.
template <typename T>
std::string print(const std::string& conversion, T value) {
    // The first call only measures; the second one writes, with room for the closing zero that the
    // string keeps behind its characters.
    std::string text(std::snprintf(nullptr, 0, conversion.c_str(), value), '\0');
    std::snprintf(text.data(), text.size() + 1, conversion.c_str(), value);
    return text;
}

long long toInteger(const FormatArgument& argument) {
    if (const auto* text = std::get_if<std::string>(&argument))
        return std::strtoll(text->c_str(), nullptr, 10);
    if (const auto* number = std::get_if<double>(&argument)) {
        // Casting a value outside the range is undefined, so it becomes 0; NaN fails the
        // comparison and takes the same way.
        return std::abs(*number) < 0x1p63 ? static_cast<long long>(*number) : 0;
    }
    return std::get<long long>(argument);
}

double toDecimal(const FormatArgument& argument) {
    if (const auto* text = std::get_if<std::string>(&argument)) return std::strtod(text->c_str(), nullptr);
    if (const auto* number = std::get_if<double>(&argument)) return *number;
    return static_cast<double>(std::get<long long>(argument));
}

std::string toText(const FormatArgument& argument) {
    if (const auto* text = std::get_if<std::string>(&argument)) return *text;
    if (const auto* number = std::get_if<double>(&argument)) return print("%.7g", *number);
    return std::to_string(std::get<long long>(argument));
}

// What follows a "%": how to lay the value out, and its type.
struct Conversion {
    std::string layout;
    char type = 0;
    // Counts from the "%" through the type letter, including length letters that the layout leaves
    // out.
    size_t length = 0;
    bool hasCommas = false;  // "%'d"
};

// There is no flag " ", so that "50% down" stays as it is, and no width above two
// digits, so that a damaged file can't ask for a huge text.
Conversion readConversion(std::string_view text) {
    if (text.starts_with("%'d")) return {"%", 'd', 3, true};

    size_t end = 1;
    const auto skip = [&](std::string_view allowed, size_t most) {
        for (; most > 0 && end < text.size() && allowed.find(text[end]) != allowed.npos; --most) ++end;
    };
    constexpr std::string_view digits = "0123456789";
    // "%-05.2lf" gives the layout "%-05.2", the type 'f' and the length 8.
    skip("-+0", 3);
    skip(digits, 2);
    if (text.substr(end).starts_with('.')) {
        ++end;
        skip(digits, 2);
    }
    const std::string layout(text.substr(0, end));
    // Length letters are passed over, not kept, because convert adds the one that fits its own
    // value.
    skip("hlz", 2);
    return {layout, end < text.size() ? text[end] : '\0', end + 1, false};
}

std::string convert(const Conversion& conversion, const FormatArgument& argument) {
    if (conversion.hasCommas) return KSUtil::addComma(std::to_string(toInteger(argument)));
    switch (conversion.type) {
        case 'f': return print(conversion.layout + "f", toDecimal(argument));
        // The temporary text lives until print has returned, so the pointer stays valid.
        case 's': return print(conversion.layout + "s", toText(argument).c_str());
        // Takes d, i and u alike, so a negative number keeps its sign even with "%u".
        default: return print(conversion.layout + "lld", toInteger(argument));
    }
}

}  // namespace

std::string formatText(std::string_view format, std::initializer_list<FormatArgument> arguments) {
    std::string result;
    const FormatArgument* next = arguments.begin();
    while (!format.empty()) {
        // Without a further "%" find gives npos, which this turns into the whole rest.
        const size_t plain = std::min(format.find('%'), format.size());
        result += format.substr(0, plain);
        format.remove_prefix(plain);
        if (format.empty()) break;

        const Conversion conversion = readConversion(format);
        if (std::string_view("diufs").find(conversion.type) != std::string_view::npos) {
            // With no argument left the conversion vanishes from the text; surplus arguments are
            // ignored.
            if (next != arguments.end()) result += convert(conversion, *next++);
            format.remove_prefix(conversion.length);
        } else {
            result += '%';
            // "%%" gives one sign. Otherwise only the "%" is taken, and what follows it is read on
            // as plain text: "50% down" comes out unchanged.
            format.remove_prefix(format.starts_with("%%") ? 2 : 1);
        }
    }
    return result;
}
