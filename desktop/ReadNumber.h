#pragma once

#include <charconv>
#include <stdexcept>
#include <string>
#include <string_view>

// The number that the whole text is. Throws std::runtime_error for anything else and
// for one below the least.
template <typename Number>
Number readNumber(std::string_view text, Number least = 0) {
    Number value{};
    const char* const end = text.data() + text.size();
    const auto [stop, error] = std::from_chars(text.data(), end, value);
    if (error != std::errc{} || stop != end || !(value >= least))
        throw std::runtime_error("not a number that fits here: " + std::string(text));
    return value;
}
